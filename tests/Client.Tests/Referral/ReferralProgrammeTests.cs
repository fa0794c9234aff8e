using Duzu.Backend.Friends;
using Duzu.Backend.Players;
using Duzu.Backend.Referral;
using Engine;

namespace Duzu.Tests;

public sealed class ReferralProgrammeTests : OnlineLobby
{
    /// <summary>So many answers of the programme's are lost.</summary>
    private volatile int lost_;

    private static ReferralController Referral => ReferralController.Instance;
    private (long Blue, long Gold) Owned => Service<Orbs>().Of(Player.Pid) is var orbs ? (orbs.blueOrbs.free, orbs.goldOrbs.free) : default;
    private static (long Blue, long Gold) Shown => (ReferralController.Economy.blueOrbs.free, ReferralController.Economy.goldOrbs.free);

    protected override string? Deliver(string path, string answer) => path.StartsWith("/user/vantor/", StringComparison.Ordinal) && lost_ > 0 && lost_-- > 0 ? null : answer;

    private static ReferralBasePopup Popup => PopupController.Instance.GetPopup(POPUPS.REFERRAL_BASE_POPUP, true)!.GetComponent<ReferralBasePopup>()!;

    private void Open(string tab)
    {
        Await(() => Referral.GetPlayerInfo("") == null && Referral.IsActive && Referral.Store.GreatLook != null);
        Tap("friends");
        Tap("GoToReferral");
        Assert.True(IsShown(POPUPS.REFERRAL_BASE_POPUP));
        if (!Referral.Tour.IsFtueActive()) Tap(tab);
    }

    [Fact]
    public void A_newcomer_is_led_through_it_and_buys_something_at_the_end()
    {
        Connect();
        Await(Referral.IsGrandmaInFriendOrder);
        Open("");
        Tap("GotIt");
        Await(() => Referral.Tour.CurrentStep == ReferralFtueStep.HIGHLIGHT_FIRST_TARGET);
        stage.Advance(1);
        Tap("InviteButton");
        Await(() => Referral.Tour.CurrentStep == ReferralFtueStep.SHOW_GRANDMA_TOOLTIP);
        stage.Advance(1);
        Tap("TaskTab");
        Tap("NudgeButton");
        Await(() => Referral.Tour.CurrentStep == ReferralFtueStep.GRANDMA_COLLECT_REWARD);
        lost_ = 1;
        foreach (var left in new[] { 1, 0 })
        {
            stage.Advance(1);
            play.Tap(Popup.TaskScreen.Grandma!.TopToCollect!.Object);
            Await(() => Referral.CountToCollect(Vantor.REFERRAL.GRANDMA_PID) == left);
        }
        Await(() => Referral.Tour.CurrentStep == ReferralFtueStep.SHOW_STORE_TOOLTIP && Shown == (40, 0));
        stage.Advance(1);
        Tap("StoreTab");
        stage.Advance(1);
        var cash = Player.Cash;
        play.Tap(Popup.StoreScreen.CheapestBlueCard!.BuyButton.Object);
        Await(() => !Referral.Tour.IsFtueActive());
        Assert.Equal((cash + 5, (0, 0), (0, 0)), (Service<PlayerStore>().Find(Player.Pid)!.Cash, Owned, Shown));
    }
}
