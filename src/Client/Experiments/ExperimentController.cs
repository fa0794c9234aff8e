namespace Duzu;

/// <summary>Which variant of each experiment the player is in. The server decides at login; before that all are 0.</summary>
public sealed partial class ExperimentController : AbstractController<ExperimentController>
{
    private const string NewLobbyKey = "tw:t:new_lobby_variant";
    private Dictionary<string, int> experiments = [];
    private int newLobbyVarient_ = -1;

    /// <summary>0 when the player isn't in the experiment.</summary>
    public int GetVariantForExperiment(string experimentName) => experiments.GetValueOrDefault(experimentName);

    /// <summary>Back to the defaults: the next player must not keep the variants of the one before.</summary>
    public void ReInitialize() => experiments = new(CachedExperiments.duzuDictionary);

    public void AddExperiment(string experimentName, int variant) => experiments[experimentName] = variant;
    public void InitializeWithUserExperiments(IReadOnlyDictionary<string, int> userExperiments) => experiments = new(userExperiments);

    /// <summary>Read once: a player's lobby doesn't change under their hands. What is set counts from the next start.</summary>
    public int NewLobbyVarient
    {
        get
        {
            if (newLobbyVarient_ == -1) newLobbyVarient_ = DuzuCacheReaderWriter.Instance.GetIntFromCache(NewLobbyKey + DuzuCache.Pid, -1);
            if (newLobbyVarient_ == -1) newLobbyVarient_ = GetVariantForExperiment(ExperimentNames.DUZU_NEW_LOBBY);
            return newLobbyVarient_;
        }
        set => DuzuCacheReaderWriter.Instance.SaveIntToCache(NewLobbyKey + DuzuCache.Pid, value);
    }

    public bool IsNew_Lobby => true;
}
