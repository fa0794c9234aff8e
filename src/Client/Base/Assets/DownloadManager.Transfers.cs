/*
 * Runs the downloads that ProcessQueue has taken off the waiting list, from the web request to the
 * callback. Start takes a slot and hands over to FetchFile or FetchBundle, which end in Finish on
 * success and in Fail otherwise. Fail tells two cases apart: a server that doesn't answer leaves
 * the request registered and waiting, while another error costs one of its retries. The slot
 * count, the map of queued identifiers and the pause are shared with the queue, so a transfer must
 * give back its slot exactly once, however it ends.
 */
namespace Duzu;

public sealed partial class DownloadManager
{
    /// <summary>
    /// Seconds of game time until a server that doesn't answer is asked again, and until the download is given up: the server may just be starting.
    /// </summary>
    private const float PauseWithoutAnswer = 1, LongestAbsence = 15;
    /// <summary>
    /// The first and the longest pause, in seconds, between tries of downloads that were given up. One of them finds out whether the server answers
    /// again, and the others follow.
    /// </summary>
    private const float FirstPauseInSilence = 5, LongestPauseInSilence = 60;
    private float pauseInSilence_ = FirstPauseInSilence;
    /// <summary>
    /// Until this time ProcessQueue passes over downloads that were given up; others aren't held
    /// back by it.
    /// </summary>
    private double silentUntil_;

    private void Start(DownloadRequest dr)
    {
        // The slot is taken before the first await, so that the queue counts it at once. Nobody
        // awaits the task: the outcome reaches the caller through the callbacks.
        InProgressDownloadsCount++;
        _ = dr.IsAssetBundle() ? FetchBundle(dr) : FetchFile(dr);
    }

    private async Task FetchFile(DownloadRequest dr)
    {
        var config = dr.ConfigDownloadInfo;
        try
        {
            using var request = WebRequest.Get(dr.Url);
            await request;
            if (request.Error.Length > 0 || request.IsLost())
            {
                // False from Fail means that the request only waits for a silent server, so such a
                // try isn't counted.
                if (Fail(dr, request.Error, request.IsLost()) && config != null)
                {
                    Count("simpleAsset", "failure", $"{config.Type}", config.Version);
                    Count($"{request.Error}_{request.IsNetworkError}_{request.IsStatusError}_{request.Status}", $"{config.Type}", config.Version);
                }
                return;
            }
            if (config != null) Count("simpleAsset", "success", $"{config.Type}", config.Version);
            var path = GeneratePath(dr.FileDestination);
            await Task.Run(() => SafeFile.WriteAllBytes(path, request.Bytes));
        }
        catch (Exception exception)
        {
            TWLogger.LogException(new IOException($"Download Manager: Writing to file failed: {exception.Message} url: {dr.Url}", exception));
            // A failed write counts as an ordinary error, not as a silent server, so it uses up a
            // retry.
            Fail(dr, exception.Message);
            return;
        }
        // Finish and the reset come before the callback, so that it can enqueue the same address
        // anew with its tries restored.
        Finish(dr);
        downloadsRetries_[dr.GetIdentifier()] = 0;
        Log.Tell(dr.OnSuccess, dr);
        ProcessQueue();
    }

    private async Task FetchBundle(DownloadRequest dr)
    {
        var (name, version, type, crc) = dr.AssetBundleInfo!;
        Bundle? bundle = null;
        try
        {
            var cache = Bundles;
            // A stored bundle that is only to be fetched isn't even opened. One that opens as null
            // is fetched again, as if it weren't stored.
            if (!cache.Has(name, version) || !dr.DownloadOnly && (bundle = await Task.Run(() => cache.Open(name, version))) == null)
            {
                if (await Fetch(dr, name, version, type) is not { } bytes) return;
                // Thrown before Store, so damaged bytes don't get into the cache; the catch below
                // turns this into a failed try.
                if (crc != 0 && Checksum.Crc32(bytes) != crc) throw new InvalidDataException($"The bundle '{name}' of version {version} is damaged");
                bundle = await Task.Run(() => cache.Store(name, version, bytes));
                cache.KeepOnly(name, version);
            }
        }
        catch (Exception exception)
        {
            TWLogger.LogException(exception);
            Fail(dr, exception.Message);
            return;
        }
        Finish(dr);
        downloadsRetries_[dr.GetIdentifier()] = 0;
        // DownloadOnly is read again here, because Enqueue may have cleared it during the transfer
        // when somebody asked to use the bundle.
        if (dr.OnAssetBundleSuccess is { } tell) Log.Guard(() => tell(dr, dr.DownloadOnly ? null : bundle));
        ProcessQueue();
    }

    /// <summary>Fetches a bundle's bytes; null when it failed, which the request has been told.</summary>
    private async Task<byte[]?> Fetch(DownloadRequest dr, string name, uint version, string type)
    {
        var start = Utils.MillisecondsNow();
        using var request = WebRequest.Get(GenerateUrl(name, type, version, out var cdnVariant));
        await request;
        var hasFailed = request.Error.Length > 0 || request.IsLost();
        if (hasFailed && !Fail(dr, request.Error, request.IsLost())) return null;
        var (result, status) = (hasFailed ? "failure" : "success", (int)request.Status);
        TW.StatsController.CountV2("debug", result == "failure" ? status : 1, "download_manager", "assetBundle", result, name, $"{version}");
        TW.StatsController.CountV2("network", (int)(Utils.MillisecondsNow() - start), result == "failure" ? "dm_ab_fail" : "dm_ab_success", $"{name}_{version}",
            $"{status}", $"variant_{cdnVariant}");
        if (result == "success") return request.Bytes;
        TW.StatsController.CountV2("debug", status, "download_manager_assetBundle_fail", $"{name}_{version}", request.Error, $"{request.IsStatusError}");
        return null;
    }

    private void Finish(DownloadRequest dr)
    {
        // Ordinary failures come through here too, and also end the silence. The identifier must
        // be freed, or Enqueue would take the next request for a duplicate.
        InProgressDownloadsCount--;
        (silentUntil_, pauseInSilence_) = (0, FirstPauseInSilence);
        queuedDownloadUrls_.Remove(dr.GetIdentifier());
    }

    /// <returns>False while a server doesn't answer and is only asked again: that needn't be counted.</returns>
    private bool Fail(DownloadRequest dr, string errorMessage, bool isServerAway = false)
    {
        TWLogger.Log($"DownloadManager::OnFailure {dr.GetIdentifier()} {errorMessage}");
        dr.ErrorMessage = errorMessage;
        if (isServerAway)
        {
            InProgressDownloadsCount--;
            // The identifier stays registered meanwhile, so a second request for the same thing
            // joins this one.
            downloads_.Add(dr);
            // The deadline is set at the first silence only. With a pace of 1, a first miss at 100
            // sets it to 115 and the next try to 101; a miss at 115 or later gives up.
            if ((dr.Latest ??= Clock.RealTime + LongestAbsence * Clock.Pace) > Clock.RealTime)
            {
                dr.Earliest = Clock.RealTime + PauseWithoutAnswer * Clock.Pace;
                return false;
            }
            silentUntil_ = Clock.RealTime + pauseInSilence_ * Clock.Pace;
            if (dr.IsGivenUp)
            {
                // Doubled after use: after giving up, the pauses run 5, 5, 10, 20, 40, 60 and stay
                // at 60 until Finish resets them.
                pauseInSilence_ = Math.Min(2 * pauseInSilence_, LongestPauseInSilence);
                return false;
            }
            dr.IsGivenUp = true;
            Log.Tell(dr.OnFailure, dr);
            return true;
        }
        Finish(dr);
        dr.Latest = null;
        // With 0 retries the download is tried for as long as the queue takes it.
        if (dr.Retries-- != 1)
        {
            // Works only after Finish has freed the identifier. Enqueue also keeps its own limit:
            // while that is 1, it refuses the third entry and calls OnFailure, though Retries
            // began at 3.
            Enqueue(dr);
            return true;
        }
        // A caller who was told when the download was given up isn't told twice.
        if (!dr.IsGivenUp) Log.Tell(dr.OnFailure, dr);
        return true;
    }

    private static void Count(string phylum, string classs, string family, string genus = "") =>
        TW.StatsController.CountV2("debug", 1, "download_manager", phylum, classs, family, genus);
}
