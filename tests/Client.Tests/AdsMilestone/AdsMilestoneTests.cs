/*
 * Checks the ladder of clips, where each watched clip brings the next reward and the last one a
 * chest. The first class plays it against a running backend: Open sets the steps and goes to the
 * ladder, Watch takes one step, and Await bridges the time until the server's answer has reached
 * the client. The second class feeds recorded documents to the same controller and checks that
 * their fields are kept and that pushes move the ladder on.
 */
namespace Duzu.Tests;

public sealed class AdsMilestoneTests : OnlineLobby
{
    private static AdsMilestoneController Ladder => AdsMilestoneController.Instance;

    /// <summary>Presses the button as soon as it can be pressed: not while the server is asked.</summary>
    private void Press()
    {
        Await(() => play.Find<Button>("watchAdButton").IsInteractable);
        Tap("watchAdButton");
    }

    /// <summary>
    /// Goes through one clip: the ad's popup stays open for six seconds before its button is
    /// pressed, since an ad closed too early brings nothing. The caller still has to wait for the
    /// step to be counted.
    /// </summary>
    private void Watch()
    {
        Press();
        stage.Advance(6);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.FindDeep("CollectButton")!);
    }

    /// <summary>
    /// Takes the steps as the inside of a JSON array. They have to be separated by exactly "}, {",
    /// and that text may not occur within a step, because the expected count comes from splitting
    /// there: two steps give two pieces.
    /// </summary>
    private void Open(string steps)
    {
        SetContent("adsMilestone", $$"""{ "hours": 24, "free": { "coins": 5 }, "steps": [{{steps}}], "golden": [] }""");
        // The new configuration is asked for after the player has become eligible, and the ladder
        // is opened after it has arrived; otherwise the taps could meet an older ladder.
        Await(() => Ladder.isEligibleForFeature);
        Log.Watch(Ladder.checkAndUpdateConfig());
        Await(() => Ladder.Count == steps.Split("}, {").Length);
        Tap("reward_hub");
        Tap("clip_ladder");
        stage.Advance(1);
    }

    [Fact]
    public void Who_has_not_opened_the_chest_by_midnight_gets_it_once_without_asking()
    {
        const string Last = """{ "coins": 700 }""";
        Open(Last);
        Watch();
        Await(() => Ladder.HasChest);
        // A day ahead ends the ladder's 24 hours while the chest is still closed.
        Backend.ServerTime.Ahead = TimeSpan.FromDays(1);
        // The ladder's time is over.
        Log.Watch(Ladder.checkAndUpdateConfig());
        stage.Advance(1);
        // The lobby tells of it once it's free.
        PopupController.Instance.HideAllActivePopups();
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        CollectGrant();
        // The player starts with 5000 coins, and the chest adds the 700 of the single step. The 5
        // free coins were not collected and so are missing from the sum.
        Await(() => Player.Coins == 5700 && Ladder is { HasChest: false, Watched: 0 });
        RestartBackend();
        BeginAnew();
        // Counted in the ledger after the server and the client have both begun anew, so a second
        // grant at either start would show as a second row.
        Assert.Equal(1, backend.Database.Query("SELECT count(*) FROM ledger WHERE reason = 'clip ladder'", row => row.GetInt32(0))[0]);
    }

    [Fact]
    public void A_step_whose_news_is_lost_is_asked_for()
    {
        Open("""{ "coins": 10 }, { "cash": 2 }""");
        // Without the router the push about the watched clip does not arrive, so the step can be
        // counted just by asking the server.
        RouterController.Instance.Reset();
        Watch();
        Await(() => Ladder.Watched == 1);
    }

    [Fact]
    public void Each_clip_brings_the_next_reward_and_the_last_one_a_chest()
    {
        Open("""{ "coins": 10 }, { "cash": 2 }, { "chests": { "reward": { "BRONZE": { "count": 1 } } } }""");
        Tap("freeRewardButton");
        Await(() => Player.Coins == 5005 && !Ladder.HasFreeReward);
        Watch();
        // 5000 coins at the start, 5 from the free reward and 10 from the first step make 5015;
        // the second step then lifts the cash from 50 to 52.
        Await(() => (Player.Coins, Ladder.Watched) == (5015, 1));
        stage.Advance(2);
        Watch();
        Await(() => (Player.Cash, Ladder.Watched) == (52, 2));
        stage.Advance(2);
        Watch();
        // Has to be checked before the wait: the button keeps its clip icon until the client knows
        // of the chest.
        Assert.True(play.Find<Button>("watchAdButton").Icon!.Object.IsActive);
        Await(() => Ladder.HasChest);
        stage.Advance(2);
        // To open it takes no clip.
        Assert.False(play.Find<Button>("watchAdButton").Icon!.Object.IsActive);
        Press();
        Await(() => !Ladder.HasChest && !Ladder.AdsAvailable());
    }
}

public sealed class AdsMilestoneDocumentTests() : DocumentedLobby("AdsMilestone")
{
    private static AdsMilestoneController Ladder => AdsMilestoneController.Instance;

    [Fact]
    public void Nothing_that_servers_say_is_lost()
    {
        Assert.Empty(Documents.Lost<AdsMilestoneLogin>(Documents.Read("AdsMilestone/extended.json")));
        Assert.Empty(Documents.Calls("AdsMilestone", "/user/adsMilestone/getConfig").Answers.SelectMany(Documents.Lost<AdsMilestoneConfig>));
        // Nothing but param9 may be lost from a push. A push that loses nothing passes as well.
        Assert.All(Documents.Read("AdsMilestone/push.json").Entries.SelectMany(push => Documents.Lost<AdsMilestoneNews>(push.Value)),
            lost => Assert.Equal("param9", lost));
    }

    [Fact]
    public void Whose_steps_nobody_tells_stands_at_its_foot()
    {
        Await(() => Ladder.isEligibleForFeature);
        var config = Ladder.Config;
        // Clears the steps already climbed, so that the 0 comes from a login that brings a
        // configuration and no word about progress.
        Ladder.Reset();
        Ladder.OnLogin(new() { adsMilestoneConfig = config });
        Assert.Equal((6, 0), (Ladder.Count, Ladder.Watched));
    }

    [Fact]
    public void A_ladder_is_climbed_as_servers_tell_it()
    {
        Await(() => Ladder.isEligibleForFeature);
        Assert.Equal((6, 2, true), (Ladder.Count, Ladder.Watched, AdsMilestoneController.isChildExpOn));
        Ladder.onAdsMilestoneButtonClicked();
        stage.Advance(1);
        // Whoever has begun sees the next clip at once; closed before its end it brings nothing.
        PopupController.Instance.HidePopup(POPUPS.HOUSE_AD_POPUP);
        stage.Advance(1);
        Assert.Equal(2, Ladder.Watched);
        play.Tap("freeRewardButton");
        Await(() => !Ladder.HasFreeReward);
        // Hands a recorded push to the client as one that has arrived but was not clicked, with
        // its values as plain text.
        void Hear(string push) => PushNotifController.Instance.HandleNotif(
            Documents.Read("AdsMilestone/push.json")[push].Entries.ToDictionary(entry => entry.Key, entry => entry.Value.Text), clicked: false);
        Hear("three more at once, up to the chest");
        Await(() => Ladder.HasChest);
        Hear("a new period with another configuration");
        Await(() => (Ladder.Count, Ladder.Watched) == (5, 1));
        // Joined into one text, so that a failure shows what the differences are.
        Assert.Equal("", string.Join("; ", Differences));
    }
}
