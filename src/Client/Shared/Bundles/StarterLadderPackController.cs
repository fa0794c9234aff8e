namespace Duzu;

/// <summary>Small packs of coins and cash for players who have hardly paid yet: two sets, each for a purse that runs low.</summary>
public sealed class StarterLadderPackController : AbstractController<StarterLadderPackController>
{
    private static readonly StarterLadderPackType[] types_ = [StarterLadderPackType.Starter, StarterLadderPackType.Ladder];

    private StarterLadderPackConfig _config = new();

    public void ParseConfig(StarterLadderPackConfig config) => _config = config;

    private StarterLadderPack? Find(StarterLadderPackType type) => _config.packsConfig.GetValueOrDefault($"{(int)type}");

    private IEnumerable<string> Packs(StarterLadderPackType type, Func<StarterLadderPack.PackIds, List<string>> currency) =>
        types_.Where(known => type is StarterLadderPackType.None || known == type).Select(Find).OfType<StarterLadderPack>()
            .SelectMany(set => currency(set.packs));

    /// <param name="type"><see cref="StarterLadderPackType.None"/> for both.</param>
    public IEnumerable<string> GetELPCoinPacks(StarterLadderPackType type) => Packs(type, packs => packs.coinPacks);
    public IEnumerable<string> GetELPCashPacks(StarterLadderPackType type) => Packs(type, packs => packs.cashPacks);

    public bool IsStarterOrLadderPack(string pkgId) =>
        GetELPCoinPacks(StarterLadderPackType.None).Concat(GetELPCashPacks(StarterLadderPackType.None)).Contains(pkgId);

    /// <summary>The packs that the store has now.</summary>
    public List<MoneyPack> GetVisibleELPCoinPacks(StarterLadderPackType type) => Visible(GetELPCoinPacks(type), ItemTypes.Coins);
    public List<MoneyPack> GetVisibleELPCashPacks(StarterLadderPackType type) => Visible(GetELPCashPacks(type), ItemTypes.Cash);
    private static List<MoneyPack> Visible(IEnumerable<string> ids, string currency) =>
        [.. ids.Join(StoreController.Instance.PacksOf(currency), id => id, pack => pack.id, (_, pack) => pack)];

    /// <param name="packType">The set that helps the player; <see cref="StarterLadderPackType.None"/> for neither.</param>
    /// <param name="popUpInt">Seconds from one popup to the next.</param>
    /// <param name="eligibleToShow">Whether it's time for the popup.</param>
    public void SetEligibleStarterPackLadderMeta(out StarterLadderPackType packType, out int popUpInt, out bool eligibleToShow)
    {
        (packType, popUpInt, eligibleToShow) = (StarterLadderPackType.None, -1, false);
        if (!UserController.Instance.UserOnlineLoginComplete || UserController.GetCurrentUser() is not { } user) return;
        var owned = UserController.Instance.Purse.Owned;
        packType = Array.Find(types_,
            type => Find(type)?.popupThreshold is { } low && (owned.Cash <= low.cash || owned.Coins <= low.coins)
                && GetVisibleELPCashPacks(type).Count + GetVisibleELPCoinPacks(type).Count > 0);
        if (packType == StarterLadderPackType.None)
        {
            ForgetNotification();
            return;
        }
        popUpInt = Find(packType)!.popuptimeInterval;
        if (user.DaysSinceAccountCreated >= _config.minUserAgeForNotif) QueueNotification(popUpInt, StarterLadderPackType.None);
        eligibleToShow = Utils.SecondsNow() - DuzuCache.ELPPopUpLastShown > popUpInt && Match.Last.Initialized && !EarlyPayerIapController.Instance.canShowIAP;
    }

    /// <summary>Schedules a reminder, unless one is scheduled already.</summary>
    private static void QueueNotification(int timeInterval, StarterLadderPackType type)
    {
        const int first = 5;
        var (now, due) = (Utils.SecondsNow(), DuzuCache.ELPNotifTime);
        if (due >= now) return;
        var wait = _TWSDK.NotificationHelper.UntilPolite(due != -1 && timeInterval + due - now is >= 0 and var rest ? rest : timeInterval / first);
        _TWSDK.NotificationHelper.QueueELPNotification(wait, type);
        DuzuCache.ELPNotifTime = now + wait / 1000;
    }

    /// <summary>Drops the reminder: the purse is full again.</summary>
    private static void ForgetNotification()
    {
        if (DuzuCache.ELPNotifTime <= Utils.SecondsNow()) return;
        _TWSDK.NotificationHelper.QueueELPNotification(0, StarterLadderPackType.None);
        DuzuCache.ELPNotifTime = -1;
    }
}

public sealed class StarterLadderPackFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("SLPackConfig", "SLPackConfigVersion", "tw:t:SLPackConfigVersion")
        {
            IsExtended = true, Document = "slConfig", Version = "slConfig.version",
            Take = document => StarterLadderPackController.Instance.ParseConfig(Records.Read<StarterLadderPackConfig>(document)),
        },
    ];
}

public static partial class DuzuCache
{
    /// <summary>When the player is reminded of small packs, or was last, in seconds.</summary>
    public static long ELPNotifTime { get => elpNotifTime_.Value; set => elpNotifTime_.Value = value; }
    private static readonly CacheValue<long> elpNotifTime_ = Long(PerPlayer("tw:elPNotifTime", wasShared: true), -1);

    /// <summary>When the popup with small packs was last shown, in seconds.</summary>
    public static long ELPPopUpLastShown { get => elpPopUpLastShown_.Value; set => elpPopUpLastShown_.Value = value; }
    private static readonly CacheValue<long> elpPopUpLastShown_ = Long(PerPlayer("tw:elPPopUpLastShown", wasShared: true), -1);
}
