/*
 * Takes the player from the current game to the next one with the same settings. OnNextGame checks
 * an online game with CanPlayOn, stops running actions, then calls startNextGame itself or hands
 * it to BetweenGames as the callback. The settings are read from tempCacheValues_, which must
 * still hold those of the last start.
 */
namespace Duzu;

public sealed partial class GameController
{
    /// <summary>Games one after another since the lobby.</summary>
    public int NextGamePlayedCount { get; private set; }

    /// <summary>Something to show between two games, such as an offer; it goes on by calling back. Nothing is shown without it.</summary>
    public Action<Action>? BetweenGames { get; set; }

    /// <summary>"Next" on the result screen: the same game at another table.</summary>
    /// <returns>Whether it is under way.</returns>
    public bool OnNextGame()
    {
        if (Game is not { } game) return false;
        TW.StatsController.CountV2("gameplay_visit", 1, "switchtable", "confirmed", "", $"{(int)tempCacheValues_.GameType}", "1");
        if (!game.IsOfflineGame && !CanPlayOn()) return false;
        NextGamePlayedCount++;
        ActionController.Instance.StopAllActions(true);
        // With BetweenGames set, the join waits for its callback, yet true is returned without
        // waiting for it.
        if (BetweenGames is { } show) show(startNextGame);
        else startNextGame();
        return true;
    }

    /// <summary>
    /// The tests run in order, and the first that fails shows its own message: closed bet, expired
    /// mode, too few coins. The coins at the table count before those of the user.
    /// </summary>
    private bool CanPlayOn()
    {
        var start = tempCacheValues_;
        if (UserController.GetCurrentUser() is not { } user) return false;
        if (!IsBetOpen(user.BetConfigs.GetValueOrDefault($"{(int)start.RuleType}_{(int)start.GameType}"), start.BetAmount))
            Tell("ERROR_POPUP_TITLE", "This Bet amount bucket is closed now. Please select any other bet amount", isToken: false);
        else if (user.IsModeExpired(start.RuleType))
            Run(ActionShowGenericPopup.Create("BOLT_TOKEN", "BOLT_MODE_EXPIRE_POPUP_BODY", () => Disconnect(true, GameExitType.GAME_INTERNAL, ""), primaryButtonText: "LOBBY_TOKEN"));
        else if ((GetMyPlayer()?.Coins ?? user.Coins) < start.BetAmount) ((IRoomSwitcher)this).ShowInsufficientCoins(start.BetAmount);
        else return true;
        return false;
    }

    /// <summary>
    /// A bet that isn't listed, or whose start and end are both negative, counts as open. Otherwise
    /// both limits are exclusive: with 100 and 200 it is open from second 101 to 199.
    /// </summary>
    private static bool IsBetOpen(BetConfiguration? bets, long bet)
    {
        var tier = bets?.BetAmount.IndexOf(bet) ?? -1;
        if (tier < 0 || bets!.StartTimer[tier] < 0 && bets.EndTimer[tier] < 0) return true;
        return bets.StartTimer[tier] < Utils.SecondsNow() && Utils.SecondsNow() < bets.EndTimer[tier];
    }

    private static void Tell(string title, string message, bool isToken = true) =>
        Run(ActionShowGenericPopup.Create(title, message, primaryButtonText: "PRIVACY_OKAY", showClose: true, secondaryActionOnClose: true, isToken: isToken));

    private void startNextGame()
    {
        // The table left behind is passed on for the online join only; it is empty without a game.
        var (start, color, table) = (tempCacheValues_, myColor_, Game?.RoomId ?? "");
        if (start.OfflineGame) TryLocalRoomJoin(start.RuleType, start.GameType, start.NoOfPlayers, start.NoOfBots, color, start.PlayerNames);
        else TryRoomJoin(start.RuleType, start.GameType, start.BetAmount, color, "", table, start.TeamPartnerType);
    }
}
