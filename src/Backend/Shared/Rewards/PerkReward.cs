using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Rewards;

/// <summary>{ "perks": [4], "days": 28 }, or { "perks": [3], "meta": { "3": { "dailyLimit": 2 } } }: one privilege, as clients number them.</summary>
public sealed record PerksToGive(int[] Perks, int Days = 0, JsonObject? Meta = null) : IJsonOnDeserialized
{
    public const int ChestQueue = 1, PassDiscount = 2, FreePowerUps = 3, ChestSlot = 4, CollectionPoints = 5, NoAds = 7;

    [JsonIgnore] public int Perk => Perks[0];

    public void OnDeserialized()
    {
        var isWhole = Perks switch
        {
            [ChestQueue or ChestSlot] => Days > 0,
            [NoAds] => Days is > 0 or -1,
            [PassDiscount] => Value("offerPercent") is > 0 and < 100,
            [FreePowerUps] => Value("dailyLimit") > 0,
            [CollectionPoints] => Days > 0 && Value("qty") > 1,
            _ => false,
        };
        if (!isWhole)
            throw new JsonException("One perk: 1, 4 or 7 for some days, 2 with its percent, "
                + "3 with its daily limit, or 5 for some days with what it multiplies");
    }

    public int Value(string name) => Meta?[$"{Perk}"]?[name]?.GetValue<int>() ?? 0;
}

/// <summary>Keeps privileges that a feature grants. It's a service in that feature's folder.</summary>
public interface IPerks
{
    IEnumerable<int> Numbers { get; }
    /// <summary>Gives a privilege. False when the player had no use for it, and got something else.</summary>
    bool Give(Grant grant, PerksToGive perk);
    /// <summary>Milliseconds that a privilege still lasts; 0 when clients learn that in another way.</summary>
    long LeftOf(string pid, int perk) => 0;
}

[RewardKey("perk")]
public sealed class PerkReward(IEnumerable<IPerks> features) : RewardKind<PerksToGive>
{
    protected override void Give(Grant grant, PerksToGive value)
    {
        if (!features.First(feature => feature.Numbers.Contains(value.Perk)).Give(grant, value)) return;
        var (told, meta) = (JSONNode.Object(),
            value.Meta is { } all && all[$"{value.Perk}"] is { } own ? JSONNode.Parse(own.ToJsonString()) : JSONNode.Object());
        if (value.Days != 0) meta["days"] = value.Days;
        (told["perk"], told["perkMeta"]) = (value.Perk, meta);
        // An answer has room for one privilege.
        if (grant.Has("perk")) grant.Add(told, "morePerks");
        else foreach (var (key, part) in told.Entries) grant.Set(key, part);
        if (value.Perk == PerksToGive.CollectionPoints) grant.Set("cePointsModifierMeta", meta);
    }
}
