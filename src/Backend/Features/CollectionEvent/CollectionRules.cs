using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.CollectionEvent;

/// <summary>What holds for every event: Content/collectionEvent.json.</summary>
/// <param name="AnnouncedHours">So long before, players hear of it.</param>
/// <param name="LastGamesHours">So long after its end, games that had begun still count.</param>
/// <param name="FreeReward">Tokens that everybody begins with.</param>
/// <param name="Clip">And for each clip.</param>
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

/// <summary>Players who began at about the same time share out the places.</summary>
/// <param name="FromTier">Who has come so far is among them.</param>
/// <param name="Players">In a group. The computer plays for those who are missing.</param>
/// <param name="JoinHours">So long a group takes people: who came later couldn't catch up.</param>
/// <param name="Keenest">Tokens of the keenest computer player.</param>
/// <param name="Prizes">The best first; who comes in behind all of them gets nothing.</param>
public sealed record CollectionPlaces(int FromTier, int Players, double JoinHours, int Keenest, string[] ComputerNames, CollectionPrize[] Prizes)
    : IJsonOnDeserialized
{
    public Reward? PrizeFor(long rank) => Array.Find(Prizes, prize => rank <= prize.UpTo)?.Reward;

    public void OnDeserialized()
    {
        if (ComputerNames.Distinct().Count() < Players) throw new JsonException("Everybody in a group has a name of their own");
    }
}

/// <param name="UpTo">The last rank that gets it.</param>
public sealed record CollectionPrize(int UpTo, Reward Reward);

/// <summary>One event: what it's about, and where its tokens lead.</summary>
/// <param name="Bundle">A folder in Themes, for a theme that doesn't ship with the game.</param>
/// <param name="Pack">Tokens for money, in place of clips.</param>
public sealed record CollectionPlan(string Theme, CollectionTier[] Tiers, string Bundle = "", uint Version = 1, CollectionPack? Pack = null)
    : IJsonOnDeserialized
{
    /// <summary>As clients call it.</summary>
    internal const string Bundles = "collectionevent";

    internal TokkaraPassThemeData Look => new()
    {
        themeName = Theme, assetBundleName = Bundle, version = Version, crc = ShippedBundles.ChecksumOf(Bundles, Bundle),
    };

    /// <summary>With all tokens that each step takes.</summary>
    internal IEnumerable<int> Steps => Tiers.Select((_, i) => Tiers.Take(i + 1).Sum(tier => tier.Needs));

    public void OnDeserialized()
    {
        if (Tiers.Length == 0 || Tiers.Any(tier => tier.Needs < 1)) throw new JsonException("Each step takes a token at least");
    }
}

/// <param name="Needs">Tokens beyond the step before.</param>
public sealed record CollectionTier(int Needs, Reward Reward);

/// <param name="Id">What payments go by.</param>
/// <param name="Prices">In rupees, and in dollars.</param>
public sealed record CollectionPack(string Id, int Tokens, double[] Prices)
{
    internal IapPack Describe() => new() { pkgId = Id, progressCount = Tokens, prices = Prices };
}
