namespace Duzu;

/// <summary>A time in which power-ups are free, as the server grants it.</summary>
public sealed class FreePowerUpData
{
    /// <summary>Milliseconds left.</summary>
    public long timer;
    /// <summary>The player has switched it on.</summary>
    public bool isRewardCollected;
    public string type = "";
    /// <summary>In cash; 0 when it is free.</summary>
    public int cost;
    /// <summary>Tells one grant from the next.</summary>
    public long featureGrantTime;
}

/// <summary>How games point at it: after so many throws, moves and power-ups, and so often a game and a day.</summary>
public sealed class FreePowerUpConfigData
{
    public long lnTimerMs;
    public int inGameNudgeCount, inDayNudgeCount, diceRollCount, pawnMoveCount, powerUpCount;
    /// <summary>Seconds.</summary>
    public float hideInGame;
    [NonSerialized] public TokkaraPassReward rewards = new();

    public static FreePowerUpConfigData From(JSONNode node)
    {
        var config = Records.Read<FreePowerUpConfigData>(node);
        config.rewards.Deserialize(node["rewards"]);
        return config;
    }
}

public sealed class FreePowerUpPayload
{
    private const string ConfigName = "FreePowerupConfiguration";

    public FreePowerUpConfigData? Config { get; private set; }
    public FreePowerUpData? FeatureData { get; private set; }
    public string Version { get; private set; } = "";

    public void Deserialize(JSONNode data)
    {
        if (data["featureData"].Exists) FeatureData = Records.Read<FreePowerUpData>(data["featureData"]);
        Version = data["version"].Text;
        var configurations = ConfigurationController.Instance;
        if (data["config"].IsObject)
        {
            Config = FreePowerUpConfigData.From(data["config"]);
            configurations.SaveConfigurationFile(DuzuCache.FreePowerUpConfigVersion, Version, data["config"], ConfigName, version => DuzuCache.FreePowerUpConfigVersion = version);
        }
        else if (DuzuCache.FreePowerUpConfigVersion.Length > 0)
            configurations.LoadConfigurationAsJson(ConfigName, DuzuCache.FreePowerUpConfigVersion, config => Config = FreePowerUpConfigData.From(config));
    }
}

public sealed class PowerPlayLoginData
{
    public FreePowerUpPayload? freePowerUp { get; private set; }

    /// <param name="data">As it came.</param>
    /// <param name="answer">Which answer brought it, for the statistics.</param>
    public static PowerPlayLoginData Read(JSONNode data, string answer)
    {
        var login = new PowerPlayLoginData();
        if (data["freePowerUp"].Exists) (login.freePowerUp = new()).Deserialize(data["freePowerUp"]);
        TW.StatsController.CountV2("debug", 1, $"{login.freePowerUp?.FeatureData?.featureGrantTime}", "powerup_booster", "", answer);
        return login;
    }
}

/// <summary>Free power-ups for some time. As yet it knows whether that time runs; switching it on is still to come.</summary>
public sealed class PowerPlayController : AbstractController<PowerPlayController>
{
    private FreePowerUpPayload? payload_;
    private long _endTimestamp;

    private static int Variant(string experiment) => ExperimentController.Instance.GetVariantForExperiment(experiment);

    public bool IsEligibleForFreePowerUp() => Variant(ExperimentNames.DUZU_POWER_PLAY) > 1 && Variant(ExperimentNames.DUZU_FREEPOWERUP) > 1;
    public bool IsFreePowerUpDataAvailable() => payload_ is { FeatureData: not null, Config: not null };
    public bool IsFeatureFreePowerUpActive() => IsEligibleForFreePowerUp() && IsFreePowerUpDataAvailable();
    public int GetFreePowerUpPrice => payload_?.FeatureData?.cost ?? 0;
    public bool IsFreePowerUpPaid => GetFreePowerUpPrice > 0;
    /// <summary>Seconds.</summary>
    public long GetCurrentTimeLeft() => (_endTimestamp - Utils.MillisecondsNow()) / 1000;
    public bool IsRewardCollected() => payload_?.FeatureData is { isRewardCollected: true } && GetCurrentTimeLeft() > 0;

    public void OnUserLogin(PowerPlayLoginData? data)
    {
        if (data == null) return;
        payload_ = data.freePowerUp;
        _endTimestamp = Utils.MillisecondsNow() + (payload_?.FeatureData?.timer ?? 0);
    }
}

public static partial class LoginSteps
{
    public static readonly bool AskForPowerUps = ExtendedParams.Add(form => form["freePowerup_version"] = DuzuCache.FreePowerUpConfigVersion);
    public static readonly bool PowerPlay = Extended.Add(answer => PowerPlayController.Instance.OnUserLogin(answer.dataNode["powerPlayData"].As(node => PowerPlayLoginData.Read(node, nameof(UserGetExtendedResponse)))));
    public static readonly bool PowerPlayState = Receipt.Add(receipt => PowerPlayController.Instance.OnUserLogin(receipt.Node["powerPlayData"].As(node => PowerPlayLoginData.Read(node, nameof(ReceiptGetResponse)))));
}
