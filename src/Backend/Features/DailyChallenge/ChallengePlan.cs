using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.DailyChallenge;

/// <summary>The rules of the daily challenges: Content/dailyChallenge.json.</summary>
/// <param name="Begins">The first day, and the first time that the stars begin anew.</param>
/// <param name="ResetDays">The days for which stars are gathered.</param>
/// <param name="Price">The price of another task; the first one that replaces an open task is free each day.</param>
/// <param name="Clips">How many clips a day bring tasks further, each by one step.</param>
/// <param name="Buckets">The tasks of each place, from easy to hard. Every day brings the next one of each.</param>
/// <param name="Tiers">What stars lead to, one after the other; the last one comes again and again.</param>
public sealed record ChallengePlan(DateTimeOffset Begins, int ResetDays, int UnlockLevel, ChallengePrice Price, int Clips, DailyTask[][] Buckets,
    ChallengeTier[] Tiers) : IJsonOnDeserialized
{
    public void OnDeserialized()
    {
        if (ResetDays < 1 || Buckets.Length == 0 || Tiers.Length == 0 || Tiers.Any(tier => tier.Stars < 1))
            throw new JsonException("There are tasks, and stars lead somewhere");
        // Two of the kinds of tasks in one place may be taken by the other places.
        if (Buckets.Any(tasks => tasks.Where(task => task.IsInGames).Select(task => task.Deed).Distinct().Count() <= Buckets.Length))
            throw new JsonException("Each place has enough kinds of tasks to differ from the others and from itself");
    }
}

public sealed record ChallengePrice(string Type, int Amount);
public sealed record ChallengeTier(int Stars, Reward Reward);

/// <param name="Ads">Whether clips bring the task further.</param>
/// <param name="Cta">Where the task is done, when that is neither a game nor the lobby itself.</param>
public sealed record DailyTask(
    [property: JsonConverter(typeof(JsonStringEnumConverter<QuestDeed>))] QuestDeed Deed, int Count, int Stars, Reward Reward,
    [property: JsonConverter(typeof(JsonStringEnumConverter<RuleType>))] RuleType Rule = RuleType.NONE,
    [property: JsonConverter(typeof(JsonStringEnumConverter<GameType>))] GameType Type = GameType.NONE, long Bet = 0, bool Ads = false, string Cta = "")
        : IJsonOnDeserialized
{
    public bool IsInGames => Deed < QuestDeed.Chest;
    /// <summary>The reward, when that is money of one kind and nothing else.</summary>
    public ChallengePrice? Money => Reward.ToNode() switch
    {
        { Count: 1 } coins when coins.Has("coins") => new("coins", coins["coins"].Int),
        { Count: 1 } cash when cash.Has("cash") => new("cash", cash["cash"].Int),
        _ => null,
    };
    public PlayedAt Where => new(Rule, Type, Bet);
    public bool Takes(PlayedAt game) => game.Suits(Rule, Type, Bet);

    /// <summary>The route by which clients lead to the task. Only a task for which any game counts leads on to another game like the last one.</summary>
    public string Route => !IsInGames ? Cta : "onlineGameStartPopUp." + Type switch
    {
        GameType.NONE => Bet > 0 ? "bet" : "generic",
        GameType.TYPE_PRIVATE => "private",
        _ => $"{Type}"["TYPE_".Length..],
    } + (Rule == RuleType.NONE ? "" : $".{Rule}".ToLowerInvariant());

    public void OnDeserialized()
    {
        if (Count < 1 || Stars < 1 || IsInGames && Cta.Length > 0) throw new JsonException("A task takes something, brings stars, and can be done somewhere");
    }
}
