using Engine;

namespace Duzu.Tests.User;

public sealed class PlayerOnScreenTests : LobbyWorld
{
    /// <summary>The lobby opens with what the device remembers; the server's answer comes a moment later.</summary>
    [Fact]
    public void The_servers_record_replaces_the_remembered_one()
    {
        // Work begun before the first step of a test may be waited for in vain.
        stage.Step(0);
        Assert.Equal(("Marmalade", "700"), (play.Text("PlayerName"), play.Text("CoinsValue")));
        UserController.Instance.ParseUserGetResponse(new() { user = new() { pid = "me", sn_avatar_name = "Quince", chips_free = 900, gems = 4, xp = 60 } });
        play.Advance(2);
        Assert.Equal(("Quince", "900", "4", "3"), (play.Text("PlayerName"), play.Text("CoinsValue"), play.Text("CashValue"), play.Text("LevelText")));
        // What an answer doesn't say hasn't changed, unless it is about somebody else.
        UserController.Instance.ParseUserGetResponse(new() { user = new() { pid = "me", gems = 5 } });
        play.Advance(2);
        Assert.Equal(("Quince", "900", "5", "3"), (play.Text("PlayerName"), play.Text("CoinsValue"), play.Text("CashValue"), play.Text("LevelText")));
        UserController.Instance.ParseUserGetResponse(new() { user = new() { pid = "you" } });
        Assert.Equal((0, 0), (UserController.Instance.User!.Coins, UserController.Instance.User.Xp));
    }

    [Fact]
    public void A_daily_bonus_that_waited_for_another_popup_comes_with_the_next_visit()
    {
        stage.Step(0);
        user.MaxPopUpPerLobbyVisit = 2;
        Tap("Settings");
        DailyBonusController.Instance.OnUserGetResponse(new() { bMeta = new() { coins = 200 } }, true);
        play.Advance(2);
        Assert.False(IsShown(POPUPS.DAILY_BONUS_POPUP));
        EnterLobby();
        play.Advance(3);
        Assert.Equal("You've got 200 coins", play.Text("RewardText"));
    }

    [Fact]
    public void Progress_reaches_the_task_that_it_belongs_to()
    {
        var (tasks, changed) = (DailyChallengeController.Instance, 0);
        tasks.OnDailyChallengeResponse(DailyChallengeData.DeserializeNewEntries(JSONNode.Parse(
            """{ "tasks": [{ "taskID": 5, "taskProgress": [1, 5] }, { "taskID": 6, "taskProgress": [0, 2] }], "milestone": { "milestoneProgress": [0, 3] } }""")));
        tasks.Changed += () => changed++;
        var game = new TaskProgressNotificationPacket { dailyChallengeProgress = new() { [5] = 9, [6] = 0, [7] = 1 } };
        TaskProgressionController.Instance.ProcessInGameProgress(game);
        TaskProgressionController.Instance.ProcessInGameProgress(game);
        Assert.Equal((1, true), (changed, tasks.HasCollectableReward()));

        var progress = Records.Read<TaskProgress>("""{ "dailyChallenge": [{ "bucketId": 0, "taskId": 6, "progress": [2, 2] }, { "bucketId": 1, "taskId": 6, "progress": [2, 2] }], "miniEvents": {}, "tokkaraPass": { "luckyDropMilestone": 3 } }""");
        TaskProgressionController.Instance.ProcessTaskProgress(progress);
        Assert.Equal([5, 5, 2, 2], tasks.DailyChallengeData.tasks.SelectMany(task => task.taskProgress));
        Assert.Equal((-1, -1), (progress.miniEvents!.milestone, progress.tokkaraPass!.milestone));
    }

    [Theory]
    [InlineData("", 10_000, 7)]
    [InlineData("", 5000, 2)]
    [InlineData("min(9,%bet%)", 5000, 9)]
    [InlineData("-62", 10_000, 7)]
    [InlineData("nonsense(", 10_000, 7)]
    public void A_jackpot_always_knows_what_it_pays(string formula, long bet, long cash)
    {
        DiceJackpotController.Instance.jackpotCashBetFormula = formula;
        Assert.Equal(cash, DiceJackpotController.Instance.CalculateCashBet(bet));
    }

    /// <summary>A start that is refused without a word looks broken.</summary>
    [Fact]
    public void Who_had_coins_seized_is_told_and_plays_on()
    {
        stage.Step(0);
        UserController.Instance.User!.JailingData = new() { coinsSeized = 1200 };
        GameController.Instance.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, default);
        play.Advance(2);
        Assert.Contains("1,200", play.Text("InfoText"));
        play.Tap("CloseBtn");
        Assert.True(UserController.Instance.IsGameBlocked());
        play.Advance(10);
        play.Tap("CloseBtn");
        play.Advance(1);
        Assert.False(UserController.Instance.IsGameBlocked() || PopupController.Instance.IsActive(POPUPS.JAILING_POPUP));
    }

    [Fact]
    public void Who_is_blocked_opens_no_private_table()
    {
        stage.Step(0);
        UserController.Instance.User!.JailingData = new() { isBlocked = true };
        GameController.Instance.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_1v1, 100, default);
        Assert.False(GameController.Instance.IsJoiningRoom());
        play.Advance(2);
        Assert.True(PopupController.Instance.IsActive(POPUPS.JAILING_POPUP));
    }
}
