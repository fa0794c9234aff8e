namespace Duzu;

/// <summary>When an event is announced, begins and ends: milliseconds from now.</summary>
public sealed class EventTimes
{
    public long promotion_time, start_time, end_time;
}

public sealed class EventHubConfig
{
    /// <summary>A number for each kind of event: lower ones are shown first, and kinds without a number last. Null leaves the order to the client.</summary>
    public Dictionary<string, int>? EventPriorities;
}

/// <summary>What a login tells a player of the event hub.</summary>
public sealed class EventHubClientData
{
    public EventHubConfig eventHubConfig = new();
    /// <summary>Whether the player still has to be shown the way to the event hub.</summary>
    public bool ShowFtue;

    /// <summary>The key with which a device says that it has shown the player the way to the event hub.</summary>
    public const string Seen = "eventHubFtue";
}

/// <summary>When the free chest of the event hub can be opened, in seconds since 1970.</summary>
public sealed class EventHubChestLoginData
{
    public sealed class Times
    {
        public long nextClaimAt;
    }

    public Times LoginData = new();
}

[Grants("rewardGrantObj")]
public sealed class EventHubChestReward : GenericReceiptGetResponse
{
    [Key("nextClaimAt")] public long NextClaimAt;
}

/// <summary>The rewards hidden in the lobby. The player finds one step after another; each has its own chance, in percent, at every touch.</summary>
public sealed class InteractableThemeConfig
{
    public sealed class RewardModule
    {
        public int probability;
        public LbInteractibleRewardsMeta[] rewards = [];
    }

    public sealed class LbInteractibleRewardsMeta
    {
        /// <summary>The reward's place among all rewards, from 1.</summary>
        public string rewardId = "";
        /// <summary>How likely this reward is, compared with the step's others.</summary>
        public int probability;
    }

    public string version = "";
    public int interval;
    public Dictionary<string, RewardModule> data = [];
    public JSONNode rewards = JSONNode.None;
}

/// <summary>The lobby's hidden things, as an extended login tells them.</summary>
public sealed class InteractableLogin
{
    /// <summary>The configuration; null when the client has this version.</summary>
    public InteractableThemeConfig? config;
    /// <summary>How many steps the player has found today.</summary>
    [AsText] public int counter;
}

/// <summary>The answer when the player's touch has found a reward in the lobby.</summary>
[Grants("status")]
public sealed class LobbyInteractableRewardResponse : GenericReceiptGetResponse;
