using Duzu.Backend;
using Duzu.Backend.LuckyCharm;

namespace Duzu.Tests;

public sealed class LuckyCharmTests : OnlineLobby
{
    [Fact]
    public void Charms_are_explained_in_the_first_week_also_to_who_has_used_some()
    {
        Service<Database>().Change(() =>
        {
            var state = Service<PlayerStates>().Read<CharmState>(Player.Pid);
            state.isKnown = true;
            Service<PlayerStates>().Save(state);
        });
        FetchExtended();
        Assert.True(LuckyCharmController.Instance.CanShowFtueTooltip());
        ServerTime.Ahead += TimeSpan.FromDays(8);
        FetchExtended();
        Assert.False(LuckyCharmController.Instance.CanShowFtueTooltip());
    }
}
