using SkiaSharp;

namespace Duzu;

/// <summary>A table that the player may change to.</summary>
public sealed record RoomInvitation(string RoomId, RuleType Rule, GameType Type, long BetAmount, string Address, string SslAddress,
    bool CanLowerBet = false);

/// <summary>What the lobby, invitations and friends ask of the match and its screens.</summary>
public interface IRoomSwitcher
{
    /// <summary>The match, which is <see cref="Duzu.Match.Current"/> for everybody else.</summary>
    Match? Match { get; }
    bool IsJoiningRoom();
    /// <summary>Whether the player is on the way to a room.</summary>
    bool IsJoiningRoom(string roomId);
    /// <summary>Whether the next start goes back into the interrupted game.</summary>
    bool ShouldJoinOldRoom { get; }
    /// <summary>Told when the way to a table has been given up.</summary>
    News TryRoomJoinMaxRetryReached { get; }
    /// <summary>The room of the game in progress; empty outside a game.</summary>
    string CurrentRoomId { get; }
    bool IsRematchGame { get; }
    bool IsTournamentRoom { get; }

    /// <summary>Joins any online table that fits.</summary>
    void TryRoomJoin(RuleType rule, GameType gameType, long betAmount, SKColor sideColor, RoomJoinFlow flowId);
    /// <returns>Whether it has gone out to the table.</returns>
    bool TrySendPacket(WsGameMessage message);
    void Disconnect(bool goToLobby);
    void CheckAndSwitchRooms(string roomId, string source, long betAmount, RuleType rule, GameType gameType, RoomJoinFlow flowId);
    /// <summary>Leads to another table; in the middle of a game the player is asked first.</summary>
    void ShowSwitchTablePopup(RoomInvitation invitation);
    /// <summary>
    /// Lets the player enter a code anew, as a private table couldn't be joined; with a message when nothing else tells them. The code stays when the
    /// server couldn't be asked about it.
    /// </summary>
    void OnPrivateTableError(bool firePopup, bool isUnanswered = false);
    void ShowInsufficientCoins(long betAmount, string context);
}
