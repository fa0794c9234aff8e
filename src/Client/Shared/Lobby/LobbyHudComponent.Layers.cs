using System.Numerics;

namespace Duzu;

// While something flies to it, what the player owns and who they are stands above the popups.
public sealed partial class LobbyHudComponent
{
    /// <summary>
    /// The purse's distance from the window's top while it stands above a popup, whose cross is where the purse has its place in the lobby.
    /// </summary>
    private const float AbovePopups = 12;
    /// <summary>The purse's place in a broad window, beside the player's picture: titles are in the middle there, and a cross at the right.</summary>
    private const float BesidePortrait = 250, AsideWidth = 330;
    private const float MoveTime = .2f;

    private int flights_;
    /// <summary>Whether the purse stands above everything, where banners come.</summary>
    public bool IsAboveAll => isRaised_;
    private Vector2? home_;
    private bool isAside_, isRaised_;
    private SceneObject? below_;
    /// <summary>The title that is hidden while the purse stands in its place.</summary>
    private CanvasGroup? title_;

    Frame IPurseDisplay.GetCoinsPosition() => Coins.Frame;
    Frame IPurseDisplay.GetCashPosition() => Gems.Frame;
    Frame? IPurseDisplay.GetXPPosition() => LevelText?.Frame;
    Frame? IPurseDisplay.GetThingsPosition() => profileComponent?.Frame;

    void IPurseDisplay.PrepareHudAnimation()
    {
        if (flights_++ == 0) SetHudLayer(true);
    }

    void IPurseDisplay.AnimateHudBack()
    {
        if (flights_ > 0 && --flights_ == 0) SetHudLayer(false);
    }

    private void SetHudLayer(bool raised)
    {
        (isRaised_, below_) = (raised, PopupController.Instance.Foremost);
        var purse = EconomyLayer.Frame;
        var place = home_ ??= purse.AnchoredPosition;
        var isAbovePopups = raised && PopupController.Instance.IsAnyPopupActive();
        var isAside = isAbovePopups && Frame.Width > Stage.CanvasWidth;
        foreach (var (part, order) in new[] { (EconomyLayer, 0), (profileComponent?.Object, 0), (LevelLayer, 1) })
        {
            if (part == null) continue;
            var canvas = part.GetComponent<Canvas>() ?? part.AddComponent<Canvas>();
            // Titles stand where the portrait is.
            (canvas.Layer, canvas.Order, canvas.OverridesOrder) = (CanvasLayer.Front, order, raised && (part == EconomyLayer || !isAside));
        }
        var changesSides = isAside != isAside_;
        isAside_ = isAside;
        EconomyLayer.GetComponent<Looks>()?.Set("aside", isAside);
        if (isAbovePopups) place = new(isAside ? BesidePortrait + AsideWidth - Frame.Width : place.X, -AbovePopups);
        if (title_.Exists()) title_.Opacity = 1;
        title_ = null;
        if (isAside)
        {
            purse.AnchoredPosition = place;
            if (NewsPlace.Find() is { Room: var room })
            {
                // Both pills stand where cards do.
                purse.Position += new Vector2(room.Center.X - purse.WorldBounds.Center.X, 0);
                place = purse.AnchoredPosition;
            }
            else if (below_ is { } popup && NewsPlace.TitleOf(popup) is { } title && title.Frame.WorldBounds.Overlaps(purse.WorldBounds))
            {
                title_ = title.GetComponent<CanvasGroup>() ?? title.AddComponent<CanvasGroup>();
                title_.Opacity = 0;
            }
        }
        // An earlier move would go on, and end last.
        Tweens.Kill(purse);
        purse.MoveAnchored(place, changesSides ? 0 : MoveTime).CompleteWhenStopped();
    }

    /// <summary>
    /// Moves the purse when another popup comes to the front: each has its title elsewhere. Without a popup it goes back to its usual place.
    /// </summary>
    protected override void OnFrame()
    {
        if (!isRaised_ || PopupController.Instance.Foremost is var popup && popup == below_) return;
        // The store, say, which was behind the popup: its own purse counts on.
        SetHudLayer(popup?.GetComponentInChildren<PopupHud>() is not { SlidesIn: false });
    }
}
