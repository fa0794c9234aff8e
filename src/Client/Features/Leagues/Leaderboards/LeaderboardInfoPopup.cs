/*
 * Fills and opens the popup that explains how a season scores. The action gets the popup, lets its
 * type choose the friends' or the country's text, and shows it only after that. The popup reads
 * the season from LeaderboardController when it's filled, and hands each range of rewarded places
 * to a card of its own.
 */
using static Duzu.LeaderboardType;

namespace Duzu;

/// <summary>How a season scores, and on the country's board what its places bring.</summary>
public sealed class LeaderboardInfoPopup : PopupBase
{
    [Bound] private Label scoreRule = null!, thirdRule = null!;
    [Bound] private Picture ScoreIcon = null!;
    [Bound] private SceneObject prizeLayer = null!;
    [Bound] private LeaderboardRuleCard RuleCard = null!;
    private readonly List<LeaderboardRuleCard> cards_ = [];

    protected override void OnCreated() => PopupComponent.AddCloseListener(OnClosePressed);
    private static void OnClosePressed() => TW.StatsController.CountV2("button", 1, "LeaderboardInfoPopup", "onClosePressed");

    public void ShowFriendInfo() => Show(FRIEND, "LB_COMPETE_TOKEN");
    public void ShowCountryInfoReward() => Show(COUNTRY, "RANKING_RULES_03");

    private void Show(string board, string rule)
    {
        // Without a season the labels and cards stay as they were; the action shows the popup all
        // the same.
        if (LeaderboardController.Instance.ConfigOf(board) is not { } season) return;
        scoreRule.UpdateTokenAndRefresh(SeasonLayer.RuleOf(season.Type));
        ScoreIcon.Art = SeasonLayer.IconOf(season.Type);
        thirdRule.UpdateTokenAndRefresh(rule);
        prizeLayer.SetActive(season.Rewards.Count > 0);
        // The trophy follows the card's position in cards_, not the rank, so the order of the
        // season's rewards matters.
        Views.ShowEach(season.Rewards, cards_, (prize, card) => card.SetInfo(prize.MinRank, prize.MaxRank, prize.Cash, cards_.IndexOf(card)),
            () => Views.Copy(RuleCard, prizeLayer));
    }
}

/// <summary>The rewards for a range of places.</summary>
public sealed class LeaderboardRuleCard : Component
{
    [Bound] private Label Ranks = null!, Prize = null!;
    [Bound] private LbTrophy LbTrophy = null!;

    public void SetInfo(long startRank, long endRank, long prize, int index)
    {
        var (first, last) = (Utils.GetLocaleNumber(startRank), Utils.GetLocaleNumber(endRank));
        // Places 1 to 1 read "1", places 4 to 10 read "4 – 10".
        Ranks.Text = startRank == endRank ? first : $"{first} – {last}";
        Prize.Text = Utils.GetLocaleNumber(prize);
        LbTrophy.SetTrophy(index);
        // Index 0 is the largest at 1.5; from index 3 on the size stays 1.
        LbTrophy.Frame.Scale = new(index switch { 0 => 1.5f, 1 => 1.35f, 2 => 1.2f, _ => 1 });
    }
}

public sealed class ActionShowLeaderboardRulesPopup : PopupAction
{
    private string type_ = "";

    public static ActionShowLeaderboardRulesPopup Create(string type) => new() { type_ = type };

    public override void Start() => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.LEADERBOARD_RULES_POPUP, popup =>
    {
        if (popup?.GetComponent<LeaderboardInfoPopup>() is not { } rules) return;
        // Whatever isn't FRIEND, even the empty type, gets the country's rules.
        if (type_ == FRIEND) rules.ShowFriendInfo();
        else rules.ShowCountryInfoReward();
        PopupController.Instance.ShowPopup(popup);
    });
}
