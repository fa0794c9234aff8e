/*
 * Explains the event on one page and lists the rewards by rank on a second. OnCreated connects the
 * two arrows, and OnPopupEnable fills everything again and opens the first page. UpdateRewards has
 * to run before ShowRule, which looks at the first reward row to decide whether the second page
 * can be reached.
 */
namespace Duzu;

/// <summary>Explains how the event works, and on a page of its own what the first places bring.</summary>
public sealed class CollectibleLeaderboardInfoPopUp : PopupBase, IPopupEnable
{
    [Bound] private Label EventName = null!;
    [Bound] private SceneObject[] Rules = null!;
    [Bound] private CollectionHow[] How = null!;
    [Bound] private RankRewardsView[] rankRewardsViewList = null!;
    [Bound] private Button Prev = null!, Next = null!;

    private static CollectionEventController Event => CollectionEventController.Instance;

    protected override void OnCreated()
    {
        // Connected on creation and not on each opening, where the handlers would pile up and one
        // click would switch several times.
        Prev.Clicked += () => SwitchRules(0);
        Next.Clicked += () => SwitchRules(1);
    }

    public void OnPopupEnable()
    {
        EventName.UpdateTokenAndRefresh(Event.TextOf("TITLE"));
        // Text numbers start at 1, so How[0] takes COLLECTION_HOW_1. Only that first step shows
        // the event's token; the others get no picture from here.
        for (var i = 0; i < How.Length; i++) How[i].Show(i == 0 ? Event.TokenArt : "", $"COLLECTION_HOW_{i + 1}");
        UpdateRewards();
        ShowRule(0);
    }

    private void UpdateRewards()
    {
        var board = GlobalLeaderboardController.Instance.GetLeaderboardConfig(LeaderboardType.COLLECTIONEVENT);
        // Without a board or its rewards the list is empty. The row callback then never runs, so
        // it can rely on the board being there.
        var places = board?.RewardsMeta.FirstOrDefault()?.RewardMap ?? [];
        Views.ShowEach(places, rankRewardsViewList, (place, row) => row.SetRewards(place.rankRange, board!.allRewards[place.rewardId]));
    }

    private void SwitchRules(int page)
    {
        SoundManager.Instance.PlayClickSound();
        ShowRule(page);
    }

    private void ShowRule(int page)
    {
        for (var i = 0; i < Rules.Length; i++) Rules[i].SetActive(i == page);
        Prev.Object.SetActive(page > 0);
        // Without a first row the second page would have nothing to show, so no arrow leads there.
        Next.Object.SetActive(page == 0 && rankRewardsViewList[0].Object.ActiveSelf);
    }
}

/// <summary>The rewards for a range of places.</summary>
public sealed class RankRewardsView : Component
{
    [Bound] private Label Ranks = null!;
    [Bound] private Button[] RewardIconCards = null!;
    /// <summary>
    /// Kept in the order of the cards, because OnPressed uses a card's index as the place in this
    /// list.
    /// </summary>
    private List<TokkaraPassReward> rewards_ = [];

    /// <summary>
    /// The prize is turned round before it is cut to the number of cards: of A, B and C, two cards
    /// show C and B.
    /// </summary>
    public void SetRewards(int[] ranks, JSONNode prize)
    {
        // Things stand before the money that comes with them.
        rewards_ = [.. Enumerable.Reverse(TokkaraPassReward.DeserializeBulk(prize)).Take(RewardIconCards.Length)];
        // A range of one place is written once: 4 and 10 give "4–10", 1 and 1 give "1".
        Ranks.Text = string.Join("–", ranks.Distinct());
        Views.ShowEach(rewards_, RewardIconCards, (reward, card) =>
        {
            var look = RewardRendererHelper.GetRenderValues(reward);
            card.Object.GetComponentInChildren<Picture>(true)!.Art = look.Art;
            card.Object.GetComponentInChildren<Label>(true)!.Text = look.Text;
        });
    }

    private void OnPressed(Button reward) => RewardPreviewHandler.TryShowPreviewSequence(rewards_, Array.IndexOf(RewardIconCards, reward));
}
