using System.Numerics;

namespace Duzu;

/// <summary>Something in the lobby that answers a touch: with its clip "Touched", and a sound.</summary>
public sealed class ThemeInteractibleElement : Component, IPointerClick, IPointerHover
{
    public string Sound = SOUNDS.CLICK_1;

    public PointerShape ShapeAt(Vector2 world) => PointerShape.Hand;

    public void OnPointerClick(Touch touch)
    {
        SoundManager.Instance.PlaySound(Sound, SOUNDPOOL.COMMON);
        GetComponent<Animator>()!.Play("Touched");
        LobbyInteractibleController.Instance.OnElementInteracted(Frame);
    }
}
