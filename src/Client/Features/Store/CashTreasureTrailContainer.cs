/*
 * Draws the trail's tiers as a row of cards and keeps them in step with the player's points. The
 * controller's Changed event leads to Follow, which either draws at once or, when points have been
 * gained, first runs the coin flight in Arrive and then fills the bars. Show, Next and Tell share
 * shownPoints_, the points that the view has last drawn, which may lag behind the controller's
 * until the flight is over. A tap on a card that isn't reached changes the text and recommends a
 * pack for a while; then ShowProgress goes back to the next prize.
 */
using System.Collections;

namespace Duzu;

/// <summary>The trail in the store: its prizes in a row, how far the player has come, and what is missing for the next one. A tap on another prize tells what leads to that.</summary>
public sealed class CashTreasureTrailContainer : Component
{
    private const float FillTime = .6f, IdleTime = 5;

    [Bound] private TreasureTrailCard cardReference = null!;
    [Bound] private SceneObject scrollRef = null!;
    [Bound] private Label mileStoneDescriptionText = null!, timerText = null!;
    [Bound] private Button PreviewButton = null!;

    private readonly List<TreasureTrailCard> treasureTrailCardsRef = [];
    /// <summary>
    /// Below zero until the first drawing, so that a newly made view shows the points it finds
    /// without a flight.
    /// </summary>
    private long shownPoints_ = -1;
    /// <summary>
    /// The card that the text speaks of, or null when each prize is reached. The preview button is
    /// visible just while this card has a preview, which is why its handler can rely on it.
    /// </summary>
    private TreasureTrailCard? told_;

    private static CashTreasureTrailController Trails => CashTreasureTrailController.Instance;

    protected override void OnCreated() => PreviewButton.Clicked += () => told_!.Preview();

    protected override void OnEnabled()
    {
        Trails.Changed += Follow;
        Schedule(OnTick, 0, 1);
        Follow();
    }

    protected override void OnDisabled()
    {
        CancelAll();
        if (CashTreasureTrailController.NullableInstance is { } trails) trails.Changed -= Follow;
    }

    private void OnTick() => timerText.Text = LobbyCard.TimeText(Trails.SecondsLeft);

    private void Follow()
    {
        // Compared with what was drawn, not with the last event, so points gained while the view
        // was disabled are also seen to arrive.
        if (shownPoints_ >= 0 && Trails.totalPoints > shownPoints_) StartRoutine(Arrive());
        else Show();
    }

    /// <summary>What has been bought is seen to arrive, once nothing lies above it any more.</summary>
    private IEnumerator Arrive()
    {
        var store = Object.GetComponentInParent<PopupComponent>();
        yield return Wait.Until(() => store == null || PopupController.Instance.IsOnTop(store.Object));
        // Next still goes by the old points here, so the cash flies to the bar that was being
        // filled before. With 100 shown and 250 collected, 150 fly.
        if (store?.Object.GetComponentInChildren<PopupHud>() is IPurseDisplay purse && PopupPool.instance?.HUDLayer is { } layer && Next is { } next)
            yield return CoinFlight.Start(layer, "Art/cash", purse.Cash.Position, next.Way, Trails.totalPoints - shownPoints_);
        Show(FillTime);
    }

    /// <summary>
    /// The cards stand in order of points, so the first one above the shown points is the next:
    /// with prizes at 100 and 300 and 100 points shown, it is the one at 300. Null at the end of
    /// the trail.
    /// </summary>
    private TreasureTrailCard? Next => treasureTrailCardsRef.Find(card => card.Points > shownPoints_);

    private void Show(float seconds = 0)
    {
        var tiers = Trails.Tiers;
        // Cards are made anew when the number of tiers differs; otherwise the same ones are filled
        // with new values below.
        if (tiers.Length != treasureTrailCardsRef.Count)
        {
            foreach (var card in treasureTrailCardsRef) card.Object.Destroy();
            treasureTrailCardsRef.Clear();
            foreach (var _ in tiers)
            {
                var card = Views.Copy(cardReference, scrollRef);
                card.GetComponent<Button>()!.Clicked += () => Choose(card);
                treasureTrailCardsRef.Add(card);
            }
        }
        // Has to come before Next and Tell, which measure from it; with the old value they would
        // speak of a prize already reached.
        shownPoints_ = Trails.totalPoints;
        // Each bar begins at the points of the tier before it, the first at 0.
        for (var i = 0; i < tiers.Length; i++) treasureTrailCardsRef[i].Show(tiers[i], i == 0 ? 0 : tiers[i - 1].Points, Trails.totalPoints, seconds);
        Tell(Next, "TREASURE_TRAIL_NEXT");
    }

    private void Tell(TreasureTrailCard? card, string token)
    {
        told_ = card;
        if (card == null) mileStoneDescriptionText.UpdateTokenAndRefresh("TREASURE_TRAIL_DONE");
        else mileStoneDescriptionText.UpdateTokenAndRefresh(token, new Dictionary<string, string> { ["CASH"] = Utils.GetLocaleNumber(card.Points - shownPoints_) });
        PreviewButton.Object.SetActive(card is { HasPreview: true });
        foreach (var one in treasureTrailCardsRef) one.Chosen.SetActive(one == card);
    }

    private void ShowInfoPopup()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowGenericPopup.Create("TREASURE_TRAIL_TITLE", "TREASURE_TRAIL_RULES", primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    private void Choose(TreasureTrailCard card)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "treasure_trail", "milestone_interaction", $"{card.Points}");
        // A prize already reached has nothing missing, so it is just previewed, and text and
        // recommendation stay as they are.
        if (card.Points <= shownPoints_)
        {
            card.Preview();
            return;
        }
        Tell(card, "TREASURE_TRAIL_THIS");
        // The smallest pack that leads there.
        var packs = StoreController.Instance.Cash;
        // Find takes the first pack that suffices, so "smallest" rests on the order of the list.
        // With 100 points, a prize at 500 and packs of 200 and 450, it is the 450. If none
        // suffices, the last pack is taken.
        Recommend(packs.Find(pack => shownPoints_ + pack.amount >= card.Points) ?? packs.LastOrDefault());
        // Without this, the timer of an earlier tap would end the new choice too soon.
        Cancel(nameof(ShowProgress));
        Schedule(ShowProgress, IdleTime);
    }

    private void ShowProgress()
    {
        Recommend(null);
        Tell(Next, "TREASURE_TRAIL_NEXT");
    }

    private void Recommend(MoneyPack? pack) => Object.GetComponentInParent<BuyPopupnew>()?.Recommend(pack?.id ?? "");
}

/// <summary>One prize of the trail, and the way to it.</summary>
public sealed class TreasureTrailCard : Component
{
    [Bound] private Picture rewardImage = null!, moreImage = null!;
    [Bound] private Label rewardText = null!, mileStoneCash = null!;
    [Bound] private ProgressBar progressBar = null!;
    [Bound] private SceneObject Reached = null!;
    /// <summary>The one that is told of.</summary>
    [Bound] internal SceneObject Chosen = null!;

    public long Points { get; private set; }
    private List<TokkaraPassReward> rewards_ = [];
    internal Frame Way => progressBar.Frame;
    internal bool HasPreview => rewards_.Exists(RewardPreviewHandler.HasPreview);
    internal void Preview()
    {
        if (rewards_.Find(RewardPreviewHandler.HasPreview) is { } reward) RewardPreviewHandler.TryShowPreview(reward, rewards_);
    }

    /// <param name="tier">What is there.</param>
    /// <param name="from">Where the way to it begins.</param>
    /// <param name="points">How far the player has come.</param>
    /// <param name="seconds">In which the way fills.</param>
    public void Show(CashTreasureTrailTierData tier, long from, long points, float seconds)
    {
        (Points, rewards_) = (tier.Points, CashTreasureTrailController.Instance.RewardsOf(tier));
        var looks = rewards_.Take(2).Select(RewardRendererHelper.GetRenderValues).ToArray();
        (rewardImage.Art, rewardText.Text) = looks is [var first, ..] ? (first.Art, first.Text) : ("", "");
        moreImage.Object.SetActive(looks.Length > 1);
        if (looks.Length > 1) moreImage.Art = looks[1].Art;
        mileStoneCash.Text = Utils.GetLocaleNumber(tier.Points);
        progressBar.Max = tier.Points - from;
        // Measured from the start of this stretch and kept within it: from 100 to 300, 250 points
        // give 150 of 200, 50 points give 0, and 400 points give the full 200.
        var reached = Math.Clamp(points - from, 0, tier.Points - from);
        if (seconds > 0) progressBar.Run(reached, seconds);
        else progressBar.Value = reached;
        Reached.SetActive(points >= tier.Points);
    }
}
