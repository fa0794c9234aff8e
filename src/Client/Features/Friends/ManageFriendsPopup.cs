namespace Duzu;

/// <summary>Whom the player can leave or block, and whom they have blocked.</summary>
public sealed class ManageFriendsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private FriendsPage Page = null!;
    [Bound] private Toggle Friends = null!, Blocklist = null!;
    [Bound] private Label Count = null!;

    private static FriendController Controller => FriendController.Instance;

    protected override void OnCreated()
    {
        Page.Groups = () => [new("", [.. (Blocklist.IsOn ? FriendController.People.Blocked : FriendController.People.All).OrderBy(person => person.first_name, StringComparer.CurrentCultureIgnoreCase)])];
        Page.NobodyToken = () => Blocklist.IsOn ? "BLOCKED_NONE" : "FRIENDS_NONE";
        Page.Show = (card, person) =>
        {
            var level = FriendsCard.LevelOf(person);
            if (Blocklist.IsOn) card.Show(person, level, null, ("Unblock", () => Controller.UnblockFriend(person.pid)));
            else card.Show(person, level, null, ("Remove", FriendsCard.At(() => Controller.AskToRemove(person.pid, person.first_name))), ("Block", FriendsCard.At(() => Controller.AskToBlock(person.pid, person.first_name))));
        };
        Blocklist.Changed += _ =>
        {
            SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
            if (IsRunning) Page.Open();
        };
    }

    public void OnPopupEnable()
    {
        Controller.FriendsListChanged += Refresh;
        Friends.IsOn = true;
        Page.Open();
        Refresh();
        TW.StatsController.CountV2("popup", 1, "friends", "show", "manage_friends_remove");
    }

    public void OnPopupDisable()
    {
        if (FriendController.NullableInstance is { } friends) friends.FriendsListChanged -= Refresh;
    }

    private void Refresh()
    {
        var people = FriendController.People;
        Count.UpdateTokenAndRefresh("FRIEND_LIMIT_COUNT", new Dictionary<string, string> { ["NUM"] = Utils.GetLocaleNumber(people.All.Count), ["MAX_NUM"] = Utils.GetLocaleNumber(people.Limit) });
        Page.RefreshSoon();
    }
}
