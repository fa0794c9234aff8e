namespace Duzu;

public enum ReferralRewardType { NONE = 0, COIN = 1, CASH = 2, CHEST = 3, DICE = 4, FRAME = 5 }

public enum PromotionType { FB = 1, RateMe = 2, WhatsApp = 3, WhatsAppAsFriend = 4 }

/// <summary>What inviting somebody brings, by kind: an amount, or the id of a cosmetic item.</summary>
public static class ReferralRewards
{
    public static Dictionary<ReferralRewardType, long> Read(JSONNode rewardMap)
    {
        var rewards = new Dictionary<ReferralRewardType, long>();
        foreach (var (key, value) in rewardMap.Entries)
        {
            var (type, amount) = key switch
            {
                "coins" => (ReferralRewardType.COIN, value.Long),
                "cash" => (ReferralRewardType.CASH, value.Long),
                "chests" => (ReferralRewardType.CHEST, 1),
                "assets" when value["reward"].Has("frame") => (ReferralRewardType.FRAME, value["reward"]["frame"]["id"][0].Long),
                "assets" when value["reward"].Has("dice") => (ReferralRewardType.DICE, value["reward"]["dice"]["id"][0].Long),
                _ => (ReferralRewardType.NONE, 0),
            };
            if (type != ReferralRewardType.NONE) rewards[type] = amount;
        }
        return rewards;
    }
}
