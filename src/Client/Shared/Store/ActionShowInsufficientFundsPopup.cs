namespace Duzu;

/// <summary>
/// Helps a player who can't pay for what they want: by a pack, for coins by a clip, and for a table also by a lower stake or a game that costs nothing.
/// Newcomers have an offer of their own, when there is enough in it.
/// </summary>
public sealed class ActionShowInsufficientFundsPopup : PopupAction
{
    private string currencyType = "", context = "";
    private long triedAmount;
    private bool isBet_;

    /// <param name="currency">"coins" or "cash".</param>
    /// <param name="amount">The whole price.</param>
    /// <param name="isBet">Whether the price is a bet: there may be lower ones.</param>
    /// <param name="source">What the player wanted, for statistics.</param>
    public static ActionShowInsufficientFundsPopup Create(string currency, long amount, bool isBet, string source) =>
        new() { currencyType = currency, triedAmount = amount, isBet_ = isBet, context = source };

    public override void Start()
    {
        var missing = NewInsufficientFundsPopup.Missing(currencyType, triedAmount);
        if (currencyType == ItemTypes.Cash && EarlyPayerIapController.Instance.Offered(EppIapPack.Cash)
            .Exists(pack => EarlyPayerIapController.Instance.Holds(pack, missing)))
        {
            if (NewPlayerIapPopup.Create(popup => popup.ShowOutOfCurrency(currencyType, missing,
                SceneController.Instance.IsInGame() ? "in_game_out_of_cash" : context)) is { } packs)
                PopupController.Instance.ShowPopup(packs);
            return;
        }
        if (currencyType == ItemTypes.Cash && SceneController.Instance.IsInGame() && EarlyPayerIapController.Instance.canShowIAP)
        {
            ActionShowNewIAPPopup.Create("in_game_out_of_cash", ignoreFrequency: true).RunAction();
            return;
        }
        var recommends = ExperimentController.Variant(ExperimentNames.INSUFFICIENT_POPUP) > 1;
        if (PopupController.Instance.CreateAndGetPopup(recommends ? POPUPS.NEW_INSUFFICIENT_FUNDS_POPUP : POPUPS.INSUFFICIENT_FUNDS_POPUP) is not { } popup)
            return;
        // Clips bring coins, and not during a game.
        var watchAd = currencyType != ItemTypes.Cash && !SceneController.Instance.IsInGame()
            && AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.LOBBY_FREE_ADS);
        var (token, other) = OtherWay();
        if (recommends) popup.GetComponent<NewInsufficientFundsPopup>()!.Init(currencyType, triedAmount, watchAd, token, other, context);
        else popup.GetComponent<InsufficientFundsPopup>()!.Init(currencyType, watchAd, context);
        PopupController.Instance.ShowPopup(popup);
    }

    private (string Token, Action? Way) OtherWay()
    {
        // No other game can begin over one that runs.
        if (!isBet_ || Match.IsOn) return ("", null);
        return OnlineGameStartPopupResolver.GetPopupComponent() is { } start && start.HasAffordableBet()
            ? ("LOWER_STAKE_BUTTON", start.SelectAffordableBet)
            : ("PLAY_OFFLINE", ActionShowOnlineGamePopup.CreateOffline().RunAction);
    }
}
