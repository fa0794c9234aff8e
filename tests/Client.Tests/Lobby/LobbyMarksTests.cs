namespace Duzu.Tests;

public sealed class LobbyMarksTests : OnlineLobby
{
    [Theory, InlineData("friends"), InlineData("voice_room"), InlineData("inventory")]
    public void A_mark_of_what_is_new_goes_once_it_was_seen_and_stays_away_after_a_restart(string name)
    {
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
