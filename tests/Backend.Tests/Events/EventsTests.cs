using Duzu.Backend.Events;

namespace Duzu.Backend.Tests.Events;

public sealed class EventsTests : RunningBackend
{
    private static readonly PlannedEvent weekly_ = new("cup", "", "", "", "", 0, new(2026, 1, 2, 16, 0, 0, TimeSpan.Zero), Hours: 54, AnnouncedHours: 24, EveryDays: 7);

    [Theory]
    [InlineData("2025-12-01T00:00Z", "2026-01-02T16:00Z")]
    [InlineData("2026-01-04T21:59Z", "2026-01-02T16:00Z")]
    [InlineData("2026-01-04T22:00Z", "2026-01-09T16:00Z")]
    [InlineData("2026-12-23T12:00Z", "2026-12-25T16:00Z")]
    public void An_event_comes_again_after_it_has_ended(string now, string start) => Assert.Equal(DateTimeOffset.Parse(start), weekly_.Next(DateTimeOffset.Parse(now))!.Value.Start);

    [Fact]
    public void What_comes_once_is_over_for_ever() => Assert.Null((weekly_ with { EveryDays = 0 }).Next(DateTimeOffset.Parse("2026-01-05T00:00Z")));

    [Fact]
    public async Task The_chest_is_for_who_has_played_and_opens_once_also_when_the_answer_is_lost()
    {
        var (pid, token) = await Guest();
        (string, string)[] form = [("pid", pid), ("access_token", token), ("request_id", "a")];
        Assert.NotEqual(0, (await Envelope("/user/eventHubChest", form))["returnCode"].Int);
        Change(() => host_.Database.Execute("UPDATE players SET played = 3"));
        form[2] = ("request_id", "b");
        var first = await Post("/user/eventHubChest", form);
        Assert.Equal(first.Payload["secondsLeft"].Long, (await Post("/user/eventHubChest", form)).Payload["secondsLeft"].Long);
        form[2] = ("request_id", "c");
        Assert.NotEqual(first.Code, (await Envelope("/user/eventHubChest", form))["returnCode"].Int);
    }
}
