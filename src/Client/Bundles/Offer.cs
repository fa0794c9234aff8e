namespace Duzu;

/// <summary>An offer that may show itself: when the player comes into the lobby, or between two games.</summary>
public sealed class Offer
{
    /// <summary>"ladder", as statistics call it.</summary>
    public required string Name { get; init; }
    /// <summary>The highest is shown first, unless it was the last one to be shown.</summary>
    public required int Priority { get; init; }
    /// <summary>What of it there is at this moment, "bundle_royal": nobody sees it twice on one day. Empty for nothing.</summary>
    public required Func<string> Now { get; init; }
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

    /// <summary>A bundle that players find in that place.</summary>
    public static Offer Bundle(string place, int priority) => new()
    {
        Name = place, Priority = priority,
        Now = () => BundleController.Instance.At(place).FirstOrDefault(pack => pack.nextIn == 0 && !Offers.IsSeen(pack.id))?.id ?? "",
        Open = id => OpenAll(place, id),
    };
}

/// <summary>
/// Every feature adds its own in its folder, in a part of this class:
/// <code>public static readonly Offer Ladder = new() { Name = "ladder", Priority = 400, ... };</code>
/// </summary>
public static partial class Offers
{
    /// <summary>After so many games in a row one may come between.</summary>
    private const int GamesBetween = 4;
    /// <summary>The others are there for who looks for them.</summary>
    private const int MostADay = 3;

    public static readonly Offer Rescue = Offer.Bundle("rescue", 600);
    public static readonly Offer Cash = Offer.Bundle("cash", 590);
    public static readonly Offer Starter = Offer.Bundle("starter", 500);
    public static readonly Offer First = Offer.Bundle("first", 450);
    public static readonly Offer Season = Offer.Bundle("season", 430);
    public static readonly Offer Store = Offer.Bundle("store", 300);

    private static IReadOnlyList<Offer> All => field ??= [.. typeof(Offers).GetFields().Select(row => row.GetValue(null)).OfType<Offer>().Concat(FeatureList.Rows<Offer>())];

    private static long Today => Utils.SecondsNow() / 86_400;
    private static OffersSeen Seen => DuzuCache.OffersSeen is { } seen && seen.day == Today ? seen : new() { day = Today, last = DuzuCache.OffersSeen?.last ?? "" };

    internal static bool IsSeen(string id) => Seen.ids.Contains(id);

    /// <summary>The one whose turn it is; null when the player has seen enough today.</summary>
    internal static Offer? Next => Seen.ids.Count >= MostADay ? null : All.OrderBy(offer => offer.Name == Seen.last).ThenByDescending(offer => offer.Priority).FirstOrDefault(offer => LobbyEntries.Ask(offer.Now, "") is { Length: > 0 } id && !IsSeen(id));

    /// <summary>Its popup, ready to be shown; it counts as seen.</summary>
    internal static SceneObject? Open(Offer offer)
    {
        var (id, seen) = (offer.Now(), Seen);
        seen.ids.Add(id);
        seen.last = offer.Name;
        DuzuCache.OffersSeen = seen;
        return offer.Open(id);
    }

    /// <summary>However it's closed, the next game begins.</summary>
    private static void ShowBetweenGames(Action goOn)
    {
        if (Next is not { } offer || Open(offer) is not { } popup) goOn();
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

/// <summary>What the player has been shown without having asked.</summary>
public sealed class OffersSeen
{
    public long day;
    public List<string> ids = [];
    /// <summary>The offer that came last, on whatever day.</summary>
    public string last = "";
}

public static partial class DuzuCache
{
    public static OffersSeen? OffersSeen { get => offersSeen_.Value; set => offersSeen_.Value = value; }
    private static readonly CacheValue<OffersSeen?> offersSeen_ = Record<OffersSeen>(PerPlayer("tw:t:offer_popup_freq"));
}

/// <summary>One offer for a visit to the lobby. Who has hardly begun is left alone.</summary>
public sealed class OfferAutoShow : ILobbyAutoShow
{
    private const int FirstGames = 3;

    public int GetPopUpId() => POPUPS.BUNDLE_POPUP;
    public int GetPriority() => 400;
    public bool CanShow() => UserController.GetCurrentUser() is { GamesPLayed: >= FirstGames } user && !(user.isFirstLoginOfTheDay && ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.BUNDLE_POPUP_SURFACING) == 3) && Offers.Next != null;
    public void GetPopUp(Action<SceneObject?> onLoaded) => onLoaded(Offers.Next is { } offer ? Offers.Open(offer) : null);
    public void OnShowComplete(bool shown) { }
}

public static partial class ExperimentNames
{
    /// <summary>3 keeps offers away from the first visit of a day.</summary>
    public const string BUNDLE_POPUP_SURFACING = "duzu_bundle_popup_surfacing_test";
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
