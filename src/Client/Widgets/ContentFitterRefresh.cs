namespace Duzu;

/// <summary>Arranges its element and what stands directly in it at once, where code needs the sizes of what it has just filled in.</summary>
public sealed class ContentFitterRefresh : Component
{
    public void RefreshContentFitters()
    {
        if (!Object.ActiveSelf) return;
        RefreshContentFitter(Object);
        foreach (var child in Object.Children) RefreshContentFitter(child);
    }

    public static void RefreshContentFitter(SceneObject element) => element.LayoutRebuild();
}
