using Vantor;

namespace Duzu;

/// <summary>A mini game within an event. A play costs the base price, times the multiplier that the player has chosen.</summary>
public class MiniGameConfig
{
    public string config_key = "";
    public MiniGameCost cost = new();
    public int[] multipliers = [];
    public MiniGameMeta? clientMeta;

    public int base_cost => cost.Base;
    /// <summary>The bundle with the game's art. Servers needn't say its type: all mini games have the same.</summary>
    public AssetBundleDetails? assetBundleDetails =>
        clientMeta?.assetBundle is { } bundle ? new() { name = bundle.name, version = bundle.version, type = "mini_game" } : null;
}

public sealed class MiniGameCost
{
    [Key("base")] public int Base;
}

public sealed class MiniGameMeta
{
    public AssetBundleDetails? assetBundle;
}

/// <summary>A wheel whose fields bring the event's team further.</summary>
public sealed class SpinWheelConfig : MiniGameConfig
{
    public SpinWheelSlot[] slots = [];
}

public sealed class SpinWheelSlot
{
    public SpinWheelSlotLook? client;
    public SpinWheelSlotReward reward = new();

    /// <summary>The points that this field brings the team, before the player's multiplier.</summary>
    public double Value => reward.progression.Event.value;
}

public sealed class SpinWheelSlotLook
{
    /// <summary>The colour of the field, such as "#F2B138".</summary>
    public string color = "#000000";
}

public sealed class SpinWheelSlotReward
{
    public SpinWheelProgression progression = new();
}

public sealed class SpinWheelProgression
{
    [Key("event")] public SpinWheelPoints Event = new();
}

public sealed class SpinWheelPoints
{
    public double value;
}

/// <summary>The answer of a mini game.</summary>
public sealed class MiniGameAnswer<T> where T : class, new()
{
    public T data = new();
}

public sealed class SpinWheelClientData
{
    /// <summary>The game's configuration. Clients keep it as it comes.</summary>
    public JSONNode CG = JSONNode.None;
}

/// <summary>A turn of the wheel.</summary>
public sealed class SpinWheelPlayerTap
{
    [OfMoment] public string request_id = "";
    [AsText] public int multiplier = 1;
    /// <summary>The team's id.</summary>
    public string tid = "";
}

public sealed class SpinWheelTapData
{
    /// <summary>The number of the field at which the wheel stops; null when it hasn't turned.</summary>
    public int? SI;
    /// <summary>
    /// What the turn has changed, by the event's kind and id: <see cref="GlobalEventProgressData"/>, and uncollected rewards under "result".
    /// </summary>
    public JSONNode HU = JSONNode.None;
}

public static class SpinWheelRoutes
{
    public const string Game = "spinwheel", ClientData = "getClientData", PlayerTap = "playerTap";
}

/// <summary>Collects what a team's event has brought.</summary>
public sealed class CollectTeamReward
{
    public string client_version = "", fname = "", fid = "", tid = "", tracking = "claiming,reward";
    /// <summary>How many milestones the team had reached when the rewards were offered.</summary>
    [WhichOne] public int? reached;
}

[Grants("data")]
public sealed class TeamRewardAnswer
{
    public bool success;
    public TeamRewardGrant data = new();
}

public sealed class TeamRewardGrant
{
    public bool isSuccess;
    /// <summary>What was given, if anything.</summary>
    public JSONNode rewardsResponse = JSONNode.None;
}
