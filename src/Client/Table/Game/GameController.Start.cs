using SkiaSharp;

namespace Duzu;

// The ways into a game, on to the next one, and out.
public sealed partial class GameController
{
    /// <summary>Told when a join has been given up: no receipt could be had for it.</summary>
    public News TryRoomJoinMaxRetryReached { get; } = new();

    public bool IsJoiningRoom() => Start.IsJoining || Start.IsAsking;
    /// <summary>Whether the lobby leads back into an interrupted online game. Games on this device change nothing about it.</summary>
    public bool ShouldJoinOldRoom { get; set { if (!IsOffline()) field = value; } }

    public RoomJoinFlow FlowId => Start.Values.flowId;
    /// <summary>The tournament that the last started game belongs to, or an empty one.</summary>
    public TournamentGameMetaInfo GetTournamentGameMetaInfo() => Start.Values.TournamentMetaInfo;
    public bool isTournamentRoom() => GetTournamentGameMetaInfo().IsTournament;
    public bool HasDeclined => GetTournamentGameMetaInfo().IsJoinRejected;

    /// <summary>Joins an online table: a certain room, or any that fits.</summary>
    public void TryRoomJoin(RuleType ruleType, GameType gameType, long betAmount, SKColor sideColor, string roomId = "", string skipRoomId = "",
        TeamPartnerType partnerType = TeamPartnerType.NONE, RoomJoinFlow flowId = RoomJoinFlow.None, TournamentGameMetaInfo? tournamentGameMetaInfo = null)
    {
        LogReset(nameof(TryRoomJoin));
        Start.Begin(new()
        {
            RuleType = ruleType, GameType = gameType, BetAmount = betAmount, RoomId = roomId, SkipRoomId = skipRoomId,
            TeamPartnerType = partnerType, flowId = flowId,
            TournamentMetaInfo = tournamentGameMetaInfo ?? new(),
        }, sideColor);
    }

    /// <summary>Opens a private table.</summary>
    /// <param name="pid">A player to challenge; empty for none.</param>
    public void CreatePrivateRoom(RuleType ruleType, GameType gameType, long betAmount, SKColor sideColor, string pid = "",
        RoomJoinFlow flowId = RoomJoinFlow.None)
    {
        LogReset(nameof(CreatePrivateRoom));
        Start.Begin(new()
        {
            RuleType = ruleType, GameType = GameType.TYPE_PRIVATE, PrivateGameType = gameType, BetAmount = betAmount, ChallengePid = pid, flowId = flowId,
        }, sideColor);
    }

    /// <summary>Starts a game on this device.</summary>
    /// <param name="noOfPlayers">How many people share it.</param>
    /// <param name="noOfBots">How many computer players there are beside them.</param>
    public void TryLocalRoomJoin(RuleType ruleType, GameType gameType, int noOfPlayers, int noOfBots, SKColor sideColor,
        IReadOnlyList<string>? playerNames = null)
    {
        LogReset(nameof(TryLocalRoomJoin));
        TWLogger.Log($"GameController::TryLocalRoomJoin noOfPlayers: {noOfPlayers} noOfBots: {noOfBots}");
        Start.Begin(new()
        {
            RuleType = ruleType, GameType = gameType, OfflineGame = true, NoOfPlayers = noOfPlayers, NoOfBots = noOfBots,
            PlayerNames = playerNames ?? [],
        }, sideColor);
    }

    public void CheckAndSwitchRooms(string roomId, string source, long betAmount, RuleType rule, GameType gameType, RoomJoinFlow flowId)
    {
        // The way back into a game shows the same colours.
        var color = DuzuCache.LastTableColor.Split(' ') is [var table, var last] && table == roomId ? PawnSelectionController.ToColor(last)
            : PawnSelectionController.Instance.SelectedPawnColor;
        LogReset(nameof(CheckAndSwitchRooms));
        Start.Begin(new() { RuleType = rule, GameType = gameType, BetAmount = betAmount, RoomId = roomId, flowId = flowId }, color, leavesTable: true);
    }

    /// <summary>Starts the same game at another table, for "Next" on the result screen.</summary>
    /// <param name="begun">Called when the next game is on its way: the player may be asked something before.</param>
    /// <returns>False when the player can't have another game.</returns>
    public bool OnNextGame(Action? begun = null)
    {
        if (Game == null) return false;
        TW.StatsController.CountV2("gameplay_visit", 1, "switchtable", "confirmed", "", $"{(int)Start.Values.GameType}", "1");
        return NextGameInternal(false, begun);
    }

    /// <param name="userLeaveFlow">Whether the player has left already, and the match is gone.</param>
    /// <param name="begun">As in <see cref="OnNextGame"/>.</param>
    public bool NextGameInternal(bool userLeaveFlow, Action? begun = null) => (userLeaveFlow || Game != null) && Next.Begin(begun);

    /// <summary>The number of games one after another since the lobby.</summary>
    public int NextGamePlayedCount { get; set; }
    /// <summary>Lets nothing come between this game and the next one.</summary>
    public void SuppressNextGameInterstitialOnce() => Next.SuppressNextGameInterstitialOnce();
    /// <summary>Starts a game at any other table, when the player has paid nothing yet for this one.</summary>
    private void startNextGame() => Next.startNextGame();

    /// <summary>Asks the player whether to leave the game, and says what it costs them.</summary>
    /// <param name="leave">Leaves the game, for the lobby or for where else the player wants to go.</param>
    /// <param name="forTable">Whether the player leaves for another table.</param>
    /// <param name="confirm">Called in place of <paramref name="leave"/> after the plain question.</param>
    public void AskToLeave(Action leave, bool forTable = false, Action? confirm = null) => Exit.Ask(leave, forTable, confirm ?? leave);

    /// <summary>In a lesson, asks the player whether to leave it for what they would rather do; null in other games.</summary>
    public Action<ExitFromGameType>? LeaveLesson { get; set; }
    /// <summary>Whether a lesson still says what to tap.</summary>
    public Func<bool> IsLessonLeading { get; set; } = () => false;

    /// <summary>Leaves the game by the game scene's button.</summary>
    public void ManualUserLeaveGame(string surveyOptionId = "") => Exit.ManualUserLeaveGame(surveyOptionId);
    public void LeaveTable(bool goToLobby, string surveyOptionId = "") => Exit.LeaveTable(goToLobby, surveyOptionId);
    public void Disconnect(bool goToLobby, GameExitType exitType = GameExitType.GAME_INTERNAL, string surveyOptionId = "") =>
        DisconnectInternal(false, goToLobby, exitType, surveyOptionId);
    private void DisconnectInternal(bool forced, bool goToLobby, GameExitType exitType, string surveyOptionId = "") =>
        Exit.DisconnectInternal(forced, goToLobby, exitType, surveyOptionId);
    /// <summary>Ends the game here without a word to its table. Who has signed in on another device can go on with it there.</summary>
    public void RouterForceKick() => Exit.RouterForceKick();

    /// <summary>Whether the player is leaving: turns that still come are ignored.</summary>
    private bool quittingGame;

    public void QuittingGame(bool quitting)
    {
        quittingGame = quitting;
        StopWatchingBots();
    }

    /// <summary>Whether the player sees how the match goes on.</summary>
    public bool IsPresent => !quittingGame && SceneController.Instance.IsInGame();
    public bool GameJustEndedWithLeave() => Exit.GameJustEndedWithLeave();

    private void ProcessCloseConnectionAck(CloseConnectionAckPacket packet) => Exit.ProcessCloseConnectionAck(packet);
    private void ProcessForceKickPacket(ForceKickPacket packet) => Exit.ProcessForceKickPacket(packet);

    /// <summary>Goes back to where the player chooses what to play.</summary>
    internal void GoBack()
    {
        if (!StartScreen.IsShown && !TryShowFtueStartScreenAfterDisconnect()) GotoLobbyInternal();
    }

    private static bool TryShowFtueStartScreenAfterDisconnect()
    {
        if (!UserController.goToFtueStartScreen || StartScreen.Current == null || SceneController.Instance.IsInLobby()) return false;
        ActionReturnToStartScreen.Create(withFriends: false).RunAction();
        return true;
    }

    public void GotoLobbyInternal()
    {
        NextGamePlayedCount = 0;
        StopAllRoutines();
        if (!SceneController.Instance.IsInLobby()) ApplicationController.Instance.GoToLobby();
        else Run(ActionResetBetSelectPopup.Create());
    }

    private void LogReset(string why) => TWLogger.Log($"GameController::{why} game reset:{Game?.InstanceId}");
}
