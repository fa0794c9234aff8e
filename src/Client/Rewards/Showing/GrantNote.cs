/*
 * Show looks up the item behind a reward and either describes it or fills a bar with the pieces
 * owned. It hides itself when there is no item or no text, and returns true only for a complete
 * set of pieces.
 */
namespace Duzu;

/// <summary>What is to be said of a thing that was won: what it's like, or how much of it is still missing.</summary>
public sealed class GrantNote : Component
{
    [Bound] private Label Description = null!, Pieces = null!;
    [Bound] private ProgressBar PiecesBar = null!;

    /// <summary>Whether the last piece has come with it.</summary>
    public bool Show(TokkaraPassReward reward)
    {
        // Pieces name their item as kind and id in one text: "dice_7" becomes "dice" and "7".
        // Without exactly two parts no item is looked up.
        var parts = reward is { type: TokkaraPassReward.RewardType.fragments, assetId: { } whole } ? whole.Split('_') : [$"{reward.type}", reward.GetId()];
        var item = parts is [var kind, var id] ? InventoryController.Instance.FindItem(kind, id) : null;
        var isPiece = reward.type == TokkaraPassReward.RewardType.fragments && item != null;
        var hasText = item != null && (isPiece || TWLanguageManager.Instance.ContainsToken(item.Title + "_INFO"));
        Object.SetActive(hasText);
        if (item == null || !hasText) return false;
        Object.MoveToFront();
        Description.Object.SetActive(!isPiece);
        PiecesBar.Object.SetActive(isPiece);
        if (!isPiece)
        {
            Description.UpdateTokenAndRefresh(item.Title + "_INFO");
            return false;
        }
        var now = InventoryController.Instance.FragmentProgress.GetValueOrDefault(parts[0])?.GetValueOrDefault(parts[1]) ?? reward.quantity;
        PiecesBar.Max = Math.Max(1, item.Price.amount);
        Pieces.Text = $"{now} / {item.Price.amount}";
        // The bar grows by what was just won: with 12 now and 5 won, it runs from 7 to 12.
        _ = Tween.Number((float)Math.Max(0, now - reward.quantity), now, .6f, value => PiecesBar.Value = value).Ease(Ease.OutQuad).Target(PiecesBar);
        return now >= item.Price.amount;
    }
}
