namespace Duzu;

/// <summary>The badges of all leagues: reached ones in colour, the player's own standing out. A press tells what a league brings.</summary>
public sealed class LeagueTierStrip : Component
{
    private const byte Reached = 255, Ahead = 107;
    /// <summary>Those that came later.</summary>
    private const int FirstNew = (int)LeagueTier.Mythic;

    [Bound] private Button Badge = null!;
    private readonly List<Button> badges_ = [];

    /// <param name="best">The highest that the player has been in.</param>
    public void UpdateTierBadgeColors(int league, int best)
    {
        var defs = LeagueController.Instance.GetLeagueDefs();
        while (badges_.Count < defs.Count)
        {
            var (badge, number) = (Views.Copy(Badge, Object), badges_.Count + 1);
            badge.Clicked += () =>
            {
                SoundManager.Instance.PlayClickSound();
                LeagueInfoPopup.Show(number);
            };
            badges_.Add(badge);
        }
        UpdateTierBg(league);
        for (var i = 0; i < badges_.Count; i++)
        {
            badges_[i].Object.SetActive(i < defs.Count);
            if (i >= defs.Count) continue;
            badges_[i].Icon!.Art = LeagueController.BadgeOf(defs[i]);
            badges_[i].Icon!.Color = badges_[i].Icon!.Color.WithAlpha(i < Math.Max(league, best) ? Reached : Ahead);
            badges_[i].GetComponent<Looks>()!.Set("selected", i == league - 1);
            badges_[i].GetComponent<Looks>()!.Set("new", i + 1 >= FirstNew && LeaguePromoFtueTracker.ShouldShowFtue);
        }
    }

    private void UpdateTierBg(int league)
    {
        foreach (var tier in Enum.GetValues<LeagueTier>()) GetComponent<Looks>()!.Set($"tier{(int)tier}", (int)tier == league);
    }
}
