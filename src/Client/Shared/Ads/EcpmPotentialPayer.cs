namespace Duzu;

/// <summary>Decides whether offers stand between games in place of clips. They do for players who may well pay, as the server thinks.</summary>
public sealed class EcpmPotentialPayer : AbstractController<EcpmPotentialPayer>
{
    private sealed class Parser : IConfigParser<EcpmPotentialPayerConfig>
    {
        public EcpmPotentialPayerConfig ParseConfig(JSONNode node) => Records.Read<EcpmPotentialPayerConfig>(node);
    }

    private readonly PopupShowSession popupShowSession = new();
    private MediaSourceInfo mediaSourceInfo = new();
    private bool iapEligible, EcpmEligible;

    /// <summary>The group in which the server has put the player, for statistics.</summary>
    public string clientStatKey { get; private set; } = "";

    private JsonConfigHandler<EcpmPotentialPayerConfig> ConfigHandler { get; } = JsonConfigHandler<EcpmPotentialPayerConfig>.CreateSingleton(
        new("e_p_payer_config"), new Parser());
    private EcpmClientData? Config => ConfigHandler.Config?.configData;

    /// <summary>Whether the player sees no banners, because of the source that brought them to the game.</summary>
    public bool CanBlockAdsFromMediaSource() => mediaSourceInfo.blockInterstitialAd;

    public void AddParams(Dictionary<string, string> form) => form["ecpm_payer_version"] = ConfigHandler.LastLoadedVersion();

    public void UpdateMediaSourceInfo(MediaSourceInfo? told) => mediaSourceInfo = told ?? mediaSourceInfo;

    public void OnLogin(EcpmPotentialPayerLoginData? featureData)
    {
        if (featureData is not { } data) return;
        (EcpmEligible, iapEligible) = (data.EcpmEligible ?? EcpmEligible, data.iapEligible ?? iapEligible);
        clientStatKey = data.clientStatKey ?? clientStatKey;
        ConfigHandler.Take(data.config["client_data"].IsObject ? data.config : JSONNode.None);
    }

    /// <summary>Whether one of the player's clips has earned at least what the configuration asks for.</summary>
    private bool CheckIsEcpmValidForThePlayer()
    {
        var best = DuzuCache.AdWatchRevenueCache.Get();
        if (Config?.ecpmValues is not { } least || !(best["rewarded"].Exists || best["interstitial"].Exists)) return false;
        bool Reaches(string format, long value) => best[format].Exists && best[format].Long >= value;
        var isValid = Reaches("rewarded", least.RewardedAdValue) || Reaches("interstitial", least.InterstialAdsValue);
        TW.StatsController.CountV2("events", 1, "potential_payer", "eligible", $"{isValid}");
        return isValid;
    }

    public bool BlockInterstitialAd()
    {
        if (Config is not { } config) return false;
        var isValid = CheckIsEcpmValidForThePlayer();
        return (iapEligible && Utils.IsUserPassingClientConditions(config.conditionsIap))
            || (isValid && EcpmEligible && Utils.IsUserPassingClientConditions(config.conditionsEcpm));
    }

    private bool CanPopupBeShown() =>
        Config?.autoShowPopupFrequency is { } limits
            && popupShowSession.CanPopupBeShown(limits.life_time_frequency, limits.session_frequency, DuzuCache.ShownIapPopupCount);

    /// <summary>Shows the offer, and ends when it is closed; at once when there is none.</summary>
    public Task ShowIAPPopup()
    {
        if (!CanPopupBeShown()) return Task.CompletedTask;
        var (end, shown) = (new TaskCompletionSource(), DuzuCache.ShownIapPopupCount);
        IAPPopupShow.Instance.ShowIapPopups(() => end.TrySetResult());
        if (DuzuCache.ShownIapPopupCount > shown) popupShowSession.UpdateToCache(shown);
        return end.Task;
    }
}

public sealed class EcpmPotentialPayerFeature : Feature
{
    public override void AddExtendedParams(Dictionary<string, string> form) => EcpmPotentialPayer.Instance.AddParams(form);
    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        var told = answer.Part<EcpmPotentialPayerLoginDataResponse>();
        EcpmPotentialPayer.Instance.OnLogin(told.ecpmPotentialPayerConfig);
        EcpmPotentialPayer.Instance.UpdateMediaSourceInfo(told.mediaSourceInfo);
    }
}
