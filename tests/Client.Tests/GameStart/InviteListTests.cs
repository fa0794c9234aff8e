/*
 * Plays at private tables against a backend with scripted clients and checks when the open list of
 * friends to invite stays and when it goes: it stays while a seat is free and closes with the
 * fourth player. The player's own client makes the table first, because Join takes the room id
 * from Game. After each arrival or departure the tests wait for the client's own count of seats,
 * and only then look at the popup.
 */
using Duzu.Backend.Tests;

namespace Duzu.Tests;

/// <summary>The list from which the player calls friends to a private table.</summary>
public sealed class InviteListTests : SlowTable
{
    private void Join(ScriptedClient somebody) => somebody.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, Game.RoomId);
    private (string, bool) Button => play.Find<Engine.Button>("actionButton") is var button ? (button.Label!.Text, button.Interactable) : default;

    [Fact]
    public void It_stays_while_seats_are_free_and_whoever_has_come_and_gone_can_be_asked_again()
    {
        var friend = NewPlayer();
        // The friendship goes straight into the database, so the client learns of it only by the
        // refresh and the wait that follow. Without them the list could open with nobody to tap.
        backend.Database.Change(() => Service<Friendships>().Befriend(friend.Pid, Player.Pid));
        Log.Watch(FriendController.Instance.Refresh());
        Await(() => FriendController.GetCombinedFriends().Any(other => other.Pid == friend.Pid));
        Match.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, ConstantsDuzu.GameColorOrder[0]);
        Pass(() => Match.Game != null && Table is { boardComponent.IsInitialized: true });
        Pass(2);
        FriendsActionsPopup.ShowInGameInvite();
        Pass(() => play.Find("actionButton") != null);
        play.Tap("actionButton");
        Pass(1);

        Join(friend);
        Pass(() => Game.GetSeatedPlayers() == 2);
        Pass(1);
        Assert.True(IsShown(POPUPS.FRIENDS_ACTIONS_POPUP));
        Assert.Equal(("Sent", false), Button);
        Assert.Equal(["This table"], play.All<Label>("Group").Select(heading => heading.Text));
        friend.Leave();
        Pass(() => Game.GetSeatedPlayers() == 1);
        Pass(1);
        // The friend's row has gone back from a dead "Sent" to a live "Invite", though the popup
        // was never closed in between.
        Assert.Equal(("Invite", true), Button);

        // The host and three newcomers make four, so no seat is left to offer.
        for (var i = 0; i < 3; i++) Join(NewPlayer());
        Pass(() => Game.GetSeatedPlayers() == 4);
        Pass(1);
        Assert.False(IsShown(POPUPS.FRIENDS_ACTIONS_POPUP));
    }

    [Fact]
    public void Before_another_game_too_it_closes_with_the_last_free_seat()
    {
        var friends = Enumerable.Range(0, 3).Select(_ => NewPlayer()).ToArray();
        Match.CreatePrivateRoom(RuleType.RUSH, GameType.TYPE_PRIVATE, 100, ConstantsDuzu.GameColorOrder[0]);
        Pass(() => Match.Game != null && Table is { boardComponent.IsInitialized: true });
        friends[0].Join(RuleType.RUSH, GameType.TYPE_PRIVATE, 100, Game.RoomId);
        Pass(() => Game.GetSeatedPlayers() == 2);
        Pass(1);
        Match.SendGameStart(false);
        PlayOn(() => Game.IsGameOver);
        Pass(() => ResultPopups.IsShown);
        Pass(2);
        Tap("RematchBtn");
        Pass(() => friends[0].Heard.Exists(packet => packet is RematchRequestAckPacket));
        Pass(1);
        FriendsActionsPopup.ShowInGameInvite();
        // The host, the friend who accepts and friends[1] make three, which leaves one seat free
        // and the list open.
        friends[0].Say(new RematchAcceptPacket());
        Join(friends[1]);
        Pass(() => Game.GetSeatedPlayers() == 3);
        Pass(1);
        Assert.True(IsShown(POPUPS.FRIENDS_ACTIONS_POPUP));
        Join(friends[2]);
        Pass(() => Game.GetSeatedPlayers() == 4);
        Pass(1);
        Assert.False(IsShown(POPUPS.FRIENDS_ACTIONS_POPUP));
    }
}
