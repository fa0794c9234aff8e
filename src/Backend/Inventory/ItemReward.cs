using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Rewards;
using Engine;

namespace Duzu.Backend.Inventory;

/// <summary>{ "reward": { "dice": { "id": ["7", "9"] } } }</summary>
public sealed record ItemsToGive(Dictionary<string, ItemsToGive.Ids> Reward) : IJsonOnDeserialized
{
    public sealed record Ids(string[] Id);

    internal IEnumerable<Item> Items => from kind in Reward
                                        from id in kind.Value.Id
                                        select Catalogue.Shipped.Find(kind.Key, id) is { IsFree: false } item ? item : throw new JsonException($"Nobody can win {kind.Key} {id}");

    public void OnDeserialized() => _ = Items.Last();
}

[RewardKey("assets")]
public sealed class ItemReward(Items items, Substitutes substitutes) : RewardKind<ItemsToGive>
{
    public static Reward Of(Item item) => JsonSerializer.Deserialize<Reward>($$$"""{ "assets": { "reward": { "{{{item.Kind}}}": { "id": ["{{{item.Id}}}"] } } } }""", JsonSerializerOptions.Web)!;

    protected override void Give(Grant grant, ItemsToGive value)
    {
        foreach (var item in value.Items)
            // Clients know packs by their number.
            if (items.Add(grant.Pid, item)) grant.Tell(int.Parse(item.Id.Split('_')[^1], CultureInfo.InvariantCulture), "assets", item.Kind, "assetId");
            else grant.Give(substitutes.ForItem(item.Rarity));
        grant.Set("questInventory", Records.ToNode(items.Levels(grant.Pid)));
    }
}
