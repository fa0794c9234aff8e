using Duzu;
using Engine;

namespace Gallery;

/// <summary>As many people as a popup may have to show.</summary>
internal abstract class FriendsSample(string view, int count) : ISample
{
    private static readonly string[] names_ = ["Clover", "Pepper", "Bramble", "Biscuit", "Saffron", "Mochi", "Puddle", "Maple", "Hazel", "Juniper", "Marmalade von Apfelstrudel", "Tofu"];

    public string View => view;

    public virtual void Fill(SceneObject scene)
    {
        LinkedAccountsSample.SignIn();
        UserController.GetCurrentUser()!.userData_.promo_code = "FOX4827";
        StatusController.Instance.OnStatusUpdate(new()
        {
            FriendStatusCache = Enumerable.Range(1, 5).ToDictionary(i => $"{i}", i => new FriendStatus(i < 4 ? PlayerStatus.STAUS_LOBBY : PlayerStatus.STATUS_GAME, RoomType: i == 4 ? 8 : 1)),
        });
        PromoController.Instance.OnUserGetResponse(new() { refGrant = 1000 });
        FriendController.People.Take(new()
        {
            friends = [.. Enumerable.Range(0, count).Select(Person)], requests = [.. Enumerable.Range(count, Math.Min(3, count)).Select(Person)],
            blocked = [.. Enumerable.Range(count + 3, Math.Min(2, count)).Select(Person)], known = [.. Enumerable.Range(count + 5, Math.Min(2, count)).Select(Person)], limit = 1000,
        });
        scene.GetComponentInChildren<IPopupEnable>()!.OnPopupEnable();
    }

    private static FriendInfo Person(int number) => new()
    {
        pid = $"{number + 1}", first_name = names_[number % names_.Length] + (number < names_.Length ? "" : $" {number / names_.Length}"), snAvatarId = number % 16 + 1, level = number % 30 + 1,
        wins = number % 4 * 3, losses = number % 3 * 4, lastActive = (Utils.SecondsNow() - (number + 1) * 7000) * 1000, isNew = number == 3, coins = 1700 * number, isKnown = number % 5 == 1,
    };
}

internal sealed class SomeFriends() : FriendsSample("Popups/Lobby/FriendsPopupV2", 12);
internal sealed class ClassicFriends() : FriendsSample("Popups/Lobby/FriendsPopup", 12);
internal sealed class NoFriends() : FriendsSample("Gallery/NoFriends", 0);
internal sealed class ManagedFriends() : FriendsSample("Popups/Lobby/ManageFriendsPopup", 12);
internal sealed class InvitedFriends() : FriendsSample("Popups/Lobby/FriendsActionsPopup", 12);
internal sealed class FriendsWithKeys() : FriendsSample("Popups/Lobby/SendKeysPopup", 12);

internal sealed class BringFriends : ISample
{
    public string View => "Popups/Lobby/ReferalPopup";

    public void Fill(SceneObject scene)
    {
        UserController.GetCurrentUser()!.userData_.promo_code = "FOX4827";
        PromoController.Instance.OnUserGetResponse(new() { refGrant = 1000 });
        scene.GetComponentInChildren<IPopupEnable>()!.OnPopupEnable();
    }
}
