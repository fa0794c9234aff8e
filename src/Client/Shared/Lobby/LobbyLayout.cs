using System.Numerics;

namespace Duzu;

/// <summary>
/// Shares out the room below the player's bar. An upright window has everything one above the other: the greeting, the ways into a game, what runs, the bar. A
/// broad one has the greeting and what runs beside the ways into a game, all larger, and the bar at its side. Without room for it the greeting stays away.
/// </summary>
public sealed class LobbyLayout : Component
{
    private const float HeadHeight = 268, LanternsBelowHead = -18;
    /// <summary>How much higher the lanterns hang in an upright window, where the cord comes from behind the purse.</summary>
    private const float LanternsHigher = 44;
    private const float MenuHeight = 872, CardsWidth = 1246, CardsHeight = 830;
    private const float StripHeight = 152, TileHeight = 196, NamedTileHeight = 256, RowHeight = 340, BarSize = 192;
    private const float Gap = 28, Foot = 98, AboveBar = 40;
    /// <summary>How many times larger the parts must be to stand side by side.</summary>
    private const float LeastGrowth = 1.1f;
    private const float MostGrowth = 1.55f;
    /// <summary>The lanterns hang into the room of the greeting; between them only an upright window has a gap for it. They hang over no card.</summary>
    private const float LanternHeight = 180;
    private const float GreetingWidth = 1184, LeastGreeting = 400;
    /// <summary>The part of the free height that lies below the cards.</summary>
    private const float BelowCards = .45f;
    private const float HeadMargin = 40, MostBetween = 100;

    [Bound] private Frame Greeting = null!;
    [Bound] private Frame Menu = null!;
    [Bound] private LobbyCards Season = null!;
    [Bound] private LobbyCards Events = null!;
    [Bound] private LobbyCards Row = null!;
    [Bound] private LobbyFooter Footer = null!;

    protected override void OnStarted() => Arrange();
    protected override void OnRectChanged() => Arrange();

    /// <summary>Whether tiles say what they are: they do, unless a low window with a season's strip has no room for it.</summary>
    public bool HasNames { get; private set; } = true;

    public void Arrange()
    {
        foreach (var part in new[] { Season, Events, Row }) part.Object.SetActive(part.Count > 0);
        var hasBar = Footer.Count > 0;
        Footer.Object.SetActive(hasBar);
        var width = Frame.Width;
        var growth = Math.Min(MostGrowth, width / (2 * Stage.CanvasWidth + (hasBar ? BarSize : 0)));
        var isBroad = growth >= LeastGrowth;
        if (!isBroad) growth = 1;
        var rail = isBroad && hasBar ? BarSize * growth : 0;
        // Only the middle of a very broad window is used.
        var half = Math.Min((width - rail) / 2, growth * Stage.CanvasWidth + MostBetween);
        var head = Holder.GetLobbyHudComponent().Object.Parent!.Frame;
        head.Scale = new(growth);
        head.Width = isBroad ? 2 * (half - HeadMargin) / growth : Stage.CanvasWidth;
        head.AnchoredPosition = new(rail / 2, 0);
        var height = Frame.Height - HeadHeight * growth;

        var cardsScale = CanvasScaleController.IsTab4by3 || CanvasScaleController.Is16by9 ? .91f : .95f;
        Menu.Object.GetComponentInChildren<ScrollView>(true)!.Frame.Scale = new(cardsScale);
        var cards = new Vector2(CardsWidth, CardsHeight) * cardsScale;
        var free = isBroad ? (height - LowestOfTiles(height, growth, cards)) / growth : height - (hasBar ? BarSize + AboveBar : Foot) - cards.Y;
        HasNames = Season.Count == 0 || free >= StripHeight + NamedTileHeight + 3 * Gap + (Row.Count > 0 && !isBroad ? RowHeight + Gap : 0);
        Events.SetNamed(HasNames);
        var hasLanterns = isBroad ? ArrangeBroad(height, half, growth, rail, cards) : ArrangeUpright(width, height, hasBar, cards);
        Greeting.Object.SetActive(Greeting.Height >= LeastGreeting);
        var lanterns = Object.GetComponentInParent<LobbyFeatures>()!.Lanterns;
        lanterns.Object.SetActive(hasLanterns);
        lanterns.AnchoredPosition = new(0, -HeadHeight * growth - LanternsBelowHead + (isBroad ? 0 : LanternsHigher));
        Footer.Arrange(isBroad);
    }

    private LobbyComponentHolder Holder => Object.GetComponentInParent<LobbyComponentHolder>()!;

    private (Frame Part, float Height)[] Parts(params LobbyCards[] all) => [.. all.Where(cards => cards.Count > 0)
        .Select(cards => (cards.Frame, cards == Row ? RowHeight : cards.Count == 1 ? StripHeight : HasNames ? NamedTileHeight : TileHeight))];

    /// <summary>The lower edge of the tiles beside the cards of a broad window.</summary>
    private float LowestOfTiles(float height, float growth, Vector2 cards) =>
        Math.Max(0, height - (cards.Y + (Row.Count > 0 ? RowHeight + Gap : 0)) * growth) * BelowCards;

    /// <returns>Whether there is room for the lanterns.</returns>
    private bool ArrangeUpright(float width, float height, bool hasBar, Vector2 cards)
    {
        var parts = Parts(Row, Events, Season);
        var y = hasBar ? BarSize + AboveBar : Foot;
        var free = height - y - cards.Y - parts.Sum(part => part.Height + Gap) - Gap;
        var greets = free >= LeastGreeting;
        // What is left over gathers below the head: there is room for news.
        const float gap = Gap;
        foreach (var (part, partHeight) in parts)
        {
            Place(part, 0, y, cards.X, partHeight, 1);
            y += partHeight + gap;
        }
        Place(Menu, 0, y - (MenuHeight - cards.Y) / 2, width, MenuHeight, 1);
        y += cards.Y + Gap;
        Place(Greeting, 0, y, GreetingWidth, Math.Max(0, height - y), 1);
        if (hasBar) Place(Footer.Frame, 0, 0, width, BarSize, 1);
        return greets || height - y + Gap >= LanternHeight - LanternsHigher;
    }

    private bool ArrangeBroad(float height, float half, float growth, float rail, Vector2 cards)
    {
        var (left, right) = ((rail - half) / 2, (rail + half) / 2);
        var row = Row.Count > 0 ? RowHeight + Gap : 0;
        var ground = LowestOfTiles(height, growth, cards);
        Place(Row.Frame, right, ground, cards.X, RowHeight, growth);
        Place(Menu, right, ground + (row - (MenuHeight - cards.Y) / 2) * growth, Stage.CanvasWidth, MenuHeight, growth);
        var y = ground;
        foreach (var (part, partHeight) in Parts(Events, Season))
        {
            Place(part, left, y, cards.X, partHeight, growth);
            y += (partHeight + Gap) * growth;
        }
        var hasLanterns = ground + (cards.Y + row) * growth <= height - LanternHeight;
        Place(Greeting, left, y, GreetingWidth, Math.Max(0, height - y - (hasLanterns ? LanternHeight : Gap)) / growth, growth);
        if (rail > 0) Place(Footer.Frame, (rail - Frame.Width) / 2, 0, BarSize, height / growth, growth);
        return hasLanterns;
    }

    private static void Place(Frame part, float x, float y, float width, float height, float scale)
    {
        part.AnchoredPosition = new(x, y);
        part.Size = new(width, height);
        part.Scale = new(scale);
    }
}
