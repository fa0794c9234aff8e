namespace Duzu;

public sealed partial class ConfigurationController
{
    /// <summary>Takes what the server says about this player's configurations. Before <see cref="CheckAndDownloadConfigurations"/>.</summary>
    public void OnUserGet(UserGetResponseData user)
    {
        var downloads = DownloadManager.Instance;
        downloads.UpdateDownloadLimit((uint)Math.Max(0, user.downloadManagerLimit));
        downloads.EnableDownload(user.enableInGameDownload);
        downloads.ForgetFailures();
        SetOverrideConfig(Maps.Of(user.Node["inventoryPackOverride"], Maps.Texts));
        // From what was loaded: the last login may have replaced packs, for this player or for another.
        DiceConfiguration.Initialize();
        FrameConfiguration.Initialize();
        UpdateWithOverrideConfig("dice");
        UpdateWithOverrideConfig("frame");
        SetServerConfigVersions(Records.Read<ServerConfigVersions>(user.tolvi_config_versions));
    }

    /// <summary>Fetches whatever the server has in another version.</summary>
    public void CheckAndDownloadConfigurations()
    {
        CheckAndDownloadConfigurations(ServerVersions);
        Update(Pawn, ServerVersions.pawnConfigurationVersion);
        Update(TileTrail, ServerVersions.trailConfigurationVersion);
        Update(StarterPackAssetConfignHandler.CreateSingleTon(), ServerVersions.starterPackAssetConfigVersion);

        static void Update<T>(AbstractAwsScriptableObjHandler<T> handler, string version) where T : class, new()
        {
            // What is no version is refused; the others are still fetched.
            if (version.Length > 0 && version != handler.LastLoadedVersion()) Log.Guard(() => handler.DownloadAndLoadAssetConfig(version));
        }
    }
}
