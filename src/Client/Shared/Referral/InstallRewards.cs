namespace Duzu;

/// <summary>Gives whoever came by a campaign what it has promised, as soon as the lobby is free.</summary>
public sealed class InstallRewards : Feature
{
    public override void OnLobby(LobbyComponent lobby) =>
        LobbyTurn.ShowSoon(SendConversionData, static () => ApplicationController.Instance.ConversionData != null);

    private static void SendConversionData()
    {
        var data = ApplicationController.Instance.ConversionData!;
        ApplicationController.Instance.ConversionData = null;
        string Of(string key) => data.GetValueOrDefault(key, "");
        var form = new ConversionData
        {
            campaign = Of("campaign"), deep_link_value = Of("deep_link_value"), install_time = Of("install_time"), media_source = Of("media_source"),
            is_retargeting = Of("is_retargeting"), retargeting_conversion_type = Of("retargeting_conversion_type"),
        };
        Log.Watch(Collect(form, data));
    }

    /// <summary>Collects the gift. When the server can't be reached, the next lobby asks again.</summary>
    private static async Task Collect(ConversionData form, IReadOnlyDictionary<string, string> data)
    {
        var answer = await PromoController.Receive<InstallRewardGrantResponse>("/user/conversionData", form,
            static _ => new("CONGRATULATIONS_TOKEN", "INSTALL_REWARD"));
        if (answer.ErrorCode == NetworkController.RETURN_CODE_HOST_UNREACHABLE) ApplicationController.Instance.ConversionData = data;
    }
}
