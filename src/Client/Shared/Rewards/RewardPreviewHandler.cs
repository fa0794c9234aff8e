using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>Shows a kind of reward to players who tap it: one of the rows of the feature that knows the kind.</summary>
public sealed record RewardPreview(RewardType Type, Action<TokkaraPassReward> Show)
{
    /// <summary>
    /// Shows a reward with a button that leads to what brings it. Gets the reward, what the button does, and the token of its text. False when there is
    /// nothing to show.
    /// </summary>
    public Func<TokkaraPassReward, Action, string, bool>? Offer { get; init; }

    /// <summary>Whether a reward can be looked at. Some are unknown to this version of the game, or aren't on now: no arrow leads there.</summary>
    public Func<TokkaraPassReward, bool> CanShow { get; init; } = static _ => true;

    /// <summary>Makes a preview that explains a reward in words, as there is nothing to look at.</summary>
    public static RewardPreview Explain(RewardType type, string title, string text) => new(type, reward => RewardPreviewHandler.Tell(reward, title, text));
    public static RewardPreview ExplainPerk(RewardType type) => Explain(type, "PERK_TITLE", $"{type}_PERK");
}

/// <summary>Shows a closer look at rewards, wherever they are promised.</summary>
public static class RewardPreviewHandler
{
    private static readonly Dictionary<RewardType, RewardPreview> previews_ = FeatureList.Rows<RewardPreview>().ToDictionary(row => row.Type);
    /// <summary>The rewards beside the one that is looked at, for the popup that opens next.</summary>
    private static PreviewSequence? sequence_;

    /// <summary>The previews of things, and of what no feature explains by itself.</summary>
    internal static IEnumerable<RewardPreview> Own =>
    [
        .. new[] { RewardType.dice, RewardType.frame, RewardType.board, RewardType.pawn, RewardType.trail, RewardType.emojiPack }.Select(type =>
            new RewardPreview(type, ShowItem) { CanShow = reward => CardOf(reward) != null }),
        new(RewardType.fragments, ShowFragments)
        {
            CanShow = reward => reward.assetId?.Split('_') is not [_, _] || InventoryController.Instance.FindCard(reward.assetId) != null,
        },
        new(RewardType.counted, reward =>
        {
            if (CountedReward.Find(reward.assetId)?.Note is { } note) Tell(reward, note.Title, note.Text);
        })
        {
            CanShow = reward => CountedReward.Find(reward.assetId)?.Note != null,
        },
        RewardPreview.Explain(RewardType.voice_pack, "VOICE_CHAT", "VOICE_STORE_NOTE"),
        RewardPreview.ExplainPerk(RewardType.CHEST_QUEUE),
    ];

    internal static void Tell(TokkaraPassReward reward, string title, string text) => Tell(InfoOf(reward) with
    {
        overideTitleToken = title,
        descriptionToken = text,
    });

    internal static void Tell(AssetPreviewInfo info) => StoreAssetPreview.Show(preview =>
    {
        preview.SetAssetPreviewPopupFromInfo(info);
        preview.SetCloseButton();
        if (TakeSequence() is { } sequence)
            preview.SetExternalPagination(sequence.HasPrev, sequence.HasNext, () => sequence.Leave(-1, preview.PopupComponent),
                () => sequence.Leave(1, preview.PopupComponent));
    }, sequence_?.Tracking);

    /// <summary>What a preview shows of a reward. The caller adds the text that describes it.</summary>
    public static AssetPreviewInfo InfoOf(TokkaraPassReward reward)
    {
        var (look, name) = (RewardRendererHelper.GetRenderValues(reward), UserController.GetCurrentUser()?.Name ?? "");
        return new()
        {
            assetSprite = look.Art, amount = reward.type is RewardType.name_in_gold or RewardType.name_in_diamond ? "" : look.Text,
            overideTitleToken = look.Token,
            nameInGold = reward.type == RewardType.name_in_gold ? name : "", nameInDiamond = reward.type == RewardType.name_in_diamond ? name : "",
        };
    }

    private static void ShowFragments(TokkaraPassReward reward)
    {
        if (reward.assetId?.Split('_') is [var kind, var id])
            ActionShowAssetPreviewPopup.Create(InventoryController.GetTypeFromString(kind), id, TakeSequence()).RunAction();
        else Tell(reward, "FRAGMENTS_TITLE", "FRAGMENTS_TEXT");
    }

    /// <summary>Whether there is something to look at: money speaks for itself.</summary>
    public static bool HasPreview(TokkaraPassReward reward) =>
        previews_.GetValueOrDefault(reward.type)?.CanShow(reward) == true;

    /// <summary>Shows a reward; false when there is nothing to look at.</summary>
    /// <param name="reward">What is promised.</param>
    /// <param name="tracking">The names by which the popup is counted, in place of its own.</param>
    /// <param name="source">Where the player has found it.</param>
    public static bool TryShowPreview(TokkaraPassReward reward, TrackingData? tracking = null, string? source = null) =>
        TryShowPreviewSequence([reward], 0, tracking, source);

    /// <summary>Shows a reward with a button that leads to what brings it. False when its kind has no such preview.</summary>
    /// <param name="reward">What the player doesn't own yet.</param>
    /// <param name="getIt">Leads to what brings it.</param>
    /// <param name="from">The token of the name of what brings it.</param>
    public static bool TryShowOffer(TokkaraPassReward reward, Action getIt, string from) =>
        previews_.GetValueOrDefault(reward.type)?.Offer?.Invoke(reward, getIt, from) == true;

    /// <summary>Shows one of several rewards.</summary>
    /// <param name="previewEntries">Rewards beside one another: arrows lead from one to the next.</param>
    /// <param name="startIndex">What is looked at first.</param>
    /// <param name="tracking">The names by which the popup is counted, in place of its own.</param>
    /// <param name="source">Where the player has found them.</param>
    public static bool TryShowPreviewSequence(IReadOnlyList<TokkaraPassReward> previewEntries, int startIndex, TrackingData? tracking = null,
        string? source = null)
    {
        if (previewEntries.Count == 0 || previewEntries[Math.Clamp(startIndex, 0, previewEntries.Count - 1)] is var first && !HasPreview(first)) return false;
        SoundManager.Instance.PlayClickSound();
        var all = previewEntries.Where(HasPreview).ToList();
        ShowPreview(new(all, all.IndexOf(first)) { Tracking = tracking, Source = source }, first);
        return true;
    }

    internal static void ShowPreview(PreviewSequence sequence, TokkaraPassReward reward)
    {
        sequence_ = sequence;
        previews_[reward.type].Show(reward);
    }

    internal static PreviewSequence? TakeSequence()
    {
        var sequence = sequence_;
        sequence_ = null;
        return sequence;
    }

    /// <summary>The thing that a reward is; null for what can't be owned.</summary>
    public static InventoryCardInfo? CardOf(TokkaraPassReward reward)
    {
        // Rewards name packs of emojis by their number alone.
        static string Number(string id) => id.Split('_')[^1];
        return reward.IsAssetReward || reward.type == RewardType.trail
            ? InventoryController.Instance.GetOrders(InventoryController.GetTypeFromString($"{reward.type}"), isAsSold: true)
                .Find(card => Number(card.assetId) == Number(reward.GetId()))
            : null;
    }

    private static void ShowItem(TokkaraPassReward reward)
    {
        // Taken in any case: otherwise the arrows would be those of whatever is looked at next.
        var sequence = TakeSequence();
        if (CardOf(reward) is { } card) ActionShowAssetPreviewPopup.Create(card.type, card.assetId, sequence).RunAction();
    }
}
