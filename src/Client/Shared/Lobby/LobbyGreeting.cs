namespace Duzu;

/// <summary>Greets the player in the lobby: the mascot, and as soon as there has been a game, its players on their podium.</summary>
public sealed class LobbyGreeting : Component
{
    private const float Height = 1000, WelcomeHeight = 660, LeastNamed = .6f;
    private const float MarkBelowTop = 30, MarkGrowth = .0015f;

    [Bound] private SceneObject Welcome = null!;
    [Bound] private Podium Podium = null!;
    [Bound] private SceneObject Mascot = null!;
    [Bound] private Frame WordMark = null!;
    /// <summary>The figure that a theme has brought.</summary>
    [Bound] private Frame Visitor = null!;
    private bool isCrowded_;

    protected override void OnCreated()
    {
        var game = LastGame.Load();
        Welcome.SetActive(game == null);
        Podium.Object.SetActive(game != null);
        if (game == null) return;
        Mascot.GetComponentInChildren<Picture>(true)!.Art = game.Players.Exists(player => player is { IsMe: true, Place: 1 })
            ? "Art/mascot-cheer"
            : "Art/mascot-wave";
        Podium.Show(game.Players);
        // Who came last stands there: a theme's visitor takes the mascot's place.
        isCrowded_ = game.Players.Exists(player => player.Place is < 1 or > 3);
        if (!isCrowded_) return;
        (Visitor.AnchorMin, Visitor.AnchorMax) = (default, new(0, 0));
        Visitor.AnchoredPosition = Visitor.AnchoredPosition with { X = -Visitor.AnchoredPosition.X };
    }

    protected override void OnFrame()
    {
        if (isCrowded_) Mascot.SetActive(!Visitor.Object.Children.Any());
    }

    /// <summary>Fits the greeting to the room that the features below leave it; in a tall window the game's name stands in the free room above.</summary>
    protected override void OnRectChanged()
    {
        var scale = Math.Clamp(Frame.Height / Height, .4f, 1);
        Podium.Frame.Scale = new(scale);
        foreach (var figure in Podium.Object.GetComponentsInChildren<LobbyFigure>()) figure.IsNamed = scale >= LeastNamed;
        Welcome.Frame.Scale = new(Math.Clamp(Frame.Height / WelcomeHeight, .5f, 1));
        var free = Math.Max(0, Frame.Height - Height);
        WordMark.AnchoredPosition = new(0, free / 2 - MarkBelowTop);
        WordMark.Scale = new(1 + free * MarkGrowth);
    }
}

/// <summary>A player of the last game, as the pawn they played with.</summary>
public sealed class LobbyFigure : Component
{
    private const int LongestName = 11;

    [Bound] private Picture Pawn = null!;
    [Bound] private Label PlayerName = null!;

    /// <summary>Whether the name shows: on a small podium nobody could read it.</summary>
    public bool IsNamed { set => PlayerName.Object.SetActive(value); }

    public void Show(LastGame.Player player)
    {
        Pawn.Art = $"Art/pawn-{player.Colour}{(player.Place == 1 ? "-home" : "")}";
        if (player.IsMe) PlayerName.UpdateTokenAndRefresh("YOU_TOKEN");
        else PlayerName.UpdateTextAndRefresh(Utils.TruncateString(player.Name, LongestName));
    }
}
