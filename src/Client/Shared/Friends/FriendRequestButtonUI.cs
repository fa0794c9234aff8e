namespace Duzu;

/// <summary>
/// A small round button beside another player: asks them to be friends, or says yes when they have asked. It isn't there for friends and
/// for the computer.
/// </summary>
public sealed class FriendRequestButtonUI : Component
{
    [Bound] private Picture Icon = null!;
    private string pid_ = "", name_ = "", sourceKey_ = "";
    private FriendRequestSource source_;

    protected override void OnCreated()
    {
        Follow(FriendRequestService.Instance.OnFriendRequestsUpdate, Refresh);
        GetComponent<Button>()!.Clicked += () => Log.Watch(OnClicked());
    }

    /// <param name="pid">The other player.</param>
    /// <param name="source">Where the button is.</param>
    /// <param name="name">The other player's name.</param>
    /// <param name="sourceKey">The league, where there is one.</param>
    public void InitForPid(string pid, FriendRequestSource source, string name, string sourceKey = "")
    {
        (pid_, source_, name_, sourceKey_) = (pid, source, name, sourceKey);
        Refresh();
    }

    private void Refresh()
    {
        var state = FriendRequestService.Instance.GetFriendRequestUIState(pid_);
        Object.SetActive(state is not (FriendRequestUIState.None or FriendRequestUIState.AlreadyFRiends));
        Icon.Art = state == FriendRequestUIState.FriendRequestSent ? "Art/check" : "Art/friend-add";
        GetComponent<Button>()!.Interactable = state != FriendRequestUIState.FriendRequestSent;
    }

    private async Task OnClicked()
    {
        SoundManager.Instance.PlayClickSound();
        var asks = FriendRequestService.Instance.GetFriendRequestUIState(pid_) == FriendRequestUIState.RequestRecieved;
        try
        {
            await Utils.SpinUntil(Object, asks ? FriendRequestService.Instance.Accpet(pid_, source_, name_)
                : FriendRequestService.Instance.SendFriendRequest(source_, sourceKey_, pid_, name_));
        }
        finally { Refresh(); }
    }
}
