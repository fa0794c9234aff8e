/*
 * Follows gifts at one table of four, from before the game begins until a player comes back, and
 * checks who pays, how much and what the others see. The steps build on each other: each expected
 * purse is what the step before has left.
 */
namespace Duzu.Backend.Tests;

public sealed class GiftTests
{
    [Fact]
    public void A_gift_is_paid_once_and_only_by_whoever_can()
    {
        using var world = new GameWorld();
        var clients = Enumerable.Range(0, 4).Select(_ => world.NewPlayer(200)).ToArray();
        foreach (var client in clients) client.Join(RuleType.CLASSIC, GameType.TYPE_4p, 100);
        var (giver, receiver) = (clients[0], clients[1]);
        void Give(string gift, string to, bool toAll = false) => giver.Say(new SendGiftActionPacket(gift, toAll, to));
        // Looks through the eyes of a third player, and shows each gift with the giver's coins
        // after it.
        string[] Seen() => [.. clients[2].Heard.OfType<RoomPlayerGiftPacket>().Select(gift => $"{gift.GiftId} {gift.CashInHand}")];

        Give("1", receiver.Pid);
        Assert.Empty(Seen());
        world.PassUntil(() => clients.All(client => client.Game!.IsActive()));
        // 200 coins less the bet of 100.
        Assert.Equal(100, world.CoinsOf(giver));
        Assert.Equal((8, 20, "coin"), (giver.Game!.GiftPriceList.Count, giver.Game.GiftPriceList[0].Cost, giver.Game.GiftPriceList[0].CostType));

        // Another list is for tables that open from now on.
        using var shipped = new StreamReader(typeof(ContentFiles).Assembly.GetManifestResourceStream("games.json")!);
        world.SetContent("games", shipped.ReadToEnd().Replace("\"amount\": 20", "\"amount\": 25"));

        // Nothing for oneself, for strangers or at another price; of a double tap only the first.
        foreach (var (gift, to) in new[]
        {
            ("1", giver.Pid), ("1", "stranger"), ("99", receiver.Pid), ("4", receiver.Pid), ("1", receiver.Pid), ("1", receiver.Pid),
        })
            Give(gift, to);
        Assert.Equal(["1 80"], Seen());
        Assert.Equal(80, world.CoinsOf(giver));
        Assert.Equal(300, world.CoinsOf(clients[1..]));

        // Lets at least 600 milliseconds pass, so that the next gift isn't taken for a double tap.
        void Wait() { var later = world.Time.MillisecondsNow + 600; world.PassUntil(() => world.Time.MillisecondsNow >= later); }
        Wait();
        Give("6", "", toAll: true);
        Assert.Equal(80, world.CoinsOf(giver));
        // One gift for each of three others costs 3 * 20 = 60 and leaves 20 of 80; the table sees
        // a single packet.
        Give("1", "", toAll: true);
        Assert.Equal(["1 80", "1 20"], Seen());
        Assert.Equal(20, world.CoinsOf(giver));

        // Who comes back sees what everybody was given.
        world.Cut(receiver);
        var back = world.Connect(receiver.Pid);
        back.ComeBack(receiver.Game!);
        Assert.Equal("1", back.Game!.GetPlayerById(clients[3].Pid)!.LastRecievedGift);
    }
}
