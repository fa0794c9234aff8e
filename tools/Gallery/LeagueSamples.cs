using Duzu;
using Engine;

namespace Gallery;

/// <summary>The gold league on Thursday, with the player in twelfth place.</summary>
internal class LeagueSample : ISample
{
    private const long Hour = 3_600_000;
    private static readonly string[] names_ = ["Clover", "Pepper", "Saffron", "Bramble", "Mochi", "Puddle", "Maple", "Crumb", "Biscuit", "Juniper", "Pickle", "", "Sorrel", "Fennel", "Truffle", "Nutmeg", "Poppy", "Tansy", "Waffle", "Sage"];

    public virtual string View => "Popups/Lobby/Leagues/LeaguesMainPopup";

    private static JSONNode Prize(int coins, string? chest = null) =>
        JSONNode.Parse(chest == null ? $$"""{ "coins": {{coins}} }""" : $$$"""{ "coins": {{{coins}}}, "chests": { "reward": { "{{{chest}}}": { "count": 1 } } } }""");

    private static LeagueDef Define(string name, int number) => new()
    {
        Name = name, PromotionIndex = number == 6 ? 0 : 5, DemotionIndex = number switch { 1 => 0, 6 => 11, _ => 16 },
        promotion = number == 6 ? JSONNode.None : JSONNode.Parse("""{ "assets": { "rent": { "frame": { "id": { "12": 604800000 } } } } }"""),
        TopRewards = [new() { upTo = 1, reward = Prize(2000, "EMERALD") }, new() { upTo = 2, reward = Prize(1500, "GOLD") }, new() { upTo = 3, reward = Prize(1200, "GOLD") }, new() { upTo = 5, reward = Prize(1500, "SILVER") }, new() { upTo = 12, reward = Prize(300) }],
    };

    protected static void Take(bool hasGroup = true)
    {
        SamplePlayer.SignIn();
        SampleBoosters.Take();
        var me = UserController.GetCurrentUser()!.Pid;
        LeagueController.Instance.LeagueDefs = [.. new[] { "copper", "silver", "gold", "platinum", "ruby", "diamond" }.Select((name, i) => Define(name, i + 1))];
        LeagueController.Instance.Take(new()
        {
            id = hasGroup ? "1" : "", league = 3, bestLeague = 3, expiry = 54 * Hour, nextIn = 56 * Hour,
            players = !hasGroup ? [] : [.. names_.Select((name, i) => new LeaguePlayerInfo { Pid = name == "" ? me : $"{i}", Name = (i % 3 == 1 ? "Bot " : "") + name, isComputer = i % 3 == 1, Avatar = i % 16 + 1, Points = 2310 - 117 * i, Rank = i + 1, frame = i == 0 ? "6" : i == 2 ? "5" : "", frameLevel = 1 })],
        });
    }

    public virtual void Fill(SceneObject view)
    {
        Take();
        view.GetComponent<LeaguesPopup>()!.OnPopupEnable();
        view.FindDeep("Tabs")!.SetActive(true);
    }
}

internal sealed class LeagueInfoSample : LeagueSample
{
    public override string View => "Popups/Lobby/Leagues/LeaguesInfoPopup";

    public override void Fill(SceneObject view)
    {
        Take();
        view.GetComponent<LeagueInfoPopup>()!.SetInfo(3);
    }
}

internal sealed class LeagueResultSample : LeagueSample
{
    public override string View => "Popups/Lobby/Leagues/LeaguesResultsPopup";

    public override void Fill(SceneObject view)
    {
        Take();
        var league = LeagueController.Instance;
        view.GetComponent<LeagueResultPopup>()!.SetResults(new()
        {
            change = 1, newLeague = 4, rank = 4, points = 1720, players = league.Leagues.players[..3], rewards = [league.MyDef!.GetRewardForRank(4), league.MyDef.promotion],
        });
    }
}

internal sealed class LeagueBoosterSample : LeagueSample
{
    public override string View => "Widgets/LeagueBoosterFlight";

    public override void Fill(SceneObject view)
    {
        Take();
        view.GetComponent<LeagueBoosterFlight>()!.Show();
        view.GetComponent<LeagueBoosterFlight>()!.Drink();
    }
}
