using System.Globalization;

namespace Duzu.Backend.Store;

/// <summary>
/// Brings a file to today's form by the SQL of each feature's "Migrations/1-what.sql", "2-...". Each runs once for a file,
/// which remembers its name, whatever folder it lay in. One that has been published is never changed or renamed again.
/// </summary>
public static class Migrations
{
    /// <param name="folder">Where features have them; a database file of its own has another.</param>
    public static void Run(Database database, string folder = "Migrations")
    {
        database.Change(() => database.Execute("CREATE TABLE IF NOT EXISTS migrations (name TEXT PRIMARY KEY) WITHOUT ROWID"));
        var done = database.Query("SELECT name FROM migrations", row => NameOf(row.GetString(0))).ToHashSet();
        foreach (var (name, resource) in Find(folder).Where(migration => !done.Contains(NameOf(migration.Name))))
            database.Change(() =>
            {
                using var stream = typeof(Migrations).Assembly.GetManifestResourceStream(resource)!;
                database.Execute(new StreamReader(stream).ReadToEnd());
                database.Execute("INSERT INTO migrations (name) VALUES ($name)", ("$name", name));
            });
    }

    /// <summary>"1-what" of "PiggyBank/1-what".</summary>
    private static string NameOf(string path) => path.Split('/')[^1];

    private static IEnumerable<(string Name, string Resource)> Find(string folder) =>
        from resource in typeof(Migrations).Assembly.GetManifestResourceNames()
        let path = resource.Split('/')
        where path.Length == 3 && path[1] == folder && path[2].EndsWith(".sql", StringComparison.Ordinal)
        // Everybody's rows belong to a player.
        orderby path[0] != "Players", path[0], int.Parse(path[2].Split('-')[0], CultureInfo.InvariantCulture)
        select ($"{path[0]}/{path[2][..^4]}", resource);
}
