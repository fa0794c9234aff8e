/*
 * Shows one of two banners by colour and a team's letter; the colour and the name may come in
 * either order, since both are kept.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>Tells the two teams of a two-against-two game apart: a colour and a letter.</summary>
public sealed class TeamNameBanner : Component
{
    /// <summary>
    /// Matched exactly, alpha included: pure red and pure blue, despite the names. Any other colour
    /// hides both banners.
    /// </summary>
    private static readonly SKColor orange_ = new(255, 0, 0), purple_ = new(0, 0, 255);

    [Bound] private SceneObject OrangeBanner = null!;
    [Bound] private SceneObject PurpleBanner = null!;
    [Bound] private Label Letter = null!;

    private SKColor bannerColor_ = SKColors.White;
    private string teamName_ = "";

    public void SetBannerColor(SKColor color)
    {
        bannerColor_ = color;
        PurpleBanner.SetActive(color == purple_);
        OrangeBanner.SetActive(color == orange_);
        // The letter depends on the colour, so a name set earlier is applied again; an unknown one
        // is counted again too.
        if (teamName_.Length > 0) SetTeamName(teamName_);
    }

    public void SetTeamName(string name)
    {
        teamName_ = name;
        var isKnown = name is "a" or "A" or "b" or "B";
        if (!isKnown) TW.StatsController.CountV2("debug", 1, "teamName_error", teamName_, "", "", GameController.Instance.Game?.InstanceId ?? "");
        // "b" gives "B" under either team colour, but nothing while the colour is still white.
        Letter.Text = isKnown && (bannerColor_ == orange_ || bannerColor_ == purple_) ? name.ToUpperInvariant() : "";
    }
}
