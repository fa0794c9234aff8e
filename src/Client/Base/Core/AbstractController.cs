namespace Duzu;

/// <summary>
/// A feature's one long-lived controller, on a scene object that survives scene changes.
/// It is made on first use and lives until the player's session ends.
/// </summary>
public abstract class AbstractController<T> : Component, PlayerSession.IPart where T : AbstractController<T>, new()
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

    /// <summary>Whether the controller knows nothing of the player, and lives as long as the process.</summary>
    protected virtual bool BelongsToDevice => false;

    protected override void OnCreated()
    {
        if (instance_ != null && instance_ != this)
        {
            Object.DestroyNow();
            return;
        }
        instance_ = (T)this;
        if (!BelongsToDevice) PlayerSession.Add(this);
        Initialize();
        Object.SurviveSceneChanges();
    }

    /// <summary>One-time set-up.</summary>
    protected virtual void Initialize() { }

    /// <summary>Ends this controller; the next use of <see cref="Instance"/>, in the same frame too, makes a new one.</summary>
    public virtual void Reset()
    {
        TWLogger.Log($"Controller reset {typeof(T).FullName}");
        End();
    }

    private void End()
    {
        PlayerSession.Remove(this);
        CancelAll();
        StopAllRoutines();
        if (!IsDestroyed) Object.Destroy();
        if (instance_ == this) instance_ = null;
    }

    void PlayerSession.IPart.End() => End();

    protected override void OnDestroyed()
    {
        PlayerSession.Remove(this);
        if (instance_ == this) instance_ = null;
    }
}
