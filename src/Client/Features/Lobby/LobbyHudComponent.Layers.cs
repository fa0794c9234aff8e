/*
 * Counts running flights, so that overlapping ones raise the display once and only the last to end
 * lowers it.
 */
namespace Duzu;

// While something flies to it, what the player owns and who they are stands above the popups.
public sealed partial class LobbyHudComponent
{
    private int flights_;

    Frame IPurseDisplay.GetCoinsPosition() => Coins.Frame;
    Frame IPurseDisplay.GetCashPosition() => Gems.Frame;
    Frame? IPurseDisplay.GetXPPosition() => LevelText?.Frame;
    Frame? IPurseDisplay.GetThingsPosition() => profileComponent?.Frame;

    void IPurseDisplay.PrepareHudAnimation()
    {
        if (flights_++ == 0) SetRaised(true);
    }

    void IPurseDisplay.AnimateHudBack()
    {
        // A call without a flight does nothing, so the count can't fall below zero.
        if (flights_ > 0 && --flights_ == 0) SetRaised(false);
    }

    private void SetRaised(bool raised)
    {
        foreach (var (part, order) in new[] { (EconomyLayer, 0), (profileComponent?.Object, 0), (LevelLayer, 1) })
        {
            if (part == null) continue;
            // The canvas is added on first need and then kept; lowering only ends its override of
            // the order.
            var canvas = part.GetComponent<Canvas>() ?? part.AddComponent<Canvas>();
            (canvas.Layer, canvas.Order, canvas.OverridesOrder) = (CanvasLayer.Front, order, raised);
        }
    }
}
