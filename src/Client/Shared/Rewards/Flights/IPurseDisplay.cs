namespace Duzu;

/// <summary>A display of the player's money, to which new money flies.</summary>
internal interface IPurseDisplay
{
    Frame GetCoinsPosition();
    Frame GetCashPosition();
    Frame? GetXPPosition() => null;
    /// <summary>The place to which things fly that the display doesn't count.</summary>
    Frame? GetThingsPosition() => null;
    /// <summary>Brings the display above the popups, until <see cref="AnimateHudBack"/> was called as often.</summary>
    void PrepareHudAnimation() { }
    void AnimateHudBack() { }
}
