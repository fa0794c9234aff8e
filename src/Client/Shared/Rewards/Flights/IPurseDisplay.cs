namespace Duzu;

/// <summary>A place that shows what the player owns, and to which it flies.</summary>
internal interface IPurseDisplay
{
    Frame GetCoinsPosition();
    Frame GetCashPosition();
    Frame? GetXPPosition() => null;
    /// <summary>The place for whatever isn't counted there.</summary>
    Frame? GetThingsPosition() => null;
    /// <summary>Brings the display above the popups, until <see cref="AnimateHudBack"/> was called as often.</summary>
    void PrepareHudAnimation() { }
    void AnimateHudBack() { }
}
