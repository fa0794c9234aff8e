using TW;

namespace Duzu;

/// <summary>Subscriptions with cash for every day. As yet it knows them and their prices; buying and taking are still to come.</summary>
public sealed class GemsDropController : AbstractController<GemsDropController>
{
    private const string ProductType = "subscription", Name = "GemsDrop";

    public GemsDropLoginData? LoginData { get; private set; }

    public bool IsSubscriptionKillSwitchEnabled() => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_SUBSCRIPTIONS_V1) > 1;
    public bool IsGemsDropFeatureEnabled() => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_GEM_DAILY_DRIP_PACK) > 1;
    public bool CanShowGemsDropOffer() => IsSubscriptionKillSwitchEnabled() && IsGemsDropFeatureEnabled();

    public void OnUserLogin(GemsDropLoginData? data)
    {
        if (data == null) return;
        LoginData = data;
        if (data.pack_info.Count == 0) return;
        ConfigurationController.Instance.AddProductsToFetch(new()
        {
            packs = [.. data.pack_info.Select(pack => new ConfigItem { pkg_id = pack.Key, product_type = ProductType, subscriptionName = Name + pack.Key, price = [.. pack.Value.Select(price => (double)price)] })],
        }, true);
        ConfigurationController.Instance.FetchProducts();
    }
}

public static partial class LoginSteps
{
    public static readonly bool Subscriptions = Extended.Add(answer => GemsDropController.Instance.OnUserLogin(answer.dataNode["gemsDropData"].As(GemsDropLoginData.From)));
}
