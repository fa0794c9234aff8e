namespace Duzu;

public sealed partial class ConfigurationController
{
    /// <summary>
    /// Stores what the server says of this player's configurations and downloads. Call this before <see cref="CheckAndDownloadConfigurations()"/>.
    /// </summary>
    public void OnUserGet(UserGetResponseData user)
    {
        var downloads = DownloadManager.Instance;
        downloads.UpdateDownloadLimit((uint)Math.Max(0, user.downloadManagerLimit));
        downloads.EnableDownload(user.enableInGameDownload);
        downloads.ForgetFailures();
        SetServerConfigVersions(Records.Read<ServerConfigVersions>(user.tolvi_config_versions));
    }

    /// <summary>Fetches whatever the server has in another version.</summary>
    public void CheckAndDownloadConfigurations()
    {
        CheckAndDownloadConfigurations(ServerVersions);
        foreach (var handler in FeatureList.Rows<ConfigurationHandler>()) handler.Update(ServerVersions);
    }
}
