/*
 * Turns the "assets" part of a reward into things that a player keeps or borrows. Parsing refuses
 * a reward that gives and lends nothing. Give then stores each thing through Items or lends it
 * through Rentals, and writes into the grant what clients are told. Whatever the player has
 * already is replaced by a substitute.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Inventory;

/// <summary>
/// Gives things, { "reward": { "dice": { "id": ["7", "9"] } } }, better than others with "level": 2; or lends them for milliseconds: { "rent": { "dice": {
/// "id": { "16": 86400000 } } } }
/// </summary>
public sealed record ItemsToGive(Dictionary<string, ItemsToGive.Ids>? Reward = null, Dictionary<string, ItemsToGive.Times>? Rent = null) : IJsonOnDeserialized
{
    public sealed record Ids(string[] Id, int Level = 1);
    public sealed record Times(Dictionary<string, long> Id);

    internal IEnumerable<Item> Items => from kind in Reward ?? [] from id in kind.Value.Id select Find(kind.Key, id);
    internal IEnumerable<(Item Item, long Milliseconds)> Loans =>
        from kind in Rent ?? [] from loan in kind.Value.Id select (Find(kind.Key, loan.Key), loan.Value);

    /// <summary>
    /// Free things are refused like unknown ones: Items.Levels counts them as owned by everybody,
    /// so they could only turn into substitutes.
    /// </summary>
    private static Item Find(string kind, string id) =>
        Catalogue.Shipped.Find(kind, id) is { IsFree: false } item ? item : throw new JsonException($"Nobody can win {kind} {id}");

    public void OnDeserialized()
    {
        // Loans alone or things alone are enough, but a single loan of 0 milliseconds or less
        // spoils the whole reward.
        if (!Items.Any() && !Loans.Any() || Loans.Any(loan => loan.Milliseconds <= 0)) throw new JsonException("Something is given, or lent for some time");
    }
}

[RewardKey("assets")]
public sealed class ItemReward(Items items, EmojiDecks decks, Rentals rentals, Substitutes substitutes) : RewardKind<ItemsToGive>
{
    public static Reward Of(Item item) => Reward.Parse($$$"""{ "assets": { "reward": { "{{{item.Kind}}}": { "id": ["{{{item.Id}}}"] } } } }""");

    protected override void Give(Grant grant, ItemsToGive value)
    {
        foreach (var item in value.Items)
            if (items.Add(grant.Pid, item, value.Reward![item.Kind].Level)) AddThing(grant, item);
            else grant.Give(substitutes.ForItem(item.Rarity));
        // Loans come after the things above, so one that was just given counts as owned here and
        // its loan becomes a substitute.
        foreach (var (item, milliseconds) in value.Loans)
        {
            // Of no use to whoever has it.
            if (items.Has(grant.Pid, item))
            {
                grant.Give(substitutes.ForItem("COMMON"));
                continue;
            }
            rentals.Lend(grant, item, milliseconds, RentSource.Reward);
        }
    }

    private void AddThing(Grant grant, Item item)
    {
        // Items.Add stores a pack as its single emojis, so the levels to tell are those under
        // "emoji".
        var owned = item.Emojis.Length > 0 ? "emoji" : item.Kind;
        // Must run after Items.Add, as the levels are read anew and have to include the new thing.
        grant.Set($"assets.{item.Kind}.questInventory",
            Records.ToNode(new Dictionary<string, Dictionary<string, int>> { [owned] = items.Levels(grant.Pid)[owned] }));
        grant.Set($"assets.{item.Kind}.assetType", item.Kind);
        // Clients know packs by their number.
        grant.Add(int.Parse(item.Id.Split('_')[^1], CultureInfo.InvariantCulture), "assets", item.Kind, "assetId");
        decks.Fill(grant, "assets", item);
    }
}
