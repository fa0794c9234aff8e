namespace Duzu.Backend.Inventory;

/// <summary>What players get for a thing that they have already, and for pieces that fit nothing they lack.</summary>
[Service]
public sealed class Substitutes(ContentFiles content)
{
    private sealed record Coins(uint Item, uint Fragment);
    private sealed class ByRarity() : NamedRows<Coins>(Catalogue.Shipped.All.Select(item => item.Rarity).Distinct(), []);

    private readonly Content<ByRarity> coins_ = content.Open<ByRarity>("substitutes");

    public Reward ForItem(string rarity) => Reward.Of(coins: coins_.Always[rarity].Item);
    public Reward ForFragments(string rarity, int count) => Reward.Of(coins: coins_.Always[rarity].Fragment * count);
}
