/*
 * Fills the friends popups with made-up people. A sample first puts the user, statuses, rewards
 * and friend lists into the shared controllers, and only then calls OnPopupEnable on the view, so
 * that the popup finds its data when it opens. The popups with friend lists share one Fill and
 * differ in view, number of friends and the page to open; the referral popup needs only a promo
 * code and a grant.
 */
namespace Gallery;

/// <summary>As many people as a popup may have to show.</summary>
/// <param name="page">The page that opens instead of what waits for an answer.</param>
internal abstract class FriendsSample(string view, int count, string page = "") : ISample
{
    private static readonly string[] names_ =
    [
        "Clover", "Pepper", "Bramble", "Biscuit", "Saffron", "Mochi", "Puddle", "Maple", "Hazel", "Juniper", "Marmalade von Apfelstrudel",
        "Tofu",
    ];

    public string View => view;

    /// <summary>
    /// Numbers tie the data together: the same number gives a person's id, name, avatar and level
    /// wherever it turns up. With a count of 12, friends are 1 to 12, the second list holds 13 to
    /// 16, and requests come from 17 and 18.
    /// </summary>
    public virtual void Fill(SceneObject scene)
    {
        LinkedAccountsSample.SignIn();
        UserController.GetCurrentUser()!.userData_.promo_code = "FOX4827";
        StatusController.Instance.OnStatusUpdate(new()
        {
            FriendStatusCache = Enumerable.Range(1, 5)
                .ToDictionary(i => $"{i}", i => new FriendStatus(i < 4 ? PlayerStatus.STAUS_LOBBY : PlayerStatus.STATUS_GAME, roomType: i == 4 ? 8 : 1)),
        });
        PromoController.Instance.OnUserGetResponse(new()
        {
            referralMeta = { referralRewardMap = JSONNode.Parse(
                """{ "coins": 600, "cash": 15, "chests": 1, "assets": { "reward": { "dice": { "id": ["16"] } } } }""") },
        });
        static Dictionary<string, string> Map(IEnumerable<int> people, string marks) =>
            people.ToDictionary(i => $"{i}_1_", i => $"{i % 4 * 3}:{i % 3 * 4}|{marks}");
        // Two at most, so that the ranges starting at count + 1, + 3 and + 5 don't overlap. For a
        // count of 0 it is 0 too, and the lists and requests stay empty.
        var some = Math.Min(2, count);
        // The 8 extra people cover the numbers beyond the friends, which reach count + 6 at most.
        foreach (var i in Enumerable.Range(1, count + 8)) FriendController.People.AddFriend(Person(i));
        FriendController.Instance.OnUserGetResponse(new()
        {
            friendsLimit = 1000, friendRequestInboxUI = 2, guestParityConfig = { EnableFriends = true },
            in_app_friend_list_obj = Map(Enumerable.Range(1, count), "0_0"),
            sn_friend_list_obj = new(Map(Enumerable.Range(count + 1, some), "1_0").Concat(Map(Enumerable.Range(count + 3, some), "0_0"))),
        }, new());
        // Avatar and level follow the same formulas as in Person, so a request shows the same face
        // as the person with that number.
        FriendController.Instance.Take(new() { msg = [.. Enumerable.Range(count + 5, some).Select(i => new InboxItem
        {
            id = $"{i}", type = MailboxEntryType.FriendRequest, lastUpdated = Utils.MillisecondsNow(),
            meta = { pid = $"{i}", name = NameOf(i), snavt = $"{i % 16 + 1}", lvl = $"{i % 30 + 1}" },
        })] });
        scene.GetComponentInChildren<IPopupEnable>()!.OnPopupEnable();
        // The page is switched after the popup is enabled, and only if a name was given.
        if (page.Length > 0) scene.FindDeep(page)!.GetComponent<Toggle>()!.IsOn = true;
    }

    /// <summary>
    /// Names repeat after twelve and then get a number: 5 is "Mochi", 12 is "Clover 1" and 13 is
    /// "Pepper 1".
    /// </summary>
    private static string NameOf(int number) => names_[number % names_.Length] + (number < names_.Length ? "" : $" {number / names_.Length}");

    /// <summary>
    /// LastActive goes back 7000 seconds per number and is given in milliseconds. One in five is an
    /// FbFriend: 1, 6, 11 and so on.
    /// </summary>
    private static InvitableFriend Person(int number) => new()
    {
        Pid = $"{number}", Name = NameOf(number), SnAvatarId = number % 16 + 1, Level = number % 30 + 1,
        LastActive = (Utils.SecondsNow() - number * 7000) * 1000, IsNew = number == 3, Coins = 1700 * number,
        FriendType = number % 5 == 1 ? FriendTypeEnum.FbFriend : FriendTypeEnum.InGameFriend,
    };
}

internal sealed class SomeFriends() : FriendsSample("Popups/Lobby/FbFriendsMigration/FriendsPopupVariant3", 12, "Yours");
internal sealed class ClassicFriends() : FriendsSample("Popups/Lobby/FriendsPopUp", 12, "Duzu");
internal sealed class NoFriends() : FriendsSample("Gallery/More/NoFriends", 0);
internal sealed class ManagedFriends() : FriendsSample("Popups/Lobby/FbFriendsMigration/ManageFriendPopup", 12);
internal sealed class InvitedFriends() : FriendsSample("Popups/Lobby/FbFriendsMigration/FriendsActionsPopup", 12);
internal sealed class FriendsWithKeys() : FriendsSample("Popups/Lobby/SendKeysPopup", 12);

internal sealed class BringFriends : ISample
{
    public string View => "Popups/Lobby/ReferalPopup";

    public void Fill(SceneObject scene)
    {
        // A current user has to exist by now, as nobody is signed in here.
        UserController.GetCurrentUser()!.userData_.promo_code = "FOX4827";
        PromoController.Instance.OnUserGetResponse(new() { refGrant = 1000 });
        scene.GetComponentInChildren<IPopupEnable>()!.OnPopupEnable();
    }
}
