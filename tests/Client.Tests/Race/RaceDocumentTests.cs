using Vantor;

namespace Duzu.Tests;

/// <summary>Races as servers tell them.</summary>
public sealed class RaceDocumentTests() : DocumentedLobby("Race")
{
    private static RaceEventController Race => RaceEventController.Instance;

    private static void Hear(int message) => VantorController.Instance.OnRouterMessageReceived(Documents.Read("Race/router.json")["from server"].ElementAt(message));

    private static string Racers => string.Join(", ", Race.Event.playersInfo.Select(racer => $"{racer.Rank} {racer.Name} {racer.CurrentPoints}"));

    [Fact]
    public void A_level_has_its_racers_and_they_come_further()
    {
        Hear(0);
        Assert.Equal(("sledrace-level3", 3, 80, 3, 2, 5, 3), (Race.Event.eventId, Race.Event.currentLevel, Race.Event.target, Race.Event.HighestRewardRank, Race.GetSelfRank(), Race.Event.rules.OpenPopupAfterDeltaProgress, Race.Event.rules.OpenPromoPopupAfterGames));
        Assert.Equal("1 51740266 55, 2 70415523 41, 3 Tove 33, 4 Idris 0", Racers);
        Hear(1);
        Assert.Equal("1 51740266 57, 2 70415523 44, 3 Tove 35, 4 Idris 2", Racers);
        var asked = Race.RequestFeatureProgress();
        Await(() => asked.IsCompleted);
        Assert.Equal("1 51740266 61, 2 70415523 48, 3 Tove 37, 4 Idris 3", Racers);
        Assert.Empty(Differences);
    }

    [Fact]
    public void A_level_that_is_over_says_what_it_has_brought()
    {
        Hear(2);
        Assert.Equal(("snowrace-level2_5", 2, 2), (Race.Event.result!.Key, Race.Event.result.rank, Race.Event.result.reward.Length));
    }
}
