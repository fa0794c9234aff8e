/*
 * Carries install data and translates a campaign's reward between two layouts: Write turns the
 * granted form into the place's form, and Read turns it back, with dice ids moving between
 * assets.reward.dice.id and assets.dice.assetId.
 */
namespace Duzu;

/// <summary>What brought a new player to the game.</summary>
public sealed class ConversionData
{
    public string campaign = "", deep_link_value = "", install_time = "", media_source = "", is_retargeting = "", retargeting_conversion_type = "";
}

[Grants("", Form = typeof(InstallRewardsGranted))]
public sealed class InstallRewardGrantResponse;

/// <summary>What a campaign has promised: money, and at most a few dice.</summary>
public sealed class InstallRewardsGranted : IGrantForm
{
    public void Write(JSONNode place, JSONNode granted)
    {
        foreach (var money in new[] { "coins", "cash" }) place[money] = granted[money].Long;
        if (granted["assets"]["reward"]["dice"]["id"] is { IsArray: true } dice) place["assets"] = JSONNode.Parse($$$"""{"dice":{"assetId":{{{dice}}}}}""");
    }

    public IEnumerable<JSONNode> Read(JSONNode place)
    {
        var granted = JSONNode.Object();
        // Amounts of zero or less are left out, although Write sets both keys.
        foreach (var money in new[] { "coins", "cash" })
            if (place[money].Long > 0) granted[money] = place[money].Long;
        // An empty dice array adds no assets.
        if (place["assets"]["dice"]["assetId"] is { IsArray: true, Count: > 0 } dice)
            granted["assets"] = JSONNode.Parse($$$$"""{"reward":{"dice":{"id":{{{{dice}}}}}}}""");
        // Yields exactly one node, which stays an empty object when nothing was granted.
        yield return granted;
    }
}
