using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.DailyBonus;

public sealed class BonusState : PlayerState
{
    /// <summary>Days since 1970, as in all of this folder.</summary>
    public long lastDay;
    /// <summary>So many bonuses the player has had.</summary>
    public int taken;
    /// <summary>The days of this round that were doubled.</summary>
    public List<int> doubled = [];
    /// <summary>Percent of the coins that each of them has brought, by the player's level then.</summary>
    public Dictionary<int, int> worths = [];
}

/// <summary>The rewards of seven days: Content/dailyBonus.json. Who stays away goes on where they were.</summary>
[Service]
public sealed class DailyBonuses(PlayerStates states, PlayerStore players, ContentFiles content)
{
    /// <param name="Doubles">Money comes once more for a clip.</param>
    private sealed record BonusDay(Reward[] Rewards, bool Doubles = false);

    private sealed record Round(BonusDay[] Days) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Days is not { Length: > 0 } || Days.Any(day => day.Rewards is not { Length: > 0 })) throw new JsonException("Each day has a reward");
        }
    }

    private readonly Content<Round> round_ = content.Open<Round>("dailyBonus");

    public static long SecondsLeft => (ServerTime.LeftToday + 999) / 1000;

    /// <summary>A day to come was noted while the clock was wrong, and counts for nothing. On the first one the new purse is present enough.</summary>
    public bool IsThere(Player player) =>
        states.Read<BonusState>(player.Pid).lastDay != ServerTime.Today && player.CreatedAt / ServerTime.Day != ServerTime.Today;

    /// <summary>Moves the player on to the next day, and gives what that brings.</summary>
    public Reward Take(string pid)
    {
        var state = states.Read<BonusState>(pid);
        if (state.taken % round_.Always.Days.Length == 0) (state.doubled, state.worths) = ([], []);
        (state.lastDay, state.taken) = (ServerTime.Today, state.taken + 1);
        var worth = state.worths[NumberOf(state.taken)] = Reward.WorthFor(players.Find(pid));
        states.Save(state);
        return Of(state.taken).Worth(worth);
    }

    /// <summary>The money of the last one once more, also after midnight: the next one waits until it's closed.</summary>
    public Reward Double(string pid)
    {
        var state = states.Read<BonusState>(pid);
        var day = NumberOf(state.taken);
        var worth = state.worths.GetValueOrDefault(day, Reward.WorthFor(players.Find(pid)));
        var last = Of(state.taken).Worth(worth).ToNode();
        if (state.taken == 0 || state.doubled.Contains(day) || !Describe(state.taken, worth).isDoubleUpEnabled)
            throw new Api.ApiException(Api.ReturnCode.Error, "COLLECTED_ALREADY");
        state.doubled.Add(day);
        states.Save(state);
        return Reward.Of(last["coins"].Long, last["cash"].Long, last["xp"].Long);
    }

    /// <summary>The round that the player is in, with the last day they have had.</summary>
    public ProgressiveDailyBonusMeta Describe(string pid)
    {
        var (state, days) = (states.Read<BonusState>(pid), round_.Always.Days.Length);
        var first = Math.Max(0, state.taken - 1) / days * days + 1;
        var worth = Reward.WorthFor(players.Find(pid));
        return new()
        {
            currentDay = state.taken == 0 ? 0 : NumberOf(state.taken),
            RewardData = Enumerable.Range(0, days)
                .ToDictionary(day => $"{day + 1}", day => Describe(first + day, state.worths.GetValueOrDefault(day + 1, worth))),
            doubleup = state.doubled.ToDictionary(day => $"{day}", _ => true),
        };
    }

    private int NumberOf(int bonus) => (bonus - 1) % round_.Always.Days.Length + 1;

    /// <param name="bonus">From 1.</param>
    private Reward Of(int bonus)
    {
        var (days, index) = (round_.Always.Days, Math.Max(0, bonus - 1));
        var day = days[index % days.Length];
        return day.Rewards[index / days.Length % day.Rewards.Length];
    }

    private ProgressiveDBDay Describe(int bonus, int worth)
    {
        static JSONNode? Given(JSONNode node) => node.Exists ? node : null;
        var (reward, days) = (Of(bonus).Worth(worth).ToNode(), round_.Always.Days);
        var (thing, booster) = (reward["assets"]["reward"].Entries.FirstOrDefault(), reward["boosters"]["reward"].Entries.FirstOrDefault());
        return new()
        {
            Coins = Given(reward["coins"])?.Long, Cash = Given(reward["cash"])?.Int, Xp = Given(reward["xp"])?.Int,
            Booster = booster.Key == null ? null : new() { type = int.Parse(booster.Key), pkgID = $"booster_{booster.Key}" },
            ChestType = reward["chests"]["reward"].Entries.FirstOrDefault().Key,
            AssetUIConfig = thing.Key == null ? null : new() { type = thing.Key, assetId = thing.Value["id"][0].Text },
            fragments = reward.Has("fragments") ? Records.Read<DailyBonusFragmentUIConfig>(reward["fragments"]["reward"]) : null,
            doubles = days[Math.Max(0, bonus - 1) % days.Length].Doubles ? true : null,
        };
    }
}
