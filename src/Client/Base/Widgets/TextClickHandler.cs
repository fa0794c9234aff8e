using System.Numerics;

namespace Duzu;

/// <summary>
/// Opens the links within a text: <c>&lt;link="terms"&gt;&lt;u&gt;our terms&lt;/u&gt;&lt;/link&gt;</c>. "terms" and "privacy" are pages of ours, anything
/// else is an address.
/// </summary>
public sealed class TextClickHandler : Component, IPointerClick, IPointerHover
{
    private Label Text => GetComponent<Label>()!;

    public void OnPointerClick(Touch touch) => HandleHyperlinkClick(Text, touch);
    public PointerShape ShapeAt(Vector2 world) => Text.LinkAt(world) == null ? PointerShape.Arrow : PointerShape.Hand;

    public static void HandleHyperlinkClick(Label label, Touch touch)
    {
        if (label.LinkAt(touch.Position) is not { } link) return;
        SoundManager.Instance.PlayClickSound();
        OpenURLWithOptions.Open(link switch { "terms" => ConstantsDuzu.TermsURL, "privacy" => ConstantsDuzu.PrivacyPolicyURL, _ => link });
    }
}
