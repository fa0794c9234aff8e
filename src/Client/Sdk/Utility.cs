/*
 * Wraps file access so that most operations report failure as a result, and unpacks gzip and tar
 * archives. Simple operations go through Try, which turns input/output and access errors into
 * false and a log entry. The archive methods and RenameFile do not, so their callers must expect
 * exceptions. ExtractTarGz opens and unzips, then leaves the entries to ExtractTar. Two further
 * helpers forward statistics and exceptions.
 */
using System.Collections.Concurrent;
using System.Formats.Tar;
using System.IO.Compression;
using Duzu;
using Engine;

namespace TW;

/// <summary>Files, for callers that ask whether it worked instead of catching.</summary>
public static class Utility
{
    /// <summary>
    /// Used as a set of the paths now being appended to; the values have no meaning.
    /// </summary>
    private static readonly ConcurrentDictionary<string, bool> filesBeingWritten = new();

    public static bool FileExists(string path) => File.Exists(path);
    public static bool DirExists(string path) => Directory.Exists(path);
    public static bool CreateDir(string path) => Try(() => Directory.CreateDirectory(path), "error in creating folder");
    /// <summary>
    /// Null means that there is no such folder, an empty array that it has no files. Subfolders are
    /// not searched.
    /// </summary>
    public static string[]? GetAllFiles(string path) => Directory.Exists(path) ? Directory.GetFiles(path) : null;
    /// <summary>
    /// An existing file counts as success and keeps its content; a new one starts with a single
    /// line break.
    /// </summary>
    public static bool CreateFile(string path) => File.Exists(path) || Try(() => File.WriteAllText(path, "\n"), "error in creating file");
    /// <summary>The file has the old text or the new one, never half of it.</summary>
    public static bool WriteToFile(string path, string data) => Try(() => SafeFile.WriteAllText(path, data), "error in writing to file");

    /// <summary>One append at a time for a file; another one meanwhile is refused.</summary>
    public static bool AppendDataToFile(string path, string data)
    {
        // TryAdd checks and claims the path in one step, so of two threads only one gets through.
        // The other returns at once and its data is not written.
        if (!filesBeingWritten.TryAdd(path, true))
        {
            TWLogger.Log($"same path called twice. Path:{path}");
            return false;
        }
        // The path is released even when the append throws; otherwise later appends to it would be
        // refused.
        try { return Try(() => File.AppendAllText(path, data), "error in appending data to file"); }
        finally { filesBeingWritten.TryRemove(path, out _); }
    }

    /// <summary>Empty when there is none, or none that can be read.</summary>
    public static string ReadFromFile(string path)
    {
        var text = "";
        // The text is assigned only after a complete read, so a failure leaves it empty. A caller
        // cannot tell this from an empty file except by the log.
        if (!File.Exists(path)) TWLogger.info("Utility", "File doesnot exist");
        else Try(() => text = File.ReadAllText(path), "error in reading from file");
        return text;
    }

    /// <summary>
    /// A file that is not there counts as deleted, because File.Delete does not throw for it.
    /// </summary>
    public static bool DeleteFile(string path) => Try(() => File.Delete(path), "error in Deleting file");

    public static void RenameFile(string oldPath, string newPath)
    {
        // A missing source is ignored, but an existing target makes File.Move throw.
        if (File.Exists(oldPath)) File.Move(oldPath, newPath);
    }

    /// <summary>
    /// Only the two kinds of exception named in the filter become false; others, such as for an
    /// invalid argument, reach the caller.
    /// </summary>
    private static bool Try(Action work, string failure)
    {
        try
        {
            work();
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            TWLogger.error("Utility", $"{failure} {exception}");
            return false;
        }
    }

    /// <summary>Unzips a file into a folder, under its name up to the first hyphen; empty when that is there already.</summary>
    public static string UncompressFile(string path, string extractPath)
    {
        // "levels-12.gz" is written as "levels"; a name without a hyphen is kept whole, extension
        // included.
        var target = AppFolder.Inside(extractPath, [Path.GetFileName(path).Split('-')[0]]);
        if (File.Exists(target)) return "";
        SafeFile.Write(target, output =>
        {
            using var zipped = new GZipStream(File.OpenRead(path), CompressionMode.Decompress);
            zipped.CopyTo(output);
        });
        return target;
    }

    public static void ExtractTarGz(string fileName, string extractPath, string extractFolder)
    {
        using var file = File.OpenRead(fileName);
        ExtractTarGz(file, extractPath, extractFolder);
    }

    /// <summary>
    /// Disposing the GZipStream also closes the stream that was passed in, so the caller cannot use
    /// it afterwards.
    /// </summary>
    public static void ExtractTarGz(Stream stream, string outputDir, string extractFolder)
    {
        using var unzipped = new GZipStream(stream, CompressionMode.Decompress);
        ExtractTar(unzipped, outputDir, extractFolder);
    }

    /// <summary>The archive's own top folder becomes the given one. Names that lead out of it are refused, links passed over.</summary>
    public static void ExtractTar(Stream stream, string outputDir, string extractFolder)
    {
        var root = AppFolder.Inside(outputDir, [extractFolder]);
        Directory.CreateDirectory(root);
        using var archive = new TarReader(stream);
        while (archive.GetNextEntry() is { } entry)
        {
            var names = entry.Name.Split('/', StringSplitOptions.RemoveEmptyEntries).SkipWhile(n => n == ".").ToArray();
            // The first name is dropped: "./pack/img/a.png" goes to "img/a.png" under the root. A
            // file with a single name keeps it and lands directly in the root, while a folder with
            // a single name is the root itself.
            var target = AppFolder.Inside(root, names.Length > 1 ? names[1..] : entry.EntryType == TarEntryType.Directory ? [] : names);
            if (entry.EntryType == TarEntryType.Directory) Directory.CreateDirectory(target);
            else if (entry.EntryType is TarEntryType.RegularFile or TarEntryType.V7RegularFile)
            {
                // An archive may list a file without an entry for its folder, so the folder is
                // made here too.
                Directory.CreateDirectory(Path.GetDirectoryName(target)!);
                // An existing file is overwritten, so extracting over an earlier folder renews its
                // files but leaves those that the archive lacks.
                entry.ExtractToFile(target, true);
            }
        }
    }

    public static void sendStats(string counter, int count, string kingdom, string phylum, string classs, string family, string genus) =>
        StatsController.CountV2(counter, count, kingdom, phylum, classs, family, genus);

    /// <summary>
    /// The exception ends here: its full text goes to the crash log and then to the callback, and
    /// nothing is thrown again.
    /// </summary>
    public static void HandleOstrelException(Exception exception, Action<ErrorResponse> sendDataToObservable, CrashLogAction errorAction)
    {
        CrashLogUtils.sendCrashLogs(errorAction, exception.ToString());
        sendDataToObservable(new() { error = exception.ToString() });
    }
}
