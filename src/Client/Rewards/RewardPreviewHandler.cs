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

    public static readonly bool Dice = Add(RewardType.dice, ShowItem);
    public static readonly bool Frames = Add(RewardType.frame, ShowItem);
    public static readonly bool Boards = Add(RewardType.board, ShowItem);
    public static readonly bool Pawns = Add(RewardType.pawn, ShowItem);
    public static readonly bool Trails = Add(RewardType.trail, ShowItem);
    public static readonly bool Emojis = Add(RewardType.emojiPack, ShowItem);

    private static bool Add(RewardType kind, Action<TokkaraPassReward> show) => (previews_ ??= []).TryAdd(kind, show);

    /// <summary>Money speaks for itself.</summary>
    public static bool HasPreview(TokkaraPassReward reward) => previews_!.ContainsKey(reward.type);

    public static bool TryShowPreview(TokkaraPassReward reward)
    {
        if (!previews_!.TryGetValue(reward.type, out var show)) return false;
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        show(reward);
        return true;
    }

    /// <summary>Null for what can't be owned.</summary>
    public static InventoryCardInfo? CardOf(TokkaraPassReward reward)
    {
        // Rewards name packs of emojis by their number alone.
        static string Number(string id) => id.Split('_')[^1];
        return reward.IsAssetReward || reward.type == RewardType.trail
            ? InventoryController.Instance.GetOrders(InventoryController.GetTypeFromString($"{reward.type}")).Find(card => Number(card.AssetId) == Number(reward.GetId())) : null;
    }

    private static void ShowItem(TokkaraPassReward reward)
    {
        if (CardOf(reward) is { } card) ActionShowAssetPreviewPopup.Create(card.Type, card.AssetId).RunAction();
    }
}
