/*
 * Checks how the lobby treats things that are announced but can't be used yet: an invitation from
 * a newer version, and a button for voice rooms. Both must end in a message.
 */
namespace Duzu.Tests;

/// <summary>What this version of the game can't do yet.</summary>
public sealed class AnnouncedTests : LobbyWorld
{
    [Fact]
    public void Whoever_is_asked_to_something_newer_is_told_to_update_and_joins_nothing()
    {
        SliderNotificationController.OnInviteAccept(new(new InviteStatus
        {
            friendPid = "ada", roomId = "r", betAmount = 100, rule_type = (int)RuleType.CLASSIC, gameType = (int)GameType.TYPE_1v1,
            showUpdate_ = true,
        }));
        play.Advance(1);
        Assert.Contains(LanguageManager.Instance.GetText("UPDATE_MESSAGE_TOKEN"), play.Texts);
        Assert.False(GameController.Instance.IsJoiningRoom());
    }

    [Fact]
    public void Voice_rooms_that_open_soon_have_a_place_in_the_bar()
    {
        // The button depends on the experiment, so it must be absent until that is set.
        Assert.Null(play.Find("coming_soon"));
        SetExperiment(ExperimentNames.REWARD_HUB, 2);
        play.Advance(1);
        Tap("coming_soon");
        Assert.Contains(LanguageManager.Instance.GetText("COMMING_SOON_VC_TXT"), play.Texts);
    }
}
