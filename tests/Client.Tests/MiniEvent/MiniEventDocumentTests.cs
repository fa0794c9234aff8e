/*
 * Checks that the mini event's client keeps what documented server answers say, shows their steps
 * and leftovers, and copes with a broken reward. The tests read the one MiniEventController
 * instance, which the documented lobby has already filled. One of them then walks on through
 * collecting, a receipt and a new event, so its steps depend on their order.
 */
namespace Duzu.Tests;

public sealed class MiniEventDocumentTests() : DocumentedLobby("MiniEvent")
{
    private static MiniEventController Events => MiniEventController.Instance;

    /// <summary>
    /// Writes a step as "60: 5 fragments RARE". An item may carry its amount in point or in
    /// quantity, so the larger one counts, and Trim takes off the blank where there is no id.
    /// </summary>
    private static string Tell(MiniEventStep step) =>
        $"{step.Point}: " + string.Join(", ", step.Items.Select(item => $"{Math.Max(item.point, item.quantity)} {item.type} {item.GetId()}".Trim()));

    [Fact]
    public void Nothing_that_servers_say_is_lost()
    {
        static IEnumerable<string> Of<T>(params string[] paths) where T : new() =>
            paths.SelectMany(path => Documents.Calls("MiniEvent", "/user/" + path).Answers).SelectMany(Documents.Lost<T>);
        // Losses whose path begins with duzuBets or newRewards are accepted. Anything else that
        // the types don't take up fails the test by name.
        Assert.All<string>(
        [
            .. Of<MiniEventsWithReceipt>("getMiniEvents", "unlockMiniEvents", "collectMiniEventsMilestoneReward"),
            .. Of<UncollectedRewardWithReceipt>("collectMiniEventsUncollectedReward"),
            .. Of<MiniEventsBoostResponse>("buyMiniEventsBooster"),
        ],
            lost => Assert.Matches("^(duzuBets|newRewards)", lost));
    }

    [Fact]
    public void An_event_is_what_the_server_tells()
    {
        Assert.Equal(
        [
            "20: 800 coins", "60: 5 fragments RARE", "110: 9 cash",
            "180: 1 chest GOLD, 14000 coins, 25 cash, 12 fragments COMMON, 7 fragments RARE, 1 fragments EPIC, 1 albumCardPack snowpack",
        ], Events.Steps.Select(Tell));
        // A progress of 34 is past the step at 20 and short of the one at 60, so 60 is next and
        // nothing can be claimed.
        Assert.Equal((34, 60, false, true, 3),
            (Events.Data.MilestoneProgression, Events.GetMilestoneReward()!.Point, Events.claimableState, Events.IsBoosted, Events.BonusClipsLeft));
        // A range, because the clock runs on between the login and this line.
        Assert.InRange(Events.BoostSecondsLeft, 24 * 60, 25 * 60);
        // What the last event has left waits in the lobby: money, also that for a card pack without an album, and a chest.
        Await(() => play.Texts.Contains("1,150"));
        Tap("CollectButton");
        Await(AllIsAnswered);
        // First the money comes, and with the next call the chest.
        Assert.Equal(2, asked.Count(path => path == "/user/collectMiniEventsUncollectedReward"));
        UserController.Instance.FetchPlayerReceipt(false);
        // The receipt's progress is newer than its event.
        Await(() => Events.Data.MilestoneProgression == 50);
        Assert.False(Events.IsBoosted);
        Log.Watch(Events.GetMiniEvents());
        Await(() => Events.Data.eventId == "89");
        Assert.Empty(Differences);
    }

    [Fact]
    public void A_reward_that_is_none_costs_only_itself()
    {
        // The list holds a null beside a good reward. The null is dropped and the step at 9
        // remains.
        Events.SetMiniEventData(Records.Read<MiniEventsData>("""{ "rewards": [null, { "type": "cash", "quantity": 5, "point": 9 }] }"""));
        Assert.Equal(9, Events.Steps.Single().Point);
    }
}
