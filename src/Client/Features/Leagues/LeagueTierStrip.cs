using SkiaSharp;

namespace Duzu;

/// <summary>The badges of all leagues: reached ones in colour, the player's own standing out. A press tells what a league brings.</summary>
public sealed class LeagueTierStrip : Component
{
    /// <summary>The first of the leagues that came later.</summary>
    private const int FirstNew = (int)LeagueTier.Mythic;

    private static readonly GradientPresetKey[] _tierGradients =
    [
        GradientPresetKey.NONE, GradientPresetKey.BronzeLeagueTier, GradientPresetKey.SilverLeagueTier, GradientPresetKey.GoldLeagueTier,
        GradientPresetKey.MasterLeagueTier,
        GradientPresetKey.EpicLeagueTier, GradientPresetKey.LegendLeagueTier, GradientPresetKey.MythicLeagueTier, GradientPresetKey.HeroLeagueTier,
    ];

    [Bound] private TierBadge Badge = null!;
    private readonly List<TierBadge> _tierBadges = [];

    /// <param name="best">The highest league that the player has been in.</param>
    public void UpdateTierBadgeColors(int league, int best)
    {
        var defs = LeagueController.Instance.GetLeagueDefs();
        while (_tierBadges.Count < defs.Count)
        {
            var (badge, number) = (Views.Copy(Badge, Object), _tierBadges.Count + 1);
            badge.GetComponent<Button>()!.Clicked += () =>
            {
                SoundManager.Instance.PlayClickSound();
                ActionShowLeagueRulesPopup.Create(true, number).RunAction();
            };
            _tierBadges.Add(badge);
        }
        UpdateTierBg(league);
        Views.ShowEach(defs.Index(), _tierBadges, (tier, badge) =>
            badge.Show(LeagueController.BadgeOf(tier.Item), isReached: tier.Index < Math.Max(league, best), isCurrent: tier.Index == league - 1));
    }

    public void MarkNewTiers(bool areNew)
    {
        for (var i = 0; i < _tierBadges.Count; i++) _tierBadges[i].newTag.SetActive(areNew && i + 1 >= FirstNew);
    }

    /// <summary>Gives the strip the colours of the player's league. A league that this version doesn't know changes nothing.</summary>
    private void UpdateTierBg(int league)
    {
        if (league > 0 && league < _tierGradients.Length)
            GetComponent<Graphic>()!.Material = GradientMatPoolController.Instance.GetMaterial(_tierGradients[league]);
    }
}

public sealed class TierBadge : Component
{
    private static readonly SKColor IconActiveColor = SKColors.White, IconInactiveColor = new(166, 166, 166), BgActiveColor = new(242, 242, 242, 21),
        BgInactiveColor = new(0, 0, 0, 45);


    [Bound] private Picture icon = null!;
    [Bound] private Shape iconBg = null!;
    [Bound] internal SceneObject newTag = null!;

    public void Show(string art, bool isReached, bool isCurrent)
    {
        icon.Art = art;
        (icon.Color, iconBg.Color) = isReached ? (IconActiveColor, BgActiveColor) : (IconInactiveColor, BgInactiveColor);
        GetComponent<Button>()!.IsSelected = isCurrent;
    }
}
