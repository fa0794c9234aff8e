namespace Duzu;

/// <summary>How leagues work, and what each of them brings.</summary>
public sealed class LeagueInfoPopup : PopupBase
{
    [Bound] private Button nextButton = null!, prevButton = null!;
    [Bound] private Picture Badge = null!, PromotionIcon = null!;
    [Bound] private Label LeagueName = null!;
    [Bound] private SceneObject Prizes = null!, Promotion = null!;
    [Bound] private LeagueInfoPrizeLayer PrizeRow = null!;
    private readonly List<LeagueInfoPrizeLayer> rows_ = [];
    private int league_ = 1;

    public static void Show(int league) => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.LEAGUES_RULES_POPUP, popup =>
    {
        popup?.GetComponent<LeagueInfoPopup>()!.SetInfo(league);
        PopupController.Instance.ShowPopup(popup);
    });

    public void SetInfo(int league)
    {
        var (defs, def) = (LeagueController.Instance.LeagueDefs, LeagueController.Instance.GetLeagueDef(league)!);
        league_ = league;
        (prevButton.Interactable, nextButton.Interactable) = (league > 1, league < defs.Length);
        Badge.Art = LeagueController.BadgeOf(def);
        LeagueName.UpdateTokenAndRefresh(LeagueController.TokenOf(def));
        while (rows_.Count < def.TopRewards.Length) rows_.Add(Views.Copy(PrizeRow, Prizes));
        for (var i = 0; i < rows_.Count; i++)
        {
            rows_[i].Object.SetActive(i < def.TopRewards.Length);
            if (i < def.TopRewards.Length) rows_[i].SetRewards(i == 0 ? 1 : def.TopRewards[i - 1].upTo + 1, def.TopRewards[i]);
        }
        Promotion.SetActive(def.promotion.Count > 0);
        if (def.promotion.Count > 0) PromotionIcon.Art = RewardRendererHelper.GetRenderValues(PromotionReward).Art;
    }

    private TokkaraPassReward PromotionReward => TokkaraPassReward.DeserializeBulk(LeagueController.Instance.GetLeagueDef(league_)!.promotion)[0];

    private void OnNextPressed() => Turn(1);
    private void OnPrevPressed() => Turn(-1);

    private void Turn(int by)
    {
        SoundManager.Instance.PlayClickSound();
        SetInfo(league_ + by);
    }

    private void OnPreview() => RewardPreviewHandler.TryShowPreview(PromotionReward);
}

/// <summary>What some places of a league bring.</summary>
public sealed class LeagueInfoPrizeLayer : Component
{
    [Bound] private Label Ranks = null!;
    [Bound] private LeaguePrizeView Prize = null!;

    public void SetRewards(int from, LeaguePrize prize)
    {
        Ranks.UpdateTokenAndRefresh("LEAGUE_PLACE", new Dictionary<string, string> { ["RANK"] = from == prize.upTo ? $"{from}" : $"{from}–{prize.upTo}" });
        Prize.Show(prize.reward);
    }
}
