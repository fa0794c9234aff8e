namespace Duzu;

public sealed class PopupLimiterEntry
{
    /// <summary>Games played: the first and the last number for which the popups stay away.</summary>
    public int min, max;
    /// <summary>Their names, or the only one.</summary>
    public JSONNode popups = JSONNode.None;
    public IEnumerable<string> Names => popups.IsArray ? popups.Texts() : [popups.Text];
}

/// <summary>The server keeps some popups from opening by themselves until somebody has played for a while.</summary>
public sealed class DNPopupLimiterController : AbstractController<DNPopupLimiterController>
{
    private List<PopupLimiterEntry> entries_ = [];

    public void InitialiseData(JSONNode document)
    {
        var popups = document["data"]["popups"];
        entries_ = popups.IsArray ? Records.Read<List<PopupLimiterEntry>>(popups) : [Records.Read<PopupLimiterEntry>(popups)];
    }

    public bool IsBlocked(int popup)
    {
        if (ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_POPUP_LIMITER_BASED_ON_GAMES_PLAYED) <= 1) return false;
        var games = UserController.GetCurrentUser()?.GamesPLayed ?? 0;
        return entries_.Exists(entry => entry.min <= games && games <= entry.max && entry.Names.Any(name => POPUPS.Hash(name) == popup));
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
