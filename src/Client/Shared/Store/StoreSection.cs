namespace Duzu;

/// <summary>Where the store's tabs lead.</summary>
public enum StoreSectionType { Coins, Cash, Chests, Looks }

/// <summary>
/// A part of the store, as a row of data in the folder of the feature that sells it. The store asks again whenever it opens and
/// whenever something has been bought; what has nothing to offer isn't there.
/// </summary>
public sealed class StoreSection
{
    /// <summary>"dice", for links and statistics.</summary>
    public required string Name { get; init; }
    public required StoreSectionType Tab { get; init; }
    /// <summary>Its heading; without one the cards follow at once.</summary>
    public string Token { get; init; } = "";
    /// <summary>A text that explains it, behind a button beside the heading.</summary>
    public Func<string>? Rules { get; init; }
    /// <summary>A text that tells of it, once, whoever comes into the lobby.</summary>
    public string News { get; init; } = "";
    public IGenericFeatureReleasePopupAction? NewsAction { get; init; }
    /// <summary>When the server has the say.</summary>
    public Func<bool> HasNews { get; init; } = static () => true;
    /// <summary>Within its tab the smallest comes first.</summary>
    public int Order { get; init; }
    /// <summary>What stands on its cards, in that order.</summary>
    public Func<IEnumerable<StoreFeatureCardData>> GetCardsData { get; init; } = () => [];
    /// <summary>The view of an <see cref="ItemCard"/>.</summary>
    public string CardView { get; init; } = "Widgets/ItemCard";
    /// <summary>A text beside the heading that holds for all of its cards; empty for none.</summary>
    public Func<string>? Note { get; init; }
    /// <summary>Until it changes: a countdown beside the heading.</summary>
    public Func<long>? SecondsLeft { get; init; }
    /// <summary>The store has opened with it: for statistics.</summary>
    public Action? Opened { get; init; }
    /// <summary>Instead of cards a view of its own, with its height; it fills itself when it's enabled.</summary>
    public string View { get; init; } = "";
    public float Height { get; init; }
    /// <summary>In a broad window this one stands beside the page in its place.</summary>
    public string BroadView { get; init; } = "";
    public Func<bool> IsThere { get; init; } = () => true;
    /// <summary>In statistics; without another one its name.</summary>
    public string CountedAs { get => field.Length > 0 ? field : Name; init; } = "";
    /// <summary>Players can come to it in the middle of a game; the others belong to the lobby.</summary>
    public bool IsAtTheTable { get; init; }
}

/// <summary>Something to be had in the store.</summary>
public sealed record StoreFeatureCardData
{
    /// <summary>In the player's language; players can search for it.</summary>
    public required string title { get; init; }
    /// <summary>The entry of the catalogue, where it is one.</summary>
    public NewStoreConfig? Pack { get; init; }
    /// <summary>What payments go by, where it's sold for money.</summary>
    public string pkgId { get; init; } = "";
    /// <summary>Its place among those of its kind.</summary>
    public int cardIndex { get; init; }
    /// <summary>"Art/coins-small".</summary>
    public string Picture { get; init; } = "";
    /// <summary>For what can be owned: its kind and rarity, and the window of that.</summary>
    public string Kind { get; init; } = "";
    public string Rarity { get; init; } = "";
    /// <summary>What is sold, for cards that say more of it.</summary>
    public InventoryCardInfo? Thing { get; init; }
    /// <summary>"Art/coin", or nothing for money.</summary>
    public string Currency { get; init; } = "";
    public required string price { get; init; }
    /// <summary>Seconds until its offer ends, or until there is more of it, on the card itself.</summary>
    public Func<long>? OfferLeft { get; init; }
    /// <summary>What the name says when there is no sale.</summary>
    public string Usual { get; init; } = "";
    /// <summary>"+10 %", in the corner.</summary>
    public string Badge { get; init; } = "";
    /// <summary>A text that sets it apart from the others.</summary>
    public string Tag { get; init; } = "";
    public bool IsOwned { get; init; }
    /// <summary>Whether it was sold until a short while ago.</summary>
    public bool IsSoldOut { get; init; }
    /// <summary>In statistics a tap on it counts under this name, and so often; without a name as its pack.</summary>
    public (string Name, int Count) CountedAs { get; init; } = ("", 1);
    /// <summary>What the price's button does.</summary>
    public required Action<Button> OnCardClicked { get; init; }
    /// <summary>A closer look of its own, for whoever taps the picture.</summary>
    public Action? Show { get; init; }
}

/// <summary>Features add theirs as rows; these are the store's own.</summary>
public static partial class StoreSections
{
    public static IReadOnlyList<StoreSection> All =>
        field ??= [.. FeatureList.Rows<StoreSection>().OrderBy(section => section.Tab).ThenBy(section => section.Order)];
}
