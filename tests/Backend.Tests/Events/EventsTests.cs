/*
 * Checks three extras around the events through the client's routes: the chest of the event hub,
 * the things found in the lobby, and the factor by which a bet raises event points. Post is used
 * where an answer's content matters, Envelope where the return code shows a refusal.
 */
using Duzu.Backend.Events;

namespace Duzu.Backend.Tests;

public sealed class EventsTests : RunningBackend
{
    [Fact]
    public async Task The_chest_is_for_who_has_played_and_opens_once_also_when_the_answer_is_lost()
    {
        var (pid, token) = await Guest();
        (string, string)[] form = [("pid", pid), ("access_token", token), ("request_id", "a")];
        Assert.NotEqual(0, (await Envelope("/user/eventHubChest", form))["returnCode"].Int);
        Change(() => host_.Database.Execute("UPDATE players SET played = 3"));
        // A new id, so that the refusal of "a" can't be what is answered. Sent twice, "b" must
        // give the same nextClaimAt, as for a client that missed the first answer.
        form[2] = ("request_id", "b");
        var first = await Post("/user/eventHubChest", form);
        Assert.Equal(first.Payload["nextClaimAt"].Long, (await Post("/user/eventHubChest", form)).Payload["nextClaimAt"].Long);
        // Another id is a new claim, and the chest is already open.
        form[2] = ("request_id", "c");
        Assert.NotEqual(first.Code, (await Envelope("/user/eventHubChest", form))["returnCode"].Int);
    }

    [Fact]
    public async Task In_the_lobby_so_many_things_are_found_a_day_and_the_client_hears_of_them_once()
    {
        var (pid, token) = await Guest();
        async Task<JSONNode> Login(string version) =>
            (await Post("/user/getUserExtendedInfo", ("pid", pid), ("access_token", token), ("interTheme_version", version))).Payload["interactable"];
        var told = await Login("0");
        var steps = told["config"]["data"].Count;
        Assert.Equal((3, "0"), (steps, told["counter"].Text));
        // Each of the three finds must bring coins or cash; the fourth, after the loop, is
        // refused.
        for (var i = 0; i < steps; i++)
        {
            var found = (await Post("/user/interactableItems", ("pid", pid), ("access_token", token))).Payload;
            Assert.True(found["status"]["coins"].Long + found["status"]["cash"].Long > 0);
        }
        Assert.NotEqual(0, (await Envelope("/user/interactableItems", ("pid", pid), ("access_token", token)))["returnCode"].Int);
        // With the version it already has, the client gets no config again, only the counter, now
        // at 3.
        told = await Login(told["config"]["version"].Text);
        Assert.Equal((false, "3"), (told.Has("config"), told["counter"].Text));
    }

    [Theory]
    [InlineData(GameType.TYPE_1v1, 1.5)]
    [InlineData(GameType.TYPE_PRIVATE, 1)]
    public async Task A_higher_bet_brings_more_for_events_but_not_among_friends(GameType type, double factor)
    {
        Assert.Equal(factor, Service<BetFactors>().Of("rankingPoints", new PlayedAt(RuleType.CLASSIC, type, 1000)));
        var (pid, token) = await Guest();
        var told = (await Post("/user/getUserExtendedInfo", ("pid", pid), ("access_token", token))).Payload["eventsMultiplierConfig"];
        // The client is told of a game type only if its factor is above 1, so the private game has
        // no entry under the rule.
        Assert.Equal(factor > 1, told["config"][$"{(int)RuleType.CLASSIC}"].Has($"{(int)type}"));
    }
}
