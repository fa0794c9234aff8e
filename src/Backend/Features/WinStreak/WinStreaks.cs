/*
 * Keeps each player's progress in the win streak event. Finished games arrive through Win and
 * Lose, and leaving a table through Leave; each changes the state inside Change, which hands over
 * the state and the event's plan. A defeat without a shield only marks the streak as broken:
 * Decide then restores it for a price or lets it fall, and the next game that starts lets it fall
 * unasked. Rewards follow from points and the count of paid milestones. The methods rely on
 * targets that rise from step to step, which the plan checks when it is read.
 */
using Duzu.Backend.Events;
using Duzu.Backend.Vantor;

namespace Duzu.Backend.WinStreak;

public sealed class WinStreakState : LiveEventState
{
    /// <summary>
    /// Points never exceed the last target. While a streak is broken they keep their old value, so
    /// that it can be restored.
    /// </summary>
    public int points, shields;
    /// <summary>How many of the first milestones are paid.</summary>
    public int claimed;
    /// <summary>Whether the streak is lost without a shield: the player has to say what becomes of it.</summary>
    public bool isBroken;
}

/// <summary>
/// The event of wins in a row, which lead from milestone to milestone. A defeat costs a shield or, without one, the way since the last milestone.
/// </summary>
[Service]
public sealed class WinStreaks(LiveOps ops, BetFactors factors) : LiveEvent<WinStreakRules, WinStreakPlan, WinStreakState>(ops, "winStreak")
{
    public override string Uri => FEATURE_URI.Streak;
    public override string Name => FEATURE_NAME.Streak;

    public StreakGameConfigs GameConfigs => Rules.GameConfigs;

    protected override void Begin(WinStreakState state) => state.shields = Rules.Shields;

    /// <summary>
    /// Scales the rewards only; targets and recovery prices stay the same.
    /// </summary>
    protected override WinStreakPlan Worth(WinStreakPlan plan, int percent) =>
        new([.. plan.Milestones.Select(step => step with { Reward = step.Reward.Worth(percent) })]);

    protected override EventConfig ConfigOf(WinStreakPlan plan)
    {
        var config = new EventConfig
        {
            FeatureMeta = new() { Milestones = [] }, AllRewards = JSONNode.Object(), GameConfigs = Records.ToNode(Rules.GameConfigs),
        };
        // Reward ids begin at 1 and are the keys of AllRewards, whereas claimed counts from 0:
        // with claimed at 2, the next reward has id 3.
        foreach (var (i, step) in plan.Milestones.Index())
        {
            config.AllRewards[$"{i + 1}"] = step.Reward.ToNode();
            config.FeatureMeta.Milestones.Add(new()
            {
                Target = step.Target, RewardId = i + 1,
                MilestoneMeta = new() { RecoveryAllowed = 1, Cost = new() { [step.Recovery.purchaseWith] = step.Recovery.amount } },
            });
        }
        return config;
    }

    protected override PlayerSpecificData DataOf(WinStreakState state, WinStreakPlan plan) => new()
    {
        State = StateOf(state, plan), Points = state.points, Recovery = new() { Lives = new() { TotalLives = state.shields } },
    };

    /// <summary>
    /// Completion is tested first, so a streak that has reached the last target is never shown as
    /// paused.
    /// </summary>
    private static FeatureUserState StateOf(WinStreakState state, WinStreakPlan plan) =>
        state.points >= plan.Milestones[^1].Target ? FeatureUserState.USER_COMPLETED
            : state.isBroken ? FeatureUserState.USER_PAUSED
            : FeatureUserState.USER_ACTIVE;

    /// <summary>
    /// Gives the milestones that are reached but not yet paid. With targets 3, 6 and 10, 7 points
    /// and one claimed, that is only the one at 6.
    /// </summary>
    protected override IEnumerable<Earned> Earned(WinStreakState state, WinStreakPlan plan) =>
        plan.Milestones.Skip(state.claimed).TakeWhile(step => step.Target <= state.points).Select(step => new Earned("", step.Reward));

    /// <summary>The next reward, and how many the player has collected; none once everything is collected.</summary>
    protected override IEnumerable<(string Part, FeatureResultsInfo Result)> Results(WinStreakState state, WinStreakPlan plan) =>
        state.claimed >= plan.Milestones.Length && StateOf(state, plan) == FeatureUserState.USER_COMPLETED ? [] : [("", new()
        {
            RewardsJson = JSONNode.Array(plan.Milestones.Skip(state.claimed).Take(1).Select(step => step.Reward.ToNode())),
            ClaimedRewardIndices = state.claimed,
        })];

    /// <summary>
    /// Counts a single milestone, so it has to be called once for each reward, in their order. The
    /// part is always empty here.
    /// </summary>
    protected override void MarkPaid(WinStreakState state, string part) => state.claimed++;

    public void Win(GameResult game, int points) => Change(game.Pid, (state, plan) =>
    {
        if (state.points >= plan.Milestones[^1].Target) return;
        // Points beyond the last target are cut off: 9 and 3 more make 10 when that is the end.
        state.points = Math.Min(state.points + points, plan.Milestones[^1].Target);
        var factor = factors.Of("streakEvent", PlayedAt.Of(game));
        // The stamp shows the points with the factor divided out, next to the factor: 6 points at
        // factor 2 are shown as 3 and 2. It takes the game's full points, even where the sum above
        // was capped.
        BetFactors.Stamp("streakEvent", game.Win, points / factor, factor);
    });

    public void Lose(string pid) => Change(pid, (state, plan) =>
    {
        // Exactly on a milestone, or at 0, there is nothing to lose, so neither a shield nor the
        // streak is touched.
        if (state.points == KeptOf(state, plan)) return;
        if (state.shields > 0) state.shields--;
        else state.isBroken = true;
    });

    /// <summary>
    /// Takes a shield from a player who leaves the table; without one their streak falls to its last milestone. They aren't asked about it, as they have been
    /// warned.
    /// </summary>
    public override void Leave(string pid) => Change(pid, (state, plan) =>
    {
        if (state.points == KeptOf(state, plan)) return;
        // Unlike in Lose, the points fall at once and the streak isn't marked as broken.
        if (state.shields > 0) state.shields--;
        else state.points = KeptOf(state, plan);
    });

    /// <summary>
    /// The points that a defeat can't take: the highest target reached, or 0 before the first. With
    /// targets 3 and 6, 7 points keep 6 and 2 points keep 0.
    /// </summary>
    private static int KeptOf(WinStreakState state, WinStreakPlan plan) => plan.Milestones.LastOrDefault(step => step.Target <= state.points)?.Target ?? 0;

    private static void Fall(WinStreakState state, WinStreakPlan plan) => (state.points, state.isBroken) = (KeptOf(state, plan), false);

    /// <summary>Does what the player wants with a broken streak.</summary>
    public JSONNode Decide(ApiCall call, GameAction asked)
    {
        var state = Find(call.Pid, asked.fid);
        // The old points are noted before Fall can change them, for the difference in the answer.
        var (plan, before) = (PlanOf(state), state.points);
        if (StateOf(state, plan) != FeatureUserState.USER_PAUSED) throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        if (asked.Uri == VANTOR_GAME_ACTION.RECOVER)
        {
            // A paused streak is below the last target, so there is always a next milestone. Its
            // price applies, not that of the last one reached.
            var price = plan.Milestones.First(step => step.Target > state.points).Recovery;
            call.MustHaveSeen(asked.price, price.amount);
            // Paying comes before the flag is cleared, so a payment that fails leaves the streak
            // broken.
            Ops.Purses.Spend(call.Pid, "win streak restored", price);
            state.isBroken = false;
        }
        else Fall(state, plan);
        Ops.States.Save(state);
        // DP is 0 after a recovery and negative after a fall: from 7 points back to 6 it is -1.
        return Records.ToNode(new Dictionary<string, object>
        {
            [Name] = new Dictionary<string, object> { [asked.fid] = new EventDetail { EP = state.points, DP = state.points - before } },
        });
    }

    /// <summary>
    /// Uses the same lookup as the handling of finished games, so a table counts exactly when its
    /// games bring points.
    /// </summary>
    protected override bool Counts(TableKind table) => GameConfigs.GetStreakPointsForRuleGameAndBet(table.Rule, table.Type, table.Bet) > 0;

    /// <summary>Lets a broken streak go when its player plays on.</summary>
    protected override void OnGameStarts(WinStreakState state, WinStreakPlan plan)
    {
        if (state.isBroken) Fall(state, plan);
    }

    /// <summary>
    /// Returns null when points, shields and the broken flag are all unchanged. A newly paid
    /// milestone alone is no change here, as claimed isn't compared.
    /// </summary>
    protected override object? Compare(WinStreakState before, WinStreakState now, WinStreakPlan plan) =>
        (before.points, before.shields, before.isBroken) == (now.points, now.shields, now.isBroken) ? null : new EventDetail
        {
            Progress = before.points, DP = now.points - before.points, EP = now.points, State = StateOf(now, plan), Lives = new() { TotalLives = now.shields },
            Result = Results(now, plan)
                .Select(waiting => new EventResult { ClaimedRewardIndex = waiting.Result.ClaimedRewardIndices, Rewards = waiting.Result.RewardsJson })
                .FirstOrDefault(),
        };
}
