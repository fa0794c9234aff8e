/*
 * Lifts parts of the display out of their place and brings them back exactly. RememberPlaces has
 * to run while everything is still at home, since each way back ends in Place.Return. Raise and
 * Lower count the flights into the purse, while the Animate methods move a layer by a tween and
 * leave the arrival to EndReturn. EndReturns cuts both short.
 */
using System.Numerics;

namespace Duzu;

// While something flies into the purse, the purse stands above the popups; afterwards it goes home.
public sealed partial class LobbyHudComponent
{
    private const float LevelReturnDelay = 4;

    private Place home_, economyHome_, levelHome_;
    /// <summary>
    /// Holds one entry for each layer on its way; taking the entry out is what lets the arrival
    /// happen only once.
    /// </summary>
    private readonly Dictionary<Frame, (Tween Way, Action Arrive)> returning_ = [];

    /// <summary>Where an element belongs.</summary>
    private readonly record struct Place(SceneObject? Parent, int Sibling, Vector2 Anchored, Vector2 AnchorMin, Vector2 AnchorMax, Vector2 Pivot, Vector2 SizeDelta)
    {
        public static Place Of(SceneObject item)
        {
            var frame = item.Frame;
            return new(item.Parent, item.SiblingIndex, frame.AnchoredPosition, frame.AnchorMin, frame.AnchorMax, frame.Pivot, frame.SizeDelta);
        }

        public void Return(SceneObject item)
        {
            // The sibling index counts within the parent, so it is set after the move. The frame's
            // values are restored even if the parent never changed.
            if (item.Parent != Parent)
            {
                item.SetParent(Parent, false);
                item.SiblingIndex = Sibling;
            }
            var frame = item.Frame;
            (frame.AnchorMin, frame.AnchorMax, frame.Pivot, frame.SizeDelta, frame.AnchoredPosition, frame.Scale) = (AnchorMin, AnchorMax, Pivot, SizeDelta, Anchored, Vector2.One);
        }
    }

    private void RememberPlaces()
    {
        (home_, economyHome_) = (Place.Of(Object), Place.Of(EconomyLayer));
        if (LevelLayer != null) levelHome_ = Place.Of(LevelLayer);
    }

    private int flights_;

    Frame IPurseDisplay.Coins => Coins.Frame;
    Frame IPurseDisplay.Cash => Gems.Frame;
    Frame? IPurseDisplay.Xp => LevelText?.Frame;

    void IPurseDisplay.Raise()
    {
        // Only the first of several overlapping flights lifts the layer: the count goes 0, 1, 2,
        // and the second changes nothing but the count.
        if (flights_++ == 0 && PopupPool.instance?.HUDLayer is { } layer) EconomyLayer.SetParent(layer);
    }

    void IPurseDisplay.Lower()
    {
        // The last flight to land brings the layer home. A Lower that comes after EndReturns has
        // cleared the count is ignored.
        if (flights_ > 0 && --flights_ == 0) SetEconomyLayer();
    }

    public SceneObject GetEconomyLayer() => EconomyLayer;
    public SceneObject? GetLevelLayer() => LevelLayer;
    public Canvas? GetHudCanvas() => GetComponent<Canvas>();

    /// <summary>While it flies nothing on it can be pressed.</summary>
    public void PrepareHudAnimation()
    {
        Settings?.SetActive(false);
        ProfileTap?.Object.SetActive(false);
    }

    public void SetHudLayer()
    {
        home_.Return(Object);
        // Settings come back only if there is a popup behind them.
        Settings?.SetActive(PopupController.IsBuilt(POPUPS.SETTING_POPUP));
        ProfileTap?.Object.SetActive(true);
    }

    public void SetEconomyLayer() => economyHome_.Return(EconomyLayer);

    public void SetLevelLayer()
    {
        if (LevelLayer != null) levelHome_.Return(LevelLayer);
    }

    public void AnimateHudBack(Vector2 to, float time, float delay) => Return(Frame, to, time, delay, SetHudLayer);
    public void AnimateEconomyLayerBack(Vector2 to, float time, float delay) => Return(EconomyLayer.Frame, to, time, delay, SetEconomyLayer);

    public void AnimateLevelLayerBack(Vector2 to, float time)
    {
        if (LevelLayer != null) Return(LevelLayer.Frame, to, time, LevelReturnDelay, SetLevelLayer);
    }

    private void Return(Frame layer, Vector2 to, float time, float delay, Action arrive)
    {
        // A newer return replaces the one under way, whose tween and arrival are dropped.
        if (returning_.TryGetValue(layer, out var before)) before.Way.Kill();
        returning_[layer] = (layer.Move(to, time).Delay(delay).OnComplete(() => EndReturn(layer)), arrive);
    }

    public void ForceAnimateEconomyLayerBack() => EndReturn(EconomyLayer.Frame);

    private void EndReturn(Frame layer)
    {
        // Without a return under way nothing happens, so ForceAnimateEconomyLayerBack may be
        // called at any time.
        if (!returning_.Remove(layer, out var end)) return;
        end.Way.Kill();
        end.Arrive();
    }

    /// <summary>Also when the display is hidden on the way: nothing of it must be left above the popups.</summary>
    private void EndReturns()
    {
        // Goes through a copy of the keys, because EndReturn removes entries from returning_.
        foreach (var layer in returning_.Keys.ToArray()) EndReturn(layer);
        if (flights_ > 0) SetEconomyLayer();
        flights_ = 0;
    }
}
