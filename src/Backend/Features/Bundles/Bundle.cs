using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Bundles;

/// <summary>Things that are sold together for money.</summary>
/// <param name="Title">The name of the text with the bundle's title.</param>
/// <param name="Place">Where players find the bundle.</param>
/// <param name="Items">The things, each with what takes its place for whoever has it already.</param>
/// <param name="Options">Things of which the buyer chooses some.</param>
/// <param name="Gifts">Presents that the buyer opens one by one.</param>
/// <param name="PerDay">How often one player can buy the bundle on one day; 0 for any number.</param>
/// <param name="InAll">How often one player can buy the bundle in all; 0 for any number.</param>
/// <param name="For">The players whom the bundle is for.</param>
/// <param name="Note">The name of a text that says why the bundle is offered; empty for one that goes by the bundle's time.</param>
/// <param name="GreyDays">The days after the bundle's time in which the store still shows that it was there.</param>
/// <param name="Look">The folder in Looks with the bundle's background.</param>
public sealed record Bundle(string Id, string Title, string Place, double Price, Reward[][] Items, Reward[][]? Options = null, int Required = 0,
    Recurring? When = null, int PerDay = 1, int InAll = 0, Audience? For = null, Reward[][]? Gifts = null, int GreyDays = 0, string Note = "", string Look = "")
    : IJsonOnDeserialized
{
    /// <summary>Places whose bundles have to meet a condition.</summary>
    internal const string Starter = "starter", Legendary = "legendary";
    private const int RupeesToDollar = 90;

    public void OnDeserialized()
    {
        if (Price <= 0 || Items.Length + Required == 0 || Items.Concat(Options ?? []).Concat(Gifts ?? []).Any(item => item.Length == 0))
            throw new JsonException($"{Id} has a price and contents");
        if (Required < 0 || Required >= Math.Max(1, Options?.Length ?? 0)) throw new JsonException($"There is nothing to choose in {Id}");
        if (Gifts?.SelectMany(gift => gift).Any(gift => gift.Parts.Count == 0) == true) throw new JsonException($"A present of {Id} is empty");
        if (Place == Starter && When == null && For is not { NewForDays: > 0 })
            throw new JsonException($"{Id} is for newcomers: it has a time, or \"for\" with \"newForDays\"");
        if (Place == Legendary && (Items is not [[var first, ..], ..] || !first.Things().Any())) throw new JsonException($"{Id} begins with a thing");
        try { _ = Items.Concat(Options ?? []).Select(BundleItems.Of).Count(item => item.Type.Length > 0); }
        catch (JsonException fault) { throw new JsonException($"{Id}: {fault.Message}", fault); }
    }

    public static double Rupees(double dollars) => Math.Round(dollars * RupeesToDollar) - 1;

    /// <summary>Whether the player has all things of the bundle that can be owned: it would only be money at another price.</summary>
    public bool IsOwned(Func<Item, bool> has)
    {
        var things = Items.Concat(Options ?? []).Where(item => item[0].Things().Any()).ToArray();
        return things.Length > 0 && things.All(item => item[0].Things().All(has));
    }

    /// <summary>What the bundle's parts would cost at least if each were bought alone, in dollars.</summary>
    public double Worth(IMoneyPrices prices, Func<Item, bool> has) =>
        Items.Concat(Gifts ?? []).Sum(item => prices.Worth(item.For(has))) + (Options ?? []).Select(item => prices.Worth(item.For(has))).Order()
            .Take(Required).Sum();
}

/// <summary>The players to whom something is offered.</summary>
/// <param name="NewForDays">For how many days after their first login players get the offer.</param>
/// <param name="AfterDays">How many days after a player's first login the offer begins.</param>
/// <param name="Unpaid">Whether the offer is only for players who have never paid for anything.</param>
/// <param name="CoinsBelow">It's offered to players with fewer coins than this, for <paramref name="Hours"/>, and not again for
/// <paramref name="EveryDays"/>.</param>
/// <param name="CashBelow">It's offered to players with less cash than this, for <paramref name="Hours"/>, and not again for
/// <paramref name="EveryDays"/>.</param>
/// <param name="Board">It's offered to players who have just played on this board of somebody else's, for <paramref name="Hours"/>, and not again for
/// <paramref name="EveryDays"/>.</param>
public sealed record Audience(int FromLevel = 0, int NewForDays = 0, int AfterDays = 0, bool Unpaid = false, long CoinsBelow = 0, long CashBelow = 0,
    int Hours = 24, int EveryDays = 3, string Board = "");
