/*
 * Keeps one button in step with how the player stands to one other player, asking FriendController
 * for that state at each redraw and storing only pid and name. InitForPid sets whom it is about,
 * FriendsListChanged redraws it, and a click accepts or sends a request and then redraws.
 */
namespace Duzu;

/// <summary>A small round button beside another player: asks them to be friends, or says yes when they have asked. It isn't there for friends and for the computer.</summary>
public sealed class FriendRequestButtonUI : Component
{
    [Bound] private Picture Icon = null!;
    private string pid_ = "", name_ = "";

    protected override void OnCreated()
    {
        FriendController.Instance.FriendsListChanged += Refresh;
        GetComponent<Button>()!.Clicked += () => Log.Watch(OnClicked());
    }

    protected override void OnDestroyed()
    {
        if (FriendController.NullableInstance is { } friends) friends.FriendsListChanged -= Refresh;
    }

    public void InitForPid(string pid, string name)
    {
        (pid_, name_) = (pid, name);
        Refresh();
    }

    private void Refresh()
    {
        var state = FriendController.GetFriendRequestUIState(pid_);
        // None also covers a blocked player, the player's own pid and a pid with anything but
        // digits in it.
        Object.SetActive(state is not (FriendRequestUIState.None or FriendRequestUIState.AlreadyFRiends));
        Icon.Art = state == FriendRequestUIState.FriendRequestSent ? "Art/check" : "Art/friend-add";
        GetComponent<Button>()!.Interactable = state != FriendRequestUIState.FriendRequestSent;
    }

    private async Task OnClicked()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        Utils.ShowSpinner(Object);
        try
        {
            if (FriendController.GetFriendRequestUIState(pid_) == FriendRequestUIState.RequestRecieved) await FriendController.Instance.Accept(pid_, name_);
            else await FriendController.Instance.SendFriendRequest(pid_, name_);
        }
        finally
        {
            // Runs when the call throws as well, so the spinner doesn't stay.
            Utils.HideSpinner(Object);
            Refresh();
        }
    }
}
