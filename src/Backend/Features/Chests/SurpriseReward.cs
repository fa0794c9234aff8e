/*
 * Gives a random catalogue item of one rarity that the player doesn't own, or a substitute when
 * none is lacking. The rarity is checked as the JSON is read; Give then picks an item and passes
 * it on as an ordinary asset reward.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Chests;

/// <summary>A surprise: { "rarity": "RARE" }</summary>
public sealed record SurpriseToGive(string Rarity) : IJsonOnDeserialized
{
    internal IEnumerable<Item> Items =>
        Catalogue.Shipped.All.Where(item => item.Rarity == Rarity && item.Kind != "emoji"
            && item.Price.purchaseWithNew is PurchaseType.COINS or PurchaseType.CASH);

    public void OnDeserialized()
    {
        // Because an unknown rarity fails here, an empty list in Give means that the player has
        // everything.
        if (!Items.Any()) throw new JsonException($"Nothing is {Rarity}");
    }
}

/// <summary>Gives any thing of a rarity which the player lacks.</summary>
[RewardKey("surprise")]
public sealed class SurpriseReward(Items items, Substitutes substitutes) : RewardKind<SurpriseToGive>
{
    protected override void Give(Grant grant, SurpriseToGive value)
    {
        var levels = items.Levels(grant.Pid);
        var lacking = value.Items.Where(item => !levels[item.Kind].ContainsKey(item.Id)).ToArray();
        // The empty case must come first: Next(0) returns 0, which is no valid index into an empty
        // array.
        grant.Give(lacking.Length == 0 ? substitutes.ForItem(value.Rarity) : Promise(lacking[Random.Shared.Next(lacking.Length)]));
    }

    /// <summary>
    /// Built as JSON because the item's kind, known only at run time, is a property name.
    /// </summary>
    private static Reward Promise(Item item) => new JsonObject
    {
        ["assets"] = new JsonObject { ["reward"] = new JsonObject { [item.Kind] = new JsonObject { ["id"] = new JsonArray(item.Id) } } },
    }.Deserialize<Reward>(JsonSerializerOptions.Web)!;
}
