namespace Duzu;

/// <summary>How leagues work, and what each of them brings.</summary>
public sealed class LeagueInfoPopup : PopupBase
{
    [Bound] private Button nextButton = null!, prevButton = null!;
    [Bound] private Picture Badge = null!, PromotionIcon = null!;
    [Bound] private Label LeagueName = null!, PromotionText = null!;
    [Bound] private SceneObject Prizes = null!, Promotion = null!;
    [Bound] private LeagueInfoPrizeLayer PrizeRow = null!;
    private readonly List<LeagueInfoPrizeLayer> rows_ = [];
    private int league_ = 1;

    private static LeagueController League => LeagueController.Instance;

    public static void Show(int league) => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.LEAGUES_RULES_POPUP, popup =>
    {
        popup?.GetComponent<LeagueInfoPopup>()!.SetInfo(league);
        PopupController.Instance.ShowPopup(popup);
    });

    public void SetInfo(int league)
    {
        if (League.GetLeagueDef(league) is not { } def) return;
        league_ = league;
        (prevButton.Interactable, nextButton.Interactable) = (league > 1, league < League.GetLeagueDefs().Count);
        Badge.Art = LeagueController.BadgeOf(def);
        LeagueName.UpdateTokenAndRefresh(LeagueController.TokenOf(def));
        // Places that bring as much stand together.
        var prizes = def.TopRewards.Select((coins, i) => (Coins: coins, Rank: i + 1)).GroupBy(place => place.Coins).ToArray();
        while (rows_.Count < prizes.Length) rows_.Add(Views.Copy(PrizeRow, Prizes));
        for (var i = 0; i < rows_.Count; i++)
        {
            rows_[i].Object.SetActive(i < prizes.Length);
            if (i < prizes.Length) rows_[i].SetRewards(prizes[i].First().Rank, prizes[i].Last().Rank, prizes[i].Key);
        }
        Promotion.SetActive(SeasonReward != null);
        if (SeasonReward != null) PromotionIcon.Art = RewardRendererHelper.GetRenderValues(SeasonReward).Art;
        PromotionText.UpdateTokenAndRefresh(Group == LeagueRewardGroup.Promotion ? "LEAGUE_PROMOTION" : "LEAGUE_STAY_REWARD");
    }

    private string Group => league_ < League.GetLeagueDefs().Count ? LeagueRewardGroup.Promotion : LeagueRewardGroup.Stay;
    private TokkaraPassReward? SeasonReward => League.GetLeagueDef(league_)!.GetRewardsForGroup(Group) is { Count: > 0 } reward ? TokkaraPassReward.DeserializeBulk(reward) is var all ? all.FindLast(one => !one.IsMoney) ?? all.FirstOrDefault() : null : null;

    private void OnNextPressed() => Turn(1, "onNextPressed");
    private void OnPrevPressed() => Turn(-1, "onPreviousPressed");

    private void Turn(int by, string button)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "LeagueInfoPopup", button);
        SetInfo(league_ + by);
    }

    private void OnPreview()
    {
        if (SeasonReward is { } reward) RewardPreviewHandler.TryShowPreview(reward);
    }
}

/// <summary>What some places of a league bring.</summary>
public sealed class LeagueInfoPrizeLayer : Component
{
    [Bound] private Label Ranks = null!, Coins = null!;

    public void SetRewards(int from, int upTo, long coins)
    {
        Ranks.UpdateTokenAndRefresh("LEAGUE_PLACE", new Dictionary<string, string> { ["RANK"] = from == upTo ? $"{from}" : $"{from}–{upTo}" });
        Coins.Text = Utils.GetLocaleNumber(coins);
    }
}
