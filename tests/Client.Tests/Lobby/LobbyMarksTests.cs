/*
 * Checks against a test backend that marks mean something: after a day away five are active, each
 * with a count other than 0, and the mark of something new goes once it was opened and stays away
 * after a restart.
 */
namespace Duzu.Tests;

public sealed class LobbyMarksTests : OnlineLobby
{
    [Fact]
    public void The_second_evening_begins_with_five_marks_each_for_something_to_take()
    {
        SetContent("promotions", """{ "promotions": [], "saleButton": [{ "url": "/store/bundles" }] }""");
        WinGames(2, homes: 4);
        LoseGames(1);
        // The server goes ahead by the same day, 86,400 seconds, that the player stays away.
        Backend.ServerTime.Ahead += TimeSpan.FromDays(1);
        ComeBackAfter(86_400);
        Await(AllIsAnswered);
        play.Advance(1);
        var lobby = stage.Scenes.FindComponent<LobbyComponent>()!.Object.Scene!;
        var marks = lobby.Roots.SelectMany(root => root.GetComponentsInChildren<ReddotNotif>()).Where(mark => mark.Object.IsActive).Select(mark => mark.Count);
        Assert.Equal((5, 0), (marks.Count(), marks.Count(count => count == 0)));
        // What is on offer waits until one of them has gone.
        Assert.True(LobbySaleButtonController.Instance.ShouldShowRedDot);
        Assert.False(stage.Scenes.FindComponent<LobbySaleButton>()!.Object.FindDeep("RedDot")!.IsActive);
    }

    [Theory, InlineData("friends"), InlineData("voice_room"), InlineData("inventory")]
    public void A_mark_of_what_is_new_goes_once_it_was_seen_and_stays_away_after_a_restart(string name)
    {
        // Asks the entry itself and not its tile, so a mark held back for want of room would still
        // count.
        bool IsMarked() => LobbyEntries.Find(name).CanShowRedDot!();
        Assert.True(IsMarked());
        Tap(name);
        PopupController.Instance.HideAllActivePopups();
        play.Advance(1);
        Assert.False(IsMarked());
        Restart();
        BeginAnew();
        Assert.False(IsMarked());
    }
}
