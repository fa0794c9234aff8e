namespace Duzu;

/// <summary>A key for every friend, once a day.</summary>
public sealed class LuckyChestSendKeysPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private FriendsFilterableListBase Page = null!;
    [Bound] private Button SendAllButton = null!;

    private static ViralController Keys => ViralController.Instance;

    protected override void OnCreated()
    {
        Page.Groups = () => [new("", [.. FriendController.People.GetAllFriends().OrderBy(friend => Keys.Chest.sentTo.Contains(friend.Pid)).ThenBy(friend => friend.Name)])];
        Page.Show = (card, friend) => card.ShowKey(friend, Keys.Chest.sentTo.Contains(friend.Pid), () => Keys.SendViral(friend.Pid));
        Page.NobodyToken = () => "LUCKY_NO_FRIENDS";
    }

    public void OnPopupEnable()
    {
        FriendController.Instance.FriendsListChanged += Refresh;
        Keys.KeysChanged += Refresh;
        Log.Watch(FriendController.Instance.Refresh());
        Page.Open();
        Refresh();
    }

    public void OnPopupDisable()
    {
        if (FriendController.NullableInstance is { } friends) friends.FriendsListChanged -= Refresh;
        if (ViralController.NullableInstance is { } keys) keys.KeysChanged -= Refresh;
    }

    private void Refresh()
    {
        SendAllButton.Interactable = Keys.Waiting.Length > 0;
        Page.RenderSoon();
    }

    private async Task OnSendAll()
    {
        SoundManager.Instance.PlayClickSound();
        await Keys.SendViral(Keys.Waiting);
    }
}
