using Duzu.Backend.Friends;
using Duzu.Backend.Players;
using Engine;

namespace Duzu.Backend.Tests;

public sealed class LuckyChestTests : RunningBackend
{
    private async Task<(int Code, JSONNode Chest)> Ask((string Pid, string Token) who, string path, string request, params string[] to) =>
        await Post(path, ("pid", who.Pid), ("access_token", who.Token), ("request_id", request), ("toList", JSONNode.Array(to.Select(pid => (JSONNode)pid)).ToString()));

    [Fact]
    public async Task Friends_send_each_other_a_key_a_day_and_three_of_them_open_the_chest_once()
    {
        var (ann, ben, stranger) = (await Guest(), await Guest(), await Guest());
        Change(() => Service<Friendships>().Befriend(ann.Pid, ben.Pid));

        // The first three are from the house; asked again, it's the same chest.
        var before = Service<Purses>().Tell(ben.Pid)!.coins;
        var (_, opened) = await Ask(ben, "/viral/claim", "a");
        var after = Service<Purses>().Tell(ben.Pid)!.coins;
        Assert.Equal("LUCKY", opened["granted"]["chests"][0]["type"].Text);
        Assert.Equal(after - before, opened["granted"]["chests"][0]["rewards"]["rewards"]["coins"].Long);
        Assert.Equal(opened.ToString(), (await Ask(ben, "/viral/claim", "a")).Chest.ToString());
        Assert.Equal((1, after), ((await Ask(ben, "/viral/claim", "b")).Code, Service<Purses>().Tell(ben.Pid)!.coins));

        // One a day, and only to friends.
        for (var i = 0; i < 2; i++) Assert.Equal([ben.Pid], (await Ask(ann, "/viral/create/request", $"{i}", ben.Pid, stranger.Pid, "nobody")).Chest["sentTo"].Texts());
        Assert.Equal([ann.Pid], (await Ask(ben, "/viral/keys", "")).Chest["keys"].Select(key => key["pid"].Text));
        Assert.Equal(3, (await Ask(stranger, "/viral/keys", "")).Chest["keys"].Count);

        // And one comes back.
        await Ask(ben, "/viral/create/request", "back", ann.Pid);
        Assert.Equal(["", "", "", ben.Pid], (await Ask(ann, "/viral/keys", "")).Chest["keys"].Select(key => key["pid"].Text));
    }
}
