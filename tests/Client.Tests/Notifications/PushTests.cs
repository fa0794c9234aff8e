/*
 * Feeds push data to PushNotifController and checks what the player sees of an invitation, and
 * checks how AnswerForm reads the rewards for a returning player from differently shaped answers.
 */
namespace Duzu.Tests;

public sealed class PushTests : OnlineLobby
{
    private static void Tell(bool isPressed, params (string Key, string Value)[] data) =>
        PushNotifController.Instance.HandleNotif(data.ToDictionary(pair => pair.Key, pair => pair.Value), isPressed);

    [Fact]
    public void An_invitation_comes_by_a_push_too_and_only_once()
    {
        var friend = Service<PlayerStore>().Create("DE", 1).Player;
        backend.Database.Change(() => Service<Friendships>().Befriend(friend.Pid, Player.Pid));
        Log.Watch(FriendController.Instance.Refresh());
        Await(() => FriendController.People.getFriendByPid(friend.Pid) != null);
        var time = $"{Utils.MillisecondsNow()}";
        (string, string)[] invitation =
        [
            ("type", "2"), ("param1", "r-1"), ("param2", "ws://somewhere"), ("param3", $"|{time}|800||1||false|1|true"),
            ("param5", friend.Pid),
        ];
        // This one and the next lack what an invitation needs. They must neither throw nor keep
        // the complete one after them from being shown.
        Tell(false, [("type", "2"), ("param3", "|x|y"), ("param5", friend.Pid)]);
        Tell(false, [("type", "19"), ("param1", "nothing")]);
        Tell(false, invitation);
        Await(() => IsShown(POPUPS.INGAME_NOTIFICATION) && play.Texts.Contains("800"));
        stage.Advance(1);
        Tap("declineButton");
        stage.Advance(1);
        // The same data again after the answer: a push may arrive twice, and the declined
        // invitation must not return.
        Tell(false, invitation);
        stage.Advance(2);
        Assert.False(IsShown(POPUPS.INGAME_NOTIFICATION));
    }

    [Fact]
    public void What_waited_is_read_from_either_form_of_an_answer()
    {
        var form = AnswerForm.Of(typeof(LapserRewardClaimResponse));
        var answer = JSONNode.Parse("""{"rcptChips":51390,"rewardObj":[{"Id":"chest","Data":{"rewards":{"coins":640,"fragments":{"dice":{"12":5}}}}}]}""");
        // Rewards nested in rewardObj come out in the shape of a chest, so the 640 coins are found
        // under chests[0].
        Assert.Equal(640, form.Granted(answer).Single()["chests"][0]["rewards"]["rewards"]["coins"].Int);
        var own = JSONNode.Object();
        form.Put(own, JSONNode.Parse("""{"coins":300,"chests":[{"type":"GOLD","rewards":{"rewards":{"cash":4}}}]}"""));
        // One object with coins and a chest comes back as two grants, the chest first.
        Assert.Equal(["""{"chests":[{"type":"GOLD","rewards":{"rewards":{"cash":4}}}]}""", """{"coins":300}"""], form.Granted(own).Select(grant => $"{grant}"));
    }
}
