/*
 * Sample data for the league popups. Take signs in the player, loads boosters, feeds the shared
 * LeagueController a login answer and then a list of players, in that order, as later steps read
 * what earlier ones set. The samples derive from LeagueSample to reuse it and then hand their
 * popup its own details. LeagueLockedSample is the exception and goes straight to its popup.
 */
namespace Gallery;

/// <summary>The gold league on Thursday, with the player in twelfth place.</summary>
internal class LeagueSample : ISample
{
    /// <summary>
    /// In seconds, so 54 * Hour is 194,400, or two days and six hours.
    /// </summary>
    private const long Hour = 3_600;
    private static readonly string[] names_ =
    [
        "Clover", "Pepper", "Maximilian Sunflower", "Bramble", "Mochi", "Wilhelmina Applewood", "Maple", "Crumb", "Biscuit", "Juniper", "Pickle", "", "Sorrel",
        "Fennel", "Truffle", "Nutmeg", "Poppy", "Tansy", "Waffle", "Sage",
    ];

    public virtual string View => "Popups/Lobby/Leagues/LeaguesMainPopup";

    /// <summary>
    /// League 8 has no promotion: its index is 0 and its reward is filed under "stay". The demotion
    /// index of league 1 is 21, just past the 20 sample players.
    /// </summary>
    private static LeagueDef Define(string name, int number) => new()
    {
        Name = name, Icon = "badge_" + name, PromotionIndex = number == 8 ? 0 : 5, DemotionIndex = number switch { 1 => 21, 8 => 11, _ => 16 },
        TopRewards = [2000, 1500, 1200, 700, 700, 300, 300, 300],
        RewardsV2Map = JSONNode.Parse($$$"""{ "{{{(number == 8 ? "stay" : "promotion")}}}": { "season": { "chests": { "reward": { "GOLD": { "count": 1 } } },"""
            + $$$""" "assets": { "rent": { "frame": { "id": { "12": 604800000 } } } } } } }"""),
    };

    /// <summary>
    /// Without a group the login says that leagues can't be joined, and the method returns before
    /// any players are sent.
    /// </summary>
    protected static void Take(bool hasGroup = true)
    {
        SamplePlayer.SignIn();
        SampleBoosters.Take();
        var (league, me) = (LeagueController.Instance, UserController.GetCurrentUser()!.Pid);
        league.OnOnlineLogin(new()
        {
            isRankingPointsLeague = true, canJoinLeagues = hasGroup, additionalTiersExpOn = true, league_season_timer = 54 * Hour,
            league_cooldown_timer = 2 * Hour, leagues = new() { id = hasGroup ? "1" : "", league = 3, expiry = 54 * Hour },
            leagueDefs = [.. Enum.GetNames<LeagueTier>().Skip(1).Select((name, i) => Define(name, i + 1))], leagueHistoryStats = new() { bestLeague = 3 },
        });
        if (!hasGroup) return;
        // The twelfth entry is the player: index 11 gets the signed-in id, rank 12 and 2310 - 117
        // * 11 = 1023 points. Other entries whose index leaves 1 when divided by 3 become bots.
        // Points stay above zero down to 87 for the last. ToDictionary throws on equal ids, which
        // the index in each id prevents.
        league.OnMessage(new LeagueInfoPacket
        {
            InfoMap = names_.Select((name, i) => new LeaguePlayerInfo
            {
                Pid = name == "" ? me : i % 3 == 1 ? $"BOT_{i}" : $"{i}", Name = (i % 3 == 1 ? "Bot " : "") + name, Avatar = i % 16 + 1,
                Points = 2310 - 117 * i, Rank = i + 1, frame = i == 0 ? "6" : i == 2 ? "5" : null, frameLevel = 1,
                nameLook = i switch { 0 => "diamond", 2 or 5 => "gold", _ => null },
            }).ToDictionary(player => player.Pid),
        });
    }

    public virtual void Fill(SceneObject view)
    {
        // STATE chooses the scene: "unassigned" leaves out the group, "cooldown" adds an hour of
        // cooldown after the login, and anything else shows the running league.
        Take(hasGroup: Environment.GetEnvironmentVariable("STATE") != "unassigned");
        if (Environment.GetEnvironmentVariable("STATE") == "cooldown") LeagueController.Instance.OnMessage(new LeagueCooldownPacket { TM = Hour });
        view.GetComponent<LeaguesPopup>()!.OnPopupEnable();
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
            change = 1, newLeague = 4, rank = 4, points = 1720, chips = 700,
            rewardsV2 = league.GetCurrentLeagueDef()!.GetRewardsForGroup(LeagueRewardGroup.Promotion),
            players = [.. league.GetLeaguesLeaderBoardData().Take(3).Select(player => new LeaguePlayerResult
            {
                Pid = player.Pid, Name = player.Name, Avatar = player.Avatar, Points = player.Points, Rank = player.Rank,
                frame = player.frame, frameLevel = 1,
            })],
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

internal sealed class LeagueUnlockedSample : LeagueSample
{
    public override string View => "Popups/Lobby/Leagues/LeaguesUnlockedPopup";

    public override void Fill(SceneObject view)
    {
        Take();
        // The definition comes from those that Take has just loaded, so the order matters.
        view.GetComponent<LeagueUnlockedPopup>()!.SetLeagueInfo(LeagueController.Instance.GetLeagueDef(1));
    }
}

internal sealed class LeagueLockedSample : LeagueSample
{
    public override string View => "Popups/Lobby/Leagues/LeaguesLockedPopup";
    public override void Fill(SceneObject view) => view.GetComponent<LeagueRankingLockedPopupComponent>()!.SetLevelLockInfo(5, 24_000);
}
