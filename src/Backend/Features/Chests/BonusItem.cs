using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Chests;

/// <summary>What some chests offer beside their contents: pieces of one thing that the player lacks.</summary>
/// <param name="Percent">How many percent of the chests that were won have a bonus item.</param>
/// <param name="Pieces">The pieces by rarity; all rarities are equally likely.</param>
public sealed record BonusRules(int Percent, Dictionary<string, BonusRules.Offer> Pieces) : IJsonOnDeserialized
{
    public sealed record Offer(int Count, int Cash);

    public void OnDeserialized()
    {
        if (Percent is < 0 or > 100 || Pieces.Values.Any(offer => offer.Count < 1 || offer.Cash < 1))
            throw new JsonException("A bonus item is some pieces for some cash");
    }
}

public sealed class BonusItemState : PlayerState
{
    public sealed class Pieces
    {
        /// <summary>The thing: "dice_12".</summary>
        public string item = "";
        public string rarity = "";
        public int count, cost;
        /// <summary>The number of the chest that has offered the pieces.</summary>
        public int chest;

        public MysteryItemData ToMysteryItem() => item.Split('_', 2) is [var kind, var id]
            ? new() { cost = cost, rarity = rarity, fragments = { [kind] = new() { [id] = count } } }
            : new();
    }

    /// <summary>The last pieces that were offered, until they are taken.</summary>
    public Pieces? offered;
}

/// <summary>Keeps the bonus items that chests offer. An offer lasts until the next chest. Whoever has watched a clip for it gets it without paying.</summary>
[Service]
public sealed class BonusItems(PlayerStates states, Items items, ChestKinds kinds)
{
    /// <summary>Draws the bonus item of a chest; null when it has none.</summary>
    /// <param name="chest">The chest's number.</param>
    public BonusItemState.Pieces? Draw(string pid, int chest)
    {
        var (state, rules) = (states.Read<BonusItemState>(pid), kinds.Bonus);
        var lacking = Random.Shared.Next(100) >= rules.Percent
            ? []
            : (from offer in rules.Pieces from thing in items.MissingFragments(pid, offer.Key)
               group (thing.Item, Count: Math.Min(thing.Missing, offer.Value.Count), offer.Value.Cash) by offer.Key)
                .ToArray();
        if (lacking.Length == 0 && state.offered == null) return null;
        state.offered = null;
        if (lacking.Length > 0)
        {
            var things = lacking[Random.Shared.Next(lacking.Length)].ToArray();
            var (item, count, cash) = things[Random.Shared.Next(things.Length)];
            state.offered = new() { item = $"{item.Kind}_{item.Id}", rarity = item.Rarity, count = count, cost = cash, chest = chest };
        }
        states.Save(state);
        return state.offered;
    }

    private BonusItemState.Pieces Offered(string pid) => states.Read<BonusItemState>(pid).offered ?? throw Gone;
    private static ApiException Gone => new(ReturnCode.Error, "BONUS_ITEM_GONE");
    private static Item Find(BonusItemState.Pieces pieces) => Catalogue.Shipped.All.First(item => $"{item.Kind}_{item.Id}" == pieces.item);

    /// <summary>The pieces that can still be sold: others may have come meanwhile, and nobody pays for pieces of no use.</summary>
    public BonusItemState.Pieces Sold(string pid) =>
        Offered(pid) is var offered && items.MissingFragments(pid, Find(offered)) >= offered.count ? offered : throw Gone;

    internal void Give(Grant grant)
    {
        var (state, offered) = (states.Read<BonusItemState>(grant.Pid), Offered(grant.Pid));
        state.offered = null;
        states.Save(state);
        items.AddFragments(grant.Pid, Find(offered), offered.count);
        grant.Count(offered.count, "fragments", offered.rarity, offered.item);
    }
}

/// <summary>Gives the bonus item of the last chest: { "bonusItem": true }.</summary>
[RewardKey("bonusItem")]
public sealed class BonusItemReward(BonusItems bonus) : RewardKind<bool>
{
    internal static readonly Reward Promise = Reward.Parse("""{ "bonusItem": true }""");

    protected override void Give(Grant grant, bool value) => bonus.Give(grant);
}
