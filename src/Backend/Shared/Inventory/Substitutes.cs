namespace Duzu.Backend.Inventory;

/// <summary>What players get for a thing that they have already, and for pieces that fit nothing they lack.</summary>
[Service]
public sealed class Substitutes(ContentFiles content)
{
    private sealed record Coins(uint Item, uint Fragment);

    private readonly Content<Dictionary<string, Coins>> coins_ = content.Open<Dictionary<string, Coins>>("substitutes");

    public Reward ForItem(string rarity) => Reward.Of(coins: coins_.Always[rarity].Item);
    public Reward ForFragments(string rarity, int count) => Reward.Of(coins: coins_.Always[rarity].Fragment * count);
}
