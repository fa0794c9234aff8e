/*
 * Feeds recorded server messages to the client's streak controller and checks what it makes of
 * them. Hear plays a message of the router and End the result of a game; Claim then goes through
 * the popups as a player would. Some tests change a message before it is heard, to cover forms
 * that the recording lacks. The order matters, since the controller keeps its state from one
 * message to the next.
 */
using Vantor;

namespace Duzu.Tests;

/// <summary>Streaks as servers tell them.</summary>
public sealed class StreakDocumentTests() : DocumentedLobby("WinStreak")
{
    private static StreakEventController Streaks => StreakEventController.Instance;
    private static StreakEventViewData Event => Streaks.Event;
    /// <summary>
    /// One status for each milestone, in their order, so that a single string shows the whole row.
    /// </summary>
    private static string Rewards => string.Join(' ', Event.milestones.Select((_, i) => Event.GetMilestoneRewardStatus(i)));

    private static JSONNode Said(string file, int message) => Documents.Read($"WinStreak/{file}.json")["from server"].ElementAt(message);
    private static void Hear(int message) => VantorController.Instance.OnRouterMessageReceived(Said("router", message));
    private static void End(int game, bool saysState = true)
    {
        var told = Said("game", game)["MP"]["VTRAR"];
        // Without the State the client has to find out from the points that the run is complete.
        if (!saysState) told["MSC"]["frosttrail"].Remove("State");
        VantorController.Instance.OnActionResultV2(told, isOver: false);
    }

    /// <summary>Opens the event's popup, which claims what is ready.</summary>
    private void Claim(int claimed)
    {
        // What an earlier event has left is offered first. The condition runs again and again, and
        // the null checks let it pass quietly while the popup isn't there yet.
        Await(() =>
        {
            PopupController.Instance.GetPopup(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, true)?.FindDeep("CollectButton")?.GetComponent<Button>()!.Click();
            return !Streaks.Uncollected.Any() && LobbyAction.IsLobbyFree();
        });
        Streaks.Open();
        Await(() => Event.claimed == claimed);
        // The popup is closed again, so that a later Claim can open it anew.
        PopupController.Instance.HidePopup(PopupController.Instance.GetPopup(POPUPS.STREAK_EVENT_POPUP, true));
        play.Advance(1);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Milestones_are_claimed_one_after_the_other_until_the_last(bool isEndSaid)
    {
        Hear(0);
        // The nine points are shown as 4 of 5, counted from the milestone at 5 towards the one at
        // 10.
        Assert.Equal(("frosttrail_4", 9, 3, 4, 5, "COLLECTED NOT_AVAILABLE NOT_AVAILABLE", "autumntrail_3"),
            (Streaks.GetIdWithSeason(), Event.currPoint, Event.currLife, Event.normalizedPoints, Event.nextTargetNormalized, Rewards,
                Streaks.Uncollected.Single()));
        // A bet earns what the highest tier it reaches is worth: 99 is below the first and earns
        // 0, 4999 still earns 1, and 5000 earns 2.
        Assert.Equal((0, 1, 2, 3, 4), (Points(1, 1, 99), Points(1, 1, 4999), Points(1, 1, 5000), Points(1, 3, 500), Points(8, 1, 250)));

        End(0);
        // Eleven points pass the target of 10, so the second reward becomes available and the red
        // dot calls for it.
        Assert.Equal((11, "COLLECTED AVAILABLE NOT_AVAILABLE", true), (Event.currPoint, Rewards, Event.RedDotActive));
        Claim(2);
        Assert.Equal(("COLLECTED COLLECTED NOT_AVAILABLE", true), (Rewards, Streaks.IsStreakEventActive));

        End(3, isEndSaid);
        // All points are made, yet the event stays active while the last reward waits. Only
        // collecting that ends it.
        Assert.Equal((20, "COLLECTED COLLECTED AVAILABLE", true), (Event.currPoint, Rewards, Streaks.IsStreakEventActive));
        Claim(3);
        Assert.False(Streaks.IsStreakEventActive);
        Assert.Empty(Differences);

        static int Points(int rule, int type, long bet) => Streaks.GetStreakPointsForRuleGameAndBet((RuleType)rule, (GameType)type, bet);
    }

    [Fact]
    public void Who_has_claimed_nothing_yet_plays_too()
    {
        var told = Said("router", 0);
        // RE holds what was collected. With it empty, the first milestone is available where the
        // recording has it as collected.
        told["PY"]["FURD"]["MSC"]["RE"] = JSONNode.Object();
        VantorController.Instance.OnRouterMessageReceived(told);
        Assert.Equal((true, "AVAILABLE NOT_AVAILABLE NOT_AVAILABLE"), (Streaks.IsStreakEventActive, Rewards));
    }

    [Fact]
    public void A_milestone_may_bring_nothing()
    {
        var told = Said("router", 0);
        // The second of three milestones loses its reward. It can still be claimed, and two tiles
        // are left to show.
        told["PY"]["FURD"]["MSC"]["EVI"]["frosttrail"]["EC"]["allRewards"].Remove("2");
        VantorController.Instance.OnRouterMessageReceived(told);
        End(0);
        Claim(2);
        Streaks.Open();
        play.Advance(3);
        Assert.Equal(2, stage.Scenes.FindComponents<TileProgressRewardObj>(false).Count(part => part.Object.IsActive));
    }

    [Fact]
    public void A_broken_streak_costs_what_its_next_milestone_says()
    {
        Hear(0);
        Hear(2);
        Assert.Equal((13, 0, FeatureUserState.USER_PAUSED, new RecoveryCostConfig("coins", 4500)),
            (Event.currPoint, Event.currLife, Event.state, Event.GetCurrentRecoveryCostConfig(Event.currPoint)));
        // The answer tells no balance.
        var coins = UserController.GetCurrentUser()!.Coins;
        StreakGsPopup.Show(StreakGameEndPopupContext.OfPaused(Event), _ => { });
        Await(() => play.Find("RecoverButton") is { } button && button.GetComponent<Button>()!.IsInteractable);
        Tap("RecoverButton");
        Tap("PrimaryButton");
        Await(() => UserController.GetCurrentUser()!.Coins == coins - 4500);
    }

    /// <summary>Servers write the rewards that are left as a list, or a single one without a list.</summary>
    [Theory, InlineData("""[{ "coins": 4321 }]"""), InlineData("""{ "coins": 4321 }""")]
    public void What_an_ended_run_has_left_is_offered_also_to_who_had_collected_some_of_it(string left)
    {
        var told = Said("router", 0);
        told["PY"]["FURD"]["MSC"]["RE"]["autumntrail_3"]["RW"] = JSONNode.Parse(left);
        // Says that one reward of this run was collected before. What RW still holds has to be
        // offered all the same.
        told["PY"]["FURD"]["MSC"]["RE"]["autumntrail_3"]["CRI"] = 1;
        VantorController.Instance.OnRouterMessageReceived(told);
        Assert.Equal(["autumntrail_3"], Streaks.Uncollected);
        Await(() => play.Texts.Contains("4,321"));
    }
}
