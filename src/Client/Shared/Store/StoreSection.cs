namespace Duzu;

/// <summary>Where the store's tabs lead.</summary>
public enum StoreSectionType { Coins, Cash, Chests, Looks }

/// <summary>
/// A part of the store, as a row of data in the folder of the feature that sells it. The store asks again whenever it opens and
/// whenever something has been bought; what has nothing to offer isn't there.
/// </summary>
public sealed class StoreSection
{
    /// <summary>The section's name for links and statistics, such as "dice".</summary>
    public required string Name { get; init; }
    public required StoreSectionType Tab { get; init; }
    /// <summary>The token of the section's heading; without one the cards follow at once.</summary>
    public string Token { get; init; } = "";
    /// <summary>A text that explains the section, behind a button beside the heading.</summary>
    public Func<string>? Rules { get; init; }
    /// <summary>The token of a text by which the lobby tells every player of the section, once; empty for none.</summary>
    public string News { get; init; } = "";
    public IGenericFeatureReleasePopupAction? NewsAction { get; init; }
    /// <summary>Whether <see cref="News"/> may be told, for sections where the server decides that.</summary>
    public Func<bool> HasNews { get; init; } = static () => true;
    /// <summary>The section's place within its tab: the smallest comes first.</summary>
    public int Order { get; init; }
    /// <summary>The goods on the section's cards, in the order of the cards.</summary>
    public Func<IEnumerable<StoreFeatureCardData>> GetCardsData { get; init; } = () => [];
    /// <summary>The view of an <see cref="ItemCard"/>.</summary>
    public string CardView { get; init; } = "Widgets/ItemCard";
    /// <summary>A text beside the heading that holds for all of its cards; empty for none.</summary>
    public Func<string>? Note { get; init; }
    /// <summary>Seconds until its goods change, as a countdown beside the heading.</summary>
    public Func<long>? SecondsLeft { get; init; }
    /// <summary>Called when the store has opened with the section, for statistics.</summary>
    public Action? Opened { get; init; }
    /// <summary>A view in place of cards, which fills itself when it's enabled. <see cref="Height"/> is its height.</summary>
    public string View { get; init; } = "";
    public float Height { get; init; }
    /// <summary>A view that stands beside the page instead of <see cref="View"/> in a broad window.</summary>
    public string BroadView { get; init; } = "";
    public Func<bool> IsThere { get; init; } = () => true;
    /// <summary>The section's name in statistics: its <see cref="Name"/>, unless another one is set.</summary>
    public string CountedAs { get => field.Length > 0 ? field : Name; init; } = "";
    /// <summary>Whether the section is also in the store at a table; all others are only in the lobby's.</summary>
    public bool IsAtTheTable { get; init; }
}

/// <summary>Something to be had in the store.</summary>
public sealed record StoreFeatureCardData
{
    /// <summary>The name of the goods in the player's language; players can search for it.</summary>
    public required string title { get; init; }
    /// <summary>The goods' entry in the catalogue, where they have one.</summary>
    public NewStoreConfig? Pack { get; init; }
    /// <summary>The goods' package id in payments, where they are sold for money.</summary>
    public string pkgId { get; init; } = "";
    /// <summary>The card's number within its section, from 0.</summary>
    public int cardIndex { get; init; }
    /// <summary>The picture of the goods: "Art/coins-small".</summary>
    public string Picture { get; init; } = "";
    /// <summary>The kind of a thing that players own, such as "dice"; empty for all else. <see cref="Rarity"/> is its rarity.</summary>
    public string Kind { get; init; } = "";
    public string Rarity { get; init; } = "";
    /// <summary>The thing to own that is sold, for cards that say more of it.</summary>
    public InventoryCardInfo? Thing { get; init; }
    /// <summary>The picture of the price's currency: "Art/coin", or nothing for money.</summary>
    public string Currency { get; init; } = "";
    public required string price { get; init; }
    /// <summary>Seconds until the offer ends, or until there is more of the goods, shown on the card itself.</summary>
    public Func<long>? OfferLeft { get; init; }
    /// <summary>The title without the sale, to be struck through; empty for none.</summary>
    public string Usual { get; init; } = "";
    /// <summary>A badge in the card's corner: "+10 %".</summary>
    public string Badge { get; init; } = "";
    /// <summary>The token of a tag that sets it apart from the others.</summary>
    public string Tag { get; init; } = "";
    public bool IsOwned { get; init; }
    /// <summary>Whether the sale of the goods has ended a short while ago.</summary>
    public bool IsSoldOut { get; init; }
    /// <summary>The name under which statistics count a tap on its button, and the number that it counts for. Without a name it's the pack's.</summary>
    public (string Name, int Count) CountedAs { get; init; } = ("", 1);
    /// <summary>What the price's button does.</summary>
    public required Action<Button> OnCardClicked { get; init; }
    /// <summary>Shows a closer look of its own, for whoever taps the picture.</summary>
    public Action? Show { get; init; }
}

/// <summary>The store's own sections; features add theirs as rows.</summary>
public static partial class StoreSections
{
    public static IReadOnlyList<StoreSection> All =>
        field ??= [.. FeatureList.Rows<StoreSection>().OrderBy(section => section.Tab).ThenBy(section => section.Order)];
}
