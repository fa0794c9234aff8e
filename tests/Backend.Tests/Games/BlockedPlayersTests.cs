/*
 * Checks what a block means around a table: the two aren't seated together, nothing passes between
 * them if they already sit there, and they get no rematch. Each test has a GameWorld of its own
 * with simulated time and sets the block straight on the server's friends. The other players at
 * the table show that they are not affected.
 */
namespace Duzu.Backend.Tests;

public sealed class BlockedPlayersTests
{
    private static void Block(GameWorld world, ScriptedClient who, ScriptedClient whom) => world.Change(() => world.Server.Friends.Block(who.Pid, whom.Pid));

    /// <summary>
    /// Runs with the block set from either side, because it has to keep both apart whoever made it.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void They_find_tables_but_never_the_same(bool blocked)
    {
        using var world = new GameWorld();
        var (ada, ben, cleo, dora) = (world.NewPlayer(), world.NewPlayer(), world.NewPlayer(), world.NewPlayer());
        if (blocked) Block(world, ada, ben);
        else Block(world, ben, ada);
        // The order matters: ben can't join ada and opens a second table. Cleo then gets the place
        // beside ada, who has waited longest, and dora the one beside ben.
        foreach (var client in new[] { ada, ben, cleo, dora }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        // Nobody else waits longer for it.
        Assert.Equal((cleo.Game!.RoomId, dora.Game!.RoomId), (ada.Game!.RoomId, ben.Game!.RoomId));
        Assert.NotEqual(ada.Game.RoomId, ben.Game.RoomId);

        var (host, friend, guest) = (world.NewPlayer(), world.NewPlayer(), world.NewPlayer());
        host.OpenPrivateTable(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100);
        var (code, room) = (host.Game!.PrivateRoomKey, host.Game.RoomId);
        friend.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, room);
        // The block is between two guests, not with the host, and is enough to close the table to
        // the newcomer.
        Block(world, friend, guest);
        Assert.Null(world.Server.FindPrivateTable(code, guest.Pid));
        guest.Join(RuleType.CLASSIC, GameType.TYPE_PRIVATE, 100, room);
        Assert.Null(guest.Game);
        // The same code still works for the friend, so the table is hidden from one player and not
        // gone.
        Assert.NotNull(world.Server.FindPrivateTable(code, friend.Pid));
    }

    [Fact]
    public void At_the_table_where_it_happens_nothing_more_passes_between_them()
    {
        using var world = new GameWorld();
        var clients = Enumerable.Range(0, 4).Select(_ => world.NewPlayer()).ToArray();
        foreach (var client in clients) client.Join(RuleType.CLASSIC, GameType.TYPE_4p, 100);
        var (ada, ben, cleo) = (clients[0], clients[1], clients[2]);
        // Blocks only once the game runs for all four, when seating can no longer keep the two
        // apart.
        world.PassUntil(() => clients.All(client => client.Game!.IsActive()));
        Block(world, ada, ben);

        static int Count<T>(ScriptedClient client) where T : InGamePacket => client.Heard.OfType<T>().Count();
        ben.Say(new SocialMessagePacket("hello", false, ben.Pid, ""));
        // Ada hears nothing of the greeting while cleo does, so the line itself was sent.
        Assert.Equal((0, 1), (Count<SocialInPacket>(ada), Count<SocialInPacket>(cleo)));
        ben.Say(new SendGiftActionPacket("1", false, ada.Pid));
        // Ben sees his own gift as if it had been given, but cleo doesn't. His 4900 coins are what
        // the round below is measured against.
        Assert.Equal((4900, 1, 0), (world.CoinsOf(ben), Count<RoomPlayerGiftPacket>(ben), Count<RoomPlayerGiftPacket>(cleo)));
        var later = world.Time.MillisecondsNow + 600;
        world.PassUntil(() => world.Time.MillisecondsNow >= later);
        // A round for everybody is paid for those who get it.
        ben.Say(new SendGiftActionPacket("1", true, ""));
        // The round costs 40 coins, 4900 - 4860, with ada left out of it.
        Assert.Equal(4860, world.CoinsOf(ben));
        Assert.Equal((0, 1), (Count<RoomPlayerGiftPacket>(ada), Count<RoomPlayerGiftPacket>(cleo)));
    }

    /// <param name="atTheResult">Whether the game is over by then, and another one was offered.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void They_play_no_other_game_together(bool atTheResult)
    {
        using var world = new GameWorld();
        var (ada, ben) = (world.NewPlayer(), world.NewPlayer());
        foreach (var client in new[] { ada, ben }) client.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        if (!atTheResult) Block(world, ben, ada);
        world.PassUntil(() => ada.Game!.IsGameOver && ben.Game!.IsGameOver);
        // A block made during the game already keeps the rematch from being offered; one made at
        // the result comes too late for that.
        Assert.Equal(atTheResult, ada.Last<GameEndPacket>().IsRematchAvailable);
        if (atTheResult) Block(world, ben, ada);
        ada.Say(new RematchRequestPacket(ada.Game!.RoomId, 0));
        // The request itself is refused in both cases, so the check can't rest on the offer alone.
        // Ben isn't told that ada asked.
        Assert.Equal(ForceKickFlows.REMATCH_NOT_AVAILABLE, ada.Last<ForceKickPacket>().flowId);
        Assert.Empty(ben.Heard.OfType<RematchRequestAckPacket>());
    }
}
