using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.DailyBonus;

public sealed class BonusState : PlayerState
{
    /// <summary>The last day with a bonus, counted from 1970, as all days in this folder.</summary>
    public long lastDay;
    /// <summary>How many bonuses the player has had, as earlier versions kept it; 0 since then.</summary>
    public int taken;
    /// <summary>The last bonus: its round from 0, and its day from 1. A round can have another length by now.</summary>
    public int round, day;
    /// <summary>The days of this round that were doubled.</summary>
    public List<int> doubled = [];
    /// <summary>For each day of this round, the percentage of its coins that the player got, by their level then.</summary>
    public Dictionary<int, int> worths = [];
}

/// <summary>The rewards of seven days: Content/dailyBonus.json. Whoever stays away goes on where they were.</summary>
[Service]
public sealed class DailyBonuses(PlayerStates states, PlayerStore players, ContentFiles content)
{
    /// <param name="Doubles">Whether the day's money comes once more for a clip.</param>
    private sealed record BonusDay(Reward[] Rewards, bool Doubles = false)
    {
        public Reward In(int round) => Rewards[round % Rewards.Length];
    }

    private sealed record Round(BonusDay[] Days) : IJsonOnDeserialized
    {
        public BonusDay Find(int day) => Days[Math.Clamp(day, 1, Days.Length) - 1];

        public void OnDeserialized()
        {
            if (Days is not { Length: > 0 } || Days.Any(day => day.Rewards is not { Length: > 0 })) throw new JsonException("Each day has a reward");
        }
    }

    private readonly Content<Round> round_ = content.Open<Round>("dailyBonus");

    public static long SecondsLeft => (ServerTime.LeftToday + 999) / 1000;

    /// <summary>
    /// Whether there is a bonus for the player today. On their first day there is none, as new players have enough. A bonus that was noted for a day
    /// to come, while the clock was wrong, doesn't count.
    /// </summary>
    public bool IsThere(Player player) =>
        states.Read<BonusState>(player.Pid).lastDay != ServerTime.Today && player.CreatedAt / ServerTime.Day != ServerTime.Today;

    private BonusState Read(string pid)
    {
        var (state, days) = (states.Read<BonusState>(pid), round_.Always.Days.Length);
        if (state.taken > 0) (state.round, state.day, state.taken) = ((state.taken - 1) / days, (state.taken - 1) % days + 1, 0);
        return state;
    }

    /// <summary>Moves the player on to the next day of the round, and returns its reward.</summary>
    public Reward Take(string pid)
    {
        var (state, all) = (Read(pid), round_.Always);
        if (state.day >= all.Days.Length) (state.round, state.day) = (state.round + 1, 0);
        if (state.day == 0) (state.doubled, state.worths) = ([], []);
        (state.lastDay, state.day) = (ServerTime.Today, state.day + 1);
        var worth = state.worths[state.day] = Reward.WorthFor(players.Find(pid));
        states.Save(state);
        return all.Find(state.day).In(state.round).Worth(worth);
    }

    /// <summary>Gives the money of the last bonus once more, also after midnight: the next bonus waits until this one is closed.</summary>
    public Reward Double(string pid)
    {
        var (state, all) = (Read(pid), round_.Always);
        var worth = state.worths.GetValueOrDefault(state.day, Reward.WorthFor(players.Find(pid)));
        if (state.day == 0 || state.doubled.Contains(state.day) || !TermsOf(all, state.round, state.day, worth).isDoubleUpEnabled)
            throw new Api.ApiException(Api.ReturnCode.Error, "COLLECTED_ALREADY");
        var last = all.Find(state.day).In(state.round).Worth(worth).ToNode();
        state.doubled.Add(state.day);
        states.Save(state);
        return Reward.Of(last["coins"].Long, last["cash"].Long, last["xp"].Long);
    }

    /// <summary>The round that the player is in, with the last day they have had.</summary>
    public ProgressiveDailyBonusMeta RoundOf(string pid)
    {
        var (state, worth, all) = (Read(pid), Reward.WorthFor(players.Find(pid)), round_.Always);
        return new()
        {
            currentDay = Math.Min(state.day, all.Days.Length),
            RewardData = Enumerable.Range(1, all.Days.Length)
                .ToDictionary(day => $"{day}", day => TermsOf(all, state.round, day, state.worths.GetValueOrDefault(day, worth))),
            doubleup = state.doubled.ToDictionary(day => $"{day}", _ => true),
        };
    }

    private static ProgressiveDBDay TermsOf(Round all, int round, int day, int worth)
    {
        static JSONNode? Given(JSONNode node) => node.Exists ? node : null;
        var given = all.Find(day).In(round).Worth(worth);
        var (reward, isOne) = (given.ToNode(), given.ToMap() is { Count: 1 } things && !things.Values.Single().Contains(';'));
        var (thing, booster) = (reward["assets"]["reward"].Entries.FirstOrDefault(), reward["boosters"]["reward"].Entries.FirstOrDefault());
        var terms = new ProgressiveDBDay
        {
            Coins = Given(reward["coins"])?.Long, Cash = Given(reward["cash"])?.Int, Xp = Given(reward["xp"])?.Int,
            Booster = booster.Key == null ? null : new() { type = int.Parse(booster.Key), pkgID = $"booster_{booster.Key}" },
            ChestType = reward["chests"]["reward"].Entries.FirstOrDefault().Key,
            AssetUIConfig = thing.Key == null ? null : new() { type = thing.Key, assetId = thing.Value["id"][0].Text },
            fragments = reward.Has("fragments") ? Records.Read<DailyBonusFragmentUIConfig>(reward["fragments"]["reward"]) : null,
            doubles = all.Find(day).Doubles ? true : null,
        };
        var isSaid = terms is not { Coins: null, Cash: null, Xp: null, Booster: null, ChestType: null, AssetUIConfig: null, fragments: null };
        if (!isOne || !isSaid) terms.things = reward;
        return terms;
    }
}
