/*
 * Plays against the computer at a local table and checks the clip that lets a player choose the
 * next roll. A test waits for the player's turn, presses "AdsButton", sees a clip through Watch or
 * a quiz, and then picks a die and rolls. BotGamesPlayed has to be above zero for the button to
 * appear.
 */
namespace Duzu.Tests;

public sealed class ChosenRollTests : BoardWorld
{
    /// <summary>Watches a clip, or breaks it off. It's one of the game's own, which ends after some seconds.</summary>
    private void Watch(bool toItsEnd)
    {
        // After six seconds the clip has run out and shows its button; after one it is still
        // running and gets closed.
        stage.Advance(toItsEnd ? 6 : 1);
        var clip = PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!;
        if (toItsEnd) screen.Tap(clip.FindDeep("CollectButton")!);
        else PopupController.Instance.HidePopup(POPUPS.HOUSE_AD_POPUP);
        stage.Advance(1);
    }

    [Fact]
    public void A_clip_that_was_seen_to_its_end_lets_the_player_choose_the_next_roll()
    {
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        stage.Advance(1);
        // Somebody's first game against the computer.
        Assert.Null(screen.Find("AdsButton"));
        DuzuCache.BotGamesPlayed = 1;
        stage.Advance(1);
        screen.Tap("AdsButton");
        stage.Advance(1);
        screen.Tap("Watch");
        Watch(toItsEnd: false);
        // The clip that was broken off has used up one of the offers, though it brought no roll.
        // The next one brings the number to 3.
        Assert.Equal("4", screen.Text("Notif"));
        // The question comes once.
        screen.Tap("AdsButton");
        Watch(toItsEnd: true);
        Assert.Equal("3", screen.Text("Notif"));
        // The clip alone doesn't allow a roll: a die has to be chosen first.
        Assert.False(screen.Find<Button>("RollBtn").IsInteractable);
        screen.KeepPicture("chosen-roll");
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        // A wide window and a tall one, as the chooser must leave the board free in both.
        foreach (var window in new System.Numerics.Vector2[] { new(1280, 720), new(640, 1138) })
        {
            stage.Fit(window);
            stage.Advance(.5);
            Assert.False(screen.Find("Chooser")!.Frame.WorldBounds.Overlaps(Table.boardComponent.Frame.WorldBounds));
        }
        // The dice lie in order from index 0, so index 5 is the six, the roll that brings a pawn
        // out.
        screen.Tap(screen.Find("Dice")!.Children[5]);
        screen.Tap("RollBtn");
        screen.Until(() => Table.PawnManager.GetAllPawns().Exists(pawn => pawn.isActive));
    }

    [Fact]
    public void Where_a_clip_brings_a_six_that_is_rolled()
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_ADS_BOT, 3);
        (DuzuCache.BotGamesPlayed, DuzuCache.BotAdsFtueShown) = (1, 0);
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        stage.Advance(1);
        screen.Tap("AdsButton");
        Watch(toItsEnd: true);
        screen.Tap("Roll");
        // Only a six lets one out.
        screen.Until(() => Table.PawnManager.GetAllPawns().Exists(pawn => pawn.isActive));
    }

    [Fact]
    public void The_six_that_would_lose_the_turn_cannot_be_chosen()
    {
        (DuzuCache.BotGamesPlayed, DuzuCache.BotAdsFtueShown) = (1, 0);
        Start(RuleType.CLASSIC, 2);
        // Two forced sixes in a row, each rolled by the first tap and spent on a pawn by the
        // second. A third would cost the turn.
        for (var six = 0; six < 2; six++)
        {
            WaitForMyTurn();
            GameController.Instance.OnDebugDiceSelected(6, false);
            TapWhatGlows();
            screen.Until(() => Table.PawnManager.GetAllPawns().Exists(pawn => pawn.isActive));
            TapWhatGlows();
        }
        WaitForMyTurn();
        screen.Tap("AdsButton");
        Watch(toItsEnd: true);
        bool CanChoose(int roll)
        {
            screen.Tap(screen.Find("Dice")!.Children[roll - 1]);
            return screen.Find<Button>("RollBtn").IsInteractable;
        }
        // The six is tried first, so the five also shows that the button comes back after a
        // refused choice.
        Assert.Equal((false, true), (CanChoose(6), CanChoose(5)));
        screen.KeepPicture("no-third-six");
    }

    [Fact]
    public void Who_has_rolled_moves_a_pawn_before_a_clip_can_bring_the_next_roll()
    {
        (DuzuCache.BotGamesPlayed, DuzuCache.BotAdsFtueShown) = (1, 0);
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        // The roll is made but no pawn has moved, so the turn still waits for a choice when the
        // clip is asked for.
        GameController.Instance.OnDebugDiceSelected(6, false);
        TapWhatGlows();
        screen.Until(() => Table.PawnManager.GetAllPawns().Exists(pawn => pawn.isActive));
        screen.Tap("AdsButton");
        stage.Advance(1);
        // No clip may start at this point; a hint tells the player what is missing.
        Assert.Equal((false, "Choose a pawn"), (PopupController.Instance.IsActive(POPUPS.HOUSE_AD_POPUP), screen.Text("ToasterText")));
    }

    [Fact]
    public void Where_a_question_stands_for_the_clip_only_its_answer_brings_the_roll()
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_ALTERNATIVE_ADS_BOT_GAMES_V1, 2);
        DuzuCache.BotGamesPlayed = 1;
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        stage.Advance(1);
        screen.Tap("AdsButton");
        stage.Advance(1);
        screen.Tap("Watch");
        // Longer than an ordinary clip runs, so time alone can't bring the button.
        stage.Advance(8);
        var clip = PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!;
        screen.KeepPicture("quiz");
        var answers = screen.All<Button>("Answers");
        // Taps the answers one by one until the right one uncovers the button, so the test needn't
        // know which that is.
        for (var i = 0; !clip.FindDeep("CollectButton")!.IsActive; i++) screen.Tap(answers[i].Object);
        screen.Tap(clip.FindDeep("CollectButton")!);
        stage.Advance(1);
        Assert.Equal("3", screen.Text("Notif"));
        Assert.NotNull(screen.Find("RollBtn"));
    }
}
