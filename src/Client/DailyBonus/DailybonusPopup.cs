using System.Numerics;

namespace Duzu;

/// <summary>Today's present. However it's closed, the player gets it.</summary>
public sealed class DailybonusPopup : PopupBase
{
    private const float StaysAfterFirst = .2f;

    [Bound] private Label RewardText = null!;
    [Bound] private Frame Bag = null!;
    [Bound] private SceneObject FlightLayer = null!;
    private long coins_;
    private bool isCollecting_;

    public void Initialize(long coins)
    {
        (coins_, isCollecting_) = (coins, false);
        RewardText.UpdateTokenAndRefresh("GOT_COINS", new Dictionary<string, string> { ["NUM"] = Utils.GetNewLocaleNumber(coins) });
        PopupComponent.SetHideCallBack(DailyBonusController.Instance.Collect);
        TW.StatsController.CountV2("dailybonus_popup", 1, "open");
    }

    private void OnCollectPressed()
    {
        if (isCollecting_) return;
        isCollecting_ = true;
        TW.StatsController.CountV2("button", 1, "dailybonus", "collect");
        if (coins_ > 0 && ActionController.Instance.GetLobbyComponentHolder()?.GetLobbyHudComponent() is { } purse) FlyTo(purse.GetCoinsPosition());
        else Hide();
    }

    private void FlyTo(Vector2 purse)
    {
        SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
        CoinFlight.Start(FlightLayer, "Art/coin", Bag.Position, purse, coins_, () =>
        {
            SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON);
            Schedule(Hide, StaysAfterFirst);
        });
    }
}

public sealed class ActionShowDailyBonusPopup : PopupAction
{
    public static ActionShowDailyBonusPopup Create() => new();

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.DAILY_BONUS_POPUP, popup =>
    {
        var isComing = PopupController.Instance.IsPopupActive(popup) || PopupController.Instance.IsQueuedForShow(POPUPS.DAILY_BONUS_POPUP);
        if (popup == null || isComing || !DailyBonusController.Instance.IseligibleForBonus) return;
        popup.GetComponent<DailybonusPopup>()!.Initialize(DailyBonusController.Instance.GetCoinsReward());
        PopupController.Instance.QueueForShow(popup, null, true);
    });
}
