/*
 * Shows one league at a time: its badge, its name, the coins for each place and the reward for
 * going up or staying. ActionShowLeagueRulesPopup loads the popup, sets canShowButton, calls
 * SetInfo and then shows it; the buttons come back to SetInfo through Turn. infoIndex_ holds the
 * league on view, and Group and SeasonReward are worked out from it at each read.
 */
namespace Duzu;

/// <summary>How leagues work, and what each of them brings.</summary>
public sealed class LeagueInfoPopup : PopupBase
{
    [Bound] private Button nextButton = null!, prevButton = null!;
    [Bound] private Picture Badge = null!, PromotionIcon = null!;
    [Bound] private Label LeagueName = null!, PromotionText = null!;
    [Bound] private SceneObject Prizes = null!, Promotion = null!;
    [Bound] private LeagueInfoPrizeLayer PrizeRow = null!;
    private readonly List<LeagueInfoPrizeLayer> prizeLayers_ = [];
    private int infoIndex_ = 1;

    /// <summary>Whether the player may turn to the other leagues.</summary>
    public bool canShowButton { get; set; } = true;

    private static LeagueController League => LeagueController.Instance;

    protected override void OnCreated() => PopupComponent.AddCloseListener(OnClosePressed);
    private static void OnClosePressed() => TW.StatsController.CountV2("button", 1, "LeagueInfoPopup", "onClosePressed");

    public void SetInfo(int league)
    {
        // An unknown league leaves the popup as it was.
        if (League.GetLeagueDef(league) is not { } def) return;
        // Must be set before SeasonReward and Group are read below.
        infoIndex_ = league;
        prevButton.Object.SetActive(canShowButton);
        nextButton.Object.SetActive(canShowButton);
        (prevButton.Interactable, nextButton.Interactable) = (league > 1, league < League.GetLeagueDefs().Count);
        Badge.Art = LeagueController.BadgeOf(def);
        LeagueName.UpdateTokenAndRefresh(LeagueController.TokenOf(def));
        // Places with the same reward share a row.
        var prizes = def.TopRewards.Select((coins, i) => (Coins: coins, Rank: i + 1)).GroupBy(place => place.Coins);
        // Rewards of 500, 300, 300 and 100 give the rows 1, 2–3 and 4. The range runs from the
        // first to the last place of a group, which relies on equal amounts being neighbours.
        Views.ShowEach(prizes, prizeLayers_, (prize, row) => row.SetRewards(prize.First().Rank, prize.Last().Rank, prize.Key),
            () => Views.Copy(PrizeRow, Prizes));
        Promotion.SetActive(SeasonReward != null);
        if (SeasonReward != null) PromotionIcon.Art = RewardRendererHelper.GetRenderValues(SeasonReward).Art;
        PromotionText.UpdateTokenAndRefresh(Group == LeagueRewardGroup.Promotion ? "LEAGUE_PROMOTION" : "LEAGUE_STAY_REWARD");
    }

    /// <summary>
    /// Nobody goes up from the highest league, so its reward is the one for staying: of 5 leagues,
    /// 1 to 4 show promotion and 5 shows stay.
    /// </summary>
    private string Group => infoIndex_ < League.GetLeagueDefs().Count ? LeagueRewardGroup.Promotion : LeagueRewardGroup.Stay;
    /// <summary>
    /// Prefers the last reward that isn't money, else takes the first; null when the group has
    /// none. SetInfo lets only known leagues into infoIndex_.
    /// </summary>
    private TokkaraPassReward? SeasonReward =>
        League.GetLeagueDef(infoIndex_)!.GetRewardsForGroup(Group) is { Count: > 0 } reward
            ? TokkaraPassReward.DeserializeBulk(reward) is var all ? all.FindLast(one => !one.IsMoney) ?? all.FirstOrDefault() : null
            : null;

    private void OnNextPressed() => Turn(1, "onNextPressed");
    private void OnPrevPressed() => Turn(-1, "onPreviousPressed");

    private void Turn(int by, string button)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "LeagueInfoPopup", button);
        // Beyond either end GetLeagueDef finds nothing, and SetInfo keeps the current league.
        SetInfo(infoIndex_ + by);
    }

    private void OnPreview()
    {
        if (SeasonReward is { } reward) RewardPreviewHandler.TryShowPreview(reward);
    }
}

/// <summary>The rewards for a range of places in a league.</summary>
public sealed class LeagueInfoPrizeLayer : Component
{
    [Bound] private Label Ranks = null!, Coins = null!;

    public void SetRewards(int from, int upTo, long coins)
    {
        Ranks.UpdateTokenAndRefresh("LEAGUE_PLACE", ("RANK", from == upTo ? $"{from}" : $"{from}–{upTo}"));
        Coins.Text = Utils.GetLocaleNumber(coins);
    }
}

public sealed class ActionShowLeagueRulesPopup : PopupAction
{
    private bool sourceFromNonFTUE_;
    private int league_;

    /// <param name="sourceFromNonFTUE">False for newcomers, who see one league only.</param>
    /// <param name="league">The league that is shown first; whoever is in none sees the lowest.</param>
    public static ActionShowLeagueRulesPopup Create(bool sourceFromNonFTUE, int league) => new()
    {
        sourceFromNonFTUE_ = sourceFromNonFTUE, league_ = Math.Max(1, league),
    };

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.LEAGUES_RULES_POPUP, popup =>
    {
        // Nothing is shown when the popup couldn't be loaded or lacks its component.
        if (popup?.GetComponent<LeagueInfoPopup>() is not { } rules) return;
        // Must come before SetInfo, which reads it to show or hide the buttons.
        rules.canShowButton = sourceFromNonFTUE_;
        rules.SetInfo(league_);
        PopupController.Instance.ShowPopup(popup);
    });
}
