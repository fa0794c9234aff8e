/*
 * Presents an inbox letter about a friend's pass, lets the player take its gift, and decides when
 * the lobby brings it up. The popup and the auto-show both look the letter up anew through Letter,
 * so neither keeps a copy that could go stale. CanShow compares its id with the one in DuzuCache,
 * which OnShowComplete then stores.
 */
namespace Duzu;

/// <summary>A friend has bought a pass, and that brings something for the player, too. Whoever closes it finds the present in the inbox.</summary>
public sealed class GoldPassFriendRewardPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private Label HeaderText = null!, NameInGold = null!, Thanks = null!;
    [Bound] private SceneObject RewardContainer = null!;
    [Bound] private GenericRewardIconCard Reward = null!;
    [Bound] private Button ClaimBtn = null!;
    private bool isClaimed_;

    /// <summary>The newest present of that kind; null when there is none.</summary>
    internal static InboxLetter? Letter => InboxController.Instance.Letters.Find(letter => letter.title == "FRIEND_PASS_TITLE" && letter.gift.Exists);

    public void OnPopupEnable()
    {
        isClaimed_ = false;
        // The letter can be gone by the time the popup opens; then there is nothing to show.
        if (Letter is not { } letter)
        {
            Hide();
            return;
        }
        TW.StatsController.CountV2("popup", 1, "goldpass_friend_reward_popup", "show", letter.from);
        var friend = FriendController.People.All.FirstOrDefault(friend => friend.pid == letter.from);
        ProfilePic.Show(letter.from, friend?.snAvatarId ?? 0);
        NameInGold.Text = Utils.TruncateString(letter.args.GetValueOrDefault("NAME") ?? "", 15);
        HeaderText.UpdateTokenAndRefresh(letter.title, letter.args);
        Thanks.UpdateTokenAndRefresh(letter.text, letter.args);
        // Reward is the template for the copies below, so it stays while those of an earlier
        // opening go. The array keeps the loop independent of the child list.
        foreach (var old in RewardContainer.Children.Where(child => child != Reward.Object).ToArray()) old.Destroy();
        foreach (var reward in TokkaraPassReward.DeserializeBulk(letter.gift)) Views.Copy(Reward, RewardContainer).SetReward(reward);
    }

    private async Task OnClickClaimNow()
    {
        if (Letter is not { } letter) return;
        await InboxController.Instance.TakeGifts(ClaimBtn, letter.id);
        isClaimed_ = true;
        Schedule(Hide, 1.5f);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        // Only a claim leads on to the gold offer, and only in a running, unlocked season without
        // the gold pass. Without season data the pattern fails, too.
        if (isClaimed_ && TokkaraPassController.NullableInstance is { TokkaraPassData.isPaidUser: false } pass && pass.IsTokkaraPassRunning() && pass.IsTokkaraPassUnlocked()) TokkaraPassPurchasePopup.Show(SEASONREWARDS.GOLD);
    }
}

/// <summary>Each present shows itself once, and doesn't wait behind offers.</summary>
public sealed class GoldPassFriendRewardLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.GOLDPASS_FRIEND_REWARD_POPUP;
    public int GetPriority() => 296;
    public bool ComesFirst => true;
    /// <summary>
    /// Without a letter the comparison with null is false. With 12 stored, letter 15 shows and
    /// letter 12 doesn't.
    /// </summary>
    public bool CanShow() => GoldPassFriendRewardPopup.Letter?.id > DuzuCache.GoldPassFriendLetter;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        if (shown && GoldPassFriendRewardPopup.Letter is { } letter) DuzuCache.GoldPassFriendLetter = letter.id;
    }
}
