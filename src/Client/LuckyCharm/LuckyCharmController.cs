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

/// <summary>A charm that helps in games. As yet it knows the configuration and fetches the pictures; charms come with the server that has them.</summary>
public sealed class LuckyCharmController : AbstractController<LuckyCharmController>
{
    private LuckyCharmConfigData? _configData;

    public AssetBundleDetails? GetAssetBundleDetails() => _configData?.bundleInfo;

    public void OnUserLogin(LuckyCharmLoginData? data)
    {
        if (data == null) return;
        _configData = data.Config;
        if (GetAssetBundleDetails() is { } bundle) AssetBundleRequestController.Instance.DownloadBundle(bundle, () => { }, DownloadPriority.OWNED);
    }
}

public static partial class LoginSteps
{
    public static readonly bool AskForLuckyCharm = ExtendedParams.Add(form => form["luckyCharm_version"] = DuzuCache.LuckyCharmConfigVersion);
    public static readonly bool LuckyCharm = Extended.Add(answer => LuckyCharmController.Instance.OnUserLogin(answer.dataNode["luckyCharm"].As(LuckyCharmLoginData.From)));
}
