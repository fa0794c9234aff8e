using System.Collections;

namespace Duzu;

/// <summary>
/// The trail in the store: its prizes in a row, how far the player has come, and what is missing for the next one. A tap on another prize
/// tells what leads to that.
/// </summary>
public sealed class CashTreasureTrailContainer : Component
{
    private const float FillTime = .5f, ScrollTime = .4f, idleTime = 5, UntilPrizes = .5f, widthPerElement = 150, Padding = 28;

    [Bound] private TreasureTrailCard cardReference = null!;
    [Bound] private Frame scrollRef = null!;
    [Bound] private ScrollView scrollRect = null!;
    [Bound] private Label mileStoneTextRef = null!, mileStoneDescriptionText = null!, progressBarText = null!, timerText = null!;
    [Bound] private ProgressBar progressBarSlider = null!;
    [Bound] private Button PreviewButton = null!;
    [Bound] private CashTreasureTrailFinalReward finalReward = null!;

    private readonly List<TreasureTrailCard> treasureTrailCardsRef = [];
    private Routine? arriving_;
    private TreasureTrailCard? currentMileStone;

    private static CashTreasureTrailController Trails => CashTreasureTrailController.Instance;
    /// <summary>The first prize that is still ahead; null when all are reached.</summary>
    private TreasureTrailCard? Next => treasureTrailCardsRef.Find(card => card.mileStoneCash > Trails.ShownPoints);

    protected override void OnCreated() => PreviewButton.Clicked += () => currentMileStone!.Preview();

    protected override void OnEnabled()
    {
        Follow(Trails.Changed, Initialize);
        Schedule(OnTick, 0, 1);
        Initialize();
    }

    protected override void OnDisabled()
    {
        CancelAll();
        arriving_?.Stop();
    }

    protected override void OnRectChanged() => UpdateWidth();

    /// <summary>Makes the row as wide as its prizes: where there are many they go on beyond the edge.</summary>
    private void UpdateWidth() => scrollRef.Width = GetContentWidth(treasureTrailCardsRef.Count);
    private float GetContentWidth(int elementCount) => Math.Max(Frame.Width - 2 * Padding, elementCount * widthPerElement);

    private void OnTick() => timerText.Text = LobbyCard.TimeText(Trails.SecondsLeft);

    private void Initialize()
    {
        if (arriving_ is { IsDone: false }) return;
        Build();
        UpdateBottomSectionWithCurrentProgress();
        if (Trails.totalPoints > Trails.ShownPoints && Trails.Tiers.Length > 0) arriving_ = StartRoutine(GrantPoints());
    }

    private void Build()
    {
        var tiers = Trails.Tiers;
        if (tiers.Length != treasureTrailCardsRef.Count)
        {
            foreach (var card in treasureTrailCardsRef) card.Object.Destroy();
            treasureTrailCardsRef.Clear();
            foreach (var _ in tiers)
            {
                var card = Views.Copy(cardReference, scrollRef.Object);
                card.cardClickCallback = UpdateMileStoneOnClick;
                treasureTrailCardsRef.Add(card);
            }
            UpdateWidth();
        }
        // Another trail has begun.
        Trails.ShownPoints = Math.Clamp(Trails.ShownPoints, 0, Trails.totalPoints);
        for (var i = 0; i < tiers.Length; i++)
        {
            treasureTrailCardsRef[i].UpdateCardTextValues(tiers[i], i == 0 ? 0 : tiers[i - 1].Points, i);
            treasureTrailCardsRef[i].Show(Trails.ShownPoints);
        }
        if (tiers.Length > 0) finalReward.Init(Trails.RewardsOf(tiers[^1]));
    }

    /// <summary>Shows how the cash that has come moves the player along the trail, once nothing covers the trail any more.</summary>
    private IEnumerator GrantPoints()
    {
        yield return WaitUntilSeen();
        // Small packs only lead along the trail. For all others cash flies from the card that was bought, when it's in sight.
        if (!StarterLadderPackController.Instance.IsStarterOrLadderPack(Trails.Bought)
            && (Object.GetComponentInParent<BuyPopupnew>()?.FindCard(Trails.Bought)?.Frame
                ?? (Trails.Bought.Length == 0 ? Gift : null)
                ?? (Store?.Object.GetComponentInChildren<PopupHud>() as IPurseDisplay)?.GetCashPosition()) is { } flyParent)
            yield return StartAnimation(flyParent);
        Trails.Bought = "";
        yield return CashPointsGrantOnCashPurchase();
        // More may have come meanwhile.
        arriving_ = null;
        Initialize();
    }

    /// <summary>The card of free cash.</summary>
    private Frame? Gift => Store?.Object.GetComponentsInChildren<DailyStoreRewardCard>().FirstOrDefault(card => card.assetType == ItemTypes.Cash)?.Frame;
    private PopupComponent? Store => Object.GetComponentInParent<PopupComponent>();
    private IEnumerator WaitUntilSeen()
    {
        yield return Wait.Until(() => !DuzuRewardController.Instance.IsShowing && (Store is not { } store || PopupController.Instance.IsOnTop(store.Object)));
    }

    private IEnumerator StartAnimation(Frame flyParent)
    {
        if (PopupPool.instance?.HUDLayer is { } layer && Next is { } next)
            yield return CoinFlight.Start(layer, "Art/cash", flyParent.Position, next.Way, Trails.totalPoints - Trails.ShownPoints);
    }

    /// <summary>Fills the way to all prizes that are reached, shows these, and then fills the way to the next one.</summary>
    private IEnumerator CashPointsGrantOnCashPurchase()
    {
        var points = Trails.totalPoints;
        if (Next is { } next) UpdateBottomProgressBar(next, points, FillTime);
        var isReached = Next?.mileStoneCash <= points;
        yield return UnlockMileStones(points);
        if (isReached)
        {
            yield return ShowSequentialPopup(points);
            ClickPopupAction();
        }
        Trails.ShownPoints = points;
        yield return UpdateCurrentMileStoneCardProgress();
    }

    /// <summary>Shows prizes; ends when the player has closed the last of them.</summary>
    private IEnumerator ShowSequentialPopup(long points)
    {
        yield return Wait.Seconds(UntilPrizes);
        // Set only now: any change of the store builds the trail anew, and the way would begin again.
        Trails.ShownPoints = points;
        Trails.ApplyRewards();
        yield return Wait.Seconds(UntilPrizes);
        yield return WaitUntilSeen();
    }

    /// <summary>Empties the bar below the trail, and fills it for the next prize.</summary>
    private void ClickPopupAction()
    {
        UpdateMileStoneText(Next);
        progressBarSlider.Value = 0;
        if ((Next ?? treasureTrailCardsRef.LastOrDefault()) is { } next) UpdateBottomProgressBar(next, Trails.ShownPoints, FillTime);
    }

    private IEnumerator UnlockMileStones(long points)
    {
        foreach (var card in treasureTrailCardsRef.Where(card => card.mileStoneCash > Trails.ShownPoints && card.mileStoneCash <= points).ToArray())
        {
            yield return card.AnimateTillMileStone();
            ScrollToCardTween(card);
            yield return Wait.Seconds(ScrollTime);
        }
    }

    private IEnumerator UpdateCurrentMileStoneCardProgress()
    {
        if (Next is not { } next) yield break;
        next.ScaleGreenBarTween(Trails.ShownPoints, FillTime);
        yield return Wait.Seconds(FillTime);
        ScrollToCardTween(next);
    }

    private void ScrollToCardTween(TreasureTrailCard card) => scrollRect.ScrollToTargetObject(card.Object, ScrollTime);

    private void UpdateBottomSectionWithCurrentProgress()
    {
        EnableShimmer(null);
        UpdateMileStoneText(Next);
    }

    private void UpdateBottomProgressBar(TreasureTrailCard card, long points, float seconds)
    {
        progressBarText.Text = $"{Utils.GetLocaleNumber(points)}/{Utils.GetLocaleNumber(card.mileStoneCash)}";
        progressBarSlider.Max = card.mileStoneCash;
        if (seconds > 0) progressBarSlider.Run(Math.Min(points, card.mileStoneCash), seconds);
        else progressBarSlider.Value = Math.Min(points, card.mileStoneCash);
    }

    private void UpdateMileStoneText(TreasureTrailCard? card)
    {
        currentMileStone = card;
        mileStoneTextRef.UpdateTokenAndRefresh("MILESTONE_TOKEN",
            ("NUM", $"{(card == null ? treasureTrailCardsRef.Count : treasureTrailCardsRef.IndexOf(card) + 1)}"));
        if (card == null) mileStoneDescriptionText.UpdateTokenAndRefresh("MILESTONE_UNLOCKED_ALL");
        else
            mileStoneDescriptionText.UpdateTokenAndRefresh(card == treasureTrailCardsRef[^1] ? "BUY_CASH_EXTRA_DESC_GRAND" : "BUY_CASH_EXTRA_DESC",
                ("CASH", Utils.GetLocaleNumber(card.mileStoneCash - Trails.ShownPoints)), ("REWARD", card.RewardNames));
        if ((card ?? treasureTrailCardsRef.LastOrDefault()) is { } last) UpdateBottomProgressBar(last, Trails.ShownPoints, 0);
        PreviewButton.Object.SetActive(card is { HasPreview: true });
        foreach (var one in treasureTrailCardsRef) one.UpdateNextMeilStone(one == card);
    }

    /// <summary>Shows the last prize when the trail has come into view.</summary>
    internal void AutoShowFinalRewards()
    {
        TW.StatsController.CountV2("button_state", 1, "treasure_trail", "feature_visible", Trails.EventId);
        if (Next != null) finalReward.MsShowAndHide();
    }

    private void ShowInfoPopup()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowGenericPopup.Create("TREASURE_TRAIL_TITLE", "TREASURE_TRAIL_RULES", primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    private void UpdateMileStoneOnClick(TreasureTrailCard card)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", treasureTrailCardsRef.IndexOf(card) + 1, "treasure_trail", "milestone_interaction", Trails.EventId);
        if (card == treasureTrailCardsRef[^1]) finalReward.OnMSIconClick();
        if (card.mileStoneCash <= Trails.ShownPoints)
        {
            card.Preview();
            return;
        }
        UpdateMileStoneText(card);
        // The smallest pack that leads there.
        var packs = StoreController.Instance.Cash;
        EnableShimmer(packs.Find(pack => Trails.ShownPoints + pack.amount >= card.mileStoneCash) ?? packs.LastOrDefault());
        Cancel(nameof(UpdateBottomSectionWithCurrentProgress));
        Schedule(UpdateBottomSectionWithCurrentProgress, idleTime);
    }

    private void EnableShimmer(MoneyPack? pack) => Object.GetComponentInParent<BuyPopupnew>()?.EnableShimmer(pack?.id ?? "");
}

/// <summary>One prize of the trail, and the way to it.</summary>
public sealed class TreasureTrailCard : Component
{
    private const float ReachTime = .25f;

    [Bound] private Picture rewardImage = null!, moreImage = null!;
    [Bound] private Label paidCashText = null!, freeCashText = null!, mileStoneText = null!;
    [Bound] private ProgressBar greenFillBar = null!;
    /// <summary>The marks of a prize that is reached, and of the prize that the text below the trail is about.</summary>
    [Bound] private SceneObject greenMileStone = null!, blueMileStone = null!;
    private long from_;
    private List<TokkaraPassReward> rewards_ = [];

    public Action<TreasureTrailCard>? cardClickCallback { get; set; }
    /// <summary>How much cash it takes in all to reach the prize.</summary>
    public long mileStoneCash { get; private set; }
    internal Frame Way => greenFillBar.Frame;
    internal string RewardNames => LanguageUtils.List(rewards_.Select(BundleItemCard.Describe));
    internal bool HasPreview => rewards_.Exists(RewardPreviewHandler.HasPreview);
    internal void Preview() => RewardPreviewHandler.TryShowPreviewSequence(rewards_, rewards_.FindIndex(RewardPreviewHandler.HasPreview));

    /// <param name="tier">The prize, and the cash that it takes.</param>
    /// <param name="from">The cash that the prize before it takes; 0 for the first.</param>
    /// <param name="index">Its place on the trail.</param>
    internal void UpdateCardTextValues(CashTreasureTrailTierData tier, long from, int index)
    {
        (mileStoneCash, from_, rewards_) = (tier.Points, from, CashTreasureTrailController.Instance.RewardsOf(tier));
        SetFinalRewardSprite([.. rewards_.Take(2).Select(RewardRendererHelper.GetRenderValues)]);
        mileStoneText.Text = $"{index + 1}";
        freeCashText.Text = Utils.GetLocaleNumber(tier.Points);
        greenFillBar.Max = tier.Points - from;
    }

    private void SetFinalRewardSprite(RenderValues[] looks)
    {
        (rewardImage.Art, paidCashText.Text) = looks is [var first, ..] ? (first.Art, rewards_[0].IsMoney ? "+" + first.Text : first.Text) : ("", "");
        moreImage.Object.SetActive(looks.Length > 1);
        if (looks.Length > 1) moreImage.Art = looks[1].Art;
    }

    /// <param name="points">How far the player has come.</param>
    internal void Show(long points)
    {
        greenFillBar.Value = Math.Clamp(points - from_, 0, mileStoneCash - from_);
        greenMileStone.SetActive(points >= mileStoneCash);
    }

    internal void UpdateNextMeilStone(bool isNext) => blueMileStone.SetActive(isNext);

    /// <summary>Fills the way as far as the player has come.</summary>
    internal void ScaleGreenBarTween(long points, float duration) => greenFillBar.Run(Math.Clamp(points - from_, 0, mileStoneCash - from_), duration);

    /// <summary>Fills the way up to the prize, which is reached then.</summary>
    internal IEnumerator AnimateTillMileStone()
    {
        ScaleGreenBarTween(mileStoneCash, ReachTime);
        yield return Wait.Seconds(ReachTime);
        greenMileStone.SetActive(true);
    }

    protected override void OnCreated() => GetComponent<Button>()!.Clicked += OnClick;
    private void OnClick() => cardClickCallback?.Invoke(this);
}

/// <summary>All that the last prize brings, when that is more than its card can show.</summary>
public sealed class CashTreasureTrailFinalReward : Component
{
    private const float StayTime = 3;

    [Bound] private SceneObject rewardsPreviewContainer = null!, layoutContainer = null!;
    [Bound] private BundleItemCard rewardTemplate = null!;
    private bool hasMore_;

    internal void Init(List<TokkaraPassReward> rewards)
    {
        hasMore_ = rewards.Count > 1;
        BundleItemCard.Fill(rewardTemplate, layoutContainer, rewards);
        SetRewardState(false);
    }

    private void SetRewardState(bool show)
    {
        CancelAll();
        rewardsPreviewContainer.SetActive(show && hasMore_);
    }

    internal void OnMSIconClick() => SetRewardState(!rewardsPreviewContainer.ActiveSelf);

    internal void MsShowAndHide()
    {
        SetRewardState(true);
        Schedule(HideAfterDelay, StayTime);
    }

    private void HideAfterDelay() => SetRewardState(false);
}
