using SkiaSharp;

namespace Duzu;

/// <summary>A thing that can be owned, in the window of its rarity: for cards of the inventory, the store and rewards.</summary>
public sealed class InventoryCardItem : Component
{
    private const byte LockedGlow = 178;
    private static readonly Dictionary<InventoryItemRarity, SKColor> m_diceGlowColors = new()
    {
        [InventoryItemRarity.COMMON] = SKColors.White, [InventoryItemRarity.RARE] = new(0xFF9FD8FF), [InventoryItemRarity.EPIC] = new(0xFFE7B0FF),
        [InventoryItemRarity.ELITE] = new(0xFFFFE08A), [InventoryItemRarity.LEGENDARY] = new(0xFFFFE08A),
    };

    [Bound] private Picture Window = null!, Mark = null!, OtherItems = null!, LegendaryDiceImage = null!;
    /// <summary>The place of elite and legendary dice, which are larger than anything else.</summary>
    [Bound] private SceneObject LegendaryDice = null!;
    /// <summary>The player's face, around which a frame is shown.</summary>
    [Bound] private Picture Face = null!;
    [Bound] private SceneObject Coming = null!;
    /// <summary>The glow behind dice.</summary>
    [Bound] private Picture m_glowBig = null!, m_glowSmall = null!;
    private (string Kind, string Art, string Rarity, bool IsStill, bool IsLocked, bool IsComing) shown_;

    /// <summary>Forgets what was shown: its motion begins anew, too.</summary>
    protected override void OnDisabled() => shown_ = default;

    /// <param name="cardInfo">The thing, shown as it looks at its level.</param>
    /// <param name="isStill">Whether only the glints of a legendary thing move, as in long lists.</param>
    public void SetImage(InventoryCardInfo cardInfo, bool isStill = false) =>
        SetImage(cardInfo.Kind, cardInfo.Picture, cardInfo.rarity, isStill, cardInfo.state == InventoryCardState.LOCKED);

    /// <param name="kind">"dice", "pawn", "frame", "board", "trail", "emojiPack" or "emoji".</param>
    /// <param name="picture">The name that the thing's configuration gives to its picture.</param>
    /// <param name="rarity">"COMMON" to "LEGENDARY"; the last one moves.</param>
    /// <param name="isStill">Whether only the glints of a legendary thing move, as in long lists.</param>
    /// <param name="isLocked">Whether it's still out of reach.</param>
    public void SetImage(string kind, string picture, string rarity, bool isStill = false, bool isLocked = false)
    {
        if (kind == "frame" && UserController.GetCurrentUser() is { } user) Face.Art = Portrait.ArtOf(user.Pid, user.SnAvatarId);
        var (art, isComing) = (Art.Pictures.Named(picture) ?? Art.Pictures.Find("reward", kind) ?? "", AssetBundleManager.IsOnItsWay(picture));
        // Lists fill their cells again and again.
        if (shown_ == (kind, art, rarity, isStill, isLocked, isComing)) return;
        shown_ = (kind, art, rarity, isStill, isLocked, isComing);
        var look = rarity.ToLowerInvariant();
        Window.Art = $"Art/item-window-{look}";
        Mark.Art = $"Art/rarity-{look}";
        Face.Object.SetActive(kind == "frame");
        SetGlow(kind, InventoryHelper.GetRarityFromText(rarity), isLocked);
        SetPicture(kind == "dice" && rarity is "ELITE" or "LEGENDARY", art, isComing);
        GetComponent<Animator>()!.Play(look != "legendary" ? "Rest" : isStill ? "Glint" : "Shine");
    }

    /// <summary>Shows the thing's picture. While that is being fetched, another picture stands in its place, nearly transparent.</summary>
    private void SetPicture(bool isLegendaryDice, string art, bool isComing)
    {
        LegendaryDice.SetActive(isLegendaryDice);
        OtherItems.Object.SetActive(!isLegendaryDice);
        Coming.SetActive(isComing);
        var picture = isLegendaryDice ? LegendaryDiceImage : OtherItems;
        (picture.Art, picture.Color) = (art, SKColors.White.WithAlpha((byte)(isComing ? 50 : 255)));
    }

    private void SetGlow(string kind, InventoryItemRarity rarity, bool isLocked)
    {
        var isBig = rarity is InventoryItemRarity.ELITE or InventoryItemRarity.LEGENDARY;
        m_glowBig.Object.SetActive(kind == "dice" && isBig);
        m_glowSmall.Object.SetActive(kind == "dice" && !isBig);
        m_glowBig.Ink = m_glowSmall.Ink = m_diceGlowColors[rarity].WithAlpha(isLocked ? LockedGlow : (byte)255);
    }
}
