using System.Numerics;

namespace Duzu;

/// <summary>The table's buttons behind a handle at its foot. They come out by themselves once, so that everybody knows of them.</summary>
public sealed class BottomMenuComponent : Component
{
    private const float FirstTime = .5f, SlideTime = .13f;

    [Bound] private Button botommenuBackBtnRef = null!;
    [Bound] public Frame parentRef = null!;

    public bool IsMenuOpen { get; private set; }
    public float Width => IsMenuOpen ? Frame.Width : botommenuBackBtnRef.Frame.Width;

    private InGameHudComponent hud_ = null!;

    protected override void OnCreated() => hud_ = Object.GetComponentInParent<InGameHudComponent>()!;

    protected override void OnEnabled()
    {
        parentRef.Scale = new(0, 1);
        IsMenuOpen = false;
        Schedule(() => { if (!IsMenuOpen) AnimateBottomMenuSlider(); }, FirstTime);
    }

    public void AnimateBottomMenuSlider()
    {
        IsMenuOpen = !IsMenuOpen;
        botommenuBackBtnRef.Object.SetActive(!IsMenuOpen);
        hud_.MakeRoomForHint();
        Tweens.Kill(parentRef);
        parentRef.Scale(new Vector2(IsMenuOpen ? 1 : 0, 1), SlideTime);
    }

    public void MakeWay()
    {
        if (IsMenuOpen && !hud_.BurgerMenu.IsBurgerMenuOpen) AnimateBottomMenuSlider();
    }

    /// <summary>Closes the menu when the player does something else.</summary>
    protected override void OnFrame()
    {
        if (IsMenuOpen && !hud_.BurgerMenu.IsBurgerMenuOpen
            && Stage.Pointers.Touches.Any(touch => touch.Phase == PointerPhase.Up && !Frame.Contains(touch.Position)))
            AnimateBottomMenuSlider();
    }
}
