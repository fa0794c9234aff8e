using System.Security.Cryptography;
using Duzu.Backend.Store;

namespace Duzu.Backend.Accounts;

/// <summary>The pictures that players have at a provider. Each goes by a name that nobody guesses, and a new one by a new name.</summary>
[Service]
public sealed class AccountPictures(Database database)
{
    internal void Keep(string pid, Identity identity)
    {
        if (identity.Picture is not { } picture) return;
        // A picture that both have tells nobody that they are the same.
        var name = Convert.ToHexStringLower(SHA256.HashData([.. System.Text.Encoding.UTF8.GetBytes($"{pid} {identity.Provider} {identity.Subject}"), .. picture]))[..32];
        database.Execute("INSERT OR REPLACE INTO accountPictures (pid, provider, name, picture) VALUES ($pid, $provider, $name, $picture)",
            ("$pid", pid), ("$provider", identity.Provider), ("$name", name), ("$picture", picture));
    }

    internal void Forget(string pid, string provider) => database.Execute("DELETE FROM accountPictures WHERE pid = $pid AND provider = $provider", ("$pid", pid), ("$provider", provider));

    /// <summary>Empty for who has none.</summary>
    public string NameOf(string pid) => database.Query("SELECT name FROM accountPictures WHERE pid = $pid", row => row.GetString(0), ("$pid", pid)).FirstOrDefault("");

    internal byte[]? Find(string name) => database.Query("SELECT picture FROM accountPictures WHERE name = $name", row => row.GetFieldValue<byte[]>(0), ("$name", name)).FirstOrDefault();
}
