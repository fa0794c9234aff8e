namespace Duzu;

/// <summary>An offer that may show itself: when the player comes into the lobby, or between two games.</summary>
public sealed class Offer
{
    /// <summary>"ladder", as statistics call it.</summary>
    public required string Name { get; init; }
    /// <summary>The highest is shown first, unless it was the last one to be shown.</summary>
    public required int Priority { get; init; }
    /// <summary>It has a reason of the player's own, and goes before those that take turns.</summary>
    public bool IsTriggered { get; init; }
    /// <summary>What of it there is at this moment, "bundle_royal"; empty for nothing.</summary>
    public required Func<string> Now { get; init; }
    /// <summary>Whether that may show itself now: most do once a day. Asked once at each opportunity.</summary>
    public Func<string, OfferPopupSource, bool> May { get; init; } = static (id, _) => OfferFrequency.IsNew(id);
    /// <summary>Gives the popup for that, ready to be shown.</summary>
    public required Func<string, SceneObject?> Open { get; init; }

    /// <summary>The popup for a bundle, with the others that are offered there for the same reason.</summary>
    internal static SceneObject? OpenAll(string place, string id)
    {
        var packs = BundleController.Instance.At(place).Where(pack => pack.nextIn == 0).ToArray();
        if (packs.Length < 2 || place == BundleShelf.Place) return BundleController.Instance.Find(id) is { } only ? BundlePopup.Create(only, place) : null;
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.NEWPLAYER_IAP_POPUP);
        popup?.GetComponent<NewPlayerIapPopup>()!.Init(packs, place);
        return popup;
    }

    /// <summary>A bundle that players find in that place. What is always there waits until somebody looks for it.</summary>
    public static Offer Bundle(string place, int priority) => new()
    {
        Name = place, Priority = priority, Open = id => OpenAll(place, id),
        Now = () => BundleController.Instance.At(place).FirstOrDefault(pack => pack.nextIn == 0 && (place != BundleShelf.Place || pack.timeLeft > 0) && OfferFrequency.IsNew(pack.id))?.id ?? "",
    };

    /// <summary>One that has a reason: the server says how often.</summary>
    /// <param name="place">Where players find it.</param>
    /// <param name="priority">Among those with a reason.</param>
    /// <param name="type">Under which it's counted.</param>
    public static Offer Triggered(string place, int priority, string type)
    {
        var inVain = 0;
        return new()
        {
            Name = place, Priority = priority, IsTriggered = true, Open = id => OpenAll(place, id), Now = () => BundleController.Instance.At(place).FirstOrDefault(pack => pack.nextIn == 0)?.id ?? "",
            May = (id, source) => BundleController.Instance.Find(id) is { } pack && PopupSurfacingHelper.isPopupAllowed(pack.activatedTime, pack.popupFrequency, source, ref inVain, type),
        };
    }
}

/// <summary>
/// Every feature adds its own in its folder, in a part of this class:
/// <code>public static readonly Offer Ladder = new() { Name = "ladder", Priority = 400, ... };</code>
/// </summary>
public static partial class Offers
{
    /// <summary>After so many games in a row one may come between.</summary>
    private const int GamesBetween = 4;

    public static readonly Offer Rescue = Offer.Triggered("rescue", 600, "");
    public static readonly Offer Cash = Offer.Triggered("cash", 590, "cash");
    public static readonly Offer First = Offer.Triggered("first", 450, "fto");
    public static readonly Offer Starter = Offer.Bundle("starter", 406);
    public static readonly Offer Season = Offer.Bundle("season", 430);
    public static readonly Offer Store = Offer.Bundle("store", 402);

    private static (Offer Offer, string Id)? chosen_;

    private static IReadOnlyList<Offer> All => field ??= [.. typeof(Offers).GetFields().Select(row => row.GetValue(null)).OfType<Offer>().Concat(FeatureList.Rows<Offer>()).OrderByDescending(offer => offer.Priority)];

    /// <summary>What has a reason comes first; among the others the one after that which was shown last.</summary>
    private static IEnumerable<Offer> InTurn
    {
        get
        {
            var (triggered, others) = (All.Where(offer => offer.IsTriggered), All.Where(offer => !offer.IsTriggered).ToArray());
            var last = Array.FindIndex(others, offer => offer.Name == DuzuCache.LastShownIapPopup) + 1;
            return [.. triggered, .. others[last..], .. others[..last]];
        }
    }

    /// <summary>Takes the opportunity: the offer whose turn it is stays chosen until it was shown or has ended.</summary>
    internal static Offer? Choose(OfferPopupSource source)
    {
        if (chosen_ is var (offer, id) && LobbyEntries.Ask(offer.Now, "") == id) return offer;
        chosen_ = null;
        foreach (var next in InTurn)
            if (LobbyEntries.Ask(next.Now, "") is { Length: > 0 } found && next.May(found, source))
            {
                chosen_ = (next, found);
                return next;
            }
        return null;
    }

    /// <summary>Its popup, ready to be shown; it counts as seen.</summary>
    internal static SceneObject? Open(Offer offer)
    {
        var id = offer.Now();
        chosen_ = null;
        OfferFrequency.Mark(id);
        if (!offer.IsTriggered) DuzuCache.LastShownIapPopup = offer.Name;
        TW.StatsController.CountV2("popup", 1, "offer", "auto_show", offer.Name, id);
        return offer.Open(id);
    }

    /// <summary>However it's closed, the next game begins.</summary>
    private static void ShowBetweenGames(Action goOn)
    {
        if (Choose(OfferPopupSource.RECEIPT_FETCH) is not { } offer || Open(offer) is not { } popup) goOn();
        else
        {
            PopupController.Instance.ShowPopup(popup);
            popup.GetComponent<PopupComponent>()!.SetHideCallBack(goOn);
        }
    }

    internal static void Begin()
    {
        var games = GameController.Instance;
        // Nothing comes before the second game.
        (games.BetweenGames, games.NextGameOffset) = (ShowBetweenGames, () => games.NextGamePlayedCount == 0 ? 0 : GamesBetween);
    }
}

/// <summary>One offer for a visit to the lobby. Who has hardly begun is left alone.</summary>
public sealed class OfferAutoShow : ILobbyAutoShow
{
    private const int FirstGames = 3;

    private static readonly PerSession<HashSet<string>> logins_ = new(() => []);

    /// <summary>Only the first visit belongs to the login.</summary>
    private static OfferPopupSource Source => logins_.Value.Count == 0 ? OfferPopupSource.USER_LOGIN : OfferPopupSource.RECEIPT_FETCH;

    public int GetPopUpId() => POPUPS.BUNDLE_POPUP;
    public int GetPriority() => 400;

    public bool CanShow()
    {
        var isThere = UserController.GetCurrentUser() is { GamesPLayed: >= FirstGames } user && !(user.isFirstLoginOfTheDay && ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.BUNDLE_POPUP_SURFACING) == 3)
            && Offers.Choose(Source) != null;
        logins_.Value.Add("seen");
        return isThere;
    }

    public void GetPopUp(Action<SceneObject?> onLoaded) => onLoaded(Offers.Choose(Source) is { } offer ? Offers.Open(offer) : null);
    public void OnShowComplete(bool shown) { }
}

public static partial class ExperimentNames
{
    /// <summary>3 keeps offers away from the first visit of a day.</summary>
    public const string BUNDLE_POPUP_SURFACING = "duzu_bundle_popup_surfacing_test";
}

public sealed class BundleFeature : Feature
{
    public override void OnSettled(UserGetResponse answer) => DuzuCache.LoginSessionCountOffer++;
}

public static partial class LobbySteps
{
    public static readonly bool OffersBetweenGames = Loaded.Add(_ => Offers.Begin());
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry Starter = Bundle("starter", "Art/starter-pack", "STARTER_PACK");
    public static readonly LobbyEntry First = Bundle("first", "Art/gift-flower", "BUNDLE_FIRST");
    public static readonly LobbyEntry Rescue = Bundle("rescue", "Art/bag-coins", "BUNDLE_RESCUE");
    public static readonly LobbyEntry LowCash = Bundle("cash", "Art/cash-small", "BUNDLE_CASH");
    public static readonly LobbyEntry SeasonPush = Bundle("season", "Art/season-pass", "BUNDLE_SEASON");

    private static LobbyEntry Bundle(string place, string picture, string token)
    {
        BundlePackData? Current() => BundleController.Instance.At(place).FirstOrDefault(pack => pack.nextIn == 0);
        return new()
        {
            Name = place + "_pack", Place = LobbyPlace.Offer, Picture = picture, Token = token, Colour = "berry",
            IsThere = () => Current() != null,
            SecondsLeft = () => Current() is { } pack ? BundleController.Instance.SecondsLeft(pack) : 0,
            Open = () =>
            {
                if (Current() is { } pack && Offer.OpenAll(place, pack.id) is { } popup) PopupController.Instance.ShowPopup(popup);
            },
        };
    }
}
