using System.Security.Cryptography;
using System.Text;

namespace Duzu.Backend.Players;

/// <summary>Keeps the pictures that players have at other accounts. Each has a name that nobody can guess, and a new picture has a new name.</summary>
[Service]
public sealed class PlayerPictures(Database database)
{
    /// <summary>Stores a player's picture from a provider, in place of the one before.</summary>
    /// <param name="pid">The player.</param>
    /// <param name="source">The provider that it comes from.</param>
    /// <param name="picture">Its file.</param>
    public void Keep(string pid, string source, byte[] picture)
    {
        // Two players with the same picture get different names for it: nobody learns that they are the same person.
        var name = Convert.ToHexStringLower(SHA256.HashData([.. Encoding.UTF8.GetBytes($"{pid} {source}"), .. picture]))[..32];
        database.Execute("INSERT OR REPLACE INTO playerPictures (pid, source, name, picture) VALUES ($pid, $source, $name, $picture)",
            ("$pid", pid), ("$source", source), ("$name", name), ("$picture", picture));
    }

    public void Forget(string pid, string source) =>
        database.Execute("DELETE FROM playerPictures WHERE pid = $pid AND source = $source", ("$pid", pid), ("$source", source));

    /// <summary>The name of the player's picture; empty for none.</summary>
    public string NameOf(string pid) =>
        database.Query("SELECT name FROM playerPictures WHERE pid = $pid", row => row.GetString(0), ("$pid", pid)).FirstOrDefault("");

    public byte[]? Find(string name) =>
        database.Query("SELECT picture FROM playerPictures WHERE name = $name", row => row.GetFieldValue<byte[]>(0), ("$name", name)).FirstOrDefault();
}
