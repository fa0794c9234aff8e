namespace Duzu;

/// <summary>What is in a bundle for this player: the server resolves what the configuration leaves open.</summary>
public static class BundleRewards
{
    /// <summary>What the server says a reference stands for; the reference itself when it says nothing that can be shown.</summary>
    public static BundleItem ResolveRewardRef(this BundleItem reference, TokkaraPassReward? reward)
    {
        if (reward == null || !reward.TryConvert(out var item)) return reference;
        item.isItemAnimated = reference.isItemAnimated || reward.IsAssetReward;
        item.shouldShowBuyPrice = reference.shouldShowBuyPrice;
        item.SetSelectionIdentity(reference.SelectionType, reference.SelectionId);
        return item;
    }

    /// <param name="pack">The bundle, whose items are built anew.</param>
    /// <param name="meta">How it stands for the player.</param>
    /// <param name="mergeMetaRewardsIntoItems">False for presents, which are shown apart.</param>
    public static void ApplyMeta(this BundlePackData pack, BundlePackMetaData meta, bool mergeMetaRewardsIntoItems)
    {
        pack.Items = BuildItems(pack, meta, mergeMetaRewardsIntoItems);
        if (!mergeMetaRewardsIntoItems) pack.Rewards = meta.Rewards ?? [];
        if (pack.SelectableItems is { } selection) ApplyMeta(selection, meta.SelectableRewardRefValues);
    }

    public static List<BundleItem> BuildItems(this BundlePackData pack, BundlePackMetaData meta, bool mergeMetaRewardsIntoItems)
    {
        // One for each item, or they can't be told apart.
        var references = meta.RewardRefValues is { } values && values.Count == pack.configItems_.Count ? values : null;
        var (items, sums) = (new List<BundleItem>(), new List<BundleItem>());
        foreach (var (i, item) in pack.configItems_.Index())
        {
            if (!item.IsReference)
            {
                items.Add(item);
                continue;
            }
            var resolved = item.ResolveRewardRef(ValueAt(references, i));
            (resolved.IsMergable() ? sums : items).Add(resolved);
        }
        if (mergeMetaRewardsIntoItems)
            foreach (var reward in meta.Rewards ?? [])
                if (TokkaraPassReward.Read(reward).TryConvert(out var item)) AddOrMerge(items, item);
        foreach (var item in sums) AddOrMerge(items, item);
        return items;
    }

    private static TokkaraPassReward? ValueAt(List<JSONNode>? values, int place) =>
        values?[place] is { IsObject: true } value ? TokkaraPassReward.Read(value) : null;

    private static void AddOrMerge(List<BundleItem> items, BundleItem item)
    {
        var same = item.IsMergable() ? items.FindIndex(other => other.Type == item.Type) : -1;
        if (same < 0) items.Add(item);
        else items[same] = items[same].MergedWith(item);
    }

    public static void ApplyMeta(this BundleItemSelection selection, List<JSONNode>? rewardRefValues)
    {
        (selection.Options, selection.hasUnresolvedRewardRef_) = ([.. selection.configOptions_], false);
        if (selection.rewardIds_?.Where(id => id.Length > 0).ToArray() is not { Length: > 0 } ids) return;
        if (selection.hasUnresolvedRewardRef_ = rewardRefValues?.Count != ids.Length) return;
        foreach (var (i, id) in ids.Index())
            if (ValueAt(rewardRefValues, i) is { } reward && reward.TryConvert(out var item))
            {
                item.SetSelectionIdentity("rewardRef", id);
                selection.Options.Add(item);
            }
            else selection.hasUnresolvedRewardRef_ = true;
    }

    /// <summary>The first of an item's things that the player doesn't have; null when they have all.</summary>
    public static BundleItem? ResolveBundleItemForDisplay(this BundleItem item) =>
        item.FallbackItems is not { Count: > 0 } ? item : item.Candidates.FirstOrDefault(candidate => !IsOwned(candidate));

    internal static bool IsOwned(this BundleItem item) =>
        InventoryController.Instance.IsInventoryIdOwned(item.Type, InventoryController.GetSanitizedId(item.Type, item.GetId()));

    /// <summary>The items as rewards, without things that the player has already.</summary>
    public static List<TokkaraPassReward> Shown(this IEnumerable<BundleItem> items) =>
        [.. items.Select(item => item.ResolveBundleItemForDisplay()).OfType<BundleItem>().Select(TokkaraPassReward.Of)
            .Where(reward => reward.type != TokkaraPassReward.RewardType.none)];
}
