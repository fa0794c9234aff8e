using System.Numerics;

namespace Engine;

/// <summary>Arranges its object's children. Called when something under it changed size.</summary>
public interface IArranger
{
    void Arrange();
}

/// <summary>Objects whose layout is out of date; they are arranged once, at the end of the frame.</summary>
public sealed class Layout
{
    private readonly HashSet<SceneObject> dirty_ = [];

    public void MarkDirty(SceneObject item) => dirty_.Add(item);

    /// <summary>Arranges what is out of date, the inner ones first, then those that follow from it.</summary>
    public void Rebuild()
    {
        for (var round = 0; dirty_.Count > 0 && round < 8; round++)
        {
            var items = dirty_.Where(o => o.IsActive).OrderByDescending(Depth).ToArray();
            dirty_.Clear();
            foreach (var item in items) Arrange(item);
        }
        dirty_.Clear();
    }

    public void Rebuild(SceneObject item)
    {
        foreach (var child in item.Children) Rebuild(child);
        Arrange(item);
    }

    private static void Arrange(SceneObject item)
    {
        foreach (var component in item.Components.ToArray())
            if (component is IArranger arranger && component.IsRunning) Log.Guard(arranger.Arrange);
    }

    private static int Depth(SceneObject item) => item.Parent == null ? 0 : 1 + Depth(item.Parent);
}

/// <summary>A component that knows how large it would like to be.</summary>
public interface IMeasured
{
    Vector2 MinimumSize { get; }
    Vector2 PreferredSize { get; }
    /// <summary>Shares in the space that is left over.</summary>
    Vector2 FlexibleSize { get; }
}
