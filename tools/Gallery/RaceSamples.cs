/*
 * Builds a race level with five racers and tells it to the controllers twice, so that the popup
 * has a change of places to show. Take does all of this: it sends the old points, lets
 * RaceLevelController note the order as seen, and sends the new points. Each Fill then opens its
 * own popup on that state, while the arguments of Take choose a paused or a finished race.
 */
namespace Gallery;

/// <summary>The second race of the event: the player comes from the third place to the second.</summary>
internal class RaceSample : ISample
{
    /// <summary>
    /// The empty name is the player. Before, 5 points stand behind 10 and 7, the third place; now
    /// 11 stand behind 13 only, the second.
    /// </summary>
    private static readonly (string Name, int Before, int Now)[] racers_ = [("", 5, 11), ("Bot Pepper", 7, 9), ("Mina", 10, 13),
        ("Bot Mochi", 0, 0), ("Theo", 2, 4)];

    public virtual string View => "Popups/Lobby/RaceEvent/RaceEventPopup";

    /// <param name="state">The player's state; paused before a race.</param>
    /// <param name="rank">The player's rank in a race that is over; 0 while it goes on.</param>
    protected static void Take(FeatureUserState state = FeatureUserState.USER_ACTIVE, int rank = 0)
    {
        SamplePlayer.SignIn();
        Vantor.VantorController.Instance.Init(new TKVantorBridge());
        var me = UserController.GetCurrentUser()!.Pid;
        // The player's entry must carry the signed-in user's Pid. Names that start with "Bot" get
        // a prefix, so "Bot Mochi" becomes "BOT_Bot Mochi"; others serve as their own id.
        string Pid(string name) => name == "" ? me : name.StartsWith("Bot", StringComparison.Ordinal) ? "BOT_" + name : name;
        var level = EventConfig.Of(16,
            JSONNode.Parse("""{ "cash": 4, "fragments": { "reward": { "skuByRarityNumber": { "RARE": 1 }, "grantedFragmentsByRarity": { "RARE": 3 } } } }"""));
        (level.AllRewards["2"], level.AllRewards["3"]) = (JSONNode.Parse("""{ "coins": 150 }"""), JSONNode.Parse("""{ "coins": 80 }"""));
        // Each range is a single place, and its reward id is the same number: places 1 to 3 lead
        // to the rewards "1" to "3", of which the last two were added just above.
        level.FeatureMeta!.RangeRewards = [new() { Rewards = [.. Enumerable.Range(1, 3).Select(place => new FeatureRangeReward
        {
            Range = JSONNode.Parse($"{place}"), RewardId = place,
        })] }];
        level.ClientMeta = new() { RaceLevel = "2" };
        // Now reads this variable at each call, not once, so flipping it changes the points that
        // the next Tell sends.
        var isBefore = true;
        EventFeatureInfo Now() => new()
        {
            Season = 1, State = state, UniqueId = "1", Expiry = Utils.SecondsNow() + 200_000,
            PlayerFeatureInfoMap = racers_.ToDictionary(racer => Pid(racer.Name),
                racer => new PlayerSpecificData { Points = isBefore ? racer.Before : racer.Now }),
        };
        // Uses the same ids as the points above, so each racer's name and avatar can be matched to
        // a score. The avatars are 1, 4, 7, 10 and 13.
        var field = new RaceFieldInfo
        {
            bots = racers_.Index().ToDictionary(racer => Pid(racer.Item.Name), racer => new RacerDetails
            {
                Name = racer.Item.Name, Avatar = racer.Index * 3 + 1,
            })
        };
        var config = new EventConfig { GameConfigs = JSONNode.Object() };
        config.GameConfigs[RaceEventGameConfig.Key] = Records.ToNode(new RaceEventGameConfig { home = 1, win = 2, levels = 6 });
        // Sends the whole event. A rank of 0 gives no result; any other gives that rank and its
        // reward, taken from the argument and not worked out from the points.
        void Tell() => SampleEvents.Begin(FEATURE_URI.MINIRACE, config,
            new() { State = FeatureUserState.USER_ACTIVE, ActiveEmbeddedFeatures = new() { ["minirace"] = new() { Set = ["level2"] } } },
            rank == 0 ? null : new() { Rank = rank, RewardsJson = JSONNode.Array([level.GetRewardJsonById(rank)]) },
            ("minirace", "sample-level2", new() { EC = level, PE = Records.ToNode(Now()), FCI = Records.ToNode(field) }));
        Tell();
        // The player has seen the racers at these places.
        RaceLevelController.Instance.OnRankOrderChanged(RaceLevelController.Instance.Event);
        // Must come after the order is noted as seen and before the second Tell, or there would be
        // no move to show.
        isBefore = false;
        Tell();
    }

    public virtual void Fill(SceneObject view)
    {
        Take();
        view.GetComponent<RaceEventPopup>()!.OnPopupEnable();
    }
}

internal sealed class RacePromoSample : RaceSample
{
    public override string View => "Popups/Lobby/RaceEvent/RaceEventPromoPopup";

    public override void Fill(SceneObject view)
    {
        Take(FeatureUserState.USER_PAUSED);
        view.GetComponent<RaceEventPromoPopup>()!.OnPopupEnable();
    }
}

internal sealed class RaceInfoSample : RaceSample
{
    public override string View => "Popups/Lobby/RaceEvent/RaceEventInfoPopup";

    public override void Fill(SceneObject view)
    {
        Take();
        view.GetComponent<RaceEventInfoPopup>()!.OnPopupEnable();
    }
}

internal sealed class RaceEndSample : RaceSample
{
    public override string View => "Popups/Lobby/VantorEndResultPopup";

    public override void Fill(SceneObject view)
    {
        // The rank has to be given, because the end popup is built from the event's result, and
        // without a rank none is sent.
        Take(rank: 1);
        var popup = view.GetComponent<VantorEndResultPopup>()!;
        popup.Init(RaceLevelController.Instance.BuildEndResultParams(RaceLevelController.Instance.Event.result!));
        popup.OnPopupEnable();
    }
}
