using SkiaSharp;
using static Duzu.GameController;

namespace Duzu;

/// <summary>Starts the same game again at another table: it knows whether that can be had, and what comes before it.</summary>
public sealed class NextGame(GameController match)
{
    /// <summary>Whether there is a next game: not after one with friends, nor after a cup's match.</summary>
    public bool IsThere => match.Game is { TeamPartnerType: not TeamPartnerType.FRIENDS } game && !game.IsPrivate() && !Match.Last.IsTournamentRoom();

    /// <summary>Whether nothing comes between this game and the next one, once.</summary>
    private bool suppressNextGameInterstitialOnce_;

    internal void SuppressNextGameInterstitialOnce() => suppressNextGameInterstitialOnce_ = true;

    internal bool Begin(Action? begun)
    {
        if (!match.Start.Values.OfflineGame && !CanPlayOn()) return false;
        match.Start.Begin(Again, Color, before: async () =>
        {
            ActionController.Instance.StopAllActions(true);
            begun?.Invoke();
            match.NextGamePlayedCount++;
            var isSuppressed = suppressNextGameInterstitialOnce_;
            suppressNextGameInterstitialOnce_ = false;
            if (isSuppressed) CountDebug("next_game", "prestart", "no");
            else await FeatureList.InTurn(feature => feature.BeforeNextGame());
            CountDebug("next_game", "finalstart", match.Game == null ? "userLeave" : "");
        });
        return true;
    }

    internal void startNextGame() => match.Start.BeginAtOnce(Again, Color);

    /// <summary>The player's coins: as the seat has them, or as the purse has them when the player hasn't won and the result offered coins for money.</summary>
    private long MyCoins =>
        match.GetMyPlayer() is { } me
            && (ExperimentController.Variant(ExperimentNames.DUZU_RESULT_SCREEN_COIN_GRANT_IAP) <= 1 || Match.Last.FinalRank == 1)
            ? me.Coins
        : UserController.Instance.Purse.Owned.Coins;

    private bool CanPlayOn()
    {
        var start = match.Start.Values;
        if (UserController.GetCurrentUser() is not { } user) return false;
        if (!IsBetOpen(user.BetConfigs.GetValueOrDefault($"{(int)start.RuleType}_{(int)start.GameType}"), start.BetAmount))
            Tell("ERROR_POPUP_TITLE", "BET_CLOSED");
        else if (user.IsModeExpired(start.RuleType))
            ActionShowGenericPopup.Create("BOLT_TOKEN", "BOLT_MODE_EXPIRE_POPUP_BODY", () => match.Disconnect(true), primaryButtonText: "LOBBY_TOKEN")
                .RunAction();
        else if (MyCoins >= start.BetAmount) return true;
        else
        {
            CountDebug("player_coin", $"{match.GetMyPlayer()?.Coins ?? 0}", "user_coin", $"{user.Coins}", $"{start.BetAmount}");
            if (EarlyPayerIapController.Instance.canShowIAP) ActionShowNewIAPPopup.Create("", false, lacksCoins: true).RunAction();
            else ActionShowInsufficientFundsPopup.Create(ItemTypes.Coins, start.BetAmount, true, "next game").RunAction();
        }
        return false;
    }

    private static bool IsBetOpen(BetConfiguration? bets, long bet)
    {
        var tier = bets?.BetAmount.IndexOf(bet) ?? -1;
        if (tier < 0 || bets!.StartTimer[tier] < 0 && bets.EndTimer[tier] < 0) return true;
        return bets.StartTimer[tier] < Utils.SecondsNow() && Utils.SecondsNow() < bets.EndTimer[tier];
    }

    /// <summary>
    /// The colour for the next game. It stays when people share this device: the owner's favourite would change everybody else's colour, too.
    /// </summary>
    private SKColor Color => match.IsLocalModeGame() ? match.Start.Color : match.Start.NextColor;

    private GameStartValues Again
    {
        get
        {
            var last = match.Start.Values;
            if (!last.OfflineGame) return last with
            {
                RoomId = "",
                SkipRoomId = match.Game?.RoomId ?? "",
                TeamPartnerType = match.Game?.TeamPartnerType ?? last.TeamPartnerType,
                flowId = RoomJoinFlow.None,
                TournamentMetaInfo = new(),
            };
            if (!match.IsLocalModeGame()) return last;
            // Who has left doesn't play again.
            string[] names = [.. match.Game!.SeatedPlayers.OrderBy(player => match.getSeatIndex(player.Index)).Select(player => player.Name)];
            return last with { NoOfPlayers = names.Length, PlayerNames = names };
        }
    }
}
