namespace Duzu;

// What players have really looked at.
public sealed partial class BuyPopupnew
{
    /// <summary>So much of a section has to be on the page for so long before it counts.</summary>
    private const float SeenPart = .8f, SeenTime = 1.5f, SeenBeat = .5f;

    private readonly Dictionary<string, float> looked_ = [];

    /// <summary>Each section and each bundle once, until the game is closed.</summary>
    private void CountSeen()
    {
        if (wanted_.Length > 0) return;
        foreach (var (section, view) in besides_) Look(section, view, view.ActiveSelf);
        var (from, to, end) = (Page.View.Offset.Y, Page.View.Offset.Y + Page.View.Frame.Height, 0f);
        foreach (var section in lines_.Index().GroupBy(line => line.Item.Section, line => line.Index))
        {
            var start = end;
            end += section.Sum(line => Length(line) + Page.Spacing.Y);
            var length = end - start - Page.Spacing.Y;
            Look(section.Key, views_.GetValueOrDefault(section.Key), Math.Min(to, end - Page.Spacing.Y) - Math.Max(from, start) >= SeenPart * length);
        }
    }

    private void Look(StoreSection section, SceneObject? view, bool isSeen)
    {
        Look("section_visible", section.Name, isSeen);
        if (view?.GetComponent<BundleShelf>() is not { } shelf) return;
        // Whatever isn't in front any more begins anew.
        foreach (var pack in BundleShelf.Packs) Look("bundle_visible", pack.PackageId, isSeen && pack.PackageId == shelf.Current);
    }

    private void Look(string what, string name, bool isSeen)
    {
        looked_[name] = isSeen ? looked_.GetValueOrDefault(name) + SeenBeat : 0;
        if (looked_[name] >= SeenTime && StoreController.Instance.SeenSections.Add(name)) TW.StatsController.CountV2("purchase", 1, what, name);
    }
}
