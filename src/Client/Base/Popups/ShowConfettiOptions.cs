using System.Numerics;

namespace Vantor;

public enum ConfettiDirection { BOTTOM_UP = 1, CORNERS = 2, CORNERS_SMALL = 3 }

/// <summary>How confetti is thrown over the screen.</summary>
public sealed class ShowConfettiOptions
{
    public ConfettiDirection Direction { get; set; } = ConfettiDirection.CORNERS_SMALL;
    /// <summary>Whether the confetti waits for its turn among the other steps.</summary>
    public bool IsQueueable { get; set; }
    public long VibrateForMilliseconds { get; set; }
    /// <summary>What is thrown instead of confetti.</summary>
    public Engine.SceneObject? ConfettiObject { get; set; }
    public float DestroyAfterSeconds { get; set; } = 5;
    public Engine.SceneObject? InstantiateParent { get; set; }
    public Vector2? Scale { get; set; }
    public Vector2? Position { get; set; }
    public bool PlaySound { get; set; } = true;
    public Action? CompleteCallback { get; set; }
}
