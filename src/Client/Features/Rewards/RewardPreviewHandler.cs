using static Duzu.TokkaraPassReward;

namespace Duzu;

/// <summary>
/// A closer look at something that is promised, wherever it's promised. A feature that can show what it gives adds that in its folder:
/// <code>public static readonly bool Chests = Add(RewardType.chest, reward => ShowChest(reward.chestName));</code>
/// </summary>
public static partial class RewardPreviewHandler
{
    // Made by the first Add, whichever file it stands in.
    private static Dictionary<RewardType, Action<TokkaraPassReward>>? previews_;
    /// <summary>For the popup that opens next.</summary>
    private static PreviewSequence? sequence_;

    public static readonly bool Dice = Add(RewardType.dice, ShowItem);
    public static readonly bool Frames = Add(RewardType.frame, ShowItem);
    public static readonly bool Boards = Add(RewardType.board, ShowItem);
    public static readonly bool Pawns = Add(RewardType.pawn, ShowItem);
    public static readonly bool Trails = Add(RewardType.trail, ShowItem);
    public static readonly bool Emojis = Add(RewardType.emojiPack, ShowItem);

    public static readonly bool Fragments = Add(RewardType.fragments, ShowFragments);
    public static readonly bool SeasonPoints = Explain(RewardType.seasonPoints, "SEASON_PASS", "SEASON_POINTS_TEXT");
    public static readonly bool Voice = Explain(RewardType.voice_pack, "VOICE_CHAT", "VOICE_STORE_NOTE");
    public static readonly bool ChestSlot = ExplainPerk(RewardType.FIFTH_CHEST_SLOT);
    public static readonly bool ChestQueue = ExplainPerk(RewardType.CHEST_QUEUE);
    public static readonly bool PassDiscount = ExplainPerk(RewardType.GOLDPASS_DISCOUNT);
    public static readonly bool FreePowerUps = ExplainPerk(RewardType.FREE_POWERUP);

    private static bool ExplainPerk(RewardType kind) => Explain(kind, "PERK_TITLE", $"{kind}_PERK");

    private static bool Explain(RewardType kind, string title, string text) => Add(kind, reward => Tell(reward, title, text));

    /// <summary>What can't be looked at can be told of.</summary>
    private static void Tell(TokkaraPassReward reward, string title, string text) => SingleRewardPopup.Show(reward, new() { headertxt = title, rewardDesc = text });

    private static void ShowFragments(TokkaraPassReward reward)
    {
        if (reward.assetId?.Split('_') is [var kind, var id]) ActionShowAssetPreviewPopup.Create(InventoryController.GetTypeFromString(kind), id, TakeSequence()).RunAction();
        else Tell(reward, "FRAGMENTS_TITLE", "FRAGMENTS_TEXT");
    }

    private static bool Add(RewardType kind, Action<TokkaraPassReward> show) => (previews_ ??= []).TryAdd(kind, show);

    /// <summary>Money speaks for itself.</summary>
    public static bool HasPreview(TokkaraPassReward reward) => previews_!.ContainsKey(reward.type);

    /// <summary>False when there is nothing to look at.</summary>
    public static bool TryShowPreview(TokkaraPassReward reward) => TryShowPreviewSequence([reward], 0);

    /// <param name="previewEntries">Rewards beside one another: arrows lead from one to the next.</param>
    /// <param name="startIndex">What is looked at first.</param>
    public static bool TryShowPreviewSequence(IReadOnlyList<TokkaraPassReward> previewEntries, int startIndex)
    {
        if (previewEntries.Count == 0 || previewEntries[Math.Clamp(startIndex, 0, previewEntries.Count - 1)] is var first && !HasPreview(first)) return false;
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        var all = previewEntries.Where(HasPreview).ToList();
        Show(new(all, all.IndexOf(first)), first);
        return true;
    }

    internal static void Show(PreviewSequence sequence, TokkaraPassReward reward)
    {
        sequence_ = sequence;
        previews_![reward.type](reward);
    }

    internal static PreviewSequence? TakeSequence()
    {
        var sequence = sequence_;
        sequence_ = null;
        return sequence;
    }

    /// <summary>Null for what can't be owned.</summary>
    public static InventoryCardInfo? CardOf(TokkaraPassReward reward)
    {
        // Rewards name packs of emojis by their number alone.
        static string Number(string id) => id.Split('_')[^1];
        return reward.IsAssetReward || reward.type == RewardType.trail
            ? InventoryController.Instance.GetOrders(InventoryController.GetTypeFromString($"{reward.type}")).Find(card => Number(card.assetId) == Number(reward.GetId())) : null;
    }

    private static void ShowItem(TokkaraPassReward reward)
    {
        if (CardOf(reward) is { } card) ActionShowAssetPreviewPopup.Create(card.type, card.assetId, TakeSequence()).RunAction();
    }
}
