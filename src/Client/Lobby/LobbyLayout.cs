namespace Duzu;

/// <summary>An upright window has the greeting above the ways into a game; a broad one has them side by side, and larger.</summary>
public sealed class LobbyLayout : Component
{
    private const float MenuHeight = 816, GreetingWidth = 1184;
    /// <summary>Side by side they must be at least that much larger.</summary>
    private const float LeastGrowth = 1.1f;
    private const float MostGrowth = 1.55f;
    /// <summary>The lanterns hang into the room of the greeting; between them only an upright window has a gap for it.</summary>
    private const float Lanterns = 180;
    /// <summary>Below the cards, of the height that they leave.</summary>
    private const float BelowMenu = .38f;
    /// <summary>From the lower edge of the menu to that of its cards, on which the podium stands, too.</summary>
    private const float BelowCards = 34;
    private const float HeadMargin = 40, MostBetween = 100;

    [Bound] private Frame Greeting = null!;
    [Bound] private Frame Menu = null!;

    protected override void OnStarted() => OnRectChanged();

    protected override void OnRectChanged()
    {
        var (width, height) = (Frame.Width, Frame.Height);
        var growth = Math.Min(MostGrowth, width / 2 / Stage.CanvasWidth);
        // Of a very broad window the middle.
        var half = Math.Min(width / 2, growth * Stage.CanvasWidth + MostBetween);
        var isBroad = growth >= LeastGrowth;
        Object.GetComponentInParent<LobbyComponentHolder>()!.GetLobbyHudComponent().Object.Parent!.Frame.Width = isBroad ? 2 * (half - HeadMargin) : Stage.CanvasWidth;
        if (!isBroad)
        {
            Place(Menu, 0, 0, width, MenuHeight, 1);
            Place(Greeting, 0, MenuHeight, GreetingWidth, height - MenuHeight, 1);
            return;
        }
        var foot = Math.Max(0, height - MenuHeight * growth) * BelowMenu;
        Place(Menu, half / 2, foot, Stage.CanvasWidth, MenuHeight, growth);
        var ground = foot + BelowCards * growth;
        Place(Greeting, -half / 2, ground, GreetingWidth, (height - ground - Lanterns) / growth, growth);
    }

    private static void Place(Frame part, float x, float y, float width, float height, float scale)
    {
        part.AnchoredPosition = new(x, y);
        part.Size = new(width, height);
        part.Scale = new(scale);
    }
}
