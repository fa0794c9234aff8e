using Duzu.Backend.Achievements;

namespace Duzu.Backend.Tests;

public sealed class DaysInRowTests : RunningBackend
{
    /// <summary>It's noon in Greenwich.</summary>
    /// <param name="last">The day of the last visit, counted from today in Greenwich.</param>
    /// <param name="from">How many hours the player's clock was ahead of Greenwich at the last visit.</param>
    /// <param name="to">How many hours it's ahead where the player is now.</param>
    [Theory]
    [InlineData(-1, 0, 0, 5, 0)]
    [InlineData(0, 0, 0, 4, 0)]
    [InlineData(-2, 0, 0, 1, 0)]
    // One in the morning in Auckland.
    [InlineData(0, 13, 13, 5, 1)]
    [InlineData(-1, 13, 13, 1, 1)]
    // Over the date line, and back.
    [InlineData(-1, -10, 13, 5, 1)]
    [InlineData(1, 13, -11, 4, 1)]
    // A clock that is wrong, and one that was.
    [InlineData(0, 0, 9000, 5, 1)]
    [InlineData(30, 0, 0, 1, 0)]
    public async Task Each_day_where_the_player_is_counts_once(int last, int from, int to, int inRow, int day)
    {
        var (pid, token) = await Guest();
        var (states, today) = (Service<PlayerStates>(), ServerTime.Today);
        Change(() =>
        {
            var state = states.Read<AchievementsState>(pid);
            (state.daysInRow, state.lastDay, state.zone) = (4, today + last, from * ServerTime.Hour);
            states.Save(state);
        });
        await Post($"/user/{pid}/get_v2", ("pid", pid), ("access_token", token),
            ("client_time", $"{ServerTime.Now.ToUnixTimeMilliseconds() + to * ServerTime.Hour}"));
        var now = states.Read<AchievementsState>(pid);
        Assert.Equal((inRow, day), (now.daysInRow, now.lastDay - today));
    }
}
