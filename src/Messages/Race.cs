namespace Duzu;

/// <summary>What holds for all levels of a race event, in its configuration.</summary>
public sealed class RaceEventGameConfig
{
    /// <summary>The name of these settings in the event's configuration.</summary>
    public const string Key = "miniRaceGameConfig";

    /// <summary>How much further somebody has to come until the lobby shows the race by itself.</summary>
    [Key("openPopupAfterDeltaProgress")] public int OpenPopupAfterDeltaProgress = int.MaxValue;
    /// <summary>The lobby invites to a race at each visit whose number is a multiple of this, until the player has seen it; 0 for never.</summary>
    [Key("openPromoPopupAfterGames")] public int OpenPromoPopupAfterGames;
    /// <summary>Points for a pawn that comes home, and for a win on top.</summary>
    public int home, win;
    public int levels;
}

/// <summary>The name and the picture of a racer.</summary>
public sealed class RacerDetails
{
    [Key("NM", "name")] public string Name = "";
    [Key("AV", "avatarId"), AsText] public int Avatar;
}

/// <summary>What is told of the others in a race.</summary>
public sealed class RaceFieldInfo
{
    /// <summary>All racers by their ids, people as well as computer players.</summary>
    public Dictionary<string, RacerDetails> bots = [];
    /// <summary>When a computer player comes further, in seconds since 1970; 0 for never.</summary>
    public long movesAt;
}
