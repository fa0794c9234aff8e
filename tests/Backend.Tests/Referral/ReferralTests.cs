using Duzu.Backend.Friends;
using Duzu.Backend.Players;
using Engine;

namespace Duzu.Backend.Tests.Referral;

public sealed class ReferralTests : RunningBackend
{
    private async Task Enter((string Pid, string Token) who, string host)
    {
        var code = host_.Database.Change(() => Service<PlayerCodes>().Of(host));
        await Post("/user/friends/sendRequest", ("pid", who.Pid), ("access_token", who.Token), ("toPid", host), ("code", code));
    }

    /// <summary>The coins that wait in the letters about it.</summary>
    private async Task<string> Gifts((string Pid, string Token) who) => string.Join(' ',
        (await Post("/inbox/list", ("pid", who.Pid), ("access_token", who.Token))).Payload["letters"].Where(letter => letter["title"].Text.StartsWith("REFERRAL")).Select(letter => letter["gift"]["coins"].Text));

    private void Play(string pid, int games)
    {
        for (var i = 0; i < games; i++)
        {
            Service<Bets>().Take($"room {i}", [pid], 10);
            Service<Bets>().Settle($"room {i}", [new(pid, RuleType.CLASSIC, GameType.TYPE_1v1, 0, 0, false, 0)]);
        }
    }

    [Fact]
    public async Task Who_brings_a_newcomer_is_thanked_once_when_they_have_played()
    {
        var (host, other, newcomer) = (await Guest(), await Guest(), await Guest());
        Change(() => host_.Database.Execute("UPDATE players SET created = created - CASE pid WHEN $host THEN 2000 WHEN $other THEN 1000 ELSE 0 END", ("$host", host.Pid), ("$other", other.Pid)));
        async Task<bool> CanEnter((string Pid, string Token) who) => (await Post($"/user/{who.Pid}/get_v2", ("access_token", who.Token))).Payload["user"]["referral"]["canEnter"].Bool;
        Assert.True(await CanEnter(newcomer));
        await Enter(newcomer, host.Pid);
        Assert.False(await CanEnter(newcomer));
        await Enter(newcomer, other.Pid);
        // The older account can't have been brought by the younger.
        await Enter(host, newcomer.Pid);
        Assert.Equal(("500", "", ""), (await Gifts(newcomer), await Gifts(host), await Gifts(other)));
        Play(newcomer.Pid, 2);
        Assert.Equal("", await Gifts(host));
        Play(newcomer.Pid, 5);
        Assert.Equal(("1000", ""), (await Gifts(host), await Gifts(other)));
    }

    [Fact]
    public async Task Who_has_been_here_for_long_is_no_newcomer()
    {
        var (host, old) = (await Guest(), await Guest());
        Change(() => host_.Database.Execute("UPDATE players SET created = created - CASE pid WHEN $host THEN 9 ELSE 8 END * 86400000", ("$host", host.Pid)));
        await Enter(old, host.Pid);
        Assert.Equal("", await Gifts(old));
    }
}
