using System.Text;

namespace Duzu.Backend.Inventory;

/// <summary>
/// Things that came later than the game which players have. In "Later" are their records, in the form of those that ship with the
/// game, and their pictures. Clients fetch both, and know them like any other.
/// </summary>
public static class LaterItems
{
    /// <summary>Records that clients fetch.</summary>
    /// <param name="Key">The key under which clients are told the version.</param>
    /// <param name="Path">The place where clients look for the records.</param>
    public sealed record Published(string Key, string Version, string Path, byte[] Bundle);

    /// <summary>All records that clients should have when nothing was published by hand, also in place of others that they have fetched before.</summary>
    public static IReadOnlyList<Published> Configurations { get; } =
    [
        .. Catalogue.Lists.Select(list => Publish(list.File, list.Version, list.Type, list.Asset)),
        Publish("GiftConfiguration", "giftConfigurationVersion", "GiftConfiguration", "GiftConfiguration.asset"),
    ];

    private static Published Publish(string name, string key, string type, string asset)
    {
        var records = Read(name).ToString();
        var (version, file) = ($"{DocumentVersion.Number(records)}", name.ToLowerInvariant());
        var manifest = $$"""{"assets":[{"name":"{{asset}}","type":"{{type}}","file":"{{file}}"}]}""";
        return new(key, version, "/content/" + PathOf(name, version),
            ShippedBundles.Zip([("manifest.json", Encoding.UTF8.GetBytes(manifest)), (file, Encoding.UTF8.GetBytes(records))]));
    }

    /// <summary>The place where clients look for records, in the folder that they fetch from.</summary>
    internal static string PathOf(string name, string version) =>
        $"assets/bundles/Android/configuration/{name.ToLowerInvariant()}/{version}/{name.ToLowerInvariant()}";

    /// <summary>The records that ship with the game, and those of later things.</summary>
    public static JSONNode Read(string name)
    {
        var path = Resources.List("Configurations", ".json").Single(path => path.EndsWith("/" + name, StringComparison.Ordinal));
        var records = JSONNode.Parse(Resources.ReadText(path, ".json"));
        if (ShippedBundles.File($"later/{name}.json") is { } later) Append(records, JSONNode.Parse(Encoding.UTF8.GetString(later)));
        return records;
    }

    /// <summary>Adds records to their lists, also to those within a record that is there already.</summary>
    private static void Append(JSONNode records, JSONNode later)
    {
        foreach (var (key, list) in later.Entries)
        {
            if (!records.Has(key)) records[key] = JSONNode.Array();
            foreach (var one in list)
                if (records[key].FirstOrDefault(known => known["Id"].Text is { Length: > 0 } id && id == one["Id"].Text) is { } known) Append(known, one);
                else records[key].Add(one);
        }
    }
}
