using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.WinStreak;

public sealed class WinStreakState : PlayerState
{
    /// <summary>Which event's; 0 for none.</summary>
    public int season;
    public int points, shields;
    /// <summary>Milestones that are paid.</summary>
    public int claimed;
    /// <summary>Lost without a shield: the player has to say what becomes of it.</summary>
    public bool isBroken;
    /// <summary>What earlier events had ready for the player.</summary>
    public List<JSONNode> left = [];
}

/// <summary>Wins in a row lead from milestone to milestone. A defeat costs a shield or, without one, the way since the last milestone.</summary>
[Service]
public sealed class WinStreaks(PlayerStates states, PlayerStore players, Purses purses, Grants grants, ContentFiles content, Database database)
{
    private readonly Content<WinStreakRules> rules_ = content.Open<WinStreakRules>("winStreak");
    private readonly Rotation<WinStreakPlan> plans_ = new(content);

    private WinStreakRules Rules => rules_.Always;
    /// <summary>Counted from 1; 0 when none runs.</summary>
    private int Season => Rules.When.At(ServerTime.Now)?.Time + 1 ?? 0;

    private WinStreakStep[] StepsOf(int season) => plans_.Find(Rules.When.Begins, Rules.When.EveryDays, Rules.Order, season).Value.Milestones;

    public StreakGameConfigs GameConfigs => Rules.GameConfigs;

    /// <summary>Whoever has played enough takes part. What the last event had ready waits.</summary>
    private WinStreakState Read(string pid)
    {
        var (state, season) = (states.Read<WinStreakState>(pid), Season);
        var enters = season > 0 && players.Find(pid)?.GamesPlayed >= Rules.Games;
        if (state.season == season || state.season == 0 && !enters) return state;
        if (state.season > 0) state.left.AddRange(StepsOf(state.season).Skip(state.claimed).Where(step => step.Target <= state.points).Select(step => step.Reward.ToNode()));
        (state.season, state.points, state.claimed, state.shields, state.isBroken) = (enters ? season : 0, 0, 0, Rules.Shields, false);
        states.Save(state);
        return state;
    }

    /// <summary>0 for who has none.</summary>
    public int PointsOf(string pid) => FindRunning(pid)?.points ?? 0;

    /// <summary>Changes nothing: null for who hasn't been told of the event yet, and for who is no more.</summary>
    private WinStreakState? FindRunning(string pid) => states.Read<WinStreakState>(pid) is { season: > 0 } state && state.season == Season ? state : null;

    /// <summary>A game that counts begins. Whoever plays on with a broken streak has let it go.</summary>
    /// <returns>Null for who takes no part.</returns>
    public StreakEventInfo? Begin(string pid) => database.Change(() =>
    {
        // An account can be deleted while its table fills.
        if (players.Find(pid) == null || Read(pid) is not { season: > 0 } state) return null;
        if (state.isBroken) Fall(state);
        return Tell(pid);
    });

    public void Win(string pid, int points) => Change(pid, state => state.points = Math.Min(state.points + points, StepsOf(state.season)[^1].Target));

    /// <param name="leaves">Whoever leaves the table isn't asked about the streak: they have been warned.</param>
    public void Lose(string pid, bool leaves = false) => Change(pid, state =>
    {
        if (state.points == KeptOf(state)) return;
        if (state.shields > 0) state.shields--;
        else if (leaves) state.points = KeptOf(state);
        else state.isBroken = true;
    });

    private void Change(string pid, Action<WinStreakState> change) => database.Change(() =>
    {
        // A game that began before the event doesn't count for it.
        if (FindRunning(pid) is not { } state) return;
        change(state);
        states.Save(state);
    });

    private int KeptOf(WinStreakState state) => StepsOf(state.season).LastOrDefault(step => step.Target <= state.points)?.Target ?? 0;

    private void Fall(WinStreakState state)
    {
        (state.points, state.isBroken) = (KeptOf(state), false);
        states.Save(state);
    }

    public void Decide(string pid, StreakAction asked)
    {
        var state = Read(pid);
        if (asked.fid != $"{state.season}" || !state.isBroken) throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        if (asked.Uri != StreakAction.RECOVER)
        {
            Fall(state);
            return;
        }
        var price = StepsOf(state.season).First(step => step.Target > state.points).Recovery;
        if (price.amount > asked.cost) throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        purses.Spend(pid, "win streak restored", price);
        state.isBroken = false;
        states.Save(state);
    }

    public void Collect(ApiCall call, CollectStreakReward asked)
    {
        var state = Read(call.Pid);
        if (asked.fid != $"{state.season}" || asked.milestone != state.claimed || StepsOf(state.season).ElementAtOrDefault(state.claimed) is not { } step || step.Target > state.points) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.claimed++;
        states.Save(state);
        grants.Give(call, "win streak", step.Reward);
    }

    public void CollectLeft(ApiCall call)
    {
        var state = Read(call.Pid);
        var left = Reward.TakeAll(state.left);
        states.Save(state);
        grants.Give(call, "what was left of a win streak", left);
    }

    public StreakEventInfo Tell(string pid) => database.Change(() =>
    {
        var (state, now) = (Read(pid), Rules.When.At(ServerTime.Now));
        var info = new StreakEventInfo { games = Rules.Games, left = [.. state.left], changesIn = (long)(now?.Left ?? Rules.When.UntilNext(ServerTime.Now)).TotalMilliseconds };
        if (now == null) return info;
        (info.id, info.gameConfigs) = ($"{Season}", Rules.GameConfigs);
        info.milestones = [.. StepsOf(Season).Select(step => new MileStoneDef { Target = step.Target, reward = step.Reward.ToNode(), recovery = step.Recovery })];
        if (state.season == 0) return info;
        (info.points, info.lives, info.claimed) = (state.points, state.shields, state.claimed);
        info.state = state.isBroken ? FeatureUserState.USER_PAUSED : info.Next == null ? FeatureUserState.USER_COMPLETED : FeatureUserState.USER_ACTIVE;
        return info;
    });
}
