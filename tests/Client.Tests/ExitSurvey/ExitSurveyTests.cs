/*
 * Plays the start of a game on the device, swaps its table for one decoded from a server message,
 * and checks when the survey about leaving appears and which reason it hands back. Play prepares
 * table, login state and documented survey settings, so it runs before TryShowAfterConfirmation is
 * called. That call gets left_.Add, which makes left_ the record of the reasons passed on.
 */
namespace Duzu.Tests;

public sealed class ExitSurveyTests : LobbyWorld
{
    private readonly List<string> left_ = [];

    private static GameExitSurveyController Survey => GameExitSurveyController.Instance;

    /// <summary>
    /// The count is written before the table is joined; zero stands for a newcomer, two for
    /// somebody who knows the game.
    /// </summary>
    private void Play(int games = 0)
    {
        user.stats_.gamesPlayed = games;
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        play.Until(() => GameController.Instance.IsActive(), 20);
        // A table of a server takes the place of the device's.
        GameController.Instance.ResetOldGame();
        GameController.Instance.ProcessMessage(GameInMessagesFactory.Decode("""
            {"MI":"RA","MP":{"RI":"r","II":"r-0","UI":"me","RS":3,"GID":1,"MID":1,"PIM":{"me":{"pid":"me","name":"Me","index":0,"pawns":{}},"you":{"pid":"you","name":"You","index":2,"pawns":{}}}}}
            """)!);
        stage.Advance(1);
        Survey.OnExtendedLogin(isActive: true);
        Survey.Take(Documents.Read("ExitSurvey/extended.json")["gameExitSurvey"]["data"]);
    }

    [Theory, InlineData("submitButton", "wrong_bet"), InlineData("SkipButton", "")]
    public void A_new_player_is_asked_once_and_goes_with_or_without_an_answer(string way, string reason)
    {
        Play();
        Assert.True(Survey.TryShowAfterConfirmation(left_.Add));
        stage.Advance(1);
        // Nothing was rolled yet.
        Assert.Subset(play.Texts.ToHashSet(), new HashSet<string> { "I waited too long", "The bet was wrong" });
        Assert.DoesNotContain("I was losing", play.Texts);
        Assert.False(play.Find<Button>("submitButton").IsInteractable);
        // Picking the last reason is what yields wrong_bet; the skipping case picks none and hands
        // back an empty reason.
        if (reason.Length > 0) play.Find("optionsContent")!.GetComponentsInChildren<Toggle>(false).Last().IsOn = true;
        Press(way);
        Assert.Equal([reason], left_);
        Assert.False(Survey.TryShowAfterConfirmation(left_.Add));
    }

    [Fact]
    public void Who_knows_the_game_or_meets_a_broken_survey_just_leaves()
    {
        Play(games: 2);
        Assert.False(Survey.TryShowAfterConfirmation(left_.Add));
        // Back to one game, so the refusal below doesn't rest on the count of two.
        user.stats_.gamesPlayed = 1;
        var broken = Documents.Read("ExitSurvey/extended.json")["gameExitSurvey"]["data"];
        // A text of nothing but a space makes the survey broken.
        broken["localizations"]["en"]["EXIT_BET_TOKEN"] = " ";
        Survey.Take(broken);
        Assert.False(Survey.TryShowAfterConfirmation(left_.Add));
    }

    private void Press(string id)
    {
        Tap(id);
        stage.Advance(.6);
    }
}
