namespace Duzu;

public enum SpinnerType { normalSpinner = 0, goldSpinner = 1, none = 2 }

/// <summary>The wheels, by the names of their types.</summary>
public sealed class LuckySpinnerConfig(JSONNode data)
{
    public IReadOnlyDictionary<string, LuckySpinner> LuckySpinners { get; } = data.Entries.ToDictionary(wheel => wheel.Key, wheel => new LuckySpinner(wheel.Value, wheel.Key));
}

public sealed class LuckySpinner(JSONNode data, string type)
{
    public string name { get; } = data["name"].Text;
    public string spinnerType => type;
    public string purchaseType { get; } = data["purchaseType"].Text;
    /// <summary>A task that earns a free turn, and how often it must be done.</summary>
    public string taskId { get; } = data["taskId"].Text;
    public int taskCount { get; } = data["taskCount"].Int;
    /// <summary>For players of different levels.</summary>
    public IReadOnlyList<wheelConfig> wheelConfigs { get; } = [.. data["wheelConfig"].Select(bracket => new wheelConfig(bracket))];

    private wheelConfig? Bracket => wheelConfigs.FirstOrDefault(bracket => UserController.GetCurrentUser()?.Level is { } level && level >= bracket.minLevel && level <= bracket.maxLevel);

    /// <summary>Players of a level that no bracket names see the first one, but can't buy a turn.</summary>
    public wheelConfig? GetWheelConfig() => Bracket ?? wheelConfigs.FirstOrDefault();
    public IReadOnlyList<WheelReward> GetWheelRewards() => GetWheelConfig()?.wheelReward ?? [];
    public IReadOnlyList<float> GetWheelPrice() => Bracket?.amount ?? [];
    public string GetWheelPkgId() => Bracket?.pkgId ?? "";

    public void FetchProduct()
    {
        ConfigurationController.Instance.AddProductsToFetch(new()
        {
            packs = [.. wheelConfigs.Where(bracket => bracket.pkgId.Length > 0).Select(bracket => new TW.ConfigItem { pkg_id = bracket.pkgId, price = [.. bracket.amount.Select(price => (double)price)] })],
        });
        ConfigurationController.Instance.FetchProducts();
    }
}

public sealed class wheelConfig(JSONNode data)
{
    public int minLevel { get; } = data["minLevel"].Int;
    public int maxLevel { get; } = data["maxLevel"].Int;
    public string pkgId { get; } = data["pkgId"].Text;
    /// <summary>In rupees, then in dollars.</summary>
    public IReadOnlyList<float> amount { get; } = [.. data["amount"].Select(price => price.Float)];
    /// <summary>In the order of the wheel's pieces.</summary>
    public IReadOnlyList<WheelReward> wheelReward { get; } = [.. data["wheelData"].Select(piece => new WheelReward(piece["reward"], piece["resolvedReward"]))];
}

/// <summary>The prize on one piece of a wheel, or one that was won.</summary>
public sealed class WheelReward
{
    private const string Spinner = "spinnerType";

    public string rewardType = "", reward = "", spinnerType = "";
    /// <summary>The prize in the form of all rewards.</summary>
    public JSONNode resolvedReward = JSONNode.None;

    public WheelReward(JSONNode data, JSONNode resolvedRewardData)
    {
        (spinnerType, resolvedReward) = (data[Spinner].Text, resolvedRewardData);
        foreach (var (kind, value) in data.Entries)
            if (kind != Spinner) (rewardType, reward) = (kind, value.Text);
    }

    public bool IsWon => rewardType.Length > 0 && reward.Length > 0;
}

/// <summary>How the player stands with the wheels.</summary>
public sealed class LuckySpinnerUserData(JSONNode data)
{
    /// <summary>When each wheel can be turned again: milliseconds since 1970.</summary>
    public long spinnerTimer { get; } = EndOf(data["spinnerTimer"].Long);
    public long spinnerTimerGold { get; } = EndOf(data["spinnerTimerLeftForGold"].Long);
    /// <summary>Prizes that wait to be taken.</summary>
    public WheelReward? spinnerRewardNormal { get; } = Won(data, "spinnerRewardNormal");
    public WheelReward? spinnerRewardGold { get; } = Won(data, "spinnerRewardGold");
    public int freeSpinner { get; } = data["freeSpinner"].Int;
    public int goldSpinner { get; } = data["goldSpinner"].Int;
    public int goldSpinnerPurchaseLeft { get; } = data["goldSpinnerPurchaseLeft"].Int;
    public string taskID { get; } = data["tasks"]["taskID"].Text;
    public int taskProgress { get; } = data["tasks"]["taskProgress"].Int;
    public bool istaskCompleted { get; } = data["tasks"]["istaskCompleted"].Bool;

    private static long EndOf(long left) => left > 0 ? Utils.MillisecondsNow() + left : left;
    private static WheelReward? Won(JSONNode data, string key) => data.Has(key) ? new(data[key], data[key + "Resolved"]["reward"]) : null;
}
