namespace Duzu.Backend.Pass;

/// <summary>Runs the season pass: games earn points, points reach tiers, and every tier has something on each track.</summary>
public sealed class PassFeature(Passes passes, Seasons seasons, Purses purses, IEnumerable<IPerks> perks, Database database, IChestQueue? chests = null)
    : Feature
{
    public override void Map(Routes routes)
    {
        routes.ReadOrChange("/user/tokkarapass/data", call => database.Change(() => new TokkaraPassWithReceipt
        {
            tokkaraPassData = PassAndSeasonsOf(call.Pid), chesQueueData = chests?.QueueOf(call.Pid),
        }));
        routes.Change("/user/tokkarapass/rewardCollect", call =>
        {
            passes.Collect(call, call.Read<CollectPassReward>());
            return new TokkaraPassWithRewardGrant { tokkaraPassData = PassOf(call.Pid) };
        });
        routes.Change("/user/tokkarapass/skipTier", call =>
        {
            passes.Skip(call, purses);
            return new TokkaraPassWithReceipt { tokkaraPassData = PassOf(call.Pid), chesQueueData = chests?.QueueOf(call.Pid) };
        });
        routes.Change("/user/tokkarapass/claimFriendReward", call => passes.Thank(call, call.Read<ClaimFriendReward>()));
    }

    private TokkaraPassData PassOf(string pid)
    {
        var told = passes.PassOf(pid);
        var left = perks.Sum(feature => feature.LeftOf(pid, PerksToGive.ChestSlot));
        (told.fifthChestSlot, told.fifthChestSlotLeft) = (left > 0, left > 0 ? left : null);
        return told;
    }

    private TokkaraPassData PassAndSeasonsOf(string pid, string known = "")
    {
        var config = passes.Tell(pid, known);
        var told = PassOf(pid);
        told.config = config;
        return told;
    }

    /// <summary>Brings the player into the season that runs, before the answer says how they stand.</summary>
    public override void OnLogin(ApiCall call, JSONNode user) => passes.Enter(call.Pid);

    public override void OnExtendedLogin(ApiCall call, JSONNode answer) =>
        answer.AddPart(new PassLogin { tokkaraPassData = PassAndSeasonsOf(call.Pid, call["tokkarapass_version"]) });

    public override void OnTaskProgress(string pid, TaskProgress progress)
    {
        var state = passes.Enter(pid);
        progress.tokkaraPass = new()
        {
            season = $"{state.season}", milestone = state.points, dayProgress = Passes.PointsToday(state), luckyDropMilestone = state.dropPoints,
            luckyDropsLeft = passes.DropsLeft(state),
        };
    }

    public override void OnGameFinished(GameResult result) => passes.Earn(result);

    public override TableFeature? JoinTable(TableKind kind) =>
        kind.IsTutorial ? null : new TablePoints(seasons.Rules.Tasks, passes.LeftToday, passes.FactorOf);

    public override void OnGameStarts(string pid, Perks perks)
    {
        if (passes.FreePowerUpsToday(pid) is > 0 and var free) perks.FreePowerUps = (free, () => passes.UseFreePowerUp(pid));
    }

    public override string FindNameLook(string pid) => passes.Enter(pid) switch { { isDiamond: true } => "diamond", { isGold: true } => "gold", _ => "" };

    /// <summary>
    /// Gives the pass that was paid for. A player who has paid the difference between the two passes, and lost the gold one with its season meanwhile, gets the
    /// gold pass of the new season.
    /// </summary>
    public override IReadOnlyList<Reward>? Sell(Order order) =>
        Seasons.PassIn(order.Pack) == Seasons.GoldToDiamond && !passes.Enter(order.Pid).isGold ? [PassReward.Of(Track.Gold)] : base.Sell(order);

    public override Reward? FindPack(string id) => Seasons.PassIn(id) switch
    {
        Seasons.Gold => PassReward.Of(Track.Gold),
        Seasons.Diamond or Seasons.GoldToDiamond => PassReward.Of(Track.Diamond),
        _ => null,
    };
}
