/*
 * Shows the day's coins, cash and experience and lets them fly to the player's balance. The action
 * at the end creates the popup, hands it the arrival through InitChildren and only then shows it,
 * since OnPopupEnable draws from those fields. The popup owns the arrival, which holds the money
 * back from the purse's display, until Collect takes it or OnPopupDisable disposes it. Doubling
 * redraws the same popup with twice the amounts.
 */
namespace Duzu;

/// <summary>Shows the day's reward, and offers it once more for a clip. The player has the reward however the popup is closed.</summary>
public sealed class DBProgressiveRewardPopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>The places that the rewards take, by the number of rewards.</summary>
    private static readonly int[][] places_ = [[], [2], [1, 3], [0, 4, 5]];
    /// <summary>
    /// Indexed like places_ by the number of rewards: a single one is drawn at 1.5, two at 1.25.
    /// </summary>
    private static readonly float[] sizes_ = [1, 1.5f, 1.25f, 1];

    [Bound] private Frame[] PlaceNode = [];
    [Bound] private Frame CoinLayer = null!, CashLayer = null!, XpLayer = null!;
    [Bound] private Label CoinAmountLabel = null!, CashAmountLabel = null!, XpAmountLabel = null!, Header = null!;
    [Bound] private Button OkayButton = null!, DoubleupButton = null!;
    private Purse.Arrival? arrival_;
    private Money amount_;
    private bool isDoubled_;

    private static DailyBonusController Bonus => DailyBonusController.Instance;
    private string Step => isDoubled_ ? "step3" : "step2";

    public void InitChildren(Purse.Arrival arrival) =>
        (arrival_, amount_, isDoubled_) =
            (arrival, new(Bonus.GetCoinsReward(), Bonus.GetCashReward(), Bonus.GetXpReward()),
                Bonus.ProgressiveDbData.IsDoubled(Bonus.ProgressiveDbData.CurrentDay));

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "DailyBonusPopUp", "show", "", Step);
        // OnOkayPressed turns both off, so they are turned on again for each showing.
        OkayButton.Interactable = DoubleupButton.Interactable = true;
        PlaceRewards();
    }

    private void PlaceRewards()
    {
        var times = isDoubled_ ? 2 : 1;
        (Frame Layer, Label Label, long Amount)[] all =
        [
            (CoinLayer, CoinAmountLabel, amount_.Coins), (XpLayer, XpAmountLabel, amount_.Xp), (CashLayer, CashAmountLabel, amount_.Cash),
        ];
        foreach (var (layer, _, amount) in all) layer.Object.SetActive(amount > 0);
        var shown = all.Where(one => one.Amount > 0).ToArray();
        // Coins stand last where there is no cash.
        if (amount_.Cash == 0) Array.Reverse(shown);
        // With 100 coins, 20 experience and no cash, the reversed order puts experience at place 1
        // and coins at place 3. With coins and cash, coins take place 1 and cash place 3.
        foreach (var (i, (layer, label, amount)) in shown.Index())
        {
            label.Text = Utils.GetLocaleNumber(times * amount);
            layer.AnchoredPosition = PlaceNode[places_[shown.Length][i]].AnchoredPosition;
            layer.Scale = new(sizes_[shown.Length]);
        }
        Header.UpdateTokenAndRefresh(isDoubled_ ? "DOUBLE_REWARD_TOKEN" : "DAILY_BONUS_REWARD_TOKEN");
        DoubleupButton.Object.SetActive(!isDoubled_ && Bonus.CanDouble);
    }

    private async Task OnOkayPressed()
    {
        TW.StatsController.CountV2("button", 1, "DailyBonusPopUp", "collect", "", Step);
        OkayButton.Interactable = DoubleupButton.Interactable = false;
        await Collect();
        // The popup may have been closed while the rewards were flying.
        if (IsRunning) Hide();
    }

    private async Task Collect()
    {
        using var arrival = arrival_;
        // Clearing the field hands ownership to the local, so closing the popup during the flight
        // doesn't dispose the arrival early. A second call finds null and does nothing.
        arrival_ = null;
        if (arrival == null) return;
        (Frame Layer, Money Amount)[] all = [(CoinLayer, new(amount_.Coins, 0, 0)), (CashLayer, new(0, amount_.Cash, 0)), (XpLayer, new(0, 0, amount_.Xp))];
        await ActionFlyRewardToHud.Create(arrival, PopupComponent, [.. all.SelectMany(one => FlyingReward.Of(one.Amount, one.Layer))]).Fly();
    }

    private void OnDoubleUpPressed(Button button) => Bonus.DoubleUpReward(button, PlaceNode[2], () =>
    {
        // The clip may end after the popup has closed; there is nothing to redraw then.
        if (!IsRunning) return;
        // Step depends on isDoubled_, so this must come before the change: hide is counted as
        // step2 and the show after it as step3.
        TW.StatsController.CountV2("popup", 1, "DailyBonusPopUp", "hide", "", Step);
        isDoubled_ = true;
        TW.StatsController.CountV2("popup", 1, "DailyBonusPopUp", "show", "", Step);
        PlaceRewards();
    });

    public void OnPopupDisable()
    {
        TW.StatsController.CountV2("popup", 1, "DailyBonusPopUp", "hide", "", Step);
        // Releases the money when the popup closes without a collection; after Collect the field
        // is already null.
        arrival_?.Dispose();
        arrival_ = null;
    }
}

public sealed class ActionShowDBProgressiveRewardPopup : PopupAction
{
    private Purse.Arrival arrival_ = null!;

    /// <param name="arrival">What the player gets, and hasn't seen yet.</param>
    public static ActionShowDBProgressiveRewardPopup Create(Purse.Arrival arrival) => new() { arrival_ = arrival };

    public override void Start()
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.DAILY_BONUS_PROGRESSIVE_REWARD_POPUP) is not { } popup)
        {
            // Without a popup nobody else would dispose the arrival, and its money would stay held
            // back.
            arrival_.Dispose();
            return;
        }
        popup.GetComponent<DBProgressiveRewardPopup>()!.InitChildren(arrival_);
        PopupController.Instance.ShowPopup(popup);
    }
}
