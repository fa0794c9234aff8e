/*
 * Checks that a game at a table advances the quest tasks whose conditions it meets. The test lays
 * down its own quest, begins it for one of two players and lets them play to the end. It then
 * compares the saved counts with the player's statistics and with the notifications sent during
 * the game.
 */
namespace Duzu.Backend.Tests;

public sealed class TableQuestTests
{
    [Fact]
    public void A_game_fills_the_tasks_that_it_fits_and_players_hear_of_every_step()
    {
        using var world = new GameWorld(7);
        // A count of 1000 is out of reach in one game, so no task is completed and the counts stay
        // plain totals.
        string Task(QuestDeed deed, string more = "") => $$"""{ "deed": "{{deed}}", "count": 1000, "reward": { "coins": 1 }{{more}} }""";
        world.SetContent("questHunt", $$"""
            { "name": "n", "story": "s", "theme": "", "milestones": [{ "reward": { "coins": 1 }, "passReward": { "coins": 1 },
              "tasks": [{{string.Join(",", Task(QuestDeed.Play), Task(QuestDeed.Win), Task(QuestDeed.Home), Task(QuestDeed.Capture),
                Task(QuestDeed.Play, ", \"bet\": 5000"), Task(QuestDeed.Home, ", \"rule\": \"RUSH\""), Task(QuestDeed.Play, ", \"type\": \"TYPE_PRIVATE\""))}}] }] }
            """);
        world.SetContent("quests",
            """{ "begins": "2020-01-01T00:00:00Z", "days": 10000, "hours": 240000, "hoursBetween": 0, "unlockLevel": 0, "skips": { "tasks": 1, "cash": [1], "milestone": 1 },"""
                + """ "clip": { "minutes": 1, "pauseMinutes": 1 }, "passPrice": 1, "order": ["questHunt"] }""");
        var clients = new[] { world.NewPlayer(), world.NewPlayer() };
        // Only the first player begins the quest; the second shows that others aren't told of it.
        world.Change(() => world.Quests.Begin(clients[0].Pid));
        foreach (var client in clients) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        world.PassUntil(() => clients.All(client => client.Heard.OfType<GameEndPacket>().Any()));

        var player = world.Players.Find(clients[0].Pid)!;
        var told = new QuestPart();
        world.Change(() => told = world.Quests.QuestFor(player.Pid));
        var counts = told.eventData!["1"][1].Values.Select(count => count.Int).ToArray();
        // The order is that of the tasks above. The last three stay at 0 because the bet is 100
        // and not 5000, the rule isn't RUSH and the table isn't private.
        Assert.Equal([1, player.GamesWon, player.Captures, 0, 0, 0], [counts[0], counts[1], counts[3], .. counts[4..]]);
        // At least one is needed, or the comparison below would hold for two empty lists.
        Assert.InRange(counts[2], 1, 4);
        // What is told at the table is how far the task has come.
        Assert.Equal(Enumerable.Range(1, counts[2]),
            clients[0].Heard.OfType<QuestNotificationPacket>().Where(news => news.TaskId == "113").Select(news => news.TaskProgress));
        Assert.DoesNotContain(clients[1].Heard, packet => packet is QuestNotificationPacket);
    }
}
