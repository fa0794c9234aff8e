namespace Duzu;

/// <summary>What players are rewarded for a few times at most.</summary>
public enum PromotionType { FB = 1, RateMe = 2, WhatsApp = 3, WhatsAppAsFriend = 4 }

/// <summary>What a login says of friends' codes, and of rewards for bringing friends.</summary>
public sealed class ReferralLogin
{
    /// <summary>Coins for whoever uses a friend's code, where no other reward is named.</summary>
    public long refGrant;
    /// <summary>Whether the player can't use a code: they have been here for too long, or were brought already.</summary>
    public bool hideReferralCode;
    public PromotionCounts promo_data = new();
    public ReferralMeta referralMeta = new();
    /// <summary>The friend by whose code the player has come, when that hasn't been shown yet.</summary>
    public RefFriendData? friendRefCodeData;
}

/// <summary>How often the player was rewarded.</summary>
public sealed class PromotionCounts
{
    public int fb, rate_me, whatsapp, whatsapp_as_friend;

    public int Of(PromotionType type) => type switch
    {
        PromotionType.FB => fb,
        PromotionType.RateMe => rate_me,
        PromotionType.WhatsApp => whatsapp,
        _ => whatsapp_as_friend,
    };
}

public sealed class ReferralMeta
{
    /// <summary>When the player is told of their code, which happens once: 2 for after the next game.</summary>
    public int placement;
    /// <summary>The reward that both players get: {"coins": 600, "cash": 15}.</summary>
    public JSONNode referralRewardMap = JSONNode.None;
}

public sealed class RefFriendData
{
    public string refDataName = "", refDataPid = "", refDataSnuid = "", totalFriends = "";
}

/// <summary>Uses a friend's code.</summary>
public sealed class ClaimPromotion
{
    /// <summary>The number of a <see cref="PromotionType"/>.</summary>
    public string type = "";
    public string code = "";
}

[Grants("rewardsGrant")]
public sealed class EarnChipsResponse : GenericReceiptGetResponse
{
    public long chips;
    public string type = "", ticket = "", friend_name = "", friend_pid = "", friend_chips = "";
}

/// <summary>Says in an extended login that somebody has come by the player's code.</summary>
public sealed class ReferralExtendedLogin
{
    public Pending pendingUncollectedRewards = new();

    public sealed class Pending { public bool referralRewards; }
}

/// <summary>Says while the game is open that somebody has come by the player's code.</summary>
[RouterMessage("RF", "UCR")]
public sealed class ReferralNews;

/// <summary>The rewards for friends who have come by the player's code.</summary>
[Grants("rewardsGrant")]
public sealed class ReferralResponse : GenericReceiptGetResponse
{
    /// <summary>The name of the last friend who came, and how many came.</summary>
    public string rewardsUser = "", rewardFriends = "";
}

/// <summary>What a login says of links to gifts.</summary>
public sealed class RewardLinksLogin
{
    /// <summary>How often the player has had each gift.</summary>
    public Dictionary<string, int> reward_grant_data = [];
}

/// <summary>Asks for the gift that a link promises.</summary>
public sealed class GrantReward
{
    public string campaign_id = "";
}

[Grants("rewards")]
public sealed class UserGrantRewardResponse : GenericReceiptGetResponse
{
    /// <summary>Why there is no gift; it may be the name of a text.</summary>
    public string errorCode = "", errorMsg = "";
    public string title = "", description = "";

    public bool HasError() => errorCode.Length > 0;
}
