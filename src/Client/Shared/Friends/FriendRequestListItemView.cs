/*
 * Shows one friend request as a row, sends the player's answer and plays the row's way out.
 * SetData ties the row to an item and a callback. A click goes through Answer to the service,
 * which tells OnRequestActionAck once the server has taken the answer, before the awaited call
 * returns. PlayRemoveAnimation then marks the item deleted and starts the tween, whose last step
 * runs the callback. Rows are reused, so SetData and ReturnViewToPool both undo a half-played
 * animation.
 */
using System.Numerics;

namespace Duzu;

/// <summary>The row of somebody who asks to be a friend. What the player says is shown for a moment, then the row goes.</summary>
public sealed class FriendRequestListItemView : Component, IInboxCardView
{
    /// <summary>
    /// The four steps run one after another, so the whole way out takes 4 × 0.3 = 1.2 seconds.
    /// </summary>
    private const float slideDuration = .3f, intervalBeforeFade = .3f, fadeInterval = .3f, layoutCollapseInterval = .3f;
    private static readonly Vector2 acceptAnimationEndPosition = new(1700, 0), rejectAnimationEndPosition = new(-1700, 0);

    [Bound] private Frame slidingComponent = null!;
    [Bound] private CanvasGroup actionMsgContainer = null!;
    [Bound] private SceneObject acceptedLayer = null!, rejectedLayer = null!, newRequestDot = null!;
    [Bound] private Picture profilePic = null!;
    [Bound] private Label levelText = null!;
    [Bound] private PlayerNameUI PlayerName = null!;
    [Bound] private Button accept = null!, reject = null!;

    /// <summary>
    /// Null while the row is in the pool; clicks and acknowledgements then do nothing.
    /// </summary>
    private FriendRequestListInboxViewData? friendRequestItem;
    private Action? onRemoveAnimationComplete;
    private Tween? animationSequence;
    private LayoutItem layoutElement = null!;
    private float initialPreferedHeight;

    private static FriendRequestService Service => FriendRequestService.Instance;

    protected override void OnCreated()
    {
        layoutElement = GetComponent<LayoutItem>()!;
        // Read before an animation can shrink the row: SetHeight overwrites the preferred height,
        // and ResetAnimation needs the full one back.
        initialPreferedHeight = layoutElement.PreferredHeight;
        // Comes for other rows' requests too, so PlayRemoveAnimation compares ids.
        Follow(Service.OnRequestActionAck, PlayRemoveAnimation);
    }

    public void SetData(object data, Action onRemoveComplete)
    {
        (friendRequestItem, onRemoveAnimationComplete) = ((FriendRequestListInboxViewData)data, onRemoveComplete);
        ResetAnimation();
        var sender = friendRequestItem.Data;
        profilePic.Art = Portrait.ArtOf(sender.Pid, sender.SnAvatarId);
        PlayerName.SetData(sender.Name, sender.NameLook);
        // The service turns level text it can't parse into 0, so an empty level shows a dash.
        levelText.UpdateTextAndRefresh(sender.Level == 0 ? "-" : FriendsCard.LevelOf(sender));
        newRequestDot.SetActive(sender.IsNew);
    }

    public void ReturnViewToPool()
    {
        ResetAnimation();
        (friendRequestItem, onRemoveAnimationComplete) = (null, null);
    }

    private void OnProfileViewClick()
    {
        if (friendRequestItem?.Data is not { } sender) return;
        SoundManager.Instance.PlayClickSound();
        ActionShowPlayerProfile.Create(sender.Pid, sender.Name, sender.SnAvatarId, PROFILE_VIEW_SOURCES.INBOX_POPUP).RunAction();
    }

    private Task OnAcceptClick() => Answer("accept", accept, reject, sender => Service.Accpet(sender.Pid, FriendRequestSource.FriendSection, sender.Name));
    private Task OnRejectClick() => Answer("reject", reject, accept, sender => Service.Reject(sender.Pid, FriendRequestSource.FriendSection));

    internal static void Count(string what, string pid) => TW.StatsController.CountV2("button", 1, "friends", what, "manage_friends_requests", pid);

    private async Task Answer(string what, Button pressed, Button other, Func<InvitableFriend, Task> say)
    {
        // Stops a second click: IsDeleted holds while an answer is under way and after it was
        // taken.
        if (friendRequestItem is not { IsDeleted: false } item) return;
        SoundManager.Instance.PlayClickSound();
        Count(what, item.Data.Pid);
        // Keeps the item out of GetInboxData while the answer runs. After a failure the request
        // can be listed again; after an acknowledgement Delete keeps it out.
        item.IsBusy = true;
        Utils.ShowSpinner(pressed.Object);
        other.Interactable = false;
        try { await say(item.Data); }
        // By then it may show somebody else.
        finally
        {
            item.IsBusy = false;
            if (friendRequestItem == item) ResetButtons();
        }
    }

    private void ResetButtons()
    {
        foreach (var button in new[] { accept, reject })
        {
            Utils.HideSpinner(button.Object);
            button.Interactable = true;
        }
    }

    private void PlayRemoveAnimation(string id)
    {
        // Looks at Delete alone, because IsBusy is still true when the acknowledgement comes from
        // within this row's own Answer. With IsDeleted the animation wouldn't start.
        if (friendRequestItem is not { Delete: false } item || item.Data.Pid != id) return;
        ResetButtons();
        var state = Service.GetFriendRequestUIState(id);
        // The request still waits, so the row stays, with its buttons working again.
        if (state == FriendRequestUIState.RequestRecieved) return;
        item.Delete = true;
        AnimateRemove(state == FriendRequestUIState.AlreadyFRiends, onRemoveAnimationComplete);
    }

    private void AnimateRemove(bool isAccepted, Action? onCompleteSequence)
    {
        acceptedLayer.SetActive(isAccepted);
        rejectedLayer.SetActive(!isAccepted);
        animationSequence = new Sequence()
            .Append(slidingComponent.MoveAnchored(isAccepted ? acceptAnimationEndPosition : rejectAnimationEndPosition, slideDuration).Ease(Ease.InQuad))
            .Wait(intervalBeforeFade)
            .Append(actionMsgContainer.Fade(0, fadeInterval))
            .Append(Tween.Number(initialPreferedHeight, 0f, layoutCollapseInterval, SetHeight))
            .Append(() => onCompleteSequence?.Invoke());
    }

    /// <summary>
    /// Sets both heights, or the minimum would hold the row open while the preferred one falls to
    /// 0.
    /// </summary>
    private void SetHeight(float height) => layoutElement.MinHeight = layoutElement.PreferredHeight = height;

    private void ResetAnimation()
    {
        // Stopped first, or a running tween could write over the values set below.
        TweenUtils.CleanupTween(ref animationSequence);
        slidingComponent.AnchoredPosition = default;
        actionMsgContainer.Opacity = 1;
        SetHeight(initialPreferedHeight);
        ResetButtons();
    }
}
