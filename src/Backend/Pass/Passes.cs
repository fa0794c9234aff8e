using Duzu.Backend.Api;
using Duzu.Backend.Friends;
using Duzu.Backend.Inbox;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Pass;

public sealed class PassState : PlayerState
{
    public int season, points;
    public bool isGold, isDiamond;
    /// <summary>On each track the last tier whose reward was collected.</summary>
    public int[] collected = [0, 0, 0];
    /// <summary>Points beyond the last tier, and how many times they were enough.</summary>
    public int dropPoints, drops;
    /// <summary>Days since 1970, and what that day has earned.</summary>
    public long day;
    public int dayPoints;
    /// <summary>Presents that came because friends have bought a pass.</summary>
    public int friendPresents;
    /// <summary>Percent off the passes, and power-ups that are free each day: both from tiers of this season.</summary>
    public int discount, freePowerUps;
    /// <summary>Days since 1970, and how many of that day's were used.</summary>
    public long powerUpDay;
    public int powerUpsUsed;
    /// <summary>What earlier seasons have left for the player to collect.</summary>
    public List<JSONNode> uncollected = [];
}

/// <summary>How far players have come in the season. What they haven't collected when it ends is theirs all the same.</summary>
[Service]
public sealed class Passes(PlayerStates states, PlayerStore players, Grants grants, Seasons seasons, Friendships friends, Letters letters, Database database) : IPerks
{
    /// <summary>For whoever has nothing left to buy.</summary>
    private const int CashForDiscount = 10;

    private static long Today => ServerTime.Now.ToUnixTimeSeconds() / 86_400;

    public PassState Read(string pid)
    {
        var (state, now) = (states.Read<PassState>(pid), seasons.Now);
        if (state.season == now.Number) return state;
        if (state.season > 0) state.uncollected.AddRange(Ready(state).Select(ready => ready.Reward).Concat(Drops(state)).Select(reward => reward.ToNode()));
        (state.season, state.points, state.isGold, state.isDiamond, state.collected, state.dropPoints, state.drops, state.friendPresents) = (now.Number, 0, false, false, [0, 0, 0], 0, 0, 0);
        (state.discount, state.freePowerUps) = (0, 0);
        states.Save(state);
        return state;
    }

    public int TierOf(PassState state)
    {
        var (tier, needed) = (0, 0);
        foreach (var points in seasons.Rules.Points)
        {
            if ((needed += points) > state.points) break;
            tier++;
        }
        return tier;
    }

    public IEnumerable<int> Numbers => [PerksToGive.PassDiscount, PerksToGive.FreePowerUps];

    /// <summary>Until the season ends.</summary>
    public bool Give(Grant grant, PerksToGive perk)
    {
        var state = Read(grant.Pid);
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

    public int FreePowerUpsToday(string pid) => LeftOf(Read(pid));
    private static int LeftOf(PassState state) => Math.Max(0, state.freePowerUps - (state.powerUpDay == Today ? state.powerUpsUsed : 0));

    public void UseFreePowerUp(string pid) => database.Change(() =>
    {
        var state = Read(pid);
        (state.powerUpDay, state.powerUpsUsed) = (Today, state.powerUpDay == Today ? state.powerUpsUsed + 1 : 1);
        states.Save(state);
    });

    /// <summary>Points that games can still bring today.</summary>
    public int LeftToday(string pid) => Read(pid) is var state ? seasons.Rules.PointsPerDay - (state.day == Today ? state.dayPoints : 0) : 0;

    /// <summary>Points until the next tier; null behind the last, and for who has only just begun, or not yet.</summary>
    public int? MissingForNext(string pid)
    {
        var state = Read(pid);
        var tier = TierOf(state);
        return tier > 0 && tier < seasons.Rules.Points.Length ? seasons.Rules.Points.Take(tier + 1).Sum() - state.points : null;
    }

    /// <summary>Points that no game has earned.</summary>
    public void Give(string pid, int points)
    {
        var state = Read(pid);
        Add(state, points);
        states.Save(state);
    }

    /// <summary>What the player can collect, tier by tier.</summary>
    private IEnumerable<(int Tier, Track Track, Reward Reward)> Ready(PassState state)
    {
        var tiers = seasons.Find(state.season).Value.Tiers;
        for (var tier = 1; tier <= Math.Min(TierOf(state), tiers.Length); tier++)
            foreach (var track in Enum.GetValues<Track>())
                if (tier > state.collected[(int)track] && (track == Track.Free || (track == Track.Gold ? state.isGold : state.isDiamond))) yield return (tier, track, tiers[tier - 1][(int)track]);
    }

    private IEnumerable<Reward> Drops(PassState state) => Enumerable.Repeat(seasons.Rules.LuckyDrop.Reward, state.dropPoints / seasons.Rules.LuckyDrop.Points);

    public void Collect(ApiCall call, CollectPass asked)
    {
        var state = Read(call.Pid);
        if (asked.type == TokkaraPassRewardType.UNCOLLECTED)
        {
            CollectLeft(call, state);
            return;
        }
        if (asked.season != $"{state.season}") throw new ApiException(ReturnCode.Error, "SEASON_IS_OVER");
        bool IsAsked(Track track) => asked.type == TokkaraPassRewardType.ALL || asked.type == track switch { Track.Free => TokkaraPassRewardType.FREE, Track.Gold => TokkaraPassRewardType.GOLD_PASS, _ => TokkaraPassRewardType.DIAMOND_PASS };
        var ready = Ready(state).Where(ready => ready.Tier <= asked.tier && IsAsked(ready.Track)).ToArray();
        var drops = asked.type is TokkaraPassRewardType.ALL or TokkaraPassRewardType.LUCKY_DROP ? Drops(state).ToArray() : [];
        if (ready.Length + drops.Length == 0) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        foreach (var (tier, track, _) in ready) state.collected[(int)track] = tier;
        state.dropPoints -= drops.Length * seasons.Rules.LuckyDrop.Points;
        state.drops += drops.Length;
        states.Save(state);
        grants.Give(call, $"season {state.season}", [.. ready.Select(ready => ready.Reward), .. drops]);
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
        var (state, rules) = (Read(game.Pid), seasons.Rules);
        if (state.day != Today) (state.day, state.dayPoints) = (Today, 0);
        var earned = rules.Tasks.Game + (game.Won ? rules.Tasks.Win : 0) + rules.Tasks.Home * game.Homes + rules.Tasks.Capture * game.Captures;
        earned = Math.Min(earned, rules.PointsPerDay - state.dayPoints);
        if (earned <= 0) return;
        state.dayPoints += earned;
        Add(state, earned);
        states.Save(state);
    }

    public int DropsLeft(PassState state) => Math.Max(0, seasons.Rules.LuckyDrop.Count - state.drops);

    /// <summary>What the tiers have no use for goes on to the lucky drops.</summary>
    private void Add(PassState state, int points)
    {
        var rules = seasons.Rules;
        var used = Math.Min(points, Math.Max(0, rules.Points.Sum() - state.points));
        state.points += used;
        state.dropPoints = Math.Min(state.dropPoints + points - used, DropsLeft(state) * rules.LuckyDrop.Points);
    }

    /// <summary>Gives all the points that the next tier takes: what the player had of them already counts for the one after.</summary>
    public void Skip(string pid, SkipTier asked, Purses purses)
    {
        var state = Read(pid);
        if (asked.season != $"{state.season}") throw new ApiException(ReturnCode.Error, "SEASON_IS_OVER");
        var next = TierOf(state) + 1;
        if (next != asked.tier || next > seasons.Rules.Points.Length || seasons.CashFor(next) > asked.cash) throw new ApiException(ReturnCode.Error, "GP_SKIP_REACHED_DESC");
        purses.Spend(pid, $"season {state.season}, tier {next}", cash: seasons.CashFor(next));
        Add(state, seasons.Rules.Points[next - 1]);
        states.Save(state);
    }

    /// <summary>False when the player has it already.</summary>
    public bool Own(string pid, Track track)
    {
        var state = Read(pid);
        if (track == Track.Diamond ? state.isDiamond : state.isGold) return false;
        (state.isGold, state.isDiamond) = (true, state.isDiamond || track == Track.Diamond);
        states.Save(state);
        if (players.Find(pid) is { } player)
            foreach (var friend in friends.FriendsOf(pid)) GiveFriend(friend, player);
        return true;
    }

    /// <summary>Once for each friend and season.</summary>
    private void GiveFriend(string pid, Player owner)
    {
        var (state, rules) = (Read(pid), seasons.Rules.FriendPresent);
        if (state.friendPresents >= rules.Most) return;
        state.friendPresents++;
        states.Save(state);
        letters.Send(pid, $"season {state.season} of {owner.Pid}", new("gift", "FRIEND_PASS_TITLE", "FRIEND_PASS_TEXT") { From = owner.Pid, Args = { ["NAME"] = owner.Name }, Gift = rules.Reward });
    }

    public JSONNode Tell(string pid)
    {
        var (state, node, drop) = (Read(pid), JSONNode.Object(), JSONNode.Object());
        (node["EID"], node["state"], node["time"]) = ($"{state.season}", "3", JSONNode.Object());
        node["time"]["end_time"] = (seasons.Now.Until - ServerTime.Now).TotalMilliseconds;
        (node["IPU"], node["IDU"], node["IDA"]) = (state.isGold, state.isDiamond, true);
        (node["PP"], node["DP"]) = (state.points, state.day == Today ? state.dayPoints : 0);
        (node["FTPro"], node["PTPro"], node["dTPro"]) = (state.collected[0], state.collected[1], state.collected[2]);
        (drop["isUnlocked"], drop["progressPoints"]) = (state.points >= seasons.Rules.Points.Sum(), state.dropPoints);
        if (state.discount > 0) node["discount"] = $"{state.discount}";
        (node["freePowerUps"], node["freePowerUpsLeft"]) = (state.freePowerUps, LeftOf(state));
        drop["left"] = DropsLeft(state);
        node["luckyDrop"] = drop;
        if (state.uncollected.Count > 0) (node["uncollectedRewards"] = JSONNode.Object())["rewards"] = JSONNode.Array(state.uncollected);
        return node;
    }
}
