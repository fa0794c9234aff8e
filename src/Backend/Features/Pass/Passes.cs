using Duzu.Backend.Events;
using Duzu.Backend.Inbox;

namespace Duzu.Backend.Pass;

public sealed class PassState : SeasonState
{
    public int season, points;
    public bool isGold, isDiamond;
    /// <summary>The number of tiers that were collected, on each track.</summary>
    public int[] collected = [0, 0, 0];
    /// <summary>The points beyond the last tier, and how many lucky drops such points have brought.</summary>
    public int dropPoints, drops;
    /// <summary>A day since 1970, and the points that games have earned on it.</summary>
    [Lasts] public long day;
    [Lasts] public int dayPoints;
    /// <summary>The friends whose pass the player has been thanked for in this season.</summary>
    public List<string> thanked = [];
    /// <summary>The percentage off the passes, and the power-ups that are free each day: both from tiers of this season.</summary>
    public int discount, freePowerUps;
    /// <summary>A day since 1970, and how many of its free power-ups were used.</summary>
    [Lasts] public long powerUpDay;
    [Lasts] public int powerUpsUsed;
    /// <summary>The last season that the player has heard of; 0 when they haven't heard of any since this is kept.</summary>
    [Lasts] public int told;
    /// <summary>The rewards that earlier seasons have left for the player to collect.</summary>
    [Lasts] public List<JSONNode> uncollected = [];
}

/// <summary>Keeps how far players have come in the season. What they haven't collected when it ends is theirs all the same.</summary>
[Service]
public sealed class Passes(PlayerStates states, Grants grants, Seasons seasons, Friendships friends, Letters letters, BetFactors factors, Database database)
    : IPerks
{
    /// <summary>The name under which higher bets multiply season points.</summary>
    private const string FactorName = "tokkaraPass";
    /// <summary>The cash in place of a discount, for whoever has nothing left to buy.</summary>
    private const int CashForDiscount = 10;

    public double FactorOf(PlayedAt game) => factors.Of(FactorName, game);

    /// <summary>Returns how the player stands in the season that runs. What the last one has left waits for them.</summary>
    public PassState Enter(string pid)
    {
        var (state, now) = (states.Read<PassState>(pid), seasons.Now);
        var isNew = state.season != now.Number;
        if (isNew)
        {
            if (state.season > 0) PutAside(state);
            state.Turn(state.season, now.Number);
            state.season = now.Number;
        }
        // Also when they have been here before, by a clock that was wrong.
        bool Owned(string pass) => state.Had(pass, seasons.CutFor(now.Number));
        if (!state.isGold && Owned(nameof(state.isGold))) state.isGold = isNew = true;
        if (!state.isDiamond && Owned(nameof(state.isDiamond))) state.isDiamond = isNew = true;
        if (isNew) states.Save(state);
        return state;
    }

    /// <summary>
    /// Tells clients of the seasons. When tiers or lucky drops take more or fewer points by now, the rewards that are ready are put aside, and no
    /// tier that was reached is lost.
    /// </summary>
    public JSONNode Tell(string pid, string known)
    {
        static string Describe(SeasonRules rules) => $"{string.Join(' ', rules.Points)} {rules.LuckyDrop.Points} {rules.LuckyDrop.Reward.ToNode()}";
        var state = Enter(pid);
        if (Describe(seasons.RulesFor(pid)) != Describe(seasons.Rules))
        {
            PutAside(state);
            state.points = Math.Max(state.points, seasons.Rules.Points.Take(TierOf(state)).Sum());
            states.Save(state);
        }
        return seasons.SeasonsFor(pid, known);
    }

    private Reward[] ReadyOn(Track track, PassState state) =>
        track == Track.Free || (track == Track.Gold ? state.isGold : state.isDiamond)
            ? [.. seasons.Find(state.season).Value.Tiers.Take(TierOf(state)).Skip(state.collected[(int)track]).Select(tier => tier[(int)track])]
            : [];

    /// <summary>Puts aside what is ready: it waits for the player, whatever the season.</summary>
    private void PutAside(PassState state)
    {
        foreach (var track in Enum.GetValues<Track>())
        {
            var ready = ReadyOn(track, state);
            state.uncollected.AddRange(ready.Select(reward => reward.ToNode()));
            state.collected[(int)track] += ready.Length;
        }
        while (state.dropPoints >= seasons.RulesFor(state.Pid).LuckyDrop.Points) state.uncollected.Add(TakeDrop(state).ToNode());
    }

    /// <summary>
    /// Reads the player's state for a question about the season that they see. It's refused when they haven't heard of the present season yet: they mean the
    /// one before.
    /// </summary>
    private PassState ReadSeen(string pid)
    {
        var state = states.Read<PassState>(pid);
        // Somebody else who looks at the player may have brought them into it.
        var hasHeard = state.told == 0 || state.told == state.season;
        return hasHeard && state.season == seasons.Now.Number ? state : throw new ApiException(ReturnCode.Error, "SEASON_IS_OVER");
    }

    public int TierOf(PassState state)
    {
        var (tier, needed) = (0, 0);
        foreach (var points in seasons.RulesFor(state.Pid).Points)
        {
            if ((needed += points) > state.points) break;
            tier++;
        }
        return tier;
    }

    public IEnumerable<int> Numbers => [PerksToGive.PassDiscount, PerksToGive.FreePowerUps];

    /// <summary>Gives a privilege until the season ends.</summary>
    public bool Give(Grant grant, PerksToGive perk)
    {
        var state = Enter(grant.Pid);
        if (perk.Perk == PerksToGive.FreePowerUps) state.freePowerUps += perk.Value("dailyLimit");
        else if (state.isDiamond)
        {
            grant.Give(Reward.Of(cash: CashForDiscount));
            return false;
        }
        else state.discount = Math.Max(state.discount, perk.Value("offerPercent"));
        states.Save(state);
        return true;
    }

    public int FreePowerUpsToday(string pid) => LeftOf(Enter(pid));
    private static int LeftOf(PassState state) => Math.Max(0, state.freePowerUps - (state.powerUpDay == ServerTime.Today ? state.powerUpsUsed : 0));

    public void UseFreePowerUp(string pid) => database.Change(() =>
    {
        var state = Enter(pid);
        (state.powerUpDay, state.powerUpsUsed) = (ServerTime.Today, state.powerUpDay == ServerTime.Today ? state.powerUpsUsed + 1 : 1);
        states.Save(state);
    });

    public static int PointsToday(PassState state) => state.day == ServerTime.Today ? state.dayPoints : 0;
    /// <summary>Points that games can still bring today.</summary>
    public int LeftToday(string pid) => seasons.Rules.PointsPerDay - PointsToday(Enter(pid));

    /// <summary>Gives points that no game has earned.</summary>
    public void Give(string pid, int points)
    {
        var state = Enter(pid);
        Add(state, points);
        states.Save(state);
    }

    /// <summary>Collects the next reward of a track, a lucky drop, or all that earlier seasons have left.</summary>
    public void Collect(ApiCall call, CollectPassReward asked)
    {
        if (asked.type == TokkaraPassRewardType.UNCOLLECTED)
        {
            CollectLeft(call, Enter(call.Pid));
            return;
        }
        var state = ReadSeen(call.Pid);
        if (asked.type == TokkaraPassRewardType.LUCKY_DROP) call.MustHaveSeen(asked.dropsLeft, DropsLeft(state), "COLLECTED_ALREADY");
        var reward = asked.type == TokkaraPassRewardType.LUCKY_DROP ? TakeDrop(state) : TakeNext(state,
            asked.type switch { TokkaraPassRewardType.GOLD_PASS => Track.Gold, TokkaraPassRewardType.DIAMOND_PASS => Track.Diamond, _ => Track.Free },
            asked.tier);
        states.Save(state);
        grants.Give(call, $"season {state.season}", reward);
    }

    private Reward TakeDrop(PassState state)
    {
        var drop = seasons.RulesFor(state.Pid).LuckyDrop;
        if (state.dropPoints < drop.Points) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.dropPoints -= drop.Points;
        state.drops++;
        return drop.Reward;
    }

    private Reward TakeNext(PassState state, Track track, int? tier)
    {
        if (ReadyOn(track, state) is not [var reward, ..] || tier != state.collected[(int)track] + 1)
            throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.collected[(int)track]++;
        return reward;
    }

    private void CollectLeft(ApiCall call, PassState state)
    {
        var left = Reward.TakeAll(state.uncollected);
        // First: what was left may be worth something in this season.
        states.Save(state);
        grants.Give(call, "what was left of a season", left);
    }

    public void Earn(GameResult game)
    {
        var (state, rules) = (Enter(game.Pid), seasons.Rules);
        (state.day, state.dayPoints) = (ServerTime.Today, PointsToday(state));
        var earned = rules.Tasks.Game + (game.Won ? rules.Tasks.Win : 0) + rules.Tasks.Home * game.Homes + rules.Tasks.Capture * game.Captures
            + rules.Tasks.Six * game.Sixes + rules.Tasks.Power * game.PowerUps;
        earned = Math.Min(earned, rules.PointsPerDay - state.dayPoints);
        if (earned <= 0) return;
        state.dayPoints += earned;
        Add(state, (int)factors.Multiply(FactorName, game, earned));
        states.Save(state);
    }

    public int DropsLeft(PassState state) => Math.Max(0, seasons.RulesFor(state.Pid).LuckyDrop.Count - state.drops);

    /// <summary>Adds points; what the tiers have no use for goes on to the lucky drops.</summary>
    private void Add(PassState state, int points)
    {
        var rules = seasons.RulesFor(state.Pid);
        var used = Math.Min(points, Math.Max(0, rules.Points.Sum() - state.points));
        state.points += used;
        state.dropPoints = Math.Min(state.dropPoints + points - used, DropsLeft(state) * rules.LuckyDrop.Points);
    }

    /// <summary>Sells the next tier: the player gets all the points that it takes, so that those they had already count for the tier after it.</summary>
    public void Skip(ApiCall call, Purses purses)
    {
        var (state, asked) = (ReadSeen(call.Pid), call.Read<SkipTier>());
        var (next, rules, now) = (TierOf(state) + 1, seasons.RulesFor(call.Pid), seasons.Rules);
        if (next > Math.Min(rules.Points.Length, now.Points.Length)) throw new ApiException(ReturnCode.Error, "GP_SKIP_REACHED_DESC");
        call.MustHaveSeen(asked.tier, next);
        call.MustHaveSeen(asked.price, now.CashFor(next));
        purses.Spend(call.Pid, $"season {state.season}, tier {next}", cash: now.CashFor(next));
        Add(state, rules.Points[next - 1]);
        states.Save(state);
    }

    /// <summary>Gives the player a pass. False when they have it already.</summary>
    public bool Own(string pid, Track track)
    {
        var state = Enter(pid);
        if (track == Track.Diamond ? state.isDiamond : state.isGold) return false;
        (state.isGold, state.isDiamond) = (true, state.isDiamond || track == Track.Diamond);
        states.Save(state);
        return true;
    }

    private static string LetterOf(PassState state, string friend) => $"season {state.season} of {friend}";

    /// <summary>Thanks the player for a friend who has bought a pass; once for each, and whoever declines isn't asked again.</summary>
    public TokkaraPassFriendRewardResponse Thank(ApiCall call, ClaimFriendReward asked)
    {
        var (state, rules) = (ReadSeen(call.Pid), seasons.RulesFor(call.Pid).FriendPresent);
        if (state.thanked.Contains(asked.fpid) || state.thanked.Count >= rules.Most || !friends.AreFriends(call.Pid, asked.fpid) || !Enter(asked.fpid).isGold)
            throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        state.thanked.Add(asked.fpid);
        states.Save(state);
        // Earlier versions sent the present as a letter.
        if (asked.should_claim == 1 && !letters.WasSent(call.Pid, LetterOf(state, asked.fpid))) grants.Give(call, $"pass of {asked.fpid}", rules.Reward);
        return new() { pid = asked.fpid };
    }

    public TokkaraPassData PassOf(string pid)
    {
        var (state, now) = (Enter(pid), seasons.Now);
        if (state.told != state.season && database.CanWrite)
        {
            state.told = state.season;
            states.Save(state);
        }
        return new()
        {
            eventId = $"{state.season}", state = TokkaraPassState.Started,
            time = new() { start_time = (now.From - ServerTime.Now).TotalMilliseconds, end_time = (now.Until - ServerTime.Now).TotalMilliseconds },
            isPaidUser = state.isGold, isDiamondUser = state.isDiamond, isDiamondFeatureActive = true, nameInGold = state.isGold,
            nameInDiamond = state.isDiamond,
            MilestoneProgress = state.points, dayProgress = PointsToday(state), CurrentMilestone = TierOf(state),
            FreeRewardCollected = state.collected[0], TokkaraPassRewardCollected = state.collected[1], DiamondPassRewardCollected = state.collected[2],
            friendRewardCollected = state.thanked,
            luckyDrop = new() { isUnlocked = state.points >= seasons.RulesFor(pid).Points.Sum(), progressPoints = state.dropPoints, left = DropsLeft(state) },
            discount = state.discount > 0 ? $"{state.discount}" : null,
            uncollectedRewards = state.uncollected.Count > 0 ? new() { rewards = JSONNode.Array(state.uncollected) } : null,
        };
    }
}
