namespace Duzu.Backend.Inventory;

/// <summary>A promise with what takes its place for whoever has it already: the last one is money.</summary>
public static class Alternatives
{
    /// <param name="item">The best first.</param>
    /// <param name="has">What the player has.</param>
    public static Reward For(this Reward[] item, Func<Item, bool> has) => item.FirstOrDefault(reward => !reward.Things().Any(has)) ?? item[^1];

    /// <summary>What can be owned of it.</summary>
    public static IEnumerable<Item> Things(this Reward reward) =>
        reward.Parts.Select(part => part.Value).OfType<ItemsToGive>().SelectMany(items => items.Items);
}
