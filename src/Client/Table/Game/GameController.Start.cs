using SkiaSharp;

namespace Duzu;

// The ways into a game.
public sealed partial class GameController
{
    /// <summary>For who started a join: it has been given up.</summary>
    public News TryRoomJoinMaxRetryReached { get; } = new();

    public bool IsJoiningRoom() => Start.IsJoining;
    /// <summary>The next start goes back into the interrupted game.</summary>
    public bool ShouldJoinOldRoom { get; set; }

    public RoomJoinFlow FlowId => Start.Values.flowId;
    /// <summary>What the last start has to do with a tournament.</summary>
    public TournamentGameMetaInfo GetTournamentGameMetaInfo() => Start.Values.TournamentMetaInfo;
    public bool isTournamentRoom() => GetTournamentGameMetaInfo().IsTournament;
    public bool HasDeclined => GetTournamentGameMetaInfo().IsJoinRejected;

    /// <summary>Joins an online table: that room, or any that fits.</summary>
    public void TryRoomJoin(RuleType ruleType, GameType gameType, long betAmount, SKColor sideColor, string roomId = "", string skipRoomId = "",
        TeamPartnerType partnerType = TeamPartnerType.NONE, RoomJoinFlow flowId = RoomJoinFlow.None, TournamentGameMetaInfo? tournamentGameMetaInfo = null)
    {
        LogReset(nameof(TryRoomJoin));
        Start.BeginOnline(new()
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
        Start.BeginOnline(new()
        {
            RuleType = ruleType, GameType = GameType.TYPE_PRIVATE, PrivateGameType = gameType, BetAmount = betAmount, ChallengePid = pid, flowId = flowId,
        }, sideColor);
    }

    /// <summary>A game on this device.</summary>
    /// <param name="noOfPlayers">People who share it.</param>
    /// <param name="noOfBots">Computer players beside them.</param>
    public void TryLocalRoomJoin(RuleType ruleType, GameType gameType, int noOfPlayers, int noOfBots, SKColor sideColor,
        IReadOnlyList<string>? playerNames = null)
    {
        LogReset(nameof(TryLocalRoomJoin));
        TWLogger.Log($"GameController::TryLocalRoomJoin noOfPlayers: {noOfPlayers} noOfBots: {noOfBots}");
        Start.BeginHere(new()
        {
            RuleType = ruleType, GameType = gameType, OfflineGame = true, NoOfPlayers = noOfPlayers, NoOfBots = noOfBots,
            PlayerNames = playerNames ?? [],
        }, sideColor);
    }

    private void LogReset(string why) => TWLogger.Log($"GameController::{why} game reset:{Game?.InstanceId}");
}
