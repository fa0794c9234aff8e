/*
 * Carries out the "assets" part of a reward: things to own and things to borrow. ItemsToGive reads
 * and checks the JSON, ItemReward.Give stores each thing and tells the client, and ItemReward.Of
 * builds such a reward for a single thing that was bought, assembled or watched for. Whatever the
 * player owns already is replaced by a substitute.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Rewards;
using Engine;

namespace Duzu.Backend.Inventory;

/// <summary>
/// { "reward": { "dice": { "id": ["7", "9"] } } }; what is only lent, for milliseconds: { "rent": { "dice": { "id": { "16": 86400000 } } } }
/// </summary>
public sealed record ItemsToGive(Dictionary<string, ItemsToGive.Ids>? Reward = null, Dictionary<string, ItemsToGive.Times>? Rent = null) : IJsonOnDeserialized
{
    public sealed record Ids(string[] Id);
    public sealed record Times(Dictionary<string, long> Id);

    /// <summary>
    /// Evaluated anew at each enumeration, and a missing Reward counts as empty. Find throws while
    /// the sequence is being walked, not when the property is read.
    /// </summary>
    internal IEnumerable<Item> Items => from kind in Reward ?? [] from id in kind.Value.Id select Find(kind.Key, id);
    internal IEnumerable<(Item Item, long Milliseconds)> Loans => from kind in Rent ?? [] from loan in kind.Value.Id select (Find(kind.Key, loan.Key), loan.Value);

    /// <summary>
    /// Free things are refused like unknown ones, since everybody has them.
    /// </summary>
    private static Item Find(string kind, string id) => Catalogue.Shipped.Find(kind, id) is { IsFree: false } item ? item : throw new JsonException($"Nobody can win {kind} {id}");

    public void OnDeserialized()
    {
        // Either part may be missing, but not both. A loan of 0 milliseconds fails even beside a
        // valid reward.
        if (!Items.Any() && !Loans.Any() || Loans.Any(loan => loan.Milliseconds <= 0)) throw new JsonException("Something is given, or lent for some time");
    }
}

[RewardKey("assets")]
public sealed class ItemReward(Items items, EmojiDecks decks, Substitutes substitutes) : RewardKind<ItemsToGive>
{
    /// <summary>
    /// Three braces mark what is filled in, so the JSON's own braces can stand as they are.
    /// </summary>
    public static Reward Of(Item item) => Reward.Parse($$$"""{ "assets": { "reward": { "{{{item.Kind}}}": { "id": ["{{{item.Id}}}"] } } } }""");

    protected override void Give(Grant grant, ItemsToGive value)
    {
        // Owned things come before loans, so one that is both won and lent here is kept and its
        // loan becomes a substitute. The same id twice brings the thing once and then a
        // substitute.
        foreach (var item in value.Items)
            // Clients know packs by their number.
            if (items.Add(grant.Pid, item))
            {
                // The part after the last underscore must be a number: "pack_12" gives 12, and "7"
                // stays 7.
                grant.Tell(int.Parse(item.Id.Split('_')[^1], CultureInfo.InvariantCulture), "assets", item.Kind, "assetId");
                decks.Fill(grant.Pid, item);
            }
            else grant.Give(substitutes.ForItem(item.Rarity));
        foreach (var (item, milliseconds) in value.Loans)
        {
            // Of no use to whoever has it.
            if (items.Has(grant.Pid, item))
            {
                grant.Give(substitutes.ForItem("COMMON"));
                continue;
            }
            items.Rent(grant.Pid, item, milliseconds, RentSource.Reward);
            decks.Fill(grant.Pid, item);
            grant.Tell(Records.ToNode(new RentedAsset { assetId = item.Id, rentDur = milliseconds }), "rentAssets", item.Kind, "assetsRented");
            grant.Set("rentedItems", Records.ToNode(items.Rented(grant.Pid)));
        }
        // Read back after both loops, so the client gets the final state, even if there were only
        // substitutes.
        grant.Set("emojiDeck", Records.ToNode(decks.Of(grant.Pid)));
        grant.Set("questInventory", Records.ToNode(items.Levels(grant.Pid)));
    }
}
