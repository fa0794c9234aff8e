/*
 * Tells which store packages belong to the starter set or the ladder set. At the start the
 * controller loads the configuration saved under the cached version; a login sends that version
 * and may bring a newer configuration, which replaces the one in memory and is saved. All
 * questions are answered from _config, and without it they give false or an empty list.
 */
namespace Duzu;

/// <summary>
/// The numbers are the keys of "packTypes" in the configuration, so they must not change.
/// </summary>
public enum StarterLadderPackType { None = 0, Starter = 1, Ladder = 2 }

/// <summary>Packages of one of the two sets for players who have just begun to pay.</summary>
public sealed class StarterLadderPack(JSONNode node)
{
    public IReadOnlyList<string> coinPacks { get; } = node["packs"]["coins"].Texts();
    public IReadOnlyList<string> cashPacks { get; } = node["packs"]["cash"].Texts();
    /// <summary>Seconds between two popups.</summary>
    public int popuptimeInterval { get; } = node["popuptimeInterval"].Int;
    /// <summary>Who has no more than this of "coins" or "cash" is low on it.</summary>
    public IReadOnlyDictionary<string, int> popupThreshold { get; } = Maps.Ints(node["popupThreshold"]);
    public int purchaseLimit { get; } = node["purchaseLimit"].Int;

    public bool Holds(string pkgId) => cashPacks.Contains(pkgId) || coinPacks.Contains(pkgId);
}

public sealed class StarterLadderPackConfig
{
    /// <summary>
    /// Has only the sets that were sent, so a lookup must allow for a missing one.
    /// </summary>
    public Dictionary<StarterLadderPackType, StarterLadderPack> packsConfig { get; } = [];
    /// <summary>Days.</summary>
    public int minUserAgeForNotif { get; }

    public StarterLadderPackConfig(JSONNode node)
    {
        // Without "packTypes" the configuration is empty and minUserAgeForNotif stays 0.
        if (!node["packTypes"].IsObject) return;
        foreach (var type in new[] { StarterLadderPackType.Ladder, StarterLadderPackType.Starter })
            if (node["packTypes"][$"{(int)type}"] is { IsObject: true } pack) packsConfig[type] = new(pack);
        minUserAgeForNotif = node["minUserAgeForNotif"].Int;
    }
}

/// <summary>Which packages of the store are offers for new payers.</summary>
public sealed class StarterLadderPackController : AbstractController<StarterLadderPackController>
{
    private const string ConfigName = "SLPackConfig";

    private StarterLadderPackConfig? _config;

    protected override void Initialize() => CheckAndLoadConfigFile();

    public void CheckAndLoadConfigFile()
    {
        // Does nothing when a configuration is in memory already or no version is known.
        if (_config == null && DuzuCache.SLPackConfigVersion.Length > 0) ConfigurationController.Instance.LoadConfigurationAsJson(ConfigName, DuzuCache.SLPackConfigVersion, ParseConfig);
    }

    /// <param name="data">The whole second answer of a login.</param>
    public void OnUserGetExtendedResponse(JSONNode data)
    {
        var config = data["slConfig"];
        // No version means nothing new, and the present configuration stays.
        if (config["version"].Text is not { Length: > 0 } version) return;
        ParseConfig(config);
        // The new version is stored only in the callback of the save, so that it goes with a file
        // that was written.
        ConfigurationController.Instance.SaveConfigurationFile(DuzuCache.SLPackConfigVersion, version, config, ConfigName, saved => DuzuCache.SLPackConfigVersion = saved);
    }

    /// <summary>
    /// Anything but an object clears the configuration.
    /// </summary>
    public void ParseConfig(JSONNode node) => _config = node.IsObject ? new(node) : null;

    public bool IsStarter(string pkgID) => Pack(StarterLadderPackType.Starter)?.Holds(pkgID) ?? false;
    public bool IsLadderPack(string pkgID) => Pack(StarterLadderPackType.Ladder)?.Holds(pkgID) ?? false;
    public bool IsStarterOrLadderPack(string pkgID) => IsStarter(pkgID) || IsLadderPack(pkgID);

    /// <param name="type">None for those of both sets.</param>
    public List<string> GetELPCoinPacks(StarterLadderPackType type) => [.. Packs(type).SelectMany(pack => pack.coinPacks)];
    public List<string> GetELPCashPacks(StarterLadderPackType type) => [.. Packs(type).SelectMany(pack => pack.cashPacks)];

    private StarterLadderPack? Pack(StarterLadderPackType type) => _config?.packsConfig.GetValueOrDefault(type);

    /// <summary>
    /// None selects both sets, Starter first. OfType drops a set that isn't configured, as Pack
    /// gives null for it.
    /// </summary>
    private IEnumerable<StarterLadderPack> Packs(StarterLadderPackType type) =>
        new[] { StarterLadderPackType.Starter, StarterLadderPackType.Ladder }.Where(one => type is StarterLadderPackType.None || type == one).Select(Pack).OfType<StarterLadderPack>();
}

public static partial class LoginSteps
{
    /// <summary>
    /// The version is read when the form is filled in, so a login sends the latest one.
    /// </summary>
    public static readonly bool AskForLadderPacks = ExtendedParams.Add(form => form["SLPackConfigVersion"] = DuzuCache.SLPackConfigVersion);
    public static readonly bool StarterLadderPacks = Extended.Add(answer => StarterLadderPackController.Instance.OnUserGetExtendedResponse(answer.dataNode));
}
