using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.CollectionEvent;

/// <summary>The rules of all events, of Content/collectionEvent.json.</summary>
/// <param name="AnnouncedHours">The hours before an event in which players hear of it already.</param>
/// <param name="LastGamesHours">The hours after an event's end in which games that had begun still count.</param>
/// <param name="FreeReward">The tokens that everybody begins with.</param>
/// <param name="Clip">The tokens for each clip.</param>
/// <param name="Waves">How often tokens are laid in one game, each time one for every quarter of the board.</param>
/// <param name="MostCollected">Extra tokens for whoever has taken the most in a game.</param>
/// <param name="Order">The plans' files; after the last one the first comes again.</param>
public sealed record CollectionRules(
    Recurring When, double AnnouncedHours, double LastGamesHours, int UnlockLevel, int FreeReward, int Clip, int Waves, int MostCollected,
    CollectionPlaces Places, string[] Order) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (When.Hours <= 0 || When.EveryDays * 24 < When.Hours + LastGamesHours || Order.Length == 0)
            throw new JsonException("An event ends before the next one begins");
    }
}

/// <summary>The rules for places. Players compete for them in groups of people who began at about the same time.</summary>
/// <param name="FromTier">The step from which on players get a place.</param>
/// <param name="Players">How many are in a group. The computer plays for those who are missing.</param>
/// <param name="JoinHours">How long a group takes people: whoever came later couldn't catch up.</param>
/// <param name="Keenest">The tokens of the keenest computer player.</param>
/// <param name="Prizes">The best first; whoever comes in behind all of them gets nothing.</param>
public sealed record CollectionPlaces(int FromTier, int Players, double JoinHours, int Keenest, string[] ComputerNames, CollectionPrize[] Prizes)
    : IJsonOnDeserialized
{
    public Reward? PrizeFor(long rank) => Array.Find(Prizes, prize => rank <= prize.UpTo)?.Reward;

    public void OnDeserialized()
    {
        if (ComputerNames.Distinct().Count() < Players) throw new JsonException("Everybody in a group has a name of their own");
    }
}

/// <param name="UpTo">The last rank that gets this prize.</param>
public sealed record CollectionPrize(int UpTo, Reward Reward);

/// <summary>One event: what it's about, and where its tokens lead.</summary>
/// <param name="Bundle">A folder in Themes, for a theme that doesn't ship with the game.</param>
/// <param name="Pack">Tokens for money, in place of clips.</param>
public sealed record CollectionPlan(string Theme, CollectionTier[] Tiers, string Bundle = "", uint Version = 1, CollectionPack? Pack = null)
    : IJsonOnDeserialized
{
    /// <summary>The type under which clients fetch the events' bundles.</summary>
    internal const string Bundles = "collectionevent";

    internal TokkaraPassThemeData Look => new()
    {
        themeName = Theme, assetBundleName = Bundle, version = Version, crc = ShippedBundles.ChecksumOf(Bundles, Bundle),
    };

    /// <summary>The tokens that each step takes, with those of all steps before it.</summary>
    internal IEnumerable<int> Steps => Tiers.Select((_, i) => Tiers.Take(i + 1).Sum(tier => tier.Needs));

    public void OnDeserialized()
    {
        if (Tiers.Length == 0 || Tiers.Any(tier => tier.Needs < 1)) throw new JsonException("Each step takes a token at least");
    }
}

/// <param name="Needs">The tokens that the step takes beyond the one before.</param>
public sealed record CollectionTier(int Needs, Reward Reward);

/// <param name="Id">The pack's name in payments.</param>
/// <param name="Prices">The price in rupees, and in dollars.</param>
public sealed record CollectionPack(string Id, int Tokens, double[] Prices)
{
    internal IapPack Describe() => new() { pkgId = Id, progressCount = Tokens, prices = Prices };
}
