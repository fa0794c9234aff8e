using Duzu.Backend.Ads;
using Duzu.Backend.Players;
using Engine;

namespace Duzu.Backend.Tests;

public sealed class AdsTests : RunningBackend
{
    [Fact]
    public async Task A_clip_pays_once_and_only_so_many_a_day()
    {
        var (pid, token) = await Guest();
        async Task<(int Code, JSONNode Payload)> Watch(string request)
        {
            var answer = await Post("/ads/reward", ("pid", pid), ("access_token", token), ("placement", "cash_on_ads"), ("request_id", request));
            return (answer.Code, answer.Payload);
        }

        var before = host_.Players.Find(pid)!.Cash;
        for (var i = 1; i <= 5; i++)
        {
            Assert.Equal(i, (await Watch($"{i}")).Payload["shown"].Int);
            // Asked again, as after a lost answer.
            Assert.Equal(i, (await Watch($"{i}")).Payload["shown"].Int);
        }
        Assert.NotEqual(0, (await Watch("6")).Code);
        Assert.Equal(before + 10, host_.Players.Find(pid)!.Cash);

        // A new day.
        Change(() =>
        {
            var state = Service<PlayerStates>().Read<AdsState>(pid);
            state.day--;
            Service<PlayerStates>().Save(state);
        });
        Assert.Equal(1, (await Watch("7")).Payload["shown"].Int);
    }
}
