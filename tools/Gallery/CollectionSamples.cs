/*
 * Fills the views of the collection event with invented data. Take signs the player in and hands
 * the controllers an event, then a leaderboard, then that board's players, in the form of service
 * messages. Each Fill calls Take before it opens its view, because the views are given no event or
 * board themselves. The result popup is the exception: it is also handed Result, which is built
 * apart from the board.
 */
namespace Gallery;

/// <summary>The collection event on its second day, with the player in fifth place.</summary>
internal class CollectionSample : ISample
{
    /// <summary>
    /// In milliseconds, as the event's times are. The leaderboard counts in seconds, so its times
    /// divide by 1000.
    /// </summary>
    private const long Hour = 3_600_000;
    private static readonly string[] names_ =
    [
        "Clover", "Pepper", "Maximilian Sunflower", "Bramble", "", "Mochi", "Puddle", "Maple", "Crumb", "Biscuit", "Juniper", "Pickle", "Sorrel",
        "Fennel", "Truffle", "Nutmeg", "Poppy", "Tansy", "Waffle", "Sage",
    ];

    public virtual string View => "Popups/Lobby/CollectionEvents/TKCollectionEventPopup";

    protected static void Take(bool hasPlace = true)
    {
        // Signing in comes first, because the next line needs a current user for the Pid that
        // marks the player's row.
        SamplePlayer.SignIn();
        var me = UserController.GetCurrentUser()!.Pid;
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_GLOBAL_LEADERBOARD, 2);
        // In this literal single braces are JSON and double ones insert values. The eight tiers
        // are written by the Select, and tier i names reward i + 1: tier 0 needs 5 points and
        // names reward 1, tier 7 needs 40 and names reward 8. Keep both lists equally long. With a
        // place, NP is 41, above the highest need; without one it is 3, below the lowest.
        CollectionEventController.Instance.OnLogin(JSONNode.Parse($$"""
            { "EID": "ce-1", "time": { "promotion_time": -9, "start_time": -8, "end_time": {{41 * Hour}} }, "PAY": 1, "NP": {{(hasPlace ? 41 : 3)}}, "reward": {{(hasPlace ? 3 : -1)}},
              "pointsModifier": { "operation": "multiply", "qty": 2 }, "pointsModifierLeft": {{13 * Hour}},
              "config": { "version": "sample", "unlock_level": 1, "theme": { "themeName": "moonflower" }, "adsPack": { "progressCount": 4 },
                "rewards": [{ "coins": 80 }, { "chests": { "reward": { "BRONZE": { "count": 1 } } } }, { "cash": 3 },
                { "perk": { "perks": [5], "days": 1, "meta": { "5": { "operation": "multiply", "qty": 2 } } } },
                  { "vantor": [{ "album": { "cardPack": { "id": "SILVER" }, "fallback": { "coins": 120 } } }] }, { "cash": 5 }, { "chests": { "reward": { "SILVER": { "count": 1 } } } },
                    { "assets": { "reward": { "frame": { "id": ["6"] } } } }],
                "tiers": { {{string.Join(", ", new[] { 5, 7, 10, 13, 16, 20, 30, 40 }.Select((needs, i) => $$"""
                  "{{i}}": { "tasksPointsRequired": {{needs}}, "rewards": [{{i + 1}}] }
                  """))}} } } }
            """));
        var now = Utils.SecondsNow();
        var board = new GlobalLeaderboardConfig
        {
            LeaderboardId = "ce-1-d1", ClientMeta = new() { LeaderboardType = LeaderboardType.COLLECTIONEVENT, LeaderboardMsUnlock = 1 },
            RewardsMeta = [new()
            {
                // One number means a single rank, two mean the first and last of a span. Each
                // rewardId is a key of allRewards below, so fifth place falls into 4 to 9 and gets
                // reward 3, 100 coins. Ranks from 10 on have no entry.
                RewardMap =
                [
                    new() { rankRange = [1], rewardId = "1" }, new() { rankRange = [2, 3], rewardId = "2" },
                    new() { rankRange = [4, 9], rewardId = "3" },
                ],
            }],
            allRewards = JSONNode.Parse("""{ "1": { "coins": 600, "chests": { "reward": { "GOLD": { "count": 1 } } } },"""
                + """ "2": { "coins": 300, "chests": { "reward": { "SILVER": { "count": 1 } } } }, "3": { "coins": 100 } }"""),
        };
        // The board is announced before its players arrive, and both messages use the same
        // LeaderboardId as their key. CooldownDuration is filled with a moment, one hour after
        // EndTime, and not with a length.
        GlobalLeaderboardController.Instance.HandleServiceConnectAck(new()
        {
            LBI = { [board.LeaderboardId] = new()
            {
                LC = Records.ToNode(board),
                PL = Records.ToNode(new GlobalLeaderboardDuration
                {
                    state = TournamentState.ACTIVE, StartTime = now - 60, EndTime = now + 41 * Hour / 1000,
                    CooldownDuration = now + 42 * Hour / 1000,
                }),
            } },
        });
        // Points fall by 5 a row: the fifth has 61 - 20 = 41, the same as NP above, and from the
        // fourteenth on they stay at 0. Avatars run from 1 to 16 and then start again. Pids must
        // differ, because they become dictionary keys below.
        var players = hasPlace
            ? names_.Select((name, i) => new LeaguePlayerInfo
            {
                Pid = name == "" ? me : i % 3 == 1 ? $"BOT_{i}" : $"{i}", Name = (i % 3 == 1 ? "Bot " : "") + name, Avatar = i % 16 + 1,
                Points = Math.Max(0, 61 - 5 * i),
            })
            : [];
        GlobalLeaderboardController.Instance.HandlePlayerInfoPacket(new()
        {
            PL = { [board.LeaderboardId] = players.ToDictionary(player => player.Pid, player => Records.ToNode(player)) },
        });
    }

    /// <summary>
    /// Built anew at each access, and only after Take, since it asks for the current user. The
    /// second winner is the player, so myRank 2 and myPoints 56 (61 - 5) have to agree with that
    /// row, and RewardId with a key of allRewards.
    /// </summary>
    protected static GlobalLbResult Result => new()
    {
        myRank = 2, myPoints = 56, RewardId = "2",
        Config = new()
        {
            ClientMeta = new() { Theme = new() { themeName = "moonflower" } },
            allRewards = JSONNode.Parse("""{ "2": { "coins": 300, "chests": { "reward": { "SILVER": { "count": 1 } } } } }"""),
        },
        winningPlayerInfoList = [.. names_.Take(3).Select((name, i) => new GlobalLbWinner
        {
            PID = i == 1 ? UserController.GetCurrentUser()!.Pid : $"{i}", PI = new() { Name = name, Avatar = i + 1 }, PO = 61 - 5 * i,
        })],
    };

    public virtual void Fill(SceneObject view)
    {
        // Any other value of STATE, or none, shows the player with a place on the board.
        Take(hasPlace: Environment.GetEnvironmentVariable("STATE") != "unassigned");
        view.GetComponent<CollectionEventPopup>()!.OnPopupEnable();
    }
}

internal sealed class CollectionInfoSample : CollectionSample
{
    public override string View => "Popups/Lobby/CollectibleLeaderboardInfoPopUp";

    public override void Fill(SceneObject view)
    {
        Take();
        view.GetComponent<CollectibleLeaderboardInfoPopUp>()!.OnPopupEnable();
        // The prizes are reached through the popup's own button, so the popup has to be open
        // first.
        if (Environment.GetEnvironmentVariable("STATE") == "prizes") view.FindDeep("Next")!.GetComponent<Button>()!.Click();
    }
}

internal sealed class CollectionResultSample : CollectionSample
{
    public override string View => "Popups/Lobby/CollectionResultPopup";

    public override void Fill(SceneObject view)
    {
        Take();
        view.GetComponent<CollectionResultPopup>()!.SetResult(Result);
    }
}

internal sealed class CollectionRankSample : CollectionSample
{
    public override string View => "Board/CollectionRank";

    public override void Fill(SceneObject view)
    {
        Take();
        // The view takes its size from the place where it stands.
        var table = new SceneObject("Table");
        table.Frame.Size = view.Frame.Size;
        view.SetParent(table, false);
        var widget = view.GetComponent<GlobalLeaderboardRankSurfacingUi>()!;
        // Works on the board that Take has just handed over. Take runs with its default here, as
        // without a place there would be no rows and no myPlayer to animate.
        var nearest = new GlobalLeaderboardRankChangeHandler(GlobalLeaderboardController.Instance.GetRunningLeaderboardPlayerData(LeaderboardType.COLLECTIONEVENT));
        widget.StartRoutine(widget.AnimateCellsForRankChange(nearest.GetPlayersNearestToMyRank(), nearest.myPlayer!));
    }
}
