using Duzu;
using Engine;

namespace Gallery;

/// <summary>The second race of the event: the player comes from the third place to the second.</summary>
internal class RaceSample : ISample
{
    private static readonly (string Name, int Before, int Now)[] racers_ = [("", 5, 11), ("Bot Pepper", 7, 9), ("Mina", 10, 13), ("Bot Mochi", 0, 0), ("Theo", 2, 4)];

    public virtual string View => "Popups/Lobby/Race/RaceEventPopup";

    private static PlayerRaceEventData[] Racers(Func<(string Name, int Before, int Now), int> points)
    {
        var me = UserController.GetCurrentUser()!.Pid;
        var racers = racers_.Select((racer, seat) => new PlayerRaceEventData { Pid = racer.Name == "" ? me : $"{seat}", Name = racer.Name, isComputer = racer.Name.StartsWith("Bot"), Avatar = seat * 3 + 1, CurrentPoints = points(racer), seat = seat })
            .OrderByDescending(racer => racer.CurrentPoints).ToArray();
        for (var i = 0; i < racers.Length; i++) racers[i].Rank = i + 1;
        return racers;
    }

    protected static RaceEventInfo Take(FeatureUserState state = FeatureUserState.USER_ACTIVE, int rank = 0)
    {
        SamplePlayer.SignIn();
        DuzuCache.RaceSeen = RaceCacheModel.Of("1", Racers(racer => racer.Before));
        JSONNode[] rewards = [JSONNode.Parse("""{ "cash": 4, "fragments": { "reward": { "skuByRarityNumber": { "RARE": 1 }, "grantedFragmentsByRarity": { "RARE": 3 } } } }"""), JSONNode.Parse("""{ "coins": 150 }"""), JSONNode.Parse("""{ "coins": 80 }""")];
        var race = new RaceEventInfo
        {
            id = "1", state = state, changesIn = 200_000_000, scene = "hills", level = 2, levels = 6, target = 16, home = 1, win = 2, rankRewards = rewards, raceId = "1", racers = Racers(racer => racer.Now),
            result = rank == 0 ? null : new() { raceId = "1", level = 2, levels = 6, target = 16, rank = rank, reward = rank < 4 ? rewards[rank - 1] : JSONNode.None, racers = Racers(racer => racer.Now), hasLevelUp = rank < 4 },
        };
        RaceEventController.Instance.Take(race);
        return race;
    }

    public virtual void Fill(SceneObject view)
    {
        Take();
        view.GetComponent<RaceEventPopup>()!.OnPopupEnable();
    }
}

internal sealed class RacePromoSample : RaceSample
{
    public override string View => "Popups/Lobby/Race/RaceEventPromoPopup";

    public override void Fill(SceneObject view)
    {
        Take(FeatureUserState.USER_PAUSED);
        view.GetComponent<RaceEventPromoPopup>()!.OnPopupEnable();
    }
}

internal sealed class RaceInfoSample : RaceSample
{
    public override string View => "Popups/Lobby/Race/RaceEventInfoPopup";

    public override void Fill(SceneObject view)
    {
        Take();
        view.GetComponent<RaceEventInfoPopup>()!.OnPopupEnable();
    }
}

internal sealed class RaceEndSample : RaceSample
{
    public override string View => "Popups/Lobby/Race/RaceEndResultPopup";

    public override void Fill(SceneObject view)
    {
        Take(rank: 1);
        view.GetComponent<RaceEndResultPopup>()!.OnPopupEnable();
    }
}

internal sealed class RaceResultCardSample : RaceSample
{
    public override string View => "Widgets/RaceResultCard";

    public override void Fill(SceneObject view)
    {
        var race = Take();
        view.GetComponent<RaceResultCard>()!.Show(race.racers, race.target, DuzuCache.RaceSeen);
    }
}
