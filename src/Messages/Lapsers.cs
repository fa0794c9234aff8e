namespace Duzu;

/// <summary>The login's part about rewards for players who have been away for long.</summary>
public sealed class LapserLogin
{
    public UserReward? lapserNotifReward;
}

public sealed class UserReward
{
    public long Coin, Cash, Hearts;
    /// <summary>The ids of the rewards that wait for the player; each is empty when there is none.</summary>
    public string DiceId = "", FrameId = "", ChestType = "", PawnId = "", EmojiPackId = "", BoardId = "";
}

[Grants("", Form = typeof(ClaimedReward))]
public sealed class LapserRewardClaimResponse : ReceiptGetResponse;

/// <summary>The form of the grant for players who have been away: a list with a part for each chest and its contents, and one part for all else.</summary>
public sealed class ClaimedReward : IGrantForm
{
    private const string GrantedRewards = "rewardObj", Chest = "chest", Rest = "rewards";

    private static JSONNode Of(string id, JSONNode data)
    {
        var item = JSONNode.Object();
        (item["Id"], item["Data"]) = (id, data);
        return item;
    }

    public void Write(JSONNode place, JSONNode granted)
    {
        var (rest, chests) = (granted.Copy(), granted["chests"]);
        rest.Remove("chests");
        place[GrantedRewards] = JSONNode.Array([
            .. chests.Select(chest => Of(Chest, JSONNode.Parse($"{{\"type\":\"{chest["type"].Text}\",\"rewards\":{chest["rewards"]["rewards"]}}}"))),
            .. rest.Count > 0 ? new[] { Of(Rest, rest) } : []]);
    }

    public IEnumerable<JSONNode> Read(JSONNode place)
    {
        foreach (var item in place[GrantedRewards])
            if (item["Id"].Text == Rest) yield return item["Data"];
            else if (item["Id"].Text == Chest)
            {
                // Some servers have told the chest's type only with their promise.
                yield return JSONNode.Parse(
                    $$"""{ "chests": [{ "type": "{{item["Data"]["type"].Text}}", "rewards": { "rewards": {{item["Data"]["rewards"]}} } }] }""");
            }
    }
}
