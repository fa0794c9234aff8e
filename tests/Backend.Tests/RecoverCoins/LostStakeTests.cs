using Duzu.Backend.Tests.Games;

namespace Duzu.Backend.Tests.RecoverCoins;

public sealed class LostStakeTests
{
    [Theory]
    [InlineData(GameType.TYPE_1v1, 500, true)]
    [InlineData(GameType.TYPE_1v1, 100, false)]
    [InlineData(GameType.TYPE_PRIVATE, 500, false)]
    public void Only_who_has_lost_much_to_strangers_hears_what_can_be_had_back(GameType table, long bet, bool isOffered)
    {
        using var world = new GameWorld();
        var (one, two) = (world.NewPlayer(), world.NewPlayer());
        one.Join(RuleType.CLASSIC, table, bet);
        two.Join(RuleType.CLASSIC, table, bet, table == GameType.TYPE_PRIVATE ? one.Game!.RoomId : "");
        if (table == GameType.TYPE_PRIVATE) one.Say(new GameStartActionPacket(false, 0));
        world.PassUntil(() => one.Game!.IsGameOver && two.Game!.IsGameOver);
        foreach (var client in new[] { one, two })
        {
            var offer = client.Heard.OfType<GameEndPacket>().Single().recoverCoinMeta;
            Assert.Equal(isOffered && client.Game!.GetMyRank() != 1 ? bet : null, offer?.maxAmount);
        }
    }
}
