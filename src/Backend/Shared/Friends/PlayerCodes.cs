using System.Security.Cryptography;

namespace Duzu.Backend.Friends;

/// <summary>Codes that players tell each other to be found, such as FOX4827.</summary>
[Service]
public sealed class PlayerCodes(Database database)
{
    private const int Signs = 4, PlainTries = 5;
    /// <summary>The signs behind the word: when most numbers are taken, letters make room for fifty million more; without vowels they make no words.</summary>
    private const string Digits = "0123456789", Consonants = "BCDFGHJKMNPQRSTVWXZ";

    // Random letters sooner or later make a word that nobody wants to be called.
    private static readonly string[] words_ =
    [
        "ACE", "ANT", "APE", "ASH", "BAY", "BEE", "BUN", "CAT", "COB", "COD", "CUB", "CUP", "DAY", "DEN", "DEW", "DOE", "EEL", "ELF", "ELK", "ELM",
        "EMU", "FAN",
        "FIG", "FIN", "FIR", "FOG", "FOX", "GEM", "HAT", "HEN", "HUT", "ICE", "INK", "IVY", "JAM", "JAR", "JAY", "KEY", "KID", "KIT", "KOI", "LAP",
        "LEO", "LOG", "MAP",
        "MIX", "NET", "NUT", "OAK", "OAT", "OWL", "PAW", "PEA", "PEN", "PIE", "PUP", "RAM", "RAY", "RUG", "RYE", "SEA", "SKY", "SUN", "TEA", "TIN",
        "TOY", "WEB", "WIG",
        "YAK", "YAM", "YEW", "ZEN", "ZOO",
    ];

    public string Of(string pid)
    {
        for (var tries = 0; ; tries++)
        {
            if (database.Query("SELECT code FROM playerCodes WHERE pid = $pid", row => row.GetString(0), ("$pid", pid)) is [var code]) return code;
            code = $"{words_[RandomNumberGenerator.GetInt32(words_.Length)]}"
                + $"{RandomNumberGenerator.GetString(tries < PlainTries ? Digits : Digits + Consonants, Signs)}";
            database.Execute("INSERT OR IGNORE INTO playerCodes (pid, code) VALUES ($pid, $code)", ("$pid", pid), ("$code", code));
        }
    }

    public string? FindOwner(string code) =>
        database.Query("SELECT pid FROM playerCodes WHERE code = $code", row => row.GetString(0), ("$code", code.Replace(" ", "").ToUpperInvariant()))
            .FirstOrDefault();
}
