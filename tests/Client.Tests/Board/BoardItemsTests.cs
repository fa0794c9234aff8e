/*
 * Checks the short-lived things on the board: items for newcomers, the path to a pawn that could
 * be captured, the mark on a safe cell and the bubble over a nudged pawn. Each test starts a
 * two-player classic game, waits for the local turn so that nothing else is moving, and then calls
 * the controller or component directly. Several of them cut an animation short with StopAllActions
 * or Reset, since these things must also vanish when the table is set anew. Time passes only when
 * the stage is advanced.
 */
namespace Duzu.Tests;

/// <summary>What draws the eye to a cell or a pawn, and goes once it has been understood.</summary>
public sealed class BoardItemsTests : BoardWorld
{
    /// <summary>
    /// Only active children count, so an item that is hidden but kept for later is taken as gone.
    /// </summary>
    private string[] Items => [.. Table.boardComponent.boardIntroItemUI.Object.Children.Where(item => item.IsActive).Select(item => item.Name)];

    /// <summary>
    /// Reports the end of a move without moving a pawn; the second that follows lets the item
    /// react.
    /// </summary>
    private void MoveTo(int seat, int cell)
    {
        BoardIntroItemController.Instance.OnPawnProgress([new() { UserIndex = seat, FinalPos = cell }]);
        stage.Advance(1);
    }

    [Fact]
    public void What_newcomers_find_on_the_board_is_taken_by_the_pawn_that_ends_its_move_there()
    {
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        var gone = new List<BoardIntroItemType>();
        BoardIntroItemController.Instance.Gone.Add((type, _) => gone.Add(type));
        BoardIntroItemController.Instance.ProcessGameStartPacket(new() { PowerupTileCell = 5, SafeTileIntroCell = 9 });
        stage.Advance(4);
        screen.KeepPicture("intro-items");
        Assert.Equal(2, Items.Length);
        // Nothing lies on cell 6, so both items stay.
        MoveTo(1, 6);
        Assert.Equal(2, Items.Length);
        // Ending on cell 5 takes the power-up alone; the item on 9 stays.
        MoveTo(0, 5);
        Assert.Single(Items);
        Assert.Equal([BoardIntroItemType.PowerupIntro], gone);
        // The power-up is looked at, and goes to its button.
        var shown = Table.PowerupLayer.Object.GetComponentInChildren<PowerupIntroPopup>(true)!.Object;
        screen.KeepPicture("intro-popup");
        Assert.True(shown.IsActive);
        // The popup leaves by itself within this time, without a tap.
        stage.Advance(4.5);
        Assert.False(shown.IsActive);

        // A table that is set anew leaves nothing half way.
        BoardIntroItemController.Instance.OnPawnProgress([new() { FinalPos = 9 }]);
        // Stops while the safe cell's item is still being taken, after .2 of a second.
        stage.Advance(.2);
        ActionController.Instance.StopAllActions(true);
        stage.Advance(.1);
        Assert.Empty(Items);
        // The item that was cut short is still reported as gone, and just once.
        Assert.Equal([BoardIntroItemType.PowerupIntro, BoardIntroItemType.SafeTileIntro], gone);

        // Nor does a new game, which ends what the last one has begun.
        BoardIntroItemController.Instance.ProcessGameStartPacket(new() { PowerupTileCell = 5 });
        stage.Advance(4);
        BoardIntroItemController.Instance.Reset(true);
        stage.Advance(1);
        Assert.Empty(Items);
        // Two were reported before; the third comes from the reset, though no pawn reached cell 5.
        Assert.Equal(3, gone.Count);
    }

    /// <summary>Servers may name the pawn that could be captured by its number alone.</summary>
    [Fact]
    public void The_way_to_a_pawn_that_a_power_up_could_capture_is_drawn()
    {
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        var (me, rival) = (Game.GetMyPlayer()!, Game.SeatedPlayers.First(player => player.Index != Game.MyIndex));
        (me.PawnPos[0], rival.PawnPos[1]) = (20, 25);
        // The positions were changed in the game's data alone, so the pawns on the board must be
        // brought there first.
        ActionRefreshPawnPos.Create().RunAction();
        stage.Advance(.5);
        // The rival's pawn is given as 1 with no player, so its owner has to be worked out.
        Table.PowerupFtue.Init(new(Powers.HIGH.Id(), PowerUpNudge.POWER_UP_KILL, new() { PlayerPawnId = [0], OpponentPawnId = [1] }, null));
        stage.Advance(1);
        screen.KeepPicture("way-to-capture");
        // From 20 to 25 there are five steps, hence five arrows. Inactive ones are kept in the
        // same parent and don't count.
        Assert.Equal(5, Table.boardComponent.Object.GetComponentInChildren<BoardPathIndicatorGameSceneItemUI>(true)!.Object.Children.Count(arrow => arrow.IsActive));
    }

    [Fact]
    public void What_reassures_a_pawn_on_a_safe_cell_goes_though_the_line_is_opened_anew()
    {
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        var marks = Table.boardComponent.LandingMarks;
        // The count is compared with the one before, as the parent may hold other children.
        var before = marks.Object.Children.Count();
        marks.Reassure(Table.boardComponent.GetBoardCell(9, 0, 0)!);
        stage.Advance(.2);
        // Stops after .2 of a second, while the mark is still showing; its object must be removed
        // all the same.
        ActionController.Instance.StopAllActions(true);
        stage.Advance(.1);
        Assert.Equal(before, marks.Object.Children.Count());
    }

    [Fact]
    public void A_nudged_pawn_calms_down_when_it_moves()
    {
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        var me = Game.MyIndex;
        foreach (var emotion in new[] { PawnNudgeEmotion.SKULL, PawnNudgeEmotion.SCARED, PawnNudgeEmotion.HAPPY })
        {
            Table.PawnNudge.Show(new() { Emotion = emotion, PlayerIndex = me, PawnId = 2 });
            stage.Advance(.3);
            screen.KeepPicture("nudge-" + emotion);
            var bubble = Table.PawnNudge.Object.Children[0];
            Assert.True(bubble.IsActive);
            // A move by another pawn of the same player leaves the bubble alone.
            Table.PawnNudge.OnPawnsMoved([new() { UserIndex = me, PawnId = 1 }], []);
            Assert.True(bubble.IsActive);
            // The first list names pawn 2 of a different player, as me ^ 2 turns 0 into 2. The
            // nudged pawn itself is named in the second list, and that is enough to end the nudge.
            Table.PawnNudge.OnPawnsMoved([new() { UserIndex = me ^ 2, PawnId = 2 }], [new(me, 2)]);
            Assert.False(bubble.IsActive);
        }
    }
}
