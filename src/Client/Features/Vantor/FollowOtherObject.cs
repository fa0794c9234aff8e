using Engine;

namespace Vantor;

/// <summary>Sticks to another object: a hand that points at something.</summary>
public sealed class FollowOtherObject : Component
{
    private SceneObject? objectToFollow_;

    /// <param name="objectToFollow">Null hides this one.</param>
    public void Follow(SceneObject? objectToFollow)
    {
        objectToFollow_ = objectToFollow;
        Object.SetActive(objectToFollow != null);
        OnFrame();
    }

    protected override void OnFrame()
    {
        if (objectToFollow_.Exists()) Frame.Position = objectToFollow_.Frame.WorldBounds.Center;
    }
}
