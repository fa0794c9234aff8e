/*
 * Connects the piggy bank to the rest of the client, while PiggyController does the work on the
 * pig's state. Login, receipt and purchase answers are handed on to it, and Rows declares the
 * configuration document, the settings switch and the lobby entries. OnBetChosen may announce the
 * mandatory rake. Show adds what the pig ate in a won game to the wallet and brings a cell for it
 * to the result.
 */
using System.Collections;

namespace Duzu;

public sealed class PiggyBankFeature : Feature
{
    private static PiggyController Piggy => PiggyController.Instance;

    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) Piggy.OnLogin(answer.user.Part<PiggyLogin>());
    }

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        if (Maps.Typed<TkPiggyContriMulResponse>(answer.dataNode["tkContriPiggyMul"]) is { } shares && UserController.GetCurrentUser() is { } player)
            player.TkPiggyContriMultipliers = shares;
    }

    public override void OnReceipt(ReceiptGetResponse receipt) => Piggy.OnReceipt(receipt.Part<PiggyReceipt>());
    public override void OnPurchase(PurchaseResult result) => Piggy.OnPiggyPurchaseResponse(result.Part<PiggyPurchase>());

    /// <summary>
    /// Rows builds this twice with opposite isHere conditions, so the pig stands either among the
    /// events or in the reward hub, not in both. The remaining time is in milliseconds, hence the
    /// division for SecondsLeft.
    /// </summary>
    private static LobbyEntry Entry(LobbyPlace place, Func<bool> isHere) => new()
    {
        Name = "piggy_bank", Place = place, KeptPlace = place == LobbyPlace.Event ? 3 : 0, FeatureSprite = "Art/piggy-bank",
        Face = () => Piggy.Art + (Piggy.IsPiggyFull() ? "-full" : ""),
        TitleText = "PIGGY_BANK_SETTINGS", Title = () => Piggy.NameToken, IsThere = () => isHere() && Piggy.IsPiggyFeaturePresent(),
        Amount = () => UserController.GetCurrentUser()!.PiggyWallet,
        SecondsLeft = () => PiggyController.ShouldShowPiggyLobbyIconWithResetTimer() && Piggy.GetPiggyTimerState == PiggyTimerState.ACTIVE
            ? Math.Max(0, Piggy.GetResetRemainingTime / 1000)
            : 0,
        CanShowRedDot = () => DuzuCache.EnableLobbyPiggyRedDot && Piggy.IsPiggyFull(),
        News = () => PiggyController.ShouldShowPiggyLobbyIconWithTab() && Piggy.EnableLobbyFullTxtAnim && Piggy.IsPiggyFull()
            ? new($"piggy_full_{Piggy.TimeWhenPiggyMaxedOut}", "PIGGY_IS_FULL")
            : null,
        WorksOffline = true, OnCardClick = () => Piggy.ShowPiggyBankPopup(),
    };

    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("PiggyConfiguration", "piggyConfigVersion", "tw:t:PiggyConfigVersion")
        {
            Document = "piggy_wallet_config", Version = "piggy_wallet_config_version",
            Take = levels => Piggy.LoadPiggyConfiguration(Records.Read<List<PiggyWalletConfig>>(levels)),
        },
        new SettingSwitch
        {
            Name = "piggy", Picture = () => Piggy.Art, Token = () => Piggy.NameToken,
            IsThere = () => Piggy.IsPiggyFeaturePresent() && !SceneController.Instance.IsInGame(),
            IsOn = () => DuzuCache.PiggyEnabled, Set = on => Piggy.OnPiggySettingsChanged(on, "settings"),
        },
        Entry(LobbyPlace.Event, () => !PiggyController.ShowPiggyInrewardHub()),
        Entry(LobbyPlace.RewardHub, PiggyController.ShowPiggyInrewardHub),
    ];

    /// <summary>Tells a player now and then that high bets put more into the piggy bank.</summary>
    public override void OnBetChosen(RuleType rule, long bet)
    {
        // A rule without an entry gives -1, so a missing or non-positive minimum ends here, as
        // does a missing user. With a minimum of 500, a bet of 499 returns and one of 500 goes on.
        if (UserController.GetCurrentUser()?.MinBetMandateRakeConfig.GetValueOrDefault($"{(int)rule}", -1) is not (> 0 and var from) || bet < from) return;
        if (!UserController.Instance.UserOnlineLoginComplete || !PiggyController.IsRakeMandatory || !DuzuCache.CanShowMandatoryRakePopUp) return;
        ActionController.Instance.RunActionInNextFrame(ActionShowMandatePiggyPopUp.Create());
        // This doesn't store false: the setter stamps the time and raises the count, which holds
        // the popup back for a day, and for good after the third showing.
        DuzuCache.CanShowMandatoryRakePopUp = false;
    }

    /// <summary>
    /// The result is null on every path, since the cell is handed over through game.Bring and
    /// leaves no routine to play.
    /// </summary>
    public override IEnumerator? Show(FinishedGame game)
    {
        // A contribution that the server left out counts as zero.
        var eaten = (game.Result.PiggyUserContribution ?? 0) + (game.Result.PiggyGameContribution ?? 0);
        if (game.MyRank != 1 || !Piggy.IsPiggyFeaturePresent()) return null;
        // Whoever has switched it off sees what they miss.
        if (eaten < 1)
        {
            // The cell with +0 needs a current game that is neither offline nor private. With the
            // pig switched on and nothing eaten, no cell appears.
            var isMissed = !DuzuCache.PiggyEnabled && GameController.Instance.Game is { IsOfflineGame: false } table && !table.IsPrivate();
            return isMissed ? HandlePiggy(game, 0) : null;
        }
        Piggy.IncrementPiggyWallet(eaten);
        return HandlePiggy(game, eaten);
    }

    private static IEnumerator? HandlePiggy(FinishedGame game, long eaten)
    {
        game.Bring(new(60, Piggy.Art, "+" + Utils.GetLocaleNumber(eaten), Piggy.NameToken)
        {
            View = "Widgets/ResultPiggy", Arrived = cell => cell.Shown.GetComponent<ResultPopupPiggyLayer>()!.ShowPiggy(game.Result, eaten),
        });
        return null;
    }
}
