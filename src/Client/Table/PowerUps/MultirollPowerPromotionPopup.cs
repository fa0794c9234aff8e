namespace Duzu;

/// <summary>Tells of the two dice to choose from, and leads to a game with them.</summary>
public sealed class MultirollPowerPromotionPopup : PopupBase
{
    private void OnBtnClick()
    {
        TW.StatsController.CountV2("button", 1, "MultirollPowerPromotionPopup", "Go");
        SoundManager.Instance.PlayClickSound();
        ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction();
        Hide();
    }
}

/// <summary>Shows the promotion in the lobby a few times, until the player has rolled one of the two dice.</summary>
public sealed class MultirollPowerPromotionAutoShow : ILobbyAutoShow
{
    private const int Most = 3;

    public int GetPopUpId() => POPUPS.MULTIROLL_PROMO_POPUP;
    public int GetPriority() => (int)QueueShowPriority.HIGH;
    public bool CanShow() => MultiRollController.CanShowPromo() && !DuzuCache.IsMultiRollUsed && DuzuCache.MultirollPromoShownCount < Most;

    public void OnShowComplete(bool shown)
    {
        if (MultiRollController.CanShowPromo()) DuzuCache.MultirollPromoShownCount++;
    }
}

public static partial class POPUPS
{
    public static readonly int MULTIROLL_PROMO_POPUP = Add("Popups/Lobby/MultiRollPromo");
}

public static partial class DuzuCache
{
    public static int MultirollPromoShownCount { get => multiRollPromos_.Value; set => multiRollPromos_.Value = value; }
    private static readonly CacheValue<int> multiRollPromos_ = Number(PerPlayer(CacheKeys.MULTIROLL_PROMO_SHOWN_COUNT));
}
