namespace Duzu;

/// <summary>The player can't pay for what they want. Until there is a store, all that helps is a lower stake, or a game that costs nothing.</summary>
public sealed class ActionShowInsufficientFundsPopup : PopupAction
{
    private string currency_ = "", source_ = "";
    private long amount_;

    public static ActionShowInsufficientFundsPopup Create(string currency, long amount, bool watchAd, string source) =>
        new() { currency_ = currency, amount_ = amount, source_ = source };

    public override void Start()
    {
        var start = OnlineGameStartPopupResolver.GetPopupComponent() as OnlineStartPopUp;
        var canPlayLower = currency_ == ItemTypes.Coins && start?.HasAffordableBet() == true;
        var args = new Dictionary<string, string> { ["NUM"] = Utils.GetLocaleNumber(amount_) };
        if (canPlayLower) Show("COINS_MISSING_LOWER", "LOWER_STAKE_BUTTON", start!.SelectAffordableBet);
        else Show("COINS_MISSING", "PLAY_OFFLINE", ActionShowOnlineGamePopup.CreateOffline().RunAction);

        void Show(string body, string button, Action call) => ActionShowGenericPopup.Create("INSUF_COIN_TOKEN", body, call, primaryButtonText: button, showClose: true,
            trackingData: source_, bodyArgs: args).RunAction();
    }
}
