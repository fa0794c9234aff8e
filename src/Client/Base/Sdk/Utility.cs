/*
 * Unpacks tar archives, gzipped or plain, into a folder below the output folder. Entries are read
 * one after another as the stream delivers them, and existing files are overwritten.
 */
using System.Formats.Tar;
using System.IO.Compression;

namespace TW;

/// <summary>Unpacks archives.</summary>
public static class Utility
{
    public static void ExtractTarGz(Stream stream, string outputDir, string extractFolder)
    {
        using var unzipped = new GZipStream(stream, CompressionMode.Decompress);
        ExtractTar(unzipped, outputDir, extractFolder);
    }

    /// <summary>Unpacks an archive, whose own top folder becomes the given one. Names that lead out of it are refused, links passed over.</summary>
    public static void ExtractTar(Stream stream, string outputDir, string extractFolder)
    {
        var root = AppFolder.Inside(outputDir, [extractFolder]);
        Directory.CreateDirectory(root);
        using var archive = new TarReader(stream);
        while (archive.GetNextEntry() is { } entry)
        {
            var names = entry.Name.Split('/', StringSplitOptions.RemoveEmptyEntries).SkipWhile(n => n == ".").ToArray();
            // Drops the archive's top name: "game/a/b.txt" lands in "a/b.txt" below the root. A
            // lone folder name is the top folder, so it maps to the root itself, while a lone file
            // keeps its name.
            var target = AppFolder.Inside(root, names.Length > 1 ? names[1..] : entry.EntryType == TarEntryType.Directory ? [] : names);
            if (entry.EntryType == TarEntryType.Directory) Directory.CreateDirectory(target);
            else if (entry.EntryType is TarEntryType.RegularFile or TarEntryType.V7RegularFile)
            {
                // A file's folder may have no entry of its own before it, so it's created here.
                Directory.CreateDirectory(Path.GetDirectoryName(target)!);
                entry.ExtractToFile(target, true);
            }
        }
    }
}
