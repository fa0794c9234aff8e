using Vantor;

namespace Duzu;

/// <summary>What a login tells of the lucky charm; without a new configuration the last one is taken.</summary>
public sealed class LuckyCharmLoginData
{
    private const string ConfigName = "LuckyCharmConfiguration";

    public LuckyCharmConfigData? Config { get; private set; }

    public static LuckyCharmLoginData From(JSONNode node)
    {
        var data = new LuckyCharmLoginData();
        data.Deserialize(node);
        return data;
    }

    private void Deserialize(JSONNode node)
    {
        if (node["config"].IsObject)
        {
            Config = LuckyCharmConfigData.From(node["config"]);
            ConfigurationController.Instance.SaveConfigurationFile(DuzuCache.LuckyCharmConfigVersion, node["version"].Text, node["config"], ConfigName, version => DuzuCache.LuckyCharmConfigVersion = version);
        }
        else if (DuzuCache.LuckyCharmConfigVersion.Length > 0)
            ConfigurationController.Instance.LoadConfigurationAsJson(ConfigName, DuzuCache.LuckyCharmConfigVersion, config => Config = LuckyCharmConfigData.From(config));
    }
}

/// <param name="isFtueUser">They have never used one.</param>
/// <param name="bundleInfo">The feature's pictures.</param>
public sealed record LuckyCharmConfigData(bool isFtueUser, AssetBundleDetails? bundleInfo)
{
    public static LuckyCharmConfigData From(JSONNode node) => new(node["isFtueUser"].Bool,
        node["bundleInfo"] is { IsObject: true } bundle ? new() { name = bundle["bundle"].Text, version = bundle["version"].Int, type = "luckycharm" } : null);
}

/// <summary>Charms that work in online games. The server has them, and says when one is used.</summary>
public sealed class LuckyCharmController : AbstractController<LuckyCharmController>, IGameFeatureDataHandler
{
    private const float AckTimeoutSeconds = 5;

    private LuckyCharmConfigData? _configData;
    private int asked_;

    /// <summary>Null until the table has told of them.</summary>
    public LuckyCharmState? State { get; private set; }
    /// <summary>One begins to work, and nobody has seen it yet.</summary>
    public bool HasPendingGratification { get; set; }

    public event Action<bool>? OnPurchaseResponse;

    public string FeatureKey => LuckyCharmState.FeatureKey;
    private static GameController Games => GameController.Instance;

    public AssetBundleDetails? GetAssetBundleDetails() => _configData?.bundleInfo;
    /// <summary>Its pictures are there; without a bundle they came with the game.</summary>
    public bool IsLuckyCharmBundleDownloaded() => _configData != null && (GetAssetBundleDetails() is not { } bundle || AssetBundleRequestController.Instance.IsAssetAvailable(bundle));

    public void OnUserLogin(LuckyCharmLoginData? data)
    {
        if (data == null) return;
        _configData = data.Config;
        if (GetAssetBundleDetails() is { } bundle) AssetBundleRequestController.Instance.DownloadBundle(bundle, () => { }, DownloadPriority.OWNED);
    }

    public string GetRoomJoinFeaturePayloadData(Type sourcePayloadType)
    {
        State = null;
        return IsLuckyCharmBundleDownloaded() ? """{"bd":true}""" : """{"bd":false}""";
    }

    public void HandleServerFeatureData(JSONNode featureData, Type sourcePacketType)
    {
        if (!featureData.Exists) return;
        if (sourcePacketType == typeof(InGameFeatureAckPacket)) HandlePurchaseAck(featureData);
        else if (sourcePacketType == typeof(RoomJoinAckPacket) || sourcePacketType == typeof(ReinitializeAckPacket) || sourcePacketType == typeof(BootCollectPacket))
        {
            State = Records.Read<LuckyCharmState>(featureData);
            if (sourcePacketType == typeof(BootCollectPacket)) HasPendingGratification = State.Kind == LuckyCharmConsumptionType.OncePerGame ? State.isActivated == true : State.luckCounter > 0;
        }
        else if (State != null && Records.Read<LuckyCharmNews>(featureData) is { canShowGratification: true } news)
        {
            HasPendingGratification = true;
            if (State.Kind == LuckyCharmConsumptionType.OncePerEvent) (State.luckCounter, State.price) = (news.luckCounter, news.price);
        }
    }

    public void PurchaseLuckyCharm()
    {
        Games.SendPacket(new InGameFeaturePacket(FeatureKey, Games.Game!.InstanceId, Records.Write(new LuckyCharmPurchaseRequest())), -1);
        var asked = ++asked_;
        Schedule(() => { if (asked == asked_) Log.Tell(OnPurchaseResponse, false); }, AckTimeoutSeconds);
    }

    /// <summary>Also one that comes late.</summary>
    private void HandlePurchaseAck(JSONNode featureData)
    {
        asked_++;
        var refill = Records.Read<LuckyCharmRefill>(featureData["data"]);
        if (refill.luckCounter is { } charms && State != null)
        {
            (State.luckCounter, State.price, State.lastPurchasePrice) = (charms, refill.price, refill.cash);
            HasPendingGratification |= refill.isActivated;
            if (Games.Game?.GetMyPlayer() is { } me) me.Cash -= refill.cash;
            ActionUpdateInGameHud.Create().RunAction();
        }
        Log.Tell(OnPurchaseResponse, refill.luckCounter != null);
    }
}

public sealed class LuckyCharmFeature : Feature
{
    public override void AddExtendedParams(Dictionary<string, string> form) => form["luckyCharm_version"] = DuzuCache.LuckyCharmConfigVersion;
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => LuckyCharmController.Instance.OnUserLogin(answer.dataNode["luckyCharm"].As(LuckyCharmLoginData.From));
    public override void OnSettled(UserGetResponse answer) => GameController.Instance.FeatureData.Register(LuckyCharmController.Instance);
}
