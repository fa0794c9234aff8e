/*
 * Sends keys between two friends and spends them on the lucky chest, through requests like those
 * of a client. Keys are read from the inbox, claims go out with a request id, and purse balances
 * before and after show what was really paid. The steps build on each other, as a successful claim
 * leaves fewer keys for the next.
 */
using Duzu.Backend.Chests;

namespace Duzu.Backend.Tests;

public sealed class LuckyChestTests : RunningBackend
{
    private async Task<JSONNode> Ask((string Pid, string Token) who, string path, string request, params (string, string)[] fields) =>
        (await Post(path, [("pid", who.Pid), ("access_token", who.Token), ("request_id", request), .. fields])).Item2;

    /// <summary>
    /// An inbox entry is split at '|', and its second part is the key that a claim names.
    /// </summary>
    private async Task<string[]> Keys((string Pid, string Token) who) =>
        [.. (await Ask(who, "/receipt/get", ""))["inbox_virals"].Texts().Select(key => key.Split('|')[1])];

    private Task<JSONNode> Use((string Pid, string Token) who, string request, params string[] keys) =>
        Ask(who, "/viral/claim", request, ("vid", string.Join(',', keys)), ("card_offset", string.Join(',', Enumerable.Range(1, keys.Length))), ("value", "1"));

    [Fact]
    public async Task Three_keys_open_the_chest_and_nobody_uses_one_that_isnt_theirs_or_twice()
    {
        var (ann, ben) = (await Guest(), await Guest());
        Change(() => Service<Friendships>().Befriend(ann.Pid, ben.Pid));
        // One a day, and only to friends.
        for (var i = 0; i < 2; i++) await Ask(ann, "/viral/create/request", $"send{i}", ("toList", $"pid_{ben.Pid},pid_nobody"));
        var (mine, theirs) = (await Keys(ben), await Keys(ann));
        // Ann's two sends on one day have brought Ben one key more than she has.
        Assert.Equal((4, 3), (mine.Length, theirs.Length));

        Assert.False((await Use(ben, "a", theirs[0], "4_x", "")).Has("vid"));
        // The same key named twice is used once, and pays nothing yet.
        var first = await Use(ben, "b", mine[0], mine[0]);
        Assert.Equal((mine[0], 1, 0), (first["vid"].Text, first["keysUsed"].Int, first["chipsToGrant"].Int));

        var before = Service<Purses>().BalancesOf(ben.Pid)!;
        var opened = await Use(ben, "c", mine[1], mine[2], mine[3]);
        var after = Service<Purses>().BalancesOf(ben.Pid)!;
        Assert.Equal((after.coins - before.coins, after.cash - before.cash), (opened["chipsToGrant"].Long, opened["gemsToGrant"].Long));
        Assert.InRange(opened["chipsToGrant"].Long, 800, 2500);
        // The same request id gets the same answer, and the purse stays as it was. With mine[0]
        // used before, mine[1] and mine[2] make three, so mine[3] is left over.
        Assert.Equal(opened.ToString(), (await Use(ben, "c", mine[1], mine[2], mine[3])).ToString());
        Assert.Equal((after.coins, mine[3]), (Service<Purses>().BalancesOf(ben.Pid)!.coins, Assert.Single(await Keys(ben))));
        // Three times a day.
        Change(() =>
        {
            var state = Service<PlayerStates>().Read<LuckyState>(ben.Pid);
            state.opened = 3;
            Service<PlayerStates>().Save(state);
        });
        Assert.False((await Use(ben, "d", mine[3])).Has("vid"));
    }
}
