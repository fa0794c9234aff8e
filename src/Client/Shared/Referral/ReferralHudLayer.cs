using System.Numerics;

namespace Duzu;

/// <summary>The head of the programme: the player's orbs, and the code that brings friends.</summary>
public sealed class ReferralHudLayer : Component
{
    private const float CopiedStays = 2, CountingTime = .8f;

    [Bound] public Frame BackButton = null!;
    [Bound] private Frame BlueIcon = null!, GoldIcon = null!;
    /// <summary>The button for the video, and the room that it takes beside the code in a broad window.</summary>
    [Bound] private SceneObject VideoButton = null!, VideoRoom = null!;
    [Bound] private Label BlueOrbs = null!, GoldOrbs = null!, CodeLabel = null!, Code = null!;

    /// <summary>The numbers of orbs that are shown, and of orbs that are still flying to them.</summary>
    private (long Blue, long Gold) shown_, flying_;

    private static ReferralController Referral => ReferralController.Instance;

    protected override void OnEnabled()
    {
        Follow(Vantor.VantorController.Instance.OnEconomyUpdate, CountOn);
        shown_ = (-1, -1);
        CountOn();
    }

    public void Open()
    {
        Code.Text = FriendCode.Shown;
        CodeLabel.UpdateTokenAndRefresh("FRIEND_YOUR_CODE");
        foreach (var part in new[] { VideoButton, VideoRoom }) part.SetActive(Referral.HasHelpVideo);
    }

    protected override void OnDisabled()
    {
        CancelAll();
    }

    private void CountOn()
    {
        var (blue, gold) =
            (Math.Max(0, ReferralController.Economy.blueOrbs.free - flying_.Blue), Math.Max(0, ReferralController.Economy.goldOrbs.free - flying_.Gold));
        void Count(Label label, long from, long to)
        {
            if (from < 0) label.Text = Utils.GetLocaleNumber(to);
            else if (from != to) Utils.ScrollingNumberAction(label, from, to, CountingTime);
        }
        Count(BlueOrbs, shown_.Blue, blue);
        Count(GoldOrbs, shown_.Gold, gold);
        shown_ = (blue, gold);
    }

    /// <param name="sign">1 for a reward that is on its way, -1 when it has arrived.</param>
    public void Expect(TokkaraPassReward reward, int sign)
    {
        if (reward.Kind == "blueOrbs") flying_.Blue += sign * reward.point;
        else if (reward.Kind == "goldOrbs") flying_.Gold += sign * reward.point;
        if (sign < 0 && this.Exists() && IsRunning) CountOn();
    }

    /// <summary>The place to which orbs of a kind fly.</summary>
    public Vector2 GetEndPosition(string kind) => (kind == "goldOrbs" ? GoldIcon : BlueIcon).WorldBounds.Center;

    private void OnCopyCodeClicked()
    {
        TW.StatsController.CountV2("button", 1, "referral", "copy_code", "referral_hud_layer");
        FriendCode.Copy();
        CodeLabel.UpdateTokenAndRefresh("REFERRAL_COPIED");
        CancelAll();
        Schedule(() => CodeLabel.UpdateTokenAndRefresh("FRIEND_YOUR_CODE"), CopiedStays);
    }

    private void OnBackButtonClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", "back", "referral_hud_layer");
        PopupController.Instance.HidePopup(Object.GetComponentInParent<PopupComponent>()!);
    }

    private void OnVideoClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", "youtube");
        Referral.ShowHelpVideo();
    }

    private void OnInfoClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "referral", "info");
        Referral.ShowInfoPopup("header_button");
    }
}
