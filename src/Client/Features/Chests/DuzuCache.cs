using System.Globalization;

namespace Duzu;

public static partial class DuzuCache
{
    private const string Date = "MM/dd/yyyy HH:mm:ss";

    /// <summary>The number of lucky keys that the player has seen in the inbox.</summary>
    public static int LuckyCardSeenCount { get => luckyCardSeenCount_.Value; set => luckyCardSeenCount_.Value = value; }
    private static readonly CacheValue<int> luckyCardSeenCount_ = Number(PerPlayer("tw:t:lucky_card_seen_count", wasShared: true), when: When.Changed);

    /// <summary>What is shown after the chest slots: the picture and the name of the feature that gives another, or <see cref="AllChests"/>.</summary>
    internal static string MoreChests { get => moreChests_.Value; set => moreChests_.Value = value; }
    private static readonly CacheValue<string> moreChests_ = Text(PerPlayer("tw:t:moreChests"), when: When.Changed);
    /// <summary>The value of <see cref="MoreChests"/> when the player has all slots.</summary>
    internal const string AllChests = "all";

    /// <summary>Whether a guest has been told today, at the lucky chest, how to find more friends.</summary>
    public static bool FbLoginPopupOnDailyLuckyChestShown
    {
        get => fbLoginPopupOnDailyLuckyChestShown_.Value;
        set => fbLoginPopupOnDailyLuckyChestShown_.Value = value;
    }
    private static readonly CacheValue<bool> fbLoginPopupOnDailyLuckyChestShown_ = Flag(PerPlayer(CacheKeys.SN_LOGIN_DAILY_LUCKY_CHEST_OPEN, wasShared: true));

    // When friends were sent a key last: id|date,id|date
    private static readonly CacheValue<string> viralCoolDowns_ = Text(PerPlayer("tw:t:viral_cooldown_data", wasShared: true));
    private static readonly PerSession<Dictionary<string, DateTime>> coolDowns_ = new(static () => viralCoolDowns_.Value.Split(',')
        .Select(entry => entry.Split('|'))
        .Where(entry => entry.Length == 2 && DateTime.TryParseExact(entry[1], Date, CultureInfo.InvariantCulture, DateTimeStyles.None, out _))
        .GroupBy(entry => entry[0])
        .ToDictionary(entries => entries.Key, entries => DateTime.ParseExact(entries.Last()[1], Date, CultureInfo.InvariantCulture)));

    /// <summary>The server's time, by which it counts the days.</summary>
    internal static DateTime ServerTime => Utils.ConvertMsTimestampToDate(UserController.Instance.ServerNow);

    public static DateTime GetCoolDownById(string id) => coolDowns_.Value.GetValueOrDefault(id, DateTime.UnixEpoch);
    public static void SetCoolDownById(string id, DateTime date) => coolDowns_.Value[id] = date;
    public static bool CheckViralInviteCoolDownOver(string id) => ServerTime.Date != GetCoolDownById(id).Date;
    public static void UpdateLuckyKeyCoolDownCache() =>
        viralCoolDowns_.Value = string.Join(',', coolDowns_.Value.Select(entry => $"{entry.Key}|{entry.Value.ToString(Date, CultureInfo.InvariantCulture)}"));
}
