using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Achievements;

/// <summary>What a medal counts. The kinds from <see cref="Beaten"/> on are counted only since there is such a medal.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<Counted>))]
public enum Counted
{
    Played, Won, Homes, Captures, Sixes, Streak, WithFriends, Earned, Level, Things, Friends, Days,
    Beaten, Peaceful, CapturesAtOnce, SixesAtOnce, AsGuest, Lost, Second, League, DaysInRow, Chest, Gift, Spin,
}

/// <summary>The medals, of Content/achievements.json.</summary>
/// <param name="Rewards">The rewards by worth, for each star.</param>
/// <param name="Localization">Texts of medals that clients don't know yet: { "Localized_en": { "ACHIEVEMENT_NEW": "Brand new" } }.</param>
public sealed record Medals(Dictionary<string, Star[]> Rewards, Dictionary<string, Medal> Tasks, JsonObject? Localization = null) : IJsonOnDeserialized
{
    private const int Stars = 3;

    public void OnDeserialized()
    {
        if (Rewards.Values.Any(stars => stars.Length != Stars) || Tasks.Values.Any(medal => !Rewards.ContainsKey(medal.Worth)))
            throw new JsonException("Every medal has three stars, which are worth something");
        if (Tasks.Values.Any(medal => medal.Quantity.Length != Stars || medal.Quantity[0] < 1
            || !medal.Quantity.SequenceEqual(medal.Quantity.Order().Distinct())))
            throw new JsonException("Every star takes more than the one before");
    }
}

public sealed record Star(long Coins = 0, long Cash = 0, long Xp = 0);

/// <param name="Quantity">The count that each star needs.</param>
/// <param name="Text">The name of another medal whose text this one has, too.</param>
/// <param name="Rule">The rule of the games that count; NONE for any.</param>
/// <param name="Homes">How many pawns the player has to bring home in a game that counts.</param>
/// <param name="Kind">The kind of things that count, such as "dice"; empty for any.</param>
/// <param name="Title">The name by which clients know a medal that they count, too.</param>
/// <param name="Ranking">Texts that take the place of the numbers.</param>
public sealed record Medal(Counted Counts, int[] Quantity, string Worth = "small", string Text = "",
    [property: JsonConverter(typeof(JsonStringEnumConverter<RuleType>))] RuleType Rule = RuleType.NONE,
    [property: JsonConverter(typeof(JsonStringEnumConverter<GameType>))] GameType Type = GameType.NONE, long Bet = 0, int? Homes = null, string Kind = "",
    string Rarity = "", string[]? Ranking = null, string Title = "")
{
    /// <summary>Whether this feature keeps the medal's count; all others are known from elsewhere.</summary>
    public bool IsKept => Counts >= Counted.Beaten || HasConditions;
    public bool IsBest => Counts is Counted.CapturesAtOnce or Counted.SixesAtOnce or Counted.League or Counted.DaysInRow;
    private bool HasConditions => (Rule, Type, Bet, Homes) != (RuleType.NONE, GameType.NONE, 0, null);

    public int In(GameResult game)
    {
        if (!PlayedAt.Of(game).Suits(Rule, Type, Bet) || Homes is { } homes && homes != game.Homes) return 0;
        return Counts switch
        {
            Counted.Played => 1,
            Counted.Won => game.Won ? 1 : 0,
            Counted.Beaten => game.Beaten.Count,
            Counted.Peaceful => game is { Won: true, Captures: 0 } ? 1 : 0,
            Counted.CapturesAtOnce => game.Captures,
            Counted.SixesAtOnce => game.Sixes,
            Counted.AsGuest => game.Board.Length > 0 ? 1 : 0,
            Counted.Lost => game.Won ? 0 : 1,
            Counted.Second => game is { Won: false, Prize: > 0 } ? 1 : 0,
            _ => 0,
        };
    }
}
