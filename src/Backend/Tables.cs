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
    public JSONNode ConfigVersions { get; } = Read("configVersions");

    private static JSONNode Read(string name)
    {
        using var stream = typeof(Tables).Assembly.GetManifestResourceStream(name + ".json") ?? throw new FileNotFoundException(name);
        return JSONNode.Parse(new StreamReader(stream).ReadToEnd());
    }
}
