namespace Gallery;

/// <summary>
/// Finds panels that don't fit into the window, things that don't fit into their panel, whatever lies on something else, and buttons that
/// don't take each tap.
/// </summary>
public static class PanelRoom
{
    private const float Near = 2;

    /// <param name="view">What is looked at.</param>
    /// <param name="isWhole">Whether the view stands by itself: a part has no place of its own in the window.</param>
    public static IEnumerable<string> Faults(SceneObject view, bool isWhole) =>
        (!isWhole ? [] : view.GetComponentsInChildren<FoldingColumn>(false).SelectMany(panel => OfPanel(panel.Object)).Concat(Clashes.In(view)))
            .Concat(Faces.In(view, isWhole));

    private static IEnumerable<string> OfPanel(SceneObject panel)
    {
        // Some widgets are nothing but a panel.
        var (room, box) = ((panel.Parent ?? panel).Frame.WorldBounds, panel.Frame.WorldBounds);
        var unit = box.Height / panel.Frame.Height;
        foreach (var item in panel.Children.Where(c => c.ActiveSelf).Prepend(panel))
        {
            var place = item.Frame.WorldBounds;
            if ((place.Top - room.Top) / unit is var above and > Near) yield return $"{item.Name} stands {above:0} above the window";
            if ((room.Y - place.Y) / unit is var below and > Near) yield return $"{item.Name} stands {below:0} below the window";
            if (!item.Frame.IsFree && (box.Y - place.Y) / unit is var outside and > Near) yield return $"{item.Name} reaches {outside:0} out of the panel";
        }
    }
}
