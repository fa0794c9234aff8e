using System.Globalization;

namespace Duzu.Backend.Store;

/// <summary>
/// Brings a file to today's form by the SQL of each feature's "Migrations/1-what.sql", "2-...". Each runs once for a file,
/// which remembers its name, whatever folder it lay in. One that has been published is never changed or renamed again.
/// </summary>
public static class Migrations
{
    /// <param name="folder">The folder with the migrations in that of each feature; those of another database file have a folder of their own.</param>
    /// <exception cref="NewerFileException">This version would misread it, and write what the newer one can't read.</exception>
    public static void Run(Database database, string folder = "Migrations")
    {
        database.Change(() => database.Execute("CREATE TABLE IF NOT EXISTS migrations (name TEXT PRIMARY KEY) WITHOUT ROWID"));
        var (all, ran) = (Find(folder).ToArray(), database.Query("SELECT name FROM migrations", row => row.GetString(0)));
        if (ran.ExceptBy(all.Select(migration => NameOf(migration.Name)), NameOf).Any(IsOurs)) throw new NewerFileException(database.File);
        var done = ran.Select(NameOf).ToHashSet();
        foreach (var (name, resource) in all.Where(migration => !done.Contains(NameOf(migration.Name))))
            database.Change(() =>
            {
                using var stream = typeof(Migrations).Assembly.GetManifestResourceStream(resource)!;
                database.Execute(new StreamReader(stream).ReadToEnd(), ("$now", ServerTime.Now.ToUnixTimeSeconds()));
                database.Execute("INSERT INTO migrations (name) VALUES ($name)", ("$name", name));
            });
    }

    /// <summary>The name of a migration without its feature: "1-what" of "PiggyBank/1-what".</summary>
    private static string NameOf(string path) => path.Split('/')[^1];

    /// <summary>Whether a migration is of a feature that there is. One that has been taken away has left something in the file, which does no harm.</summary>
    private static bool IsOurs(string path) =>
        typeof(Migrations).Assembly.GetTypes().Any(type => type.Namespace == $"{nameof(Duzu)}.{nameof(Backend)}.{path.Split('/')[0]}");

    private static IEnumerable<(string Name, string Resource)> Find(string folder) =>
        from resource in typeof(Migrations).Assembly.GetManifestResourceNames()
        let path = resource.Split('/')
        where path.Length == 3 && path[1] == folder && path[2].EndsWith(".sql", StringComparison.Ordinal)
        // Players come first: everybody's rows refer to them.
        orderby path[0] != "Players", path[0], int.Parse(path[2].Split('-')[0], CultureInfo.InvariantCulture)
        select ($"{path[0]}/{path[2][..^4]}", resource);
}

public sealed class NewerFileException(string path)
    : Exception($"{path} has been changed by a newer version of Duzu, and stays as it is. Start that version, or put back a copy from before.");
