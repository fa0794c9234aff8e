namespace Duzu;

/// <summary>A table that the player may change to.</summary>
public sealed record RoomInvitation(string RoomId, RuleType Rule, GameType Type, long BetAmount, string Address, string SslAddress, bool IsPrivateTable,
    bool CanLowerBet = false);

/// <summary>What invitations and interrupted games ask of the match and its screens.</summary>
public interface IRoomSwitcher
{
    /// <summary>The room of the game in progress; empty outside a game.</summary>
    string CurrentRoomId { get; }
    bool IsRematchGame { get; }
    bool IsTournamentRoom { get; }

    void CheckAndSwitchRooms(string roomId, string source, long betAmount, RuleType rule, GameType gameType, RoomJoinFlow flowId);
    /// <summary>In the middle of another game the player is asked first.</summary>
    void ShowSwitchTablePopup(RoomInvitation invitation);
    /// <summary>Resets the entry of a table's code; with the message when nothing else tells the player.</summary>
    void OnPrivateTableError(bool firePopup);
    void ShowInsufficientCoins(long betAmount);
}
