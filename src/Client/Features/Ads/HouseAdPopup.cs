namespace Duzu;

/// <summary>A short clip of the house. Whoever sees its end is rewarded; whoever closes it before isn't.</summary>
public sealed class HouseAdPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int Length = 5;

    [Bound] private Label SecondsLeft = null!, Amount = null!;
    [Bound] private SceneObject Clock = null!;
    [Bound] private Button CollectButton = null!;
    [Bound] private Picture Prize = null!;
    private int left_;

    public string Placement { get; set; } = "";
    public Action? Watched { get; set; }
    public Action? Closed { get; set; }
    /// <summary>Nobody has asked for it, and it brings nothing.</summary>
    public bool IsInterstitial { get; set; }

    public void OnPopupEnable()
    {
        ApplicationController.IsRewardedVideoBeingPlayed = true;
        left_ = !IsInterstitial && NoAdsController.Instance.SkipsClips ? 0 : Length;
        var prize = AdsController.Instance.GetPlacement(Placement);
        Prize.Art = prize.minutes > 0 ? "Art/hourglass" : prize.coins > 0 ? "Art/coin" : "Art/cash";
        Amount.Text = prize.minutes > 0 ? "−" + Utils.FormatOneTime(60 * prize.minutes) : Utils.GetLocaleNumber(Math.Max(prize.coins, prize.cash));
        foreach (var part in new[] { Amount.Object, Prize.Object }) part.SetActive(Watched == null && !IsInterstitial);
        Clock.SetActive(true);
        CollectButton.Object.SetActive(false);
        GetComponent<Animator>()!.Play("Clip");
        Tell();
        if (left_ > 0) Schedule(Tick, 1, 1);
        else End();
    }

    public void OnPopupDisable()
    {
        ApplicationController.IsRewardedVideoBeingPlayed = false;
        CancelAll();
        (Closed, IsInterstitial, var closed) = (null, false, Closed);
        closed?.Invoke();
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
        if (IsInterstitial)
        {
            Hide();
            return;
        }
        Clock.SetActive(false);
        CollectButton.Object.SetActive(true);
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
    }

    private void Tell() => SecondsLeft.Text = $"{left_}";

    private async Task OnCollect(Button button)
    {
        if (Watched is { } watched)
        {
            Hide();
            watched();
        }
        else await AdsController.Instance.Collect(button, Prize.Frame);
    }
}
