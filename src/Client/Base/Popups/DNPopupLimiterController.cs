namespace Duzu;

public sealed class PopupLimiterEntry
{
    /// <summary>The popups stay away while the number of games played is from <see cref="min"/> to <see cref="max"/>.</summary>
    public int min, max;
    /// <summary>The popups' names, or the name of the only one.</summary>
    public JSONNode popups = JSONNode.None;
    public IEnumerable<string> Names => popups.IsArray ? popups.Texts() : [popups.Text];
}

public sealed class DnPopupLimiterConfig : IJsonConfigDeserializable
{
    public List<PopupLimiterEntry> popups = [];

    /// <summary>Reads several entries, or the only one.</summary>
    public void Deserialize(JSONNode node) =>
        popups = node["popups"].IsArray ? Records.Read<List<PopupLimiterEntry>>(node["popups"]) : [Records.Read<PopupLimiterEntry>(node["popups"])];
}

/// <summary>The server keeps some popups from opening by themselves until somebody has played for a while.</summary>
public sealed class DNPopupLimiterController : AbstractController<DNPopupLimiterController>
{
    private readonly VersionControlledConfig<DnPopupLimiterConfig> config = new();

    public void InitialiseData(JSONNode data) => config.Deserialize(data);

    private static bool isFeatureEnabled() =>
        ExperimentController.Variant(ExperimentNames.DUZU_POPUP_LIMITER_BASED_ON_GAMES_PLAYED) > 1;

    /// <summary>The popups that may not open by themselves now.</summary>
    public List<int> GetBlockedPopups()
    {
        var games = UserController.GetCurrentUser()?.GamesPLayed ?? 0;
        return isFeatureEnabled() && config.data is { } limits
            ? [.. limits.popups.Where(entry => entry.min <= games && games <= entry.max).SelectMany(entry => entry.Names).Select(POPUPS.Hash)]
            : [];
    }
}

public sealed class PopupLimiterFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("dNPopupLimiter", "dNPopupLimiter", "tw:t:dnPopupLimiterConfigVersion")
        {
            IsExtended = true, IsPerPlayer = true, Document = "dNPopupLimiter", Version = "dNPopupLimiter.version",
            Take = document => DNPopupLimiterController.Instance.InitialiseData(document),
        },
    ];
}

public static partial class ExperimentNames
{
    public const string DUZU_POPUP_LIMITER_BASED_ON_GAMES_PLAYED = "duzu_popup_limiter_based_on_games_played";
}
