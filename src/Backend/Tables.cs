using Engine;

namespace Duzu.Backend;

/// <summary>
/// The deliberate choices of this back end, one JSON file each under Tables: experiments, bets, a new player's purse.
/// </summary>
public sealed class Tables
{
    public JSONNode Experiments { get; } = Read("experiments");
    /// <summary>Rule, then game type, then rows of bet and multiplier.</summary>
    public JSONNode Bets { get; } = Read("bets");
    public JSONNode NewPlayer { get; } = Read("newPlayer");
    /// <summary>What every player is told at login besides their own values.</summary>
    public JSONNode Login { get; } = Read("login");
    public JSONNode Games { get; } = Read("games");
    public JSONNode DailyBonus { get; } = Read("dailyBonus");

    /// <summary>What the winner of such a game gets, as a multiple of the bet; null when the bet isn't offered.</summary>
    public double? FindPrize(RuleType rule, GameType type, long bet)
    {
        foreach (var row in Bets[((int)rule).ToString()][((int)type).ToString()])
            if (row[0].Long == bet) return row[1].Double;
        return null;
    }

    private static JSONNode Read(string name)
    {
        using var stream = typeof(Tables).Assembly.GetManifestResourceStream(name + ".json") ?? throw new FileNotFoundException(name);
        return JSONNode.Parse(new StreamReader(stream).ReadToEnd());
    }
}
