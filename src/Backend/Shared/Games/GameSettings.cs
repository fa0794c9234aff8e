namespace Duzu.Backend.Games;

/// <summary>How tables are run: Content/games.json. Times are milliseconds.</summary>
public sealed class GameSettings
{
    /// <summary>How long a table waits for people before the computer takes the empty seats.</summary>
    public required long WaitForPeople;
    public required long WaitBetweenComputerPlayers;
    public required long Countdown;
    /// <summary>How much longer a turn lasts than players are shown, for the way through the network.</summary>
    public required long TurnGrace;
    public required long KeepAfterEnd;
    public required long RematchTime;
    /// <summary>Whether players' devices know their next plain roll, and show it at once.</summary>
    public required bool AnnouncesDice;
    /// <summary>Seconds of silence after which a device connects to its table anew, when it has made a move, or when another player's time is up.</summary>
    public required float LongestSilence;
    /// <summary>How often a device looks whether its line still lives.</summary>
    public required long Heartbeat;
    /// <summary>How long a player is asked whether to go on when the computer has taken the partner's place.</summary>
    public required long AskPartner;
    /// <summary>Experience for each capture and each pawn at home, and once for a game played to its end.</summary>
    public required long PawnXp;
    public required long LevelUpCoins;
    /// <summary>The prizes of the second, third ... by game type, as multiples of the bet.</summary>
    public required Dictionary<int, List<double>> FurtherPrizes;
    /// <summary>The most letters that a line of chat can have.</summary>
    public required int LongestChat;
    /// <summary>The price of each gift, by its id.</summary>
    public required Dictionary<string, ItemPrice> Gifts;
    public required List<string> ComputerNames;
    /// <summary>What clients are told of emojis that everybody has, offered when a moment calls for one.</summary>
    public required JSONNode QuickSuggest;
}

/// <summary>A kind of table, as players look for it.</summary>
/// <param name="Mode">The type of game that is played, with its seats and teams; at a private table its host chose it.</param>
/// <param name="WithFriend">Whether two friends play as partners, of whom one comes by code. The computer plays against them.</param>
/// <param name="IsTutorial">Whether a new player learns the game there, alone with the computer.</param>
/// <param name="Match">The tournament's match: only its two players sit there.</param>
/// <param name="Prize">The winner's prize, as the player has read it.</param>
/// <param name="SecondPrize">The prize for second place, where players are told it beforehand.</param>
public sealed record TableKind(RuleType Rule, GameType Type, GameType Mode, long Bet, bool WithFriend = false, bool IsTutorial = false,
    TableMatch? Match = null, double Prize = 0, double? SecondPrize = null)
{
    public bool HasCode => IsPrivate || WithFriend;
    public bool IsPrivate => Type == GameType.TYPE_PRIVATE;
    public int Seats => GameTypeConfiguration.Packed.Modes[Mode].NumberOfPlayers;
    public int FewestPlayers => GameTypeConfiguration.Packed.Modes[Mode].MinPlayers;
    /// <summary>The fewest players with whom the game begins: the computer takes the seats that are missing.</summary>
    public int FewestSeats => IsPrivate && Mode != GameType.TYPE_2v2 ? FewestPlayers : Seats;
    public int Winners => GameTypeConfiguration.Packed.Modes[Mode].WinnerCount;
}

/// <summary>A tournament's match as its table knows it.</summary>
/// <param name="Computer">The name of the opponent, when the computer was drawn; empty when it's a person.</param>
/// <param name="Face">The face of the opponent, when the computer was drawn; 0 when it's a person.</param>
/// <param name="Until">When players can come no more, in milliseconds since 1970.</param>
public sealed record TableMatch(string Id, string Computer, int Face, long Until);

/// <summary>The prizes of a game's places. Players with the same rank share what their places bring.</summary>
public sealed class Prizes
{
    private readonly long[] places_;
    private readonly bool teams_;

    /// <param name="first">The multiple of the bet that the winner gets, or each winner of a team.</param>
    public Prizes(TableKind kind, double first, GameSettings settings, int players)
    {
        var multiples = new List<double> { first };
        teams_ = kind.Mode == GameType.TYPE_2v2;
        if (teams_) multiples.Add(first);
        else
        {
            var further = settings.FurtherPrizes.GetValueOrDefault((int)kind.Type) ?? [];
            multiples.AddRange(kind.SecondPrize is { } second ? [second, .. further.Skip(1)] : further);
        }
        // The last one home wins nothing, however few have played.
        places_ = [.. multiples.Take(Math.Max(1, players - 1)).Select(multiple => (long)(multiple * kind.Bet + 0.5))];
    }

    public long First => places_[0];

    /// <summary>The coins by rank, as players are told.</summary>
    public IEnumerable<(int Rank, long Coins)> ByRank => places_.Take(teams_ ? 1 : places_.Length).Select((coins, place) => (place + 1, coins));

    /// <summary>The coins of a player.</summary>
    /// <param name="before">How many are ranked higher.</param>
    /// <param name="level">How many share the rank.</param>
    public long Share(int before, int level)
    {
        var sum = 0L;
        for (var place = before; place < before + level && place < places_.Length; place++) sum += places_[place];
        return sum / level;
    }
}
