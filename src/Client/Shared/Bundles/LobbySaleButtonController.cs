namespace Duzu;

public enum LobbySaleButtonType { None, Bundles, Cash, Coins, Exclusive, Leaderboard }

public sealed class LobbySaleButtonData
{
    /// <summary>The link of the tile: "/store/coins"; a place that isn't known leads to the bundles.</summary>
    public string lobbySaleButtonUrl = "";
}

/// <summary>Knows which offer the server wants in the lobby's tile. As long as there is such an offer, the tile shows no others.</summary>
public sealed class LobbySaleButtonController : AbstractController<LobbySaleButtonController>
{
    private const string Kingdom = "lobby_quick_redirection", DEFAULT_BUTTON_URL = "/store/bundles";

    private static readonly Dictionary<LobbySaleButtonType, LobbyEntry> entries_ = new()
    {
        [LobbySaleButtonType.Bundles] = Entry("Art/bundle", "SALE_BUTTON_BUNDLES", "berry", () => BundleShelf.Packs.Any()),
        [LobbySaleButtonType.Cash] = Entry("Art/cash-medium", "STORE_TAB_CASH", "teal", LobbyEntries.Find("cash_sale").IsThere, ItemTypes.Cash),
        [LobbySaleButtonType.Coins] = Entry("Art/coins-medium", "STORE_TAB_COINS", "teal", LobbyEntries.Find("coins_sale").IsThere, ItemTypes.Coins),
        [LobbySaleButtonType.Exclusive] = Entry("Art/crown", "PROMO_LEGENDARY", "berry", LobbyEntries.Find("legendary").IsThere,
            face: LobbyEntries.Find("legendary").Face),
        [LobbySaleButtonType.Leaderboard] = Entry("Art/league-bronze", "LEAGUES_TITLE", "plum", LobbyEntries.Find("league").IsThere),
    };

    /// <param name="sale">The currency whose sale the entry counts down to; empty for none.</param>
    private static LobbyEntry Entry(string picture, string token, string colour, Func<bool> isThere, string sale = "", Func<string>? face = null) => new()
    {
        Name = "sale_button", Place = LobbyPlace.Offer, FeatureSprite = picture, Face = face, TitleText = token, Colour = colour, IsThere = isThere,
        OnCardClick = () => Instance.OnLobbySaleButtonClick(),
        SecondsLeft = () => StoreController.SaleLeft(sale),
    };

    /// <summary><see cref="LobbySaleButtonType.None"/> until the server has spoken.</summary>
    public LobbySaleButtonType CurrentButtonType { get; private set; }
    public string CurrentButtonUrl { get; private set; } = "";

    /// <summary>The entry where the link leads; null when there is nothing to see.</summary>
    public LobbyEntry? Named =>
        ExperimentController.Variant(ExperimentNames.DUZU_LOBBY_SALE_BUTTON) < 2 ? null
            : entries_.GetValueOrDefault(CurrentButtonType) is { } entry && LobbyEntries.Ask(entry.IsThere) ? entry
            : null;

    /// <summary>Whether the tile has a dot, until the player has followed it; another offer is new again.</summary>
    public bool ShouldShowRedDot => Named != null && DuzuCache.LobbySaleButtonType != $"{CurrentButtonType}";

    /// <summary>The words on the tile, which are shown in turn.</summary>
    public IReadOnlyList<string> Words => CurrentButtonType switch
    {
        LobbySaleButtonType.Cash => [Word("SALE_TOKEN_CAPITAL_V2"), LobbyEntries.Find("cash_sale").Note!()],
        LobbySaleButtonType.Coins => [Word("SALE_TOKEN_CAPITAL_V2"), LobbyEntries.Find("coins_sale").Note!()],
        LobbySaleButtonType.Exclusive => [Word("NEW_TOKEN_CAPITAL")],
        LobbySaleButtonType.Bundles => [Word("OFFER_TOKEN_CAPITAL")],
        _ => [],
    };

    private static string Word(string token) => LanguageManager.Instance.GetText(token);

    public void OnUserLogin(LobbySaleButtonData data)
    {
        var url = data.lobbySaleButtonUrl;
        (CurrentButtonUrl, CurrentButtonType) = url.Split('/') is not [_, _, var place, ..]
            ? (DEFAULT_BUTTON_URL, LobbySaleButtonType.Bundles)
            : place.ToLowerInvariant() switch
            {
                "cash" => (url, LobbySaleButtonType.Cash),
                "coins" => (url, LobbySaleButtonType.Coins),
                "exclusive" => (url, LobbySaleButtonType.Exclusive),
                "leaderboard" => ("/" + LobbyEntries.Find("league").Name, LobbySaleButtonType.Leaderboard),
                "bundles" => (url, LobbySaleButtonType.Bundles),
                _ => (DEFAULT_BUTTON_URL, LobbySaleButtonType.Bundles),
            };
        if (Named != null) TW.StatsController.CountV2("button_state", 1, Kingdom, $"{CurrentButtonType}", $"{CurrentButtonType}", "", "show");
    }

    private void OnLobbySaleButtonClick()
    {
        TW.StatsController.CountV2("button", 1, Kingdom, $"{CurrentButtonType}", $"{CurrentButtonType}", "", "show");
        DuzuCache.LobbySaleButtonType = $"{CurrentButtonType}";
        if (CurrentButtonType == LobbySaleButtonType.Leaderboard) TWLogger.LogAnalyticsEvent("ct_leaderboard_button");
        else TW.StatsController.CountV2("popup", 1, "store_opened", "show", Kingdom, $"{CurrentButtonType}");
        PopupSurfacingHelper.OnPromoUIActionTrigger(CurrentButtonUrl);
    }
}

public sealed class LobbySaleButtonFeature : Feature
{
    public override IEnumerable<object> Rows => [Tile];

    public override void OnExtendedLogin(UserGetExtendedResponse answer) => LobbySaleButtonController.Instance.OnUserLogin(answer.Part<LobbySaleButtonData>());

    internal static LobbyEntry Tile { get; } = new()
    {
        Name = "offers", Place = LobbyPlace.Event, KeptPlace = 2, View = "Widgets/LobbySaleButton",
        // Until it's known which offer stands there.
        FeatureSprite = "Art/bundle", TitleText = "EVENTHUB_OFFERS", Colour = "berry", OnCardClick = () => LobbySaleButton.Offer?.Press(),
        IsThere = () => LobbyEntries.Running(LobbyPlace.Offer).Any() || LobbySaleButtonController.Instance.Named != null,
        CanShowRedDot = () => LobbySaleButtonController.Instance.ShouldShowRedDot,
    };
}

public static partial class ExperimentNames
{
    /// <summary>The experiment in which the server says, from 2 on, what the lobby's tile for offers leads to.</summary>
    public const string DUZU_LOBBY_SALE_BUTTON = "duzu_lobby_sale_button";
}

public static partial class DuzuCache
{
    /// <summary>What the lobby's tile for offers led to when the player last followed it.</summary>
    public static string LobbySaleButtonType { get => lobbySaleButtonType_.Value; set => lobbySaleButtonType_.Value = value; }
    private static readonly CacheValue<string> lobbySaleButtonType_ = Text(PerPlayer(CacheKeys.LAST_LOBBY_SALE_TYPE));
}
