namespace Duzu;

/// <summary>
/// A feature's one long-lived controller, on a scene object that survives scene changes.
/// It is made on first use and lives until <see cref="Reset"/>.
/// </summary>
public abstract class AbstractController<T> : Component where T : AbstractController<T>, new()
{
    private static T? instance_;

    public static T Instance
    {
        get
        {
            if (instance_ != null) return instance_;
            // The creation hook fills the slot, so that Initialize can already use Instance.
            return instance_ = new SceneObject(typeof(T).Name).AddComponent<T>();
        }
    }

    /// <summary>The controller if there is one; never makes it.</summary>
    public static T? NullableInstance => instance_;

    protected override void OnCreated()
    {
        if (instance_ != null && instance_ != this)
        {
            Object.DestroyNow();
            return;
        }
        instance_ = (T)this;
        Initialize();
        Object.SurviveSceneChanges();
    }

    /// <summary>One-time set-up.</summary>
    protected virtual void Initialize() { }

    /// <summary>Ends this controller; the next use of <see cref="Instance"/>, in the same frame too, makes a new one.</summary>
    public virtual void Reset()
    {
        TWLogger.Log($"Controller reset {typeof(T).FullName}");
        CancelAll();
        StopAllRoutines();
        if (instance_.Exists()) instance_.Object.Destroy();
        instance_ = null;
    }

    protected override void OnDestroyed()
    {
        if (instance_ == this) instance_ = null;
    }
}
