using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Chests;

/// <summary>What is in chests.</summary>
[Service]
public sealed class ChestKinds(Grants grants, ContentFiles content)
{
    private sealed class Kinds : Dictionary<ChestType, ChestKind>, IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Enum.GetValues<ChestType>().Except(Keys).Any()) throw new JsonException("Each type of chest needs its contents");
        }
    }

    private readonly Content<Kinds> kinds_ = content.Open<Kinds>("chests");

    public ChestKind this[ChestType type] => kinds_.Always[type];

    /// <summary>Draws what is in a chest and gives it, within a change. Gives what the client is told: { "type": "GOLD", "rewards": { "rewards": ... } }.</summary>
    public JSONNode Open(string pid, ChestType type)
    {
        var kind = this[type];
        static int Between(int[] range) => Random.Shared.Next(range[0], range[1] + 1);
        var content = grants.Give(pid, $"{type} chest", [
            Reward.Of(coins: Between(kind.Coins), cash: Between(kind.Cash)), kind.Always,
            .. kind.Perhaps.Where(chance => Random.Shared.NextDouble() * 100 < chance.Percent).Select(chance => chance.Reward)]);
        content["fragments"] = ByKind(content["fragments"]);
        var chest = JSONNode.Object();
        (chest["type"], chest["rewards"]) = ($"{type}", JSONNode.Object());
        chest["rewards"]["rewards"] = content;
        return chest;
    }

    /// <summary>In chests clients look for fragments by kind and id, elsewhere by rarity.</summary>
    private static JSONNode ByKind(JSONNode fragments)
    {
        var kinds = JSONNode.Object();
        foreach (var (key, count) in fragments.SelectMany(rarity => rarity.Entries))
        {
            var (kind, id) = key.Split('_', 2) is [var first, var rest] ? (first, rest) : (key, "");
            if (!kinds.Has(kind)) kinds[kind] = JSONNode.Object();
            kinds[kind][id] = kinds[kind][id].Int + count.Int;
        }
        return kinds;
    }
}
