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

    private static void ShowItem(TokkaraPassReward reward)
    {
        var type = InventoryController.GetTypeFromString($"{reward.type}");
        // Rewards name packs of emojis by their number alone.
        if (InventoryController.Instance.GetOrders(type).Find(card => card.AssetId.Split('_')[^1] == reward.GetId().Split('_')[^1]) is { } card) ActionShowAssetPreviewPopup.Create(type, card.AssetId).RunAction();
    }
}
