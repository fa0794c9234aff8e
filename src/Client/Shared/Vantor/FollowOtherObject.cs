namespace Vantor;

/// <summary>Follows another object, as a hand does that points at something.</summary>
public sealed class FollowOtherObject : Component
{
    private SceneObject? m_objectToFollow;

    /// <param name="objectToFollow">Null hides what follows.</param>
    public void Follow(SceneObject? objectToFollow)
    {
        m_objectToFollow = objectToFollow;
        Object.SetActive(objectToFollow != null);
        OnFrame();
    }

    protected override void OnFrame()
    {
        if (m_objectToFollow.Exists()) Frame.Position = m_objectToFollow.Frame.WorldBounds.Center;
    }
}
