namespace Duzu;

public sealed partial class GameController
{
    private bool userLeaveFlow;
    private bool suppressNextGameInterstitialOnce_;

    /// <summary>Games one after another since the lobby.</summary>
    public int NextGamePlayedCount { get; set; }

    /// <summary>The same can be played at another table: not a game with friends, nor a cup's match.</summary>
    public bool HasNextGame => Game is { TeamPartnerType: not TeamPartnerType.FRIENDS } game && !game.IsPrivate() && !Match.Last.IsTournamentRoom();

    /// <summary>Nothing comes between this game and the next one.</summary>
    public void SuppressNextGameInterstitialOnce() => suppressNextGameInterstitialOnce_ = true;

    /// <summary>"Next" on the result screen: the same game at another table.</summary>
    /// <returns>Whether it is under way.</returns>
    public bool OnNextGame()
    {
        if (Game == null) return false;
        TW.StatsController.CountV2("gameplay_visit", 1, "switchtable", "confirmed", "", $"{(int)Start.Values.GameType}", "1");
        return NextGameInternal(false);
    }

    /// <param name="userLeaveFlow">Asked for after leaving: the match is gone already.</param>
    public bool NextGameInternal(bool userLeaveFlow)
    {
        this.userLeaveFlow = userLeaveFlow;
        if (!Start.Values.OfflineGame && !CanPlayOn()) return false;
        ActionController.Instance.StopAllActions(true);
        var isSuppressed = suppressNextGameInterstitialOnce_;
        suppressNextGameInterstitialOnce_ = false;
        NextGamePlayedCount++;
        Log.Watch(Begin());
        return true;

        async Task Begin()
        {
            if (isSuppressed) CountDebug("next_game", "prestart", "no");
            else await BeforeNextGame();
            startNextGame();
        }
    }

    /// <summary>One after the other. However it goes, the next game begins.</summary>
    internal static async Task BeforeNextGame()
    {
        foreach (var feature in FeatureList.All)
        {
            try { await feature.BeforeNextGame(); }
            catch (Exception exception) { Log.Exception(exception); }
        }
    }

    /// <summary>Where the result offers coins, only who has won has them at the seat, too.</summary>
    private long MyCoins =>
        GetMyPlayer() is { } me
            && (ExperimentController.Variant(ExperimentNames.DUZU_RESULT_SCREEN_COIN_GRANT_IAP) <= 1 || Match.Last.FinalRank == 1)
            ? me.Coins
        : UserController.Instance.Purse.Owned.Coins;

    private bool CanPlayOn()
    {
        var start = Start.Values;
        if (UserController.GetCurrentUser() is not { } user) return false;
        if (!IsBetOpen(user.BetConfigs.GetValueOrDefault($"{(int)start.RuleType}_{(int)start.GameType}"), start.BetAmount))
            Tell("ERROR_POPUP_TITLE", "BET_CLOSED");
        else if (user.IsModeExpired(start.RuleType))
            Run(ActionShowGenericPopup.Create("BOLT_TOKEN", "BOLT_MODE_EXPIRE_POPUP_BODY", () => Disconnect(true, GameExitType.GAME_INTERNAL, ""),
                primaryButtonText: "LOBBY_TOKEN"));
        else if (MyCoins >= start.BetAmount) return true;
        else
        {
            CountDebug("player_coin", $"{GetMyPlayer()?.Coins ?? 0}", "user_coin", $"{user.Coins}", $"{start.BetAmount}");
            Run(EarlyPayerIapController.Instance.canShowIAP
                ? ActionShowNewIAPPopup.Create("", false, lacksCoins: true)
                : ActionShowInsufficientFundsPopup.Create(ItemTypes.Coins, start.BetAmount, true, "next game"));
        }
        return false;
    }

    private static bool IsBetOpen(BetConfiguration? bets, long bet)
    {
        var tier = bets?.BetAmount.IndexOf(bet) ?? -1;
        if (tier < 0 || bets!.StartTimer[tier] < 0 && bets.EndTimer[tier] < 0) return true;
        return bets.StartTimer[tier] < Utils.SecondsNow() && Utils.SecondsNow() < bets.EndTimer[tier];
    }

    internal static void Tell(string title, string message) =>
        Run(ActionShowGenericPopup.Create(title, message, primaryButtonText: "PRIVACY_OKAY", showClose: true, secondaryActionOnClose: true));

    private void startNextGame()
    {
        if (Game == null && !userLeaveFlow) return;
        CountDebug("next_game", "finalstart", Game == null ? "userLeave" : "");
        var (start, color) = (Start.Values, Start.NextColor);
        if (IsLocalModeGame())
        {
            // Who has gone to bed doesn't play again. The colour that the device's owner likes would give everybody another one.
            string[] names = [.. Game!.SeatedPlayers.OrderBy(player => getSeatIndex(player.Index)).Select(player => player.Name)];
            TryLocalRoomJoin(start.RuleType, start.GameType, names.Length, 0, Start.Color, names);
        }
        else if (start.OfflineGame) TryLocalRoomJoin(start.RuleType, start.GameType, start.NoOfPlayers, start.NoOfBots, color, start.PlayerNames);
        else TryRoomJoin(start.RuleType, start.GameType, start.BetAmount, color, "", Game?.RoomId ?? "", Game?.TeamPartnerType ?? start.TeamPartnerType);
    }
}
