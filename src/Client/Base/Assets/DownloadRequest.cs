namespace Duzu;

/// <summary>How urgent a download is; see <see cref="DownloadManager"/> for what comes when.</summary>
public enum DownloadPriority { CONFIG, OWNED, PREVIEW, SUPPORT, NONE, SYNC, FIRSTGAME, ON_DEMAND }

/// <summary>A bundle by name and version.</summary>
/// <param name="Crc">The checksum of the whole file; 0 when it isn't to be tested.</param>
public sealed record AssetBundleParams(string BundleName, uint Version, string Type, uint Crc);

/// <summary>Marks the download of a typed configuration.</summary>
public sealed record ConfigDownloadParams(string Version, ConfigType Type);

/// <summary>
/// A file or a bundle to be fetched, and the callbacks for its end. Of two requests for the same thing only the first one's are called, unless it was
/// given up.
/// </summary>
public sealed class DownloadRequest
{
    /// <summary>Why the last attempt failed.</summary>
    public string ErrorMessage = "";
    /// <summary>Attempts left.</summary>
    public uint Retries = 3;
    public DownloadPriority Priority = DownloadPriority.NONE;
    /// <summary>Gets the bundle, or none when it was only to be fetched.</summary>
    public Action<DownloadRequest, Bundle?>? OnAssetBundleSuccess;
    public Action<DownloadRequest>? OnSuccess;
    public Action<DownloadRequest>? OnFailure;
    public bool DownloadOnly;
    /// <summary>Whether the file lies on the disk, and needs no network.</summary>
    internal bool IsOnDisk;
    /// <summary>When a server that didn't answer is asked again, by <see cref="Clock.RealTime"/>.</summary>
    internal double Earliest;
    /// <summary>When the request is given up if the server still doesn't answer, by <see cref="Clock.RealTime"/>; null while it answers.</summary>
    internal double? Latest;
    /// <summary>Whether the request's caller has been told that the server doesn't answer. The file may still come.</summary>
    internal bool IsGivenUp;
    public AssetBundleParams? AssetBundleInfo;
    public ConfigDownloadParams? ConfigDownloadInfo;
    public string Url = "";
    /// <summary>Where a file goes: a place inside the data folder.</summary>
    public string FileDestination = DownloadManager.GeneratePath("DefaultDownloads");
    /// <summary>For the caller's own use.</summary>
    public string MetaInfo = "";

    public bool IsAssetBundle() => AssetBundleInfo != null;
    public string GetIdentifier() => AssetBundleInfo?.BundleName ?? Url;

    public void SetAssetBundleInfo(AssetBundleParams bundleParams, Action<DownloadRequest, Bundle?> successCallback) =>
        (AssetBundleInfo, OnAssetBundleSuccess) = (bundleParams, successCallback);

    /// <summary>Takes over the callbacks of a newer request for the same thing, and is tried again at once.</summary>
    internal void TakeOver(DownloadRequest other)
    {
        (OnAssetBundleSuccess, OnSuccess, OnFailure) = (other.OnAssetBundleSuccess, other.OnSuccess, other.OnFailure);
        (IsGivenUp, Earliest, Latest) = (false, 0, null);
    }

    public void SetConfigInfo(ConfigType type, string version) => ConfigDownloadInfo = new(version, type);
}
