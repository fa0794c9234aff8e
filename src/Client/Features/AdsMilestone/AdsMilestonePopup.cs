/*
 * Runs the popup in which the player climbs a ladder of clips, each with its prize. The ladder's
 * state lies in AdsMilestoneController; the popup draws it and passes taps on. Init must come
 * before OnPopupEnable, which draws everything, follows the controller's updateText and refreshes
 * the timer each second. Updates then go through FollowLadder, which redraws and animates the
 * difference from shown_. A clip starts by a tap or, after opening from the lobby, by itself;
 * OnPopupDisable ends what is still pending.
 */
using System.Collections;

namespace Duzu;

/// <summary>The ladder of clips as a strip of film: one frame for each clip, and the last one's prize on a screen.</summary>
public sealed class AdsMilestonePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float UntilClip = .5f;
    /// <summary>
    /// The checks are a second apart, so a tap waits about seven seconds at most for a clip to
    /// load.
    /// </summary>
    private const int MostChecks = 7;

    [Bound] private ScrollView FLayer = null!;
    [Bound] private MilestoneAdsValuePrefab Cell = null!;
    [Bound] private Frame freeRewardCoinIcon = null!;
    [Bound] private Picture FinalReward2RewardIcon = null!;
    [Bound] private SceneObject GrandPriceText = null!, GrandPriceCompletedText = null!;
    [Bound] private Label FinalReward2RewardText = null!, AdsCount = null!, nextFreeRewardText = null!, freeRewardAmount = null!;
    [Bound] private Button freeRewardButton = null!, watchAdButton = null!, InsideButton = null!;
    private readonly List<MilestoneAdsValuePrefab> m_milestoneCards = [];
    /// <summary>
    /// The number of watched clips at the last drawing. Frames above it, up to the current number,
    /// are the ones to animate.
    /// </summary>
    private int shown_;
    private bool m_isLobbyButtonClicked;
    private Routine? looking_;

    private static AdsMilestoneController Ladder => AdsMilestoneController.Instance;
    /// <summary>The picture of what the next clip brings.</summary>
    private Frame Next => m_milestoneCards.Find(cell => cell.Number == Ladder.Watched + 1)?.Reward.Frame ?? FinalReward2RewardIcon.Frame;

    /// <summary>Says, before the popup is shown, whether the player has asked for it.</summary>
    public void Init(bool isLobbyButtonClicked) => m_isLobbyButtonClicked = isLobbyButtonClicked;

    public void OnPopupEnable()
    {
        DuzuCache.LastAdsMileStoneAutoShowTime = DuzuCache.LastFreeToolTipShownForAdsLadder = Clock.UtcNow;
        Follow(Ladder.updateText, FollowLadder);
        // Clips watched before the popup opened count as shown, so the first update doesn't
        // animate them again.
        shown_ = Ladder.Watched;
        initializePopupData();
        Schedule(UpdateTimer, 1, 1);
    }

    private void initializePopupData()
    {
        initialUiSetup();
        ShowNext();
        // A clip starts by itself only if the player came by the lobby button, has watched at
        // least one, the configuration allows it, and both the ladder and the ad placement have
        // one to offer.
        var goesOn = m_isLobbyButtonClicked && Ladder is { Watched: > 0, Config.startsNextClip: true } && Ladder.AdsAvailable()
            && AdsMilestoneController.isAdsMileStoneAdPlacementAvailable();
        // The lobby's request holds for one opening; without this, a later opening without Init
        // would start a clip, too.
        m_isLobbyButtonClicked = false;
        // The name lets a tap within this half second cancel the start, so that the clip isn't
        // asked for twice. Next is worked out when the delay is over.
        if (goesOn) Schedule(nameof(UntilClip), () => Ladder.ShowAdsMileStoneAds(watchAdButton, Next), UntilClip);
    }

    protected override void OnRectChanged() => ShowNext();

    private void ShowNext() => this.WaitForFrameToEnd(() => scrollViewToIndex(Ladder.Watched + 1));

    public void OnPopupDisable()
    {
        CancelAll();
        // A stopped routine no longer gets to its own HideSpinner, so the spinner is taken off the
        // button here.
        if (looking_ is { IsDone: false })
        {
            looking_.Stop();
            Utils.HideSpinner(watchAdButton.Object);
        }
        TW.StatsController.CountV2("button", 1, "back_to_lobby", "ads_milestones");
    }

    private void FollowLadder()
    {
        initialUiSetup();
        // The animation reads shown_, so it must run before shown_ catches up. If the number has
        // fallen, nothing animates and shown_ simply follows it down.
        if (Ladder.Watched > shown_) MakeAnimationOnAdWatch();
        shown_ = Ladder.Watched;
    }

    /// <summary>Lights the frames of clips that have just been watched.</summary>
    private void MakeAnimationOnAdWatch()
    {
        // With shown_ at 3 and five clips watched, frames 4 and 5 fill up.
        foreach (var cell in m_milestoneCards.Where(cell => cell.Number > shown_ && cell.Number <= Ladder.Watched)) cell.FillProgress();
        scrollViewToIndex(Ladder.Watched + 1);
    }

    private void initialUiSetup()
    {
        // The highest stands above; the last one's prize is on the screen.
        Views.ShowEach(Enumerable.Range(1, Ladder.Count).Reverse(), m_milestoneCards, (number, cell) => cell.Init(number),
            () => Views.Copy(Cell, Cell.Object.Parent!));
        if (Ladder.RewardOf(Ladder.Count) is { } top) setFinalReward2Sprite(top);
        updateGrandPriceArea();
        AdsCount.Text = $"{Ladder.Watched} / {Ladder.Count}";
        if (Ladder.FreeReward is { } free)
            freeRewardAmount.UpdateTextAndRefresh($"<sprite name=\"{RewardRendererHelper.GetRenderValues(free).Art["Art/".Length..]}\"> "
                + $"{MilestoneAdsValuePrefab.TextOf(free)}");
        // While the button is busy its state is left alone, so that a redraw doesn't make it
        // tappable in the middle of a request.
        if (!Utils.IsBusy(freeRewardButton.Object)) freeRewardButton.Interactable = Ladder.HasFreeReward;
        freeRewardButton.Label!.UpdateTokenAndRefresh(Ladder.HasFreeReward ? "COLLECT_TEXT" : "ADS_MILESTONE_TAKEN");
        UpdateTimer();
    }

    /// <summary>Shows whether the grand prize is still ahead or has been reached.</summary>
    private void updateGrandPriceArea()
    {
        GrandPriceText.SetActive(Ladder.AdsAvailable());
        GrandPriceCompletedText.SetActive(!Ladder.AdsAvailable());
    }

    private void setFinalReward2Sprite(TokkaraPassReward top)
    {
        var prize = RewardRendererHelper.GetRenderValues(top);
        FinalReward2RewardIcon.Art = prize.Art;
        var inside = top.type == TokkaraPassReward.RewardType.chest ? ChestAmounts.Find(top.chestName) : [];
        // The button shows for prizes that aren't chests and for chests without listed amounts;
        // otherwise the text beside the picture already names the contents.
        InsideButton.Object.SetActive(inside.Length == 0);
        // A chest with known contents gets a line for each part, any other chest its name, and
        // other prizes their own text. Sprite tags take the art's name without its folder:
        // "Art/gem" becomes "gem".
        FinalReward2RewardText.UpdateTextAndRefresh(inside.Length > 0
            ? string.Join('\n', inside.Select(part => $"<sprite name=\"{part.Art["Art/".Length..]}\"> {part.Text}"))
            : top.type == TokkaraPassReward.RewardType.chest ? LanguageManager.Instance.GetText($"CHEST_{top.chestName}_TEXT_TOKEN") : prize.Text);
    }

    private void UpdateTimer()
    {
        var left = LobbyCard.TimeText(Ladder.TimeLeftForFreePlay() / 1000);
        nextFreeRewardText.Text = left;
        var isDone = !Ladder.AdsAvailable();
        // After the last clip the button stays usable as long as a chest waits to be collected.
        if (!Utils.IsBusy(watchAdButton.Object)) watchAdButton.Interactable = !isDone || Ladder.HasChest;
        watchAdButton.Icon!.Object.SetActive(!isDone);
        // A waiting chest comes before the other two labels. NUM is the next clip: 4 after three
        // watched ones.
        watchAdButton.Label!.UpdateTokenAndRefresh(Ladder.HasChest ? "ADS_MILESTONE_CHEST" : isDone ? "ADS_MILESTONE_NEXT" : "ADS_MILESTONE_WATCH",
            ("NUM", $"{Ladder.Watched + 1}"), ("TIME", left));
    }

    private void scrollViewToIndex(int number)
    {
        // After the last clip there is no such frame: with 10 of 10 watched, 11 finds nothing and
        // the view stays where it is.
        if (m_milestoneCards.Find(cell => cell.Number == number) is { } next) FLayer.ScrollToTargetObject(next.Object, 0, .6f);
    }

    private void onWatchAdsButtonClick(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        Cancel(nameof(UntilClip));
        // The same button collects the chest or plays a clip; a waiting chest goes first, and
        // needs no check for being offline here.
        if (Ladder.HasChest) Log.Watch(Ladder.collectChestReward(button, FinalReward2RewardIcon.Frame));
        else if (!Utils.CheckAndShowOfflinePopup()) looking_ = StartRoutine(WatchOnceThereIsOne(button));
    }

    /// <summary>Shows the next clip, after waiting some seconds for one that is still loading.</summary>
    private IEnumerator WatchOnceThereIsOne(Button button)
    {
        if (!AdsMilestoneController.isAdsMileStoneAdPlacementAvailable()) Utils.ShowSpinner(button.Object);
        // The loop ends as soon as a clip is there, without any wait if one is ready at once. When
        // the checks run out, the controller is asked for a clip all the same.
        for (var i = 0; i < MostChecks && !AdsMilestoneController.isAdsMileStoneAdPlacementAvailable(); i++) yield return Wait.Seconds(1);
        Utils.HideSpinner(button.Object);
        Ladder.ShowAdsMileStoneAds(button, Next);
    }

    private void onFreeCoinCollectButtonClick(Button button) => Log.Watch(Ladder.SendPostCollectFreeRewardRequest(button, freeRewardCoinIcon));

    private void chestTooltipUpdate()
    {
        if (Ladder.RewardOf(Ladder.Count) is { } top) RewardPreviewHandler.TryShowPreview(top);
    }

    private void OnInfoPressed() => ActionShowGenericPopup.Create("ADS_MILESTONE_TITLE", "ADS_MILESTONE_RULES", primaryButtonText: "OKAY_TOKEN").RunAction();

    private void HidePopup()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        Hide();
    }
}
