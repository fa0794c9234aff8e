namespace Duzu;

/// <summary>The wheel that everybody turns for nothing each day, and the one whose turns are won or bought. Messages say their names.</summary>
public enum SpinnerType { normalSpinner = 0, goldSpinner = 1, none = 2 }

/// <summary>One of the wheels, with its fields for each range of players' levels.</summary>
public sealed class LuckySpinner
{
    public string name = "", purchaseType = "";
    /// <summary>The task that brings another free turn, and how often it has to be done.</summary>
    public string taskId = "";
    public int taskCount;
    [Key("wheelConfig")] public WheelConfig[] wheelConfigs = [];

    /// <summary>The wheel for a player's level. A player whose level is in no bracket has the first.</summary>
    public WheelConfig? GetWheelConfig(int level) =>
        Array.Find(wheelConfigs, wheel => wheel.minLevel <= level && level <= wheel.maxLevel) ?? wheelConfigs.FirstOrDefault();
}

/// <summary>A wheel as players of certain levels have it.</summary>
public sealed class WheelConfig
{
    public int minLevel, maxLevel;
    /// <summary>The pack that sells a turn; <see cref="amount"/> is its price in rupees and in dollars.</summary>
    public string pkgId = "";
    public double[] amount = [];
    /// <summary>The fields: the first lies on top, the others follow clockwise.</summary>
    [Key("wheelData")] public WheelReward[] wheelReward = [];
}

/// <summary>A field of a wheel.</summary>
public sealed class WheelReward
{
    /// <summary>What the field brings: { "coins": "500", "spinnerType": "normalSpinner" }.</summary>
    public JSONNode reward = JSONNode.None;
    /// <summary>What the field brings, in the usual form of promised rewards. Not every server sends it.</summary>
    public JSONNode resolvedReward = JSONNode.None;
    /// <summary>How many of a hundred turns end at this field; 0 when the server doesn't say.</summary>
    public double chance;

    public JSONNode Promised => resolvedReward.Exists ? resolvedReward : Resolve(reward);

    internal static KeyValuePair<string, JSONNode> PrizeIn(JSONNode prize) => prize.Entries.LastOrDefault(part => part.Key != "spinnerType");

    internal static JSONNode Resolve(JSONNode prize)
    {
        var (kind, value) = PrizeIn(prize);
        return kind switch
        {
            null => JSONNode.None,
            "coins" or "xp" => JSONNode.Parse($$"""{ "{{kind}}": {{value.Long}} }"""),
            "gems" => JSONNode.Parse($$"""{ "cash": {{value.Long}} }"""),
            "chest" => JSONNode.Parse($$"""{ "chests": { "reward": { {{JSONText(value)}}: { "count": 1 } } } }"""),
            "dice" or "frame" or "emoji" => JSONNode.Parse($$"""{ "assets": { "reward": { "{{kind}}": { "id": [{{JSONText(value)}}] } } } }"""),
            "fragment" => Pieces(value.IsObject ? value : JSONNode.ParseOrNone(value.Text)),
            _ => JSONNode.None,
        };
    }

    /// <summary>Pieces of things: { "dice": { "27": 6 } }.</summary>
    private static JSONNode Pieces(JSONNode fragments)
    {
        if (!fragments.IsObject) return JSONNode.None;
        var prize = JSONNode.Object();
        (prize["fragments"] = JSONNode.Object())["reward"] = fragments;
        return prize;
    }

    private static string JSONText(JSONNode value) => ((JSONNode)value.Text).ToString();
}

/// <summary>The state of a player's wheels. Times are milliseconds from now.</summary>
public sealed class LuckySpinnerUserData
{
    public sealed class Task
    {
        public string taskID = "";
        public int taskProgress;
        public bool istaskCompleted;
    }

    /// <summary>Milliseconds until the free turn is there again, and until another golden one can be bought.</summary>
    public long spinnerTimer, spinnerTimerLeftForGold;
    /// <summary>The prize on each wheel that isn't collected yet, in the short form of the wheel's fields.</summary>
    public JSONNode spinnerRewardNormal = JSONNode.None, spinnerRewardGold = JSONNode.None;
    public JSONNode spinnerRewardNormalResolved = JSONNode.None, spinnerRewardGoldResolved = JSONNode.None;
    /// <summary>Turns that the player has now.</summary>
    public int freeSpinner, goldSpinner;
    public Task tasks = new();
    public int goldSpinnerPurchaseLeft;
    /// <summary>How often the player has turned the wheels. Only our own back end says so.</summary>
    public int turned;

    /// <summary>What was won on a wheel; none while there is no prize.</summary>
    public JSONNode WonOn(SpinnerType type)
    {
        var (plain, resolved) = type == SpinnerType.goldSpinner
            ? (spinnerRewardGold, spinnerRewardGoldResolved)
            : (spinnerRewardNormal, spinnerRewardNormalResolved);
        // The second form may still have a prize that has been collected.
        if (WheelReward.PrizeIn(plain).Value is not { } value || value is { Text: "", Count: 0 }) return JSONNode.None;
        return resolved["reward"].Exists ? resolved["reward"] : WheelReward.Resolve(plain);
    }
}

/// <summary>Turns a wheel, or collects the prize on it; "none" only asks how the wheels stand.</summary>
public sealed class UseSpinner
{
    public string spinnerType = "";
    [WhichOne] public int? turned;
}

/// <summary>The answer to a turn. What was won waits until it's collected.</summary>
public sealed class LuckySpinnerResponse : ReceiptGetResponse
{
    /// <summary>Where the wheel stops.</summary>
    public int spinWinIndex;
    public JSONNode reward = JSONNode.None;
    public LuckySpinnerUserData luckySpinnerUserData = new();
}

[Grants("", Form = typeof(SpinnerGrant), AreChestsApart = true)]
public sealed class CollectedSpin : ReceiptGetResponse
{
    public LuckySpinnerUserData luckySpinnerUserData = new();
}

/// <summary>The wheels' grant. Other servers may say a prize only as the wheel's field does, and what was in its chest beside it.</summary>
public sealed class SpinnerGrant : IGrantForm
{
    private const string Prize = "rewardObj", Whole = "resolvedRewardGrant";

    public void Write(JSONNode place, JSONNode granted) => (place[Prize] = JSONNode.Object())[Whole] = granted;

    public IEnumerable<JSONNode> Read(JSONNode place)
    {
        var told = place[Prize];
        if (told[Whole].Count > 0) return [told[Whole]];
        var grant = OpenedChests.In(told);
        var (kind, value) = WheelReward.PrizeIn(place["reward"]);
        if (kind is "coins" or "xp") grant[kind] = value.Long;
        else if (kind == "gems") grant["cash"] = value.Long;
        else if (kind is "dice" or "frame" or "emoji" && int.TryParse(value.Text, out var id))
            (grant["assets"] = JSONNode.Object())[kind] = Records.ToNode(new AssetData { assetType = kind, assetId = [id] });
        return [grant];
    }
}

/// <summary>The wheels' part of the login. The document comes only to who has another version.</summary>
public sealed class LuckySpinnerLogin
{
    public sealed class Document
    {
        public string version = "";
        public JSONNode config = JSONNode.None;
    }

    public Document luckySpinner = new();
    public bool isLuckySpinnerAvailable;
    public LuckySpinnerUserData? luckySpinnerUserData;
}
