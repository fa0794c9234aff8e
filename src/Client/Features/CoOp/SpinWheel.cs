namespace Duzu;

/// <summary>The wheel within an event: the server turns it, and says what has come of it.</summary>
public sealed class SpinWheelController : MiniGameController<SpinWheelController>
{
    private const string PathKey = "path";

    private string asked_ = "";

    /// <summary>What is on the wheel; null until it's known.</summary>
    public SpinWheelConfig? Config { get; private set; }
    /// <summary>The team and the event, for statistics.</summary>
    public string[] TrackingData { get; private set; } = [];
    public IMiniGameHandler Handler => m_handler;
    public SpinWheelAssets Assets { get; } = new();

    /// <summary>Told when it has become known what is on the wheel.</summary>
    public News Configured { get; } = new();

    protected override void Initialize() => _ = new Renewal(this, () => Config == null && m_apiPath.Length > 0, FetchConfig);

    public void Initialize(IMiniGameHandler handler, string apiPath, params string[] trackingData)
    {
        TrackingData = trackingData;
        var before = (m_configFilePath, m_apiPath);
        base.Initialize(handler, SpinWheelRoutes.Game, apiPath);
        if ((m_configFilePath, m_apiPath) == before) return;
        Config = null;
        // The event may have had another wheel.
        if (GetDownloadedConfig() is { IsObject: true } kept && kept[PathKey].Text is var path && (path.Length == 0 || path == apiPath)) Take(kept);
        else Log.Watch(FetchConfig());
    }

    public void Take(JSONNode config)
    {
        Config = Records.Read<SpinWheelConfig>(config);
        Assets.Resolve(Config.assetBundleDetails, Configured.Tell);
        Configured.Tell();
    }

    private async Task FetchConfig()
    {
        var path = m_apiPath;
        if (path.Length == 0 || asked_ == path) return;
        asked_ = path;
        var answer = await Server.Insist<MiniGameAnswer<SpinWheelClientData>>($"/{path}/{SpinWheelRoutes.ClientData}");
        // Another event may have begun meanwhile.
        if (asked_ == path) asked_ = "";
        if (path != m_apiPath || answer.Payload?.data.CG is not { IsObject: true } config) return;
        config[PathKey] = path;
        SaveConfig(config);
        Take(config);
    }

    /// <summary>Asks at once what is on the wheel, if that isn't known yet.</summary>
    public void Refresh()
    {
        if (Config == null && m_apiPath.Length > 0) Log.Watch(FetchConfig());
    }

    /// <summary>Turns the wheel, and returns the field on which it comes to rest; -1 for no turn.</summary>
    public async Task<int> PlayerTap(int multiplier)
    {
        if (Config is not { } config || m_apiPath.Length == 0 || UserController.GetCurrentUser() is not { } player) return -1;
        var request = new SpinWheelPlayerTap { request_id = GenerateRequestID(player.Pid, SpinWheelRoutes.PlayerTap), multiplier = multiplier };
        m_handler.AddPlayerTapRequestParams(request);
        var answer = await Server.Call<MiniGameAnswer<SpinWheelTapData>>($"/{m_apiPath}/{SpinWheelRoutes.PlayerTap}", request);
        if (answer is not { Success: true, Payload: { } told })
        {
            Claim.Explain(answer);
            return -1;
        }
        if (told.data.HU.IsObject) m_handler.OnMiniGameServerUpdate(told.data.HU);
        return told.data.SI is { } field && field < config.slots.Length ? field : -1;
    }
}
