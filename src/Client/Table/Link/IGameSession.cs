namespace Duzu;

/// <summary>The match that a link serves, as far as the link must know it. The game controller is one.</summary>
public interface IGameSession
{
    /// <summary>Whether a match exists and its room is known.</summary>
    bool IsInitialized { get; }
    string InstanceId { get; }
    /// <summary>Whether the match is played on this device.</summary>
    bool IsOffline();
    /// <summary>Whether a lost line may be opened again; false while something on the screen must not be interrupted.</summary>
    bool ShouldReconnect();

    /// <summary>Milliseconds between the match's own checks for silence; 0 until the join answer.</summary>
    float HeartBeatInterval { get; }
    int OpponentMissedHeartBeat { get; }
    int SelfMissedHeartBeat { get; }
    /// <summary>The seat to which the server gave the turn last.</summary>
    int LastServerPacketIndex { get; }
    /// <summary>The player's own seat; -1 without one.</summary>
    int MyIndex { get; }

    GameServers Servers { get; }

    /// <summary>Whether nobody waits for the match any more.</summary>
    bool IsUnwanted => false;
    /// <summary>Whether the join only tells the table that the player doesn't come.</summary>
    bool HasDeclined { get; }
    /// <summary>Opens the start popup for a game without servers.</summary>
    void OfferOfflineGame();
    void Disconnect(bool goToLobby, GameExitType exitType, string surveyOptionId);
}
