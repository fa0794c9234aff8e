/*
 * Checks the clip that a player can watch after a game to get coins, and buying a lost stake back
 * for cash. Play settles a game through the services without a table, and the requests then go
 * through HTTP. Clip and purchase draw on the same last game, so whichever comes first uses it up.
 */
namespace Duzu.Backend.Tests;

public sealed class GameClipTests : RunningBackend
{
    private string pid_ = "", token_ = "";

    private long Coins => host_.Players.Find(pid_)!.Coins;

    private async Task Begin()
    {
        (pid_, token_) = await Guest();
        // Enough for the largest bets here, which a new player's coins might not cover together.
        Change(() => Service<Purses>().Add(pid_, "test", coins: 10_000));
    }

    private void Play(long bet, long prize, GameType type = GameType.TYPE_1v1)
    {
        var game = $"{Guid.NewGuid()}";
        Service<Bets>().Take(game, [pid_], bet);
        Service<Bets>().Settle(game, [new(pid_, RuleType.CLASSIC, type, prize, 0, prize > 0, 0)]);
        // Settling alone doesn't tell the features of a loss, so this does what the table would
        // do.
        if (prize == 0) Change(() => Service<Features>().Tell(feature => feature.OnStakeLost(pid_, game, game, bet, new())));
    }

    private async Task<bool> Watch(string request) =>
        (await Watch(pid_, token_, "duzu_recover_coins", request)).Code == 0;

    /// <summary>
    /// After a win the clip pays the prize again, 950 for a bet of 500, and after a loss the stake.
    /// Large bets and private tables bring nothing.
    /// </summary>
    [Theory]
    [InlineData(500, 950, GameType.TYPE_1v1, 950)]
    [InlineData(500, 0, GameType.TYPE_1v1, 500)]
    [InlineData(100, 0, GameType.TYPE_1v1, 100)]
    [InlineData(2000, 0, GameType.TYPE_1v1, 0)]
    [InlineData(2000, 3000, GameType.TYPE_1v1, 0)]
    [InlineData(1500, 5000, GameType.TYPE_4p, 0)]
    [InlineData(500, 950, GameType.TYPE_PRIVATE, 0)]
    public async Task A_clip_pays_once_for_a_small_game_among_strangers(long bet, long prize, GameType type, long paid)
    {
        await Begin();
        // Of the game before nothing is left.
        Play(100, 190);
        // The game before would have paid 190, so the rows with 0 also prove that a later game
        // replaces it.
        Play(bet, prize, type);
        var before = Coins;
        Assert.Equal(paid > 0, await Watch("1"));
        // Asked again, as after a lost answer; and then for another one.
        Assert.Equal(paid > 0, await Watch("1"));
        Assert.False(await Watch("2"));
        // Three requests, one payment: the repeated id succeeds without paying again.
        Assert.Equal(before + paid, Coins);
    }

    [Fact]
    public async Task What_was_lost_comes_back_by_a_clip_or_for_cash_but_not_twice()
    {
        await Begin();
        Play(1000, 0);
        var game = Service<PlayerStates>().Read<Backend.RecoverCoins.LostStake>(pid_).tableId;
        async Task<int> Buy(string request) =>
            (await Post("/user/recoverCoin", ("pid", pid_), ("access_token", token_), ("gameId", game), ("coinAmount", "1000"), ("cashAmount", "8"),
                ("request_id", request))).Code;
        Assert.True(await Watch("1"));
        Assert.NotEqual(0, await Buy("2"));
        Play(1000, 0);
        // The new loss has its own table id, which the purchase must name. This time the purchase
        // comes first and the clip is refused.
        game = Service<PlayerStates>().Read<Backend.RecoverCoins.LostStake>(pid_).tableId;
        Assert.Equal(0, await Buy("3"));
        Assert.False(await Watch("4"));
    }
}
