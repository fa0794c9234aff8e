using Engine;

namespace Duzu;

/// <summary>Somebody in a race.</summary>
public sealed class PlayerRaceEventData
{
    public string Pid = "", Name = "";
    public int Avatar;
    /// <summary>Nobody is behind it.</summary>
    public bool isComputer;
    /// <summary>Never more than lead to the finish.</summary>
    public int CurrentPoints;
    /// <summary>From 1; who has come in keeps it.</summary>
    public int Rank;
    /// <summary>Each has one of their own, the same for all who look.</summary>
    public int seat;
}

/// <summary>How a race has ended for the player.</summary>
public sealed class RaceResult
{
    public string raceId = "";
    public int level, levels, target, rank;
    /// <summary>Empty for the last ones.</summary>
    public JSONNode reward = JSONNode.None;
    /// <summary>How all stood then, the first first.</summary>
    public PlayerRaceEventData[] racers = [];
    /// <summary>The event ended before somebody had come in.</summary>
    public bool isTimeOver;
    /// <summary>The player goes on to the next level.</summary>
    public bool hasLevelUp;
}

/// <summary>The race event, and how far the player has come in it. Times are milliseconds from now: clients' clocks may be wrong.</summary>
public sealed class RaceEventInfo
{
    /// <summary>Another one each time; empty when none runs.</summary>
    public string id = "";
    /// <summary>None for who hasn't played enough, active in a race, paused between two of them, and completed after the last level.</summary>
    public FeatureUserState state = FeatureUserState.USER_NONE;
    /// <summary>Games after which players take part.</summary>
    public int games;
    /// <summary>Until it ends or, when none runs, until the next one begins.</summary>
    public long changesIn;
    /// <summary>Where it leads: "hills" is a scene of the client's.</summary>
    public string scene = "";
    /// <summary>The present race, or the next one.</summary>
    public int level, levels, target;
    /// <summary>Points for a pawn that comes home, and for a win on top.</summary>
    public int home, win;
    /// <summary>For the first, the second and so on. Who comes in behind them gets nothing.</summary>
    public JSONNode[] rankRewards = [];

    /// <summary>The lobby shows the race by itself when somebody has come so much further since the player last looked.</summary>
    public int OpenPopupAfterDeltaProgress;
    /// <summary>The lobby invites to a race at every so manieth visit, until the player has seen it; 0 for never.</summary>
    public int OpenPromoPopupAfterGames;

    /// <summary>Empty between two races.</summary>
    public string raceId = "";
    /// <summary>The first first.</summary>
    public PlayerRaceEventData[] racers = [];
    /// <summary>Until a computer player comes further; 0 for never.</summary>
    public long movesIn;

    /// <summary>Waits until it's collected, or just seen.</summary>
    public RaceResult? result;

    public int HighestRewardRank => rankRewards.Length;
}

public sealed class RaceAnswer
{
    public RaceEventInfo race = new();
}

/// <summary>The player wants to race now.</summary>
public sealed class StartRace
{
    /// <summary>The event that they have seen.</summary>
    public string fid = "";
}

public sealed class CollectRaceReward
{
    public string raceId = "";
}

/// <summary>Somebody in the player's race has come, or has come further.</summary>
[RouterMessage("MMC", "RU")]
public sealed class RaceUpdatePacket
{
    public string raceId = "";
    public PlayerRaceEventData racer = new();
}
