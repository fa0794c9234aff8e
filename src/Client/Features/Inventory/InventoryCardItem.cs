using SkiaSharp;

namespace Duzu;

/// <summary>A thing that can be owned, in the window of its rarity: for cards of the inventory, the store and rewards.</summary>
public sealed class InventoryCardItem : Component
{
    private const float BigGlow = 1.25f;
    private static readonly Dictionary<string, SKColor> m_diceGlowColors = new() { ["rare"] = new(0xFF9FD8FF), ["epic"] = new(0xFFE7B0FF), ["legendary"] = new(0xFFFFE08A), ["elite"] = new(0xFFFFE08A) };

    [Bound] private Picture Window = null!, Thing = null!, Mark = null!;
    /// <summary>Whom a frame is put around.</summary>
    [Bound] private Picture Face = null!;
    [Bound] private SceneObject Coming = null!;
    /// <summary>Behind dice.</summary>
    [Bound] private Picture m_glow = null!;

    /// <param name="kind">"dice", "pawn", "frame", "board", "trail", "emojiPack" or "emoji".</param>
    /// <param name="picture">The name that the thing's configuration gives to its picture.</param>
    /// <param name="rarity">"COMMON" to "LEGENDARY"; the last one moves.</param>
    /// <param name="isStill">Among many others only the glints move.</param>
    public void SetImage(string kind, string picture, string rarity, bool isStill = false)
    {
        var look = rarity.ToLowerInvariant();
        Window.Art = $"Art/item-window-{look}";
        Mark.Art = $"Art/rarity-{look}";
        Thing.Art = Art.Pictures.Named(picture) ?? Art.Pictures.Find("reward", kind) ?? "";
        // Until its picture is there it's the shadow of another.
        var isComing = AssetBundleManager.IsOnItsWay(picture);
        Coming.SetActive(isComing);
        Thing.Color = SKColors.White.WithAlpha((byte)(isComing ? 50 : 255));
        SetGlow(kind, look);
        Face.Object.SetActive(kind == "frame");
        if (kind == "frame" && UserController.GetCurrentUser() is { } user) Face.Art = Portrait.ArtOf(user.Pid, user.SnAvatarId);
        GetComponent<Animator>()!.Play(look != "legendary" ? "Rest" : isStill ? "Glint" : "Shine");
    }

    private void SetGlow(string kind, string rarity)
    {
        m_glow.Object.SetActive(kind == "dice");
        m_glow.Ink = m_diceGlowColors.GetValueOrDefault(rarity, SKColors.White);
        m_glow.Frame.Scale = new(rarity is "legendary" or "elite" ? BigGlow : 1);
    }
}
