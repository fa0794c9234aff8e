/*
 * Holds one date per friend id in a dictionary, with a single cached string of `id|date` entries
 * as its stored form. Loading replaces the dictionary; SetCoolDownById changes memory only, so a
 * new date outlasts the run only after UpdateLuckyKeyCoolDownCache has written it.
 */
using System.Globalization;

namespace Duzu;

/// <summary>When each friend may be asked for a lucky key again.</summary>
public static partial class DuzuCache
{
    private const string CoolDownKey = "tw:t:viral_cooldown_data";
    private static readonly Dictionary<string, DateTime> coolDowns_ = [];

    private static void LoadLuckyKeyCoolDowns()
    {
        coolDowns_.Clear();
        // An entry needs at least one character before its first `|` and a readable date; others
        // are skipped, so one bad entry doesn't lose the rest.
        foreach (var entry in Store.GetStringFromCache(CoolDownKey).Split(',', StringSplitOptions.RemoveEmptyEntries))
            if (entry.IndexOf('|') is > 0 and var cut && DateTime.TryParse(entry[(cut + 1)..], CultureInfo.InvariantCulture, out var date))
                SetCoolDownById(entry[..cut], date);
    }

    public static void SetCoolDownById(string id, DateTime date) => coolDowns_[id] = date;
    /// <summary>
    /// An id without an entry reads as Utils.Epoch instead of failing.
    /// </summary>
    public static DateTime GetCoolDownById(string id) => coolDowns_.GetValueOrDefault(id, Utils.Epoch);
    /// <summary>A friend can be asked once a calendar day.</summary>
    public static bool CheckViralInviteCoolDownOver(string id) => Clock.UtcNow.Date > GetCoolDownById(id).Date;

    public static void UpdateLuckyKeyCoolDownCache() =>
        Store.SaveStringToCache(CoolDownKey, string.Join(',', coolDowns_.Select(c => $"{c.Key}|{c.Value.ToString("MM/dd/yyyy HH:mm:ss", CultureInfo.InvariantCulture)}")));
}
