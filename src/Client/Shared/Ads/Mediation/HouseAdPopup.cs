namespace Duzu;

/// <summary>
/// A short clip of the game's own, or a question in its place. Whoever sees its end, or knows the answer, is rewarded; whoever closes it before isn't.
/// Players who have paid for time without clips only collect.
/// </summary>
public sealed class HouseAdPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int Length = 5;
    private static readonly (string Token, int Answer)[] questions_ = [("QUIZ_BASE", 6), ("QUIZ_PAWNS", 4), ("QUIZ_DIE", 7)];

    [Bound] private Label SecondsLeft = null!, Amount = null!;
    [Bound] private SceneObject Film = null!, NoFilm = null!, Clock = null!, Quiz = null!;
    [Bound] private Label Heading = null!, Note = null!, Question = null!;
    [Bound] private Button[] Answers = [];
    [Bound] private Button CollectButton = null!;
    [Bound] private Picture Prize = null!;
    private int left_, answer_;

    private string placement_ = "";
    /// <summary>Whether the clip comes by itself, and brings nothing.</summary>
    private bool isInterstitial_;
    private bool isOwed_;
    private Action<AdEvent>? tell_;
    private AdsController ads_ = AdsController.Instance;

    /// <param name="placement">The placement, which decides what the clip brings.</param>
    /// <param name="isInterstitial">Whether the clip comes by itself, and brings nothing.</param>
    /// <param name="tell">Hears how it goes.</param>
    /// <returns>False while another one is shown.</returns>
    internal static bool Show(string placement, bool isInterstitial, Action<AdEvent> tell)
    {
        if (PopupController.Instance.IsActiveOrQueued(POPUPS.HOUSE_AD_POPUP)
            || PopupController.Instance.CreateAndGetPopup(POPUPS.HOUSE_AD_POPUP) is not { } popup)
            return false;
        var clip = popup.GetComponent<HouseAdPopup>()!;
        (clip.placement_, clip.isInterstitial_, clip.tell_, clip.ads_) = (placement, isInterstitial, tell, AdsController.Instance);
        return PopupController.Instance.ShowPopup(popup);
    }

    public void OnPopupEnable()
    {
        isOwed_ = false;
        tell_?.Invoke(AdEvent.Displayed);
        var skips = !isInterstitial_ && NoAdsController.Instance.SkipsClips;
        left_ = skips ? 0 : Length;
        var prize = ads_.GetRewardForPlacementId(placement_);
        Prize.Art = prize.RewardType switch { AdsInfo.Minutes => "Art/hourglass", ItemTypes.Coins => "Art/coin", _ => "Art/cash" };
        Amount.Text = prize.RewardType == AdsInfo.Minutes ? "−" + Utils.FormatOneTime(60 * prize.RewardAmount) : Utils.GetLocaleNumber(prize.RewardAmount);
        foreach (var part in new[] { Amount.Object, Prize.Object }) part.SetActive(!ads_.HasFeatureReward && !isInterstitial_);
        var asks = ads_.IsQuiz && !isInterstitial_ && !skips;
        Heading.UpdateTokenAndRefresh(skips ? "NO_ADS_PERK" : asks ? "QUIZ_TITLE" : "AD_LABEL");
        Note.UpdateTokenAndRefresh(asks ? "QUIZ_NOTE" : "AD_NOTE");
        foreach (var part in new[] { Film, Note.Object }) part.SetActive(!skips);
        NoFilm.SetActive(skips);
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
        var numbers = Enumerable.Range(1, 9).Where(number => number != answer).OrderBy(_ => Random.Shared.Next()).Take(Answers.Length - 1)
            .Append(answer).Order();
        foreach (var (button, number) in Answers.Zip(numbers)) (button.Label!.Text, button.Interactable) = ($"{number}", true);
    }

    /// <summary>Takes an answer; another try is free.</summary>
    private void OnAnswer(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        if (button.Label!.Text == $"{answer_}") End();
        else button.Interactable = false;
    }

    public void OnPopupDisable()
    {
        CancelAll();
        tell_?.Invoke(AdEvent.Hidden);
        var ads = ads_;
        // Whoever closes the popup after the end has earned the reward all the same. The reward may open another popup, once this one has gone. When the
        // session ends, the next one claims it.
        if (isOwed_) Stage.Post(() => { if (AdsController.NullableInstance == ads) ads.GiveReward(); });
    }

    private void Tick()
    {
        left_--;
        Tell();
        if (left_ == 0) End();
    }

    private void End()
    {
        CancelAll();
        if (isInterstitial_)
        {
            Hide();
            return;
        }
        isOwed_ = true;
        tell_?.Invoke(AdEvent.RewardReceived);
        Clock.SetActive(false);
        Quiz.SetActive(false);
        CollectButton.Object.SetActive(true);
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
    }

    private void Tell() => SecondsLeft.Text = $"{left_}";

    private async Task OnCollect(Button button)
    {
        if (ads_.HasFeatureReward)
        {
            Hide();
            return;
        }
        isOwed_ = false;
        await ads_.Collect(button, Prize.Frame);
    }
}
