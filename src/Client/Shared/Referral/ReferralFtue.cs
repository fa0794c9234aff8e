using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>What newcomers see of each step of the tour: all but one thing is dark, and a hand points there.</summary>
public sealed class ReferralFtue : Component
{
    private const float Beat = .5f, TipStays = 600;

    [Bound] private CutOut m_blackOverlay = null!;
    /// <summary>The great prize, which shows while the tour points to the button "Invite".</summary>
    [Bound] private SceneObject m_firstInviteTooltip = null!;
    [Bound] private SceneObject m_infoScreen = null!;
    [Bound] private FollowOtherObject m_handPointer = null!;

    private ReferralBasePopup m_basePopup = null!;
    private Frame? pointsAt_;

    private static FtueController Tour => ReferralController.Instance.Tour;

    public void Begin(ReferralBasePopup popup)
    {
        m_basePopup = popup;
        Follow(Tour.OnFtueStepChanged, OnFtueStepChanged);
        OnFtueStepChanged(Tour.CurrentStep);
    }

    public void End()
    {
        StopAllRoutines();
        Tour.OnBasePopupHide();
        OnFtueStepChanged(ReferralFtueStep.NONE);
    }

    /// <summary>Points anew: the window has another shape, and everything another place.</summary>
    public void PointAnew() => OnFtueStepChanged(Tour.CurrentStep);

    private void OnFtueStepChanged(ReferralFtueStep step)
    {
        StopAllRoutines();
        Point(null);
        m_blackOverlay.Object.SetActive(false);
        m_infoScreen.SetActive(false);
        m_firstInviteTooltip.SetActive(step == ReferralFtueStep.HIGHLIGHT_FIRST_TARGET);
        var isEarly = step is ReferralFtueStep.INFO_POPUP or ReferralFtueStep.SCROLL_TARGETS or ReferralFtueStep.HIGHLIGHT_FIRST_TARGET
            or ReferralFtueStep.SHOW_TABS;
        m_basePopup.PopupTabs.SetVisible(!isEarly);
        m_basePopup.InviteScreen.Prize.Object.SetActive(!isEarly);
        m_basePopup.InviteScreen.InviteButton.Object.SetActive(step is not (ReferralFtueStep.INFO_POPUP or ReferralFtueStep.SCROLL_TARGETS));
        if (Lead(step) is { } lead) StartRoutine(lead);
    }

    private IEnumerator? Lead(ReferralFtueStep step) => step switch
    {
        ReferralFtueStep.INFO_POPUP => Explain(),
        ReferralFtueStep.SCROLL_TARGETS => ShowLadder(),
        ReferralFtueStep.HIGHLIGHT_FIRST_TARGET => Light(() => m_basePopup.InviteScreen.InviteButton.Frame, "ftue_invite_friend", "REFERRAL_TIP_INVITE"),
        ReferralFtueStep.SHOW_TABS => ShowTabs(),
        ReferralFtueStep.SHOW_GRANDMA_TOOLTIP => Light(() => m_basePopup.PopupTabs[PopupTabType.TASK].Frame, "grandma_tooltip_show_ftue",
            "REFERRAL_GRANDMA_JOINED"),
        ReferralFtueStep.GRANDMA_NUDGE_HAND_POINTER => Light(() => m_basePopup.TaskScreen.Grandma?.NudgeButton.Frame, "task_nudge_seen", "REFERRAL_HI_GRANDMA"),
        ReferralFtueStep.GRANDMA_COLLECT_REWARD => Collect(),
        ReferralFtueStep.SHOW_STORE_TOOLTIP => Light(() => m_basePopup.PopupTabs[PopupTabType.STORE].Frame, "store_tooltip_show_ftue", "REFERRAL_TIP_STORE"),
        ReferralFtueStep.STORE_CARD_HAND_POINTER => Light(() => m_basePopup.StoreScreen.CheapestBlueCard?.BuyButton.Frame,
            "ftue_nudge_pack", "REFERRAL_TIP_BUY"),
        ReferralFtueStep.PURCHASE_COMPLETE => Finish(),
        _ => null,
    };

    private void Count(string what)
    {
        // Tips at tabs are counted by the page that is open, the one in the store by the pack that it points at.
        var (where, detail) = what.EndsWith("_tooltip_show_ftue", StringComparison.Ordinal) ? ($"{m_basePopup.PopupTabs.CurrentTab}".ToLowerInvariant(), what)
            : (what, what == "ftue_nudge_pack" ? m_basePopup.StoreScreen.CheapestBlueCard?.Pack?.PackId ?? "" : "");
        TW.StatsController.CountV2("tooltip", 1, "referral", where, detail);
    }

    private IEnumerator? Explain()
    {
        TW.StatsController.CountV2("popup", 1, "referral", "ftue_info");
        Darken(null);
        m_infoScreen.SetActive(true);
        yield break;
    }

    private void OnInfoGotItButtonClicked() => LeaveInfo("got_it");
    private void OnInfoCloseButtonClicked() => LeaveInfo("close");

    private static void LeaveInfo(string button)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", "ftue_info", button);
        Tour.SetNextStep();
    }

    private IEnumerator ShowLadder()
    {
        var isSeen = false;
        m_basePopup.InviteScreen.ScrollFromTopToBottom(() => isSeen = true);
        yield return Wait.Until(() => isSeen);
        TW.StatsController.CountV2("popup", 1, "referral", "ftue_target_scroll_done");
        yield return Wait.Seconds(Beat);
        Tour.SetNextStep();
    }

    private IEnumerator ShowTabs()
    {
        Darken(null);
        m_basePopup.PopupTabs.SetVisible(true, withAnimation: true);
        yield return Wait.Seconds(2 * Beat);
        Tour.SetNextStep();
    }

    /// <summary>Lights one part of the popup, and lets nothing else be pressed. If the part isn't there, the tour is over.</summary>
    private IEnumerator Light(Func<Frame?> find, string counted, string token)
    {
        Darken(null);
        yield return Wait.Seconds(Beat);
        if (find() is not { } place)
        {
            Tour.OnBasePopupHide();
            OnFtueStepChanged(ReferralFtueStep.NONE);
            yield break;
        }
        Count(counted);
        Darken(place);
        Point(place);
        if (NewsPlace.IsBroad && place.Object.IsWithin(m_basePopup.PopupTabs.Object)) Tooltip.ShowInRail(place.Object, token, TipStays);
        else Tooltip.Show(place.Object, token, duration: TipStays);
    }

    /// <summary>Has the player collect Grandma's rewards one after the other.</summary>
    private IEnumerator Collect()
    {
        Darken(null);
        yield return Wait.Seconds(Beat);
        while (m_basePopup.TaskScreen.Grandma is { TopToCollect: { } button })
        {
            Darken(button.Frame);
            Point(button.Frame);
            Tooltip.Show(button.Object, "REFERRAL_GRANDMA_TASK_COMPLETE", duration: TipStays);
            yield return Wait.Until(() => !button.Exists() || !button.Object.ActiveSelf);
        }
        // The server may have said that her last task is over before the answer came: her card is gone by then.
        Tour.OnGrandmaAllRewardsCollected();
    }

    private IEnumerator Finish()
    {
        Count("ftue_grand_nudge");
        yield return null;
        m_basePopup.StoreScreen.SetDoMoreProgressTooltip();
        Tour.SetNextStep();
    }

    private void Darken(Frame? lit)
    {
        m_blackOverlay.Clear();
        // The back button stays lit: nobody is kept in the tour.
        m_blackOverlay.Add(m_basePopup.HudLayer.BackButton, HoleShape.Circle, margin: -8);
        if (lit != null) m_blackOverlay.Add(lit, margin: 16, radius: 56);
        m_blackOverlay.Object.SetActive(true);
    }

    private void Point(Frame? place)
    {
        if (pointsAt_ != null && pointsAt_.Object.Exists()) Tooltip.Hide(pointsAt_.Object);
        pointsAt_ = place;
        m_handPointer.Follow(place?.Object);
        if (place != null) m_handPointer.Object.GetComponentInChildren<Animator>()!.Play("Tap");
    }
}
