/*
 * Keeps a table of card looks by tier name, built once when the type is first used. Each row gives
 * an icon and a few colours, from which Of derives the full set of gradients, shadows and
 * outlines. Find picks the row for a tier by name, without regard to case, and gives the last row
 * when none fits.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>How the card of a tier looks.</summary>
public sealed record BetCardViewCompByTier(
    UiGradientLutProperty innerStrokeProperty, UiGradientLutProperty borderStrokeProperty, UiGradientLutProperty bgGradientProperty,
    UiDropShadowProperty containerRewardDropShadowProperty, UiGradientLutProperty containerRewardStrokeProperty,
    SKColor winAmountBgColor, SKColor winIconBgColor, UiDropShadowProperty winBgDropShadowProperty, SKColor winIconStrokeColor,
    RectOutlineProperty winIconStrokeOutlineProperty,
    string headerTierIcon, SKColor headerTitleOutlineColor,
    BoxShadowProperty boxShadowPropertyHeaderBg, ShadowProperty shadowPropertyHeaderBg, UiGradientLutProperty uiGradientLutPropertyHeaderBg, SKColor edgeColor)
{
    private const string FALLBACK = "FALLBACK";
    /// <summary>
    /// Must stand above the table: static fields are set in the order of the text, and Of reads
    /// this colour while the table is built. Below it, the shadows would get a default colour
    /// instead.
    /// </summary>
    private static readonly SKColor dark_ = new(0xFF240C22);

    /// <summary>
    /// The fallback row must stay last, because Find takes it by position. An unknown or null tier
    /// matches no row, Array.Find then gives a tuple whose look is null, and that leads to the last
    /// row. Colours are written with alpha first, so the leading FF makes them opaque.
    /// </summary>
    private static readonly (string tier, BetCardViewCompByTier betTierCardViewComp)[] betTierCardViewComp =
    [
        ("BRONZE", Of("Art/league-bronze", face: (0xFFFFE9D2, 0xFFF5C79C), header: (0xFFC98A55, 0xFF93552A), edge: 0xFFA9683A, outline: 0xFF5A2E12)),
        ("SILVER", Of("Art/league-silver", face: (0xFFFBFAFF, 0xFFD9D6E6), header: (0xFF9D96BC, 0xFF6C658E), edge: 0xFF8E88A6, outline: 0xFF3C3658)),
        ("GOLD", Of("Art/league-gold", face: (0xFFFFF6C9, 0xFFFFD766), header: (0xFFE9A322, 0xFFB96C06), edge: 0xFFB87708, outline: 0xFF6B3A00)),
        ("RUBY", Of("Art/league-epic", face: (0xFFFFE6E9, 0xFFF2A3B0), header: (0xFFD1395A, 0xFFA01A3C), edge: 0xFFA12B48, outline: 0xFF5A0B22)),
        ("DIAMOND", Of("Art/league-legend", face: (0xFFEAFBFF, 0xFFA5DDEE), header: (0xFF46A8C4, 0xFF24708C), edge: 0xFF3C8CA8, outline: 0xFF0F3F52)),
        (FALLBACK, Of("", face: (0xFFFFFDF6, 0xFFFFEBCB), header: (0xFF7E3560, 0xFF521F43), edge: 0xFFC08A56, outline: 0xFF240C22)),
    ];

    /// <summary>The look of a tier's card. A tier that this version doesn't know looks like a card without one.</summary>
    public static BetCardViewCompByTier Find(string? tier) =>
        (Array.Find(betTierCardViewComp, one => one.tier.Equals(tier, StringComparison.OrdinalIgnoreCase)).betTierCardViewComp
            ?? betTierCardViewComp[^1].betTierCardViewComp);

    /// <summary>A colour that changes from the top down.</summary>
    private static UiGradientLutProperty Down(SKColor top, SKColor bottom) => new(ColorBlendMode.Overlay, 1, 180, new([top, bottom]));

    /// <summary>
    /// The arguments follow the record's parameters by position, and many share a type, so two
    /// swapped ones would still compile. For GOLD the border runs from the header's top 0xFFE9A322
    /// to the edge 0xFFB87708, and the inner stroke from nearly opaque white to the face's bottom
    /// 0xFFFFD766. The background of the win amount is the same for all tiers.
    /// </summary>
    private static BetCardViewCompByTier Of(string icon, (SKColor Top, SKColor Bottom) face, (SKColor Top, SKColor Bottom) header,
        SKColor edge, SKColor outline) => new(
        Down(SKColors.White.WithAlpha(230), face.Bottom), Down(header.Top, edge), Down(face.Top, face.Bottom),
        new(offsetY: -6, blur: 12, shadowColor: outline.WithAlpha(90)), Down(header.Top, header.Bottom),
        new(0xFF5E2A50), outline, new(offsetY: -4, blur: 8, shadowColor: dark_.WithAlpha(120)), header.Top, new(outlineWidth: 6, cornerRadius: 60),
        icon, outline,
        new(innerShadowEnabled: true, innerShadowColor: outline.WithAlpha(130), innerBlur: 14), new(outline, new(0, -6), true),
        Down(header.Top, header.Bottom), edge);
}
