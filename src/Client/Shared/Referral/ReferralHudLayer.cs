using System.Numerics;

namespace Duzu;

/// <summary>The head of the programme: the player's orbs, and the code that brings friends.</summary>
public sealed class ReferralHudLayer : Component
{
    private const float CopiedStays = 2, CountingTime = .8f;

    [Bound] public Frame BackButton = null!;
    [Bound] private Frame BluePill = null!, GoldPill = null!, BlueIcon = null!, GoldIcon = null!, VideoButton = null!, InfoButton = null!, Ticket = null!;
    [Bound] private Label BlueOrbs = null!, GoldOrbs = null!, CodeLabel = null!, Code = null!;

    /// <summary>What stands there, and what still flies there.</summary>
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
        VideoButton.Object.SetActive(Referral.HasHelpVideo);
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

    /// <param name="sign">Below 0 when it has arrived.</param>
    public void Expect(TokkaraPassReward reward, int sign)
    {
        if (reward.Kind == "blueOrbs") flying_.Blue += sign * reward.point;
        else if (reward.Kind == "goldOrbs") flying_.Gold += sign * reward.point;
        if (sign < 0 && this.Exists() && IsRunning) CountOn();
    }

    /// <summary>Where such a reward flies to.</summary>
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

    public void Arrange(bool isBroad, float left, float width)
    {
        var right = left + width;
        BackButton.Put(isBroad ? 45 : left - 16, 28, 120, 132);
        BluePill.Put(isBroad ? left : left + 136, 48, isBroad ? 250 : 282, 88);
        GoldPill.Put(isBroad ? left + 274 : left + 442, 48, isBroad ? 250 : 282, 88);
        InfoButton.Put(right + (isBroad ? -120 : -104), 28, 120, 132);
        VideoButton.Put(right + (isBroad ? -264 : -248), 28, 120, 132);
        var ticket = VideoButton.Object.ActiveSelf ? 290 : 146;
        if (isBroad) Ticket.Put(left + 560, 16, width - 560 - ticket, 144);
        else Ticket.Put(left, 196, width, 162);
    }
}
