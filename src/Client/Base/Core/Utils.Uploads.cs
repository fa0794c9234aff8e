using System.Collections;

namespace Duzu;

public static partial class Utils
{
    private const int FilesInBatch = 100;
    private const float BeforeUploads = 1.5f, BetweenBatches = 3;

    /// <summary>Uploads files of this device to the server, a hundred at a time, for developers.</summary>
    /// <param name="uploadFolder">The name under which the server keeps the files.</param>
    /// <param name="files">The paths of the files.</param>
    /// <param name="url">The server.</param>
    public static IEnumerator UploadRequested(string uploadFolder, string[] files, string url)
    {
        yield return Wait.Seconds(BeforeUploads);
        var endpoint = (new Uri(url).Port == 4000 ? url.Replace(":4000", ":5555") : url + "/admin") + "/upload-file";
        var uploads = new List<Task<bool>>();
        foreach (var (index, batch) in files.Chunk(FilesInBatch).Index())
        {
            uploads.Add(FileUploader.Instance.UploadFiles(uploadFolder, batch, endpoint));
            TW.StatsController.CountV2("debug", 0, "appdump", $"{files.Length}", $"{index + 1}");
            yield return Wait.Seconds(BetweenBatches);
        }
        yield return Wait.Until(() => uploads.TrueForAll(upload => upload.IsCompleted));
        // A dump with a file missing is asked for again.
        if (uploads.TrueForAll(upload => upload is { IsCompletedSuccessfully: true, Result: true })) DuzuCache.GameDataDump = true;
    }
}
