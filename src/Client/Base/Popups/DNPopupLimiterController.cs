namespace Duzu;

public sealed class PopupLimiterEntry
{
    /// <summary>Games played: the first and the last number for which the popups stay away.</summary>
    public int min, max;
    /// <summary>Their names, or the only one.</summary>
    public JSONNode popups = JSONNode.None;
    public IEnumerable<string> Names => popups.IsArray ? popups.Texts() : [popups.Text];
}

/// <summary>Several entries, or the only one.</summary>
public sealed class DnPopupLimiterConfig
{
    public JSONNode popups = JSONNode.None;
}

/// <summary>The server keeps some popups from opening by themselves until somebody has played for a while.</summary>
public sealed class DNPopupLimiterController : AbstractController<DNPopupLimiterController>
{
    private List<PopupLimiterEntry> entries_ = [];

    public void InitialiseData(JSONNode document)
    {
        var popups = Records.Read<DnPopupLimiterConfig>(document["data"]).popups;
        entries_ = popups.IsArray ? Records.Read<List<PopupLimiterEntry>>(popups) : [Records.Read<PopupLimiterEntry>(popups)];
    }

    private static bool isFeatureEnabled() => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_POPUP_LIMITER_BASED_ON_GAMES_PLAYED) > 1;

    /// <summary>Those that stay away now.</summary>
    public List<int> GetBlockedPopups()
    {
        var games = UserController.GetCurrentUser()?.GamesPLayed ?? 0;
        return isFeatureEnabled() ? [.. entries_.Where(entry => entry.min <= games && games <= entry.max).SelectMany(entry => entry.Names).Select(POPUPS.Hash)] : [];
    }
}

public sealed class PopupLimiterFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("dNPopupLimiter", "dNPopupLimiter", "tw:t:dnPopupLimiterConfigVersion")
        {
            IsExtended = true, IsPerPlayer = true, Document = "dNPopupLimiter", Version = "dNPopupLimiter.version", Take = document => DNPopupLimiterController.Instance.InitialiseData(document),
        },
    ];
}

public static partial class ExperimentNames
{
    public const string DUZU_POPUP_LIMITER_BASED_ON_GAMES_PLAYED = "duzu_popup_limiter_based_on_games_played";
}
