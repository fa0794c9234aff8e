/*
 * Lets the player collect or decline what a friend's purchase of a pass brings, and has the lobby
 * show this after a game. The two auto shows differ in the friend and the popup they pick; the
 * diamond feature decides between them, so at most one has a friend to tell of. Init fills the
 * popup, and from then on requestSend lets a single answer through, either the button's or that of
 * closing. After a successful answer from the button, disabling the popup can lead on to the gold
 * pass.
 */
namespace Duzu;

/// <summary>Tells that a friend has bought a pass, and that this brings something for the player, too.</summary>
public sealed class GoldPassFriendRewardPopup : SeasonPopup
{
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private NameInGold nameInGold = null!;
    [Bound] private Label HeaderText = null!, Thanks = null!;
    [Bound] private SceneObject rewardContainer = null!;
    [Bound] private GenericRewardIconCard Reward = null!;
    [Bound] private Button ClaimBtn = null!;
    private string friendPid = "";
    private bool requestSend, isClaimed_, hasReward_;

    public void Init(InvitableFriend friend)
    {
        (friendPid, requestSend, isClaimed_) = (friend.Pid, false, false);
        var look = ProfileServiceController.Instance.Get(friend.Pid).GetValueOrDefault(friend.Pid)?.NameLook ?? "";
        TW.StatsController.CountV2("popup", 1, "goldpass_friend_reward_popup", "show", friend.Pid, look.Length == 0 ? "none" : "name_in_" + look);
        ProfilePic.Show(friend.Pid, friend.SnAvatarId);
        var name = Utils.TruncateString(friend.Name, 15);
        nameInGold.Activate(name, look);
        HeaderText.UpdateTokenAndRefresh("FRIEND_PASS_TITLE", ("NAME", Label.Quote(name)));
        Thanks.UpdateTokenAndRefresh("FRIEND_PASS_TEXT", ("NAME", Label.Quote(name)));
        // Reward is the template for the copies made below, so it stays while the cards of an
        // earlier Init go.
        foreach (var old in rewardContainer.Children.Where(child => child != Reward.Object).ToArray()) old.Destroy();
        var thanks = Pass.GetFriendRewardInfo();
        hasReward_ = thanks.coins > 0 || thanks.cash > 0;
        rewardContainer.SetActive(hasReward_);
        // Without a reward the button bears the pass's name, and pressing it leads towards the
        // pass instead of claiming.
        ClaimBtn.Label!.UpdateTokenAndRefresh(hasReward_ ? "COLLECT_TEXT" : "PASS_GOLD_NAME");
        foreach (var reward in TokkaraPassReward.Money(thanks.coins, thanks.cash)) Views.Copy(Reward, rewardContainer).SetReward(reward);
    }

    public override void OnPopupEnable()
    {
        base.OnPopupEnable();
        PopupComponent.AddCloseListener(Decline);
    }

    public override bool OnBack()
    {
        Decline();
        return false;
    }

    /// <summary>
    /// Declines the reward for a player who has closed the popup. A player who is called away, as to a table, hasn't declined, and is asked another time.
    /// </summary>
    private void Decline()
    {
        // The button sets requestSend too, so closing after a claim declines nothing. While the
        // pass isn't open, nothing is sent and the flag stays unset.
        if (requestSend || !Pass.IsOpen) return;
        requestSend = true;
        TW.StatsController.CountV2("button", 1, "goldpass_friend_reward_popup", "close");
        Log.Watch(Pass.ClaimFriendReward(friendPid, null));
    }

    private async Task OnClickClaimNow()
    {
        if (requestSend) return;
        requestSend = true;
        // Without a reward no claim is sent and isClaimed_ is true at once. If the claim returns
        // false, the popup still hides, but no pass is offered afterwards.
        isClaimed_ = !hasReward_ || await Pass.ClaimFriendReward(friendPid, ClaimBtn);
        // Asked after the await, because the popup may have gone before the claim was answered.
        if (IsRunning) Schedule(Hide, hasReward_ ? 1.5f : 0);
    }

    public override void OnPopupDisable()
    {
        base.OnPopupDisable();
        TW.StatsController.CountV2("popup", 1, "goldpass_friend_reward_popup", "hide");
        // Gold must come first among the passes on offer; an empty list, or one that starts with
        // diamond, opens nothing.
        if (isClaimed_ && Pass.TokkaraPassData?.Offered is [SEASONREWARDS.GOLD, ..])
            ActionShowTokkaraPassPurchasePopup.Create("friend_reward_popup", false).RunAction();
    }
}

/// <summary>Lets the popup come after a game. It doesn't wait behind offers.</summary>
public abstract class FriendRewardLobbyAutoShow : ILobbyAutoShow
{
    protected static TokkaraPassController Pass => TokkaraPassController.Instance;

    /// <summary>The friend who has bought a pass; null when there is none.</summary>
    protected abstract InvitableFriend? FriendWhoBought { get; }
    public abstract int GetPopUpId();
    public int GetPriority() => 496;
    public LobbyWeight Weight => LobbyWeight.Prize;
    public bool CanShow() => Match.Last.Initialized && FriendWhoBought != null;

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), popup =>
    {
        // Asked again because the friend may have changed while the popup loaded; if there is none
        // now, Init is skipped and null is handed on.
        var friend = FriendWhoBought;
        if (friend != null) popup?.GetComponent<GoldPassFriendRewardPopup>()!.Init(friend);
        onLoaded(friend == null ? null : popup);
    });

    public void OnShowComplete(bool shown)
    {
        if (shown) Pass.OnFriendShown();
    }
}

public sealed class GoldPassFriendRewardLobbyAutoShow : FriendRewardLobbyAutoShow
{
    protected override InvitableFriend? FriendWhoBought => Pass.IsDiamondFeatureActive() ? null : Pass.GetFriendWhoBought();
    public override int GetPopUpId() => POPUPS.GOLDPASS_FRIEND_REWARD_POPUP;
}

public sealed class DiamondPassFriendRewardLobbyAutoShow : FriendRewardLobbyAutoShow
{
    protected override InvitableFriend? FriendWhoBought => Pass.IsDiamondFeatureActive() ? Pass.GetFriendWhoBoughtDiamond() : null;
    public override int GetPopUpId() => POPUPS.DIAMONDPASS_FRIEND_REWARD_POPUP;
}
