using System.Numerics;

namespace Duzu;

/// <summary>What a touch does besides the clip "Touched".</summary>
public enum OnClickActions { Disable = 0, ScaleUp = 1, ColorChange = 2 }

/// <summary>Something in the lobby that answers a touch: with its clip "Touched", and a sound.</summary>
public sealed class ThemeInteractibleElement : Component, IPointerClick, IPointerHover
{
    public string Sound = SOUNDS.CLICK_1;
    /// <summary>What a touch does. What it disables is gone until the player comes back.</summary>
    public OnClickActions ClickAction { get; set; } = OnClickActions.ScaleUp;

    public PointerShape ShapeAt(Vector2 world) => PointerShape.Hand;

    public void OnPointerClick(Touch touch)
    {
        SoundManager.Instance.PlaySound(Sound, SOUNDPOOL.COMMON);
        GetComponent<Animator>()?.Play("Touched");
        Object.GetComponentInParent<ThemeInteractiblesController>()?.ExecuteOnClickAction(Frame.Position);
        LobbyInteractibleController.Instance.OnElementInteracted(Frame);
        if (ClickAction == OnClickActions.Disable) Object.SetActive(false);
    }
}

/// <summary>A decoration of several parts: each that is touched lets the same things fly.</summary>
public sealed class ThemeInteractiblesController : Component
{
    [Bound] private ParticleEmitter partcleEffect = null!;

    internal void ExecuteOnClickAction(Vector2 position)
    {
        partcleEffect.Frame.Position = position;
        partcleEffect.Burst();
    }
}

/// <summary>The place for a theme's decoration. It stands there only while touching it can bring something.</summary>
public sealed class ThemeInteratcibleObj : ThemeCanvasObject
{
    private const float Beat = 1;

    protected override void OnDisabled()
    {
        CancelAll();
        base.OnDisabled();
    }

    protected override void ApplyTheme(ThemeAsset asset)
    {
        // The server may tell it only when the lobby stands already.
        if (LobbyInteractibleController.IsThemeExperimentOn()) base.ApplyTheme(asset);
        else Schedule(() => ApplyTheme(asset), Beat);
    }
}
