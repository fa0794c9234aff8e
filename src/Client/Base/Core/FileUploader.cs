/*
 * Every path becomes its own multipart request, and the requests run side by side. Each upload
 * logs its outcome and answers true or false, and UploadFiles joins these answers into one. An
 * empty list of paths counts as success.
 */
using System.Text;

namespace Duzu;

/// <summary>Sends files of this device to a server, for developers.</summary>
public sealed class FileUploader : AbstractController<FileUploader>
{
    protected override bool BelongsToDevice => true;

    /// <summary>Sends files, and says whether all of them arrived; what failed is in the log.</summary>
    public async Task<bool> UploadFiles(string toolName, IEnumerable<string> filePaths, string url) =>
        (await Task.WhenAll(filePaths.Select(path => Upload(toolName, path, url)))).All(arrived => arrived);

    private static async Task<bool> Upload(string toolName, string path, string url)
    {
        TWLogger.Log($"Upload {path}");
        if (!File.Exists(path))
        {
            // A missing file is answered with false instead of an exception, so that the other
            // uploads still get their results.
            TWLogger.LogException($"File does not exist: {path}");
            return false;
        }
        using var form = new MultipartFormDataContent();
        var file = new ByteArrayContent(await File.ReadAllBytesAsync(path));
        file.Headers.ContentType = new("application/octet-stream");
        form.Add(file, "file", Path.GetFileName(path));
        // The folder goes in a field of its own, because the file's part carries only the bare
        // name: "logs/a.log" is sent as "a.log" with "logs".
        form.Add(new StringContent(Path.GetDirectoryName(path) ?? "", Encoding.UTF8), "folderName");
        form.Add(new StringContent(toolName, Encoding.UTF8), "toolName");
        // The content type comes from the form, since it holds the boundary that separates the
        // parts.
        using var request = WebRequest.Post(url, await form.ReadAsByteArrayAsync(), $"{form.Headers.ContentType}");
        await request;
        var arrived = !request.IsLost() && !request.IsStatusError;
        TWLogger.Log(arrived ? $"Uploaded {path}: {request.Text}" : $"Upload failed: {request.Error} {url} {path}");
        return arrived;
    }
}
