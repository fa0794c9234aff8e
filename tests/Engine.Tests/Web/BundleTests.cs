/*
 * Checks that a bundle, a zip with a manifest of its assets, survives the way from bytes through
 * BundleCache to a lookup by name and type, and that damaged ones are turned away. Zip packs files
 * in memory, and good_ is the sound bundle that both methods store in the temporary folder_, which
 * is deleted after each.
 */
using System.IO.Compression;

namespace Engine.Tests;

public sealed class BundleTests : IDisposable
{
    private readonly string folder_ = Directory.CreateTempSubdirectory().FullName;
    public void Dispose() => Directory.Delete(folder_, true);

    public sealed class Skin { public int Level; }

    /// <summary>
    /// The archive must be closed before ToArray, since a zip's directory is written last. Each
    /// entry is closed before the next, as an archive being created allows only one open at a time.
    /// </summary>
    private static byte[] Zip(params (string Name, string Text)[] files)
    {
        var zip = new MemoryStream();
        using (var archive = new ZipArchive(zip, ZipArchiveMode.Create, true))
            foreach (var (name, text) in files)
                using (var writer = new StreamWriter(archive.CreateEntry(name).Open())) writer.Write(text);
        return zip.ToArray();
    }

    /// <summary>
    /// Two assets are called Brick and differ in type, so a lookup by name alone would mix them up.
    /// </summary>
    private static readonly byte[] good_ = Zip(
        ("manifest.json", """{"assets":[{"name":"Brick","type":"picture","file":"a.svg"},{"name":"Brick","type":"Skin","file":"b.json"},{"name":"Stone","type":"TheirSkin","file":"b.json"}]}"""),
        ("a.svg", """<svg xmlns="http://www.w3.org/2000/svg" width="10" height="20"><rect width="10" height="20" fill="red"/></svg>"""),
        ("b.json", """{"Level":3}"""));

    [Fact]
    public void Assets_are_found_by_name_and_type_until_it_is_unloaded()
    {
        var cache = new BundleCache(folder_);
        cache.Store("Dice", 1, good_);
        cache.Store("Dice", 2, good_);
        cache.KeepOnly("dice", 2);
        Assert.Equal((false, true), (cache.Has("dice", 1), cache.Has("DICE", 2)));
        var bundle = cache.Open("dice", 2)!;
        var picture = bundle.Picture("brick")!;
        // Drawn at twice the size that the SVG gives, 10 by 20.
        Assert.Equal((20, 40), (picture.Width, picture.Height));
        Assert.Equal((3, 3), (bundle.Record<Skin>()!.Level, bundle.Record<Skin>("Brick")!.Level));
        // Others call the class otherwise.
        Assert.Equal(3, bundle.Record<Skin>("stone")!.Level);
        Assert.Null(bundle.Text("brick"));
        bundle.Unload();
        Assert.Null(bundle.Picture("brick"));
        // A picture already handed out outlives its bundle; only new lookups come back empty.
        Assert.NotEqual(0, picture.Handle);
    }

    [Fact]
    public void What_is_damaged_or_leads_elsewhere_is_refused()
    {
        var cache = new BundleCache(folder_);
        Assert.Throws<InvalidDataException>(() => cache.Store("a", 1, [1, 2, 3]));
        Assert.Throws<InvalidDataException>(() => cache.Store("a", 1, Zip(("x", ""))));
        Assert.Throws<InvalidDataException>(() => cache.Store("a", 1, Zip(("manifest.json", "[]"))));
        Assert.Throws<InvalidDataException>(() => cache.Store("a", 1, Zip(("manifest.json", "{\"assets\":["))));
        Assert.False(cache.Has("a", 1));
        Assert.Throws<UnauthorizedAccessException>(() => cache.Has("../../a", 1));
        cache.Store("a", 1, good_);
        // The file is spoilt after Store had accepted it: Open answers null, and the entry no
        // longer counts as held.
        File.WriteAllText(Path.Combine(folder_, "a", "1.zip"), "half");
        Assert.Null(cache.Open("a", 1));
        Assert.False(cache.Has("a", 1));
        // One wrong byte in a file that isn't packed: only its checksum tells.
        var zip = new MemoryStream();
        using (var archive = new ZipArchive(zip, ZipArchiveMode.Create, true))
        using (var writer = new StreamWriter(archive.CreateEntry("manifest.json", CompressionLevel.NoCompression).Open())) writer.Write("""{"assets":[{"name":"Brick"}]}""");
        var bytes = zip.ToArray();
        // B becomes C, which leaves the manifest valid JSON of the same length.
        bytes[bytes.AsSpan().IndexOf("Brick"u8)]++;
        Assert.Throws<InvalidDataException>(() => new Bundle("a", bytes));
    }
}
