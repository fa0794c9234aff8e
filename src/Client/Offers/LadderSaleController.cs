/*
 * Keeps the ladder sales and ties them to the rest of the client. A login hands the server's
 * LadderSales to the controller through LoginSteps; the lobby entries and the automatic offer then
 * ask it by id what is on. Everything turns on progressPointer, the index of the next step to
 * take: it equals the number of tiers once all are taken. Find tells whether a ladder still runs,
 * Climbable whether it also has a step left.
 */
namespace Duzu;

/// <summary>Rewards that are taken one after the other; the server knows where the player stands.</summary>
public sealed class LadderSaleController : SaleController<LadderSaleController, LadderSales>
{
    /// <summary>
    /// Time of day for the reminder, 10:40 on the player's own clock.
    /// </summary>
    private static readonly TimeSpan reminder_ = new(10, 40, 0);

    protected override string Path => "/ladders";
    /// <summary>
    /// Only steps with a price become products; free ones are collected without a purchase.
    /// </summary>
    protected override IEnumerable<TW.ConfigItem> Products =>
        from ladder in Sales.ladders from tier in ladder.tiers where tier.price > 0 select Product(tier.packId, tier.price, "Art/ladder-sale", ladder.title);
    protected override IEnumerable<long> Changes => Sales.ladders.Select(ladder => ladder.timeLeft);

    protected override void Initialize()
    {
        base.Initialize();
        // Runs at each change of the sales, so both reminders follow the step the player has
        // reached.
        Changed += () =>
        {
            Remind("ladder_sale", "ladderSale_daily_ln");
            Remind(StarterLadderStoreCard.Id, "starterLadder_daily_ln");
            // Its own look is there when somebody opens it.
            foreach (var ladder in Sales.ladders) LadderTheme.Load(ladder, _ => { });
        };
    }

    /// <summary>Of a step that is free: on the next morning, should nobody have taken it.</summary>
    private void Remind(string id, string name)
    {
        var now = Clock.UtcNow.ToLocalTime();
        var morning = now.Date + reminder_;
        // At 09:00 the wait is 100 minutes; at 12:00 today's time has gone, so it runs to
        // tomorrow, 22 hours and 40 minutes.
        var wait = (long)((morning > now ? morning : morning.AddDays(1)) - now).TotalMilliseconds;
        var ladder = Climbable(id);
        // The wait is passed on only when the next step is free and timeLeft is greater than it;
        // else, or with no ladder, it's 0. Climbable has made sure that progressPointer is a valid
        // index.
        _TWSDK.NotificationHelper.Remind(name, ladder?.title ?? "", "LS_FREE_REWARD_LOGIN_CLAIM", ladder?.tiers[ladder.progressPointer].price == 0 && wait < ladder.timeLeft ? wait : 0, id);
    }

    /// <summary>Null when it isn't on.</summary>
    public LadderSale? Find(string id) => Sales.ladders.Find(ladder => ladder.id == id && SecondsLeft(ladder) > 0);

    /// <summary>Something of it is left to take.</summary>
    public LadderSale? Climbable(string id) => Find(id) is { } ladder && ladder.progressPointer < ladder.tiers.Count ? ladder : null;

    public long SecondsLeft(LadderSale ladder) => SecondsLeft(ladder.timeLeft);
}

public static partial class LoginSteps
{
    /// <summary>
    /// The field is there for its initialiser, which registers the handler.
    /// </summary>
    public static readonly bool Ladders = Told<LadderSales>("ladders", ladders => LadderSaleController.Instance.Take(ladders));
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry LadderSale = Ladder("ladder_sale", DuzuFeature.LADDER_SALE, "LADDER_SALE", () => LadderSalesPopup.Show("ladder_sale"));
    public static readonly LobbyEntry StarterLadder = Ladder(StarterLadderStoreCard.Id, DuzuFeature.STARTER_LADDER, "STARTER_LADDER", () => ActionShowStore.Create(StarterLadderStoreCard.Id, "lobby").RunAction());

    private static LobbyEntry Ladder(string id, DuzuFeature feature, string title, Action open)
    {
        // Looked up anew at each call, so that the entry and its badge follow the player's
        // progress. Null hides the entry; a free step gives a badge of 1.
        TierReward? Next() => LadderSaleController.Instance.Climbable(id) is { } ladder ? ladder.tiers[ladder.progressPointer] : null;
        return new()
        {
            Name = id, Place = LobbyPlace.Offer, Picture = "Art/ladder-sale", Token = title, Colour = "teal", Open = open,
            IsThere = () => Next() != null,
            SecondsLeft = () => LadderSaleController.Instance.Find(id) is { } ladder ? LadderSaleController.Instance.SecondsLeft(ladder) : 0,
            Badge = () => Next() is { price: 0 } ? 1 : 0, Feature = feature,
        };
    }
}

public static partial class Offers
{
    /// <summary>
    /// With 0, 1 or 2 showings counted today another is allowed, with 3 none.
    /// </summary>
    private const int MostADay = 3;

    /// <summary>Once a login, and not all day long.</summary>
    public static readonly Offer Ladder = new()
    {
        Name = "ladder", Priority = 400, May = static (id, _) => OfferFrequency.CountToday(id) < MostADay && OfferFrequency.IsNewSinceLogin(id), Now = () => LadderSaleController.Instance.Climbable("ladder_sale")?.id ?? "", Open = LadderSalesPopup.Create,
    };
}
