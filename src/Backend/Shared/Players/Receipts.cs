/*
 * Issues and checks receipts of the form "pid.end.signature" with a single HMAC-SHA256 key from
 * the database; the signature is computed anew at each check, so no receipt is stored.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Duzu.Backend.Players;

/// <summary>The proof that a client hands to a game server instead of the player's token: who it is and until when, signed.</summary>
[Service]
public sealed class Receipts
{
    private static readonly TimeSpan validity_ = TimeSpan.FromHours(12);
    private readonly byte[] key_;

    public Receipts(Database database)
    {
        // A key that is there already stays, so receipts from before a restart still hold; hence
        // the key is read back below.
        database.Change(() => database.Execute("INSERT OR IGNORE INTO secrets (name, value) VALUES ('receipts', $key)",
            ("$key", RandomNumberGenerator.GetBytes(32))));
        key_ = database.Query("SELECT value FROM secrets WHERE name = 'receipts'", row => (byte[])row["value"])[0];
    }

    public string Issue(string pid)
    {
        var claim = $"{pid}.{(ServerTime.Now + validity_).ToUnixTimeSeconds()}";
        return $"{claim}.{Sign(claim)}";
    }

    public bool Proves(string receipt, string pid)
    {
        // A pid with a dot would give four parts and never pass.
        if (receipt.Split('.') is not [var owner, var end, var signature] || owner != pid) return false;
        // The end is in Unix seconds, digits only; in that very second the receipt no longer
        // counts.
        return CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(Sign($"{owner}.{end}")), Encoding.UTF8.GetBytes(signature))
            && long.TryParse(end, NumberStyles.None, CultureInfo.InvariantCulture, out var seconds) && seconds > ServerTime.Now.ToUnixTimeSeconds();
    }

    private string Sign(string claim) => Convert.ToHexStringLower(HMACSHA256.HashData(key_, Encoding.UTF8.GetBytes(claim)));
}
