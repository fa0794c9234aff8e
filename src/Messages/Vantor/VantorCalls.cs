namespace Duzu;

/// <summary>What clients ask of the live-ops library's features.</summary>
public static class FeatureApiRoutes
{
    public const string CollectReward = "/user/vantor/grantReward";
    public static string Action(string feature) => $"/user/vantor/{feature}/action";
    public static string OnPurchase(string feature, string featureId) => $"/user/vantor/{feature}/{featureId}/onPurchase";
    public static string FeatureProgress(string featureId) => $"/user/vantor/{featureId}/getProgress";
    public static string PuzzleManiaUnlockCard(string featureId) => $"/user/vantor/puzzleMania/{featureId}/unlockCard";
}

/// <summary>Collects what waits under a season's key, or what any ended season of an event has left.</summary>
public sealed class CollectReward
{
    public string fid = "", fname = "", featureUri = "", HD = FEATURE_URI.Vantor, tracking = "[]", fgui = "";
    /// <summary>How many of the event's rewards the player has collected, where the event counts them.</summary>
    [WhichOne] public int? claimed;
}

/// <summary>Asks for an action within an event, such as one of <see cref="VANTOR_GAME_ACTION"/>.</summary>
public sealed class GameAction
{
    public string fid = "", Uri = "", featureUri = "", HD = FEATURE_URI.Vantor;
    [Seen] public int? price;
    /// <summary>The id of the game that was played: each may break another streak.</summary>
    [WhichOne] public long? games;
}

/// <summary>What becomes of a broken streak.</summary>
public static class VANTOR_GAME_ACTION
{
    /// <summary>The streak falls back to the last milestone.</summary>
    public const string RESET = "RP";
    /// <summary>The streak goes on as it was, for its price.</summary>
    public const string RECOVER = "RE";
}

/// <summary>The answer of a feature. What was given stands beside what has changed by it.</summary>
[Grants("data", Other = "PD")]
public sealed class VantorResponse
{
    public string FUR = "", UR = "", FID = "", PID = "";
    /// <summary>What the feature says. Servers use one or the other; where both are there, the first counts.</summary>
    public JSONNode PD = JSONNode.None, data = JSONNode.None;

    /// <summary>A <see cref="VantorActionResponse"/> or a <see cref="VantorRewardResponsePayload"/>, by what was asked.</summary>
    public T Read<T>() where T : new() => Records.Read<T>(PD.Exists ? PD : data);
}

public sealed class VantorActionResponse
{
    [Key("SUC")] public bool Success;
    /// <summary>The rewards that wait, by feature and event; <see cref="Data"/> is by them, too.</summary>
    [Key("RE")] public JSONNode RewardResultsJson = JSONNode.None;
    [Key("data")] public JSONNode Data = JSONNode.None;
}

public sealed class VantorRewardResponsePayload
{
    /// <summary>The key of the season whose rewards were collected.</summary>
    public string featureId = "";
    public string pid = "";
    /// <summary>The player in that event now, as in a <see cref="FeatureNode"/>.</summary>
    public JSONNode PE = JSONNode.None;
    /// <summary>The rewards that wait now, by season. Nothing under a season's key means that all of them are collected.</summary>
    public JSONNode RE = JSONNode.None;
}

/// <summary>What a game has done to an event's player.</summary>
public sealed class EventDetail
{
    /// <summary>Points before the game.</summary>
    [Key("progress")] public int? Progress;
    /// <summary>Points won, and how many there are now.</summary>
    public float? DP, EP;
    public FeatureUserState? State;
    public Lives? Lives;
    [Key("result")] public EventResult? Result;
}

public sealed class EventResult
{
    [Key("CRI")] public int ClaimedRewardIndex;
    [Key("RW")] public JSONNode Rewards = JSONNode.None;
}
