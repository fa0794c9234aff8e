namespace Duzu;

/// <summary>What holds for all levels of a race event, in its configuration.</summary>
public sealed class RaceEventGameConfig
{
    /// <summary>What it's called there.</summary>
    public const string Key = "miniRaceGameConfig";

    /// <summary>The lobby shows the race by itself when somebody has come so much further since the player last looked.</summary>
    [Key("openPopupAfterDeltaProgress")] public int OpenPopupAfterDeltaProgress = int.MaxValue;
    /// <summary>The lobby invites to a race at every so manieth visit, until the player has seen it; 0 for never.</summary>
    [Key("openPromoPopupAfterGames")] public int OpenPromoPopupAfterGames;
    /// <summary>Points for a pawn that comes home, and for a win on top.</summary>
    public int home, win;
    public int levels;
}

/// <summary>Who is in a race.</summary>
public sealed class RacerDetails
{
    [Key("NM", "name")] public string Name = "";
    [Key("AV", "avatarId"), AsText] public int Avatar;
}

/// <summary>What is told of the others in a race.</summary>
public sealed class RaceFieldInfo
{
    /// <summary>By their ids; people are there, too.</summary>
    public Dictionary<string, RacerDetails> bots = [];
    /// <summary>When a computer player comes further, in seconds since 1970; 0 for never.</summary>
    public long movesAt;
}
