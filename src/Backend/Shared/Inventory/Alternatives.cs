namespace Duzu.Backend.Inventory;

/// <summary>
/// Chooses a player's reward among alternatives: each takes the place of the one before it for whoever has that already, and the last one is money.
/// </summary>
public static class Alternatives
{
    /// <summary>The best reward that gives the player something new.</summary>
    /// <param name="item">The alternatives, the best first.</param>
    /// <param name="has">Tells whether the player has something.</param>
    public static Reward For(this Reward[] item, Func<Item, bool> has) => item.FirstOrDefault(reward => !reward.Things().Any(has)) ?? item[^1];

    /// <summary>The things in a reward that can be owned.</summary>
    public static IEnumerable<Item> Things(this Reward reward) =>
        reward.Parts.Select(part => part.Value).OfType<ItemsToGive>().SelectMany(items => items.Items);
}
