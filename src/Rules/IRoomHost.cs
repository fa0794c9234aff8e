namespace Duzu;

/// <summary>What a room needs from the program that runs it. The device, the back end and tests each bring their own.</summary>
public interface IRoomHost
{
    long MillisecondsNow { get; }

    /// <summary>Runs the action later, on the thread that runs the room. Disposing the result cancels it.</summary>
    IDisposable After(long milliseconds, Action action);

    /// <summary>Counts what people do; null where nobody counts.</summary>
    IRoomStatistics? Statistics => null;

    Action<string>? Log => null;

    /// <summary>How a person has fared against the computer; null where rooms give no help.</summary>
    IComputerGameRecord? ComputerGames => null;
}

public interface IRoomStatistics
{
    /// <summary>Whether changes of teams are counted, to find out why games get stuck.</summary>
    bool CountsTeams => false;
    /// <summary>Whether players whose pawns weren't marked for a roll are counted, to find out why games get stuck.</summary>
    bool CountsHighlights => false;
    string DeviceId => "";
    void CountV2(string counter, int count, string kingdom, string phylum = "", string classs = "", string family = "", string genus = "");
}

/// <summary>How a person has fared against the computer, kept across games.</summary>
public interface IComputerGameRecord
{
    int BotGamesPlayed { get; }
    /// <summary>A count that goes up by one for each game won, and down by one for any other.</summary>
    int BotGamesWinStreak { get; set; }
}
