/*
 * Plays the house's own clip as a countdown, or asks a quiz question instead, and pays out at the
 * end. The caller sets the placement, the callbacks and the two flags before the popup is enabled,
 * since OnPopupEnable reads them to choose between quiz, countdown and immediate end. All three
 * ways lead to End, which hides an interstitial but reports a reward for the others and brings up
 * the collect button. OnPopupDisable then reports the clip as hidden, clears the flags and tells
 * the caller that it closed.
 */
namespace Duzu;

/// <summary>A short clip of the house, or a question in its place. Whoever sees its end, or knows the answer, is rewarded; whoever closes it before isn't.</summary>
public sealed class HouseAdPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int Length = 5;
    private static readonly (string Token, int Answer)[] questions_ = [("QUIZ_BASE", 6), ("QUIZ_PAWNS", 4), ("QUIZ_DIE", 7)];

    [Bound] private Label SecondsLeft = null!, Amount = null!;
    [Bound] private SceneObject Clock = null!, Quiz = null!;
    [Bound] private Label Heading = null!, Note = null!, Question = null!;
    [Bound] private Button[] Answers = [];
    [Bound] private Button CollectButton = null!;
    [Bound] private Picture Prize = null!;
    /// <summary>
    /// left_ holds the seconds still to run, and answer_ the number that solves the current
    /// question.
    /// </summary>
    private int left_, answer_;

    public string currentPlacement { get; set; } = "";
    public Action? OnVideoReward { get; set; }
    public Action? OnVideoAdClosed { get; set; }
    /// <summary>Nobody has asked for it, and it brings nothing.</summary>
    public bool IsInterstitial { get; set; }
    /// <summary>Nothing runs until the player has found the answer.</summary>
    public bool IsQuiz { get; set; }

    public void OnPopupEnable()
    {
        ApplicationController.IsRewardedVideoBeingPlayed = true;
        MaxAdsController.Instance.OnDisplayed(IsInterstitial);
        // Whoever skips clips starts at 0, which also rules out the quiz below, so End runs at
        // once and the prize can be collected. Interstitials keep their full length.
        left_ = !IsInterstitial && NoAdsController.Instance.SkipsClips ? 0 : Length;
        var prize = AdsController.Instance.GetRewardForPlacementId(currentPlacement);
        Prize.Art = prize.RewardType switch { AdsInfo.Minutes => "Art/hourglass", ItemTypes.Coins => "Art/coin", _ => "Art/cash" };
        // Minutes are a wait made shorter, hence the minus sign: an amount of 30 is formatted as
        // 1800 seconds. Other prizes show the plain amount.
        Amount.Text = prize.RewardType == AdsInfo.Minutes ? "−" + Utils.FormatOneTime(60 * prize.RewardAmount) : Utils.GetLocaleNumber(prize.RewardAmount);
        // Amount and picture appear only when this popup pays the prize itself; with a callback
        // the caller decides what the clip brings.
        foreach (var part in new[] { Amount.Object, Prize.Object }) part.SetActive(OnVideoReward == null && !IsInterstitial);
        var asks = IsQuiz && left_ > 0;
        Heading.UpdateTokenAndRefresh(asks ? "QUIZ_TITLE" : "AD_LABEL");
        Note.UpdateTokenAndRefresh(asks ? "QUIZ_NOTE" : "AD_NOTE");
        Quiz.SetActive(asks);
        Clock.SetActive(!asks);
        CollectButton.Object.SetActive(false);
        GetComponent<Animator>()!.Play("Clip");
        Tell();
        if (asks) Ask();
        else if (left_ > 0) Schedule(Tick, 1, 1);
        else End();
    }

    private void Ask()
    {
        var (token, answer) = questions_[Random.Shared.Next(questions_.Length)];
        answer_ = answer;
        Question.UpdateTokenAndRefresh(token);
        // Draws distinct wrong numbers from 1 to 9, one fewer than there are buttons, and adds the
        // answer. Sorting them keeps the answer from standing last: with four buttons and the
        // answer 6, drawing 9, 2 and 3 gives 2, 3, 6, 9.
        var numbers = Enumerable.Range(1, 9).Where(number => number != answer).OrderBy(_ => Random.Shared.Next()).Take(Answers.Length - 1).Append(answer).Order();
        // Buttons are enabled again because a wrong guess in an earlier quiz has disabled them.
        foreach (var (button, number) in Answers.Zip(numbers)) (button.Label!.Text, button.Interactable) = ($"{number}", true);
    }

    /// <summary>Another try is free.</summary>
    private void OnAnswer(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        if (button.Label!.Text == $"{answer_}") End();
        else button.Interactable = false;
    }

    public void OnPopupDisable()
    {
        ApplicationController.IsRewardedVideoBeingPlayed = false;
        CancelAll();
        // The controller may already be gone when the popup is disabled, so it isn't created anew
        // here.
        MaxAdsController.NullableInstance?.OnHidden(IsInterstitial);
        (OnVideoAdClosed, IsInterstitial, IsQuiz, var closed) = (null, false, false, OnVideoAdClosed);
        // Called last, on a copy, so that a callback which shows the next clip finds the flags
        // already reset and its own settings aren't wiped.
        closed?.Invoke();
    }

    private void Tick()
    {
        left_--;
        Tell();
        // With a length of 5 the label goes from 5 to 0, and the fifth tick ends the clip.
        if (left_ == 0) End();
    }

    private void End()
    {
        // The tick repeats every second; without this it would go on below 0 while the prize waits
        // to be collected.
        CancelAll();
        if (IsInterstitial)
        {
            Hide();
            return;
        }
        MaxAdsController.Instance.OnRewarded();
        AdsController.Instance.OnRewardedVideoAdReward(currentPlacement, MaxAdsController.MediationName);
        AdsController.LogRewardedAd();
        Clock.SetActive(false);
        Quiz.SetActive(false);
        CollectButton.Object.SetActive(true);
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
    }

    private void Tell() => SecondsLeft.Text = $"{left_}";

    private async Task OnCollect(Button button)
    {
        if (OnVideoReward is { } watched)
        {
            // The popup is hidden before the reward is told, so the closing callback may reach the
            // caller first.
            Hide();
            watched();
        }
        else await AdsController.Instance.Collect(button, Prize.Frame);
    }
}
