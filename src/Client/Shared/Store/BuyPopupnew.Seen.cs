/*
 * Measures how long sections and bundles stay in sight, and reports each name once it has been
 * seen long enough. While the store is open, TrackSectionVisibility runs every Beat, works out
 * from the page's offset what is in view, and passes that to the Track methods. They add up time
 * in visibleTime_, which is emptied when the popup closes, while StoreController.statsent
 * remembers what has been reported.
 */
namespace Duzu;

// What players have really looked at.
public sealed partial class BuyPopupnew
{
    /// <summary>Seconds that something has to stay in sight before it counts, and between two looks.</summary>
    private const float VisibleTime = 1.5f, Beat = .5f;

    private readonly Dictionary<string, float> visibleTime_ = [];

    /// <summary>Counts the packs that are sold for money, and how their prices came about.</summary>
    private static void CountPacks()
    {
        var (store, small) = (StoreController.Instance, StarterLadderPackController.Instance);
        static string Flag(System.Collections.ICollection packs) => packs.Count > 0 ? "1" : "0";
        // The order is starter coins, starter cash, ladder coins, ladder cash: "1_0_0_1" means
        // starter packs for coins and ladder packs for cash.
        var shown = from type in new[] { StarterLadderPackType.Starter, StarterLadderPackType.Ladder }
                    from flag in new[] { Flag(small.GetVisibleELPCoinPacks(type)), Flag(small.GetVisibleELPCashPacks(type)) } select flag;
        TW.StatsController.CountV2("button_state", 1, "elp_visibility", string.Join('_', shown));
        foreach (var pack in store.Coins.Concat(store.Cash))
        {
            TW.StatsController.CountV2("purchase", 1, "pack_price_before_fetch", pack.id, BundleController.PriceOf("", pack.Prices));
            TW.StatsController.CountV2("purchase", 1, "pack_price_after_fetch", pack.id, BundleController.PriceOf(pack.id, pack.Prices));
            if (pack.id is "gems_pack_60_v2" or "gems_pack_700") TW.StatsController.CountV2("purchase", 1, "pack_visible", pack.id);
            if (pack.bonus > 0) TW.StatsController.CountV2("purchase", 1, "bonus_percent", pack.id, pack.currency);
        }
    }

    /// <summary>Counts each section and each bundle once, until the game is closed.</summary>
    private void TrackSectionVisibility()
    {
        // Search results aren't counted. Times already gathered stand still meanwhile.
        if (wanted_.Length > 0) return;
        foreach (var (section, view) in besides_) Track(section, view, view.ActiveSelf);
        var end = 0f;
        foreach (var section in _contentList.Index().GroupBy(line => line.Item.Section, line => line.Index))
        {
            var start = end;
            // Each line brings the spacing after it, so the next section starts in the right
            // place; the last spacing is taken off again for the section's own end.
            end += section.Sum(line => Length(line) + Page.Spacing.Y);
            Track(section.Key, views_.GetValueOrDefault(section.Key), IsEightyPercentVisible(start, end - Page.Spacing.Y));
        }
    }

    private bool IsEightyPercentVisible(float start, float end)
    {
        const float part = .8f;
        var (from, to) = (Page.View.Offset.Y, Page.View.Offset.Y + Page.View.Frame.Height);
        // A section from 0 to 500 needs 400 in view: scrolled to 50 it has 450 and counts,
        // scrolled to 150 it has 350 and doesn't. Outside the view the overlap is negative.
        return Math.Min(to, end) - Math.Max(from, start) >= part * (end - start);
    }

    private void Track(StoreSection section, SceneObject? view, bool isVisible)
    {
        // Has to come before the time is raised below: 0 means that the section has only just come
        // into view.
        if (isVisible && visibleTime_.GetValueOrDefault(section.CountedAs) == 0) view?.GetComponent<CashTreasureTrailContainer>()?.AutoShowFinalRewards();
        Track("section_visible", section.CountedAs, isVisible);
        if (view?.GetComponent<BundleShelf>() is not { } shelf
            || ExperimentController.Variant(ExperimentNames.DUZU_BUNDLE_VISIBLE_STAT) != 2)
            return;
        // Whatever isn't in front any more begins anew.
        foreach (var pack in BundleShelf.Packs) Track("bundle_visible", pack.BundleId, isVisible && pack.PackageId == shelf.Current);
    }

    private void Track(string what, string name, bool isVisible)
    {
        // One look out of sight sets the time back to 0, so it takes three looks in a row to reach
        // 1.5 seconds.
        visibleTime_[name] = isVisible ? visibleTime_.GetValueOrDefault(name) + Beat : 0;
        if (visibleTime_[name] >= VisibleTime && StoreController.statsent.Add(name)) TW.StatsController.CountV2("purchase", 1, what, name);
    }
}
