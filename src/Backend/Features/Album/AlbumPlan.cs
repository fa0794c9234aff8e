using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Vantor;

namespace Duzu.Backend.Album;

/// <summary>Packs of stickers, as clients name them.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<CardPack>))]
public enum CardPack { BRONZE, SILVER, GOLD }

/// <summary>What holds for every album: Content/albums.json.</summary>
/// <param name="UnlockLevel">The level from which players have an album.</param>
/// <param name="Reminders">When players who are away are reminded of the album.</param>
public sealed record AlbumRules(Recurring When, int Games, int UnlockLevel, EventLocalNotificationRule[] Reminders, Dictionary<CardPack, PackRules> Packs,
    string[] Order) : LiveRules(When, Games, Order)
{
    public override void OnDeserialized()
    {
        base.OnDeserialized();
        if (Enum.GetValues<CardPack>().Except(Packs.Keys).Any()) throw new JsonException("Each pack needs its contents");
    }
}

/// <param name="Least">The stars that one sticker has at least.</param>
/// <param name="New">How many of a pack's stickers aren't in the player's album yet, as long as any is missing.</param>
/// <param name="Odds">Of a hundred stickers, how many have one star, two, and so on. The one that <paramref name="Least"/> promises isn't counted.</param>
public sealed record PackRules(int Cards, int Least, int New, double[] Odds) : IJsonOnDeserialized
{
    /// <summary>The odds that players read, which also count the sticker with a promised number of stars.</summary>
    [JsonIgnore]
    public double[] Shares =>
        [.. Odds.Select((odds, i) => (odds * (Cards - 1) + (i + 1 < Least ? 0 : odds / Odds[(Least - 1)..].Sum() * 100)) / Cards)];

    public void OnDeserialized()
    {
        if (Odds.Length != AlbumPlan.MostStars || Math.Abs(Odds.Sum() - 100) > .01 || Odds.Min() <= 0)
            throw new JsonException("All stickers can be in a pack, and their odds make a hundred");
        if (Cards < 1 || Least is < 1 or > AlbumPlan.MostStars || New < 0 || New >= Cards) throw new JsonException("A pack promises what can be in it");
    }
}

/// <summary>One album.</summary>
/// <param name="Bundle">The album's folder in Albums: pictures, colours and texts.</param>
/// <param name="Version">A number that rises with each change in the album's folder.</param>
/// <param name="Reward">The reward for the whole album.</param>
public sealed record AlbumPlan(string Bundle, int Version, PagePlan[] Pages, Reward Reward) : IJsonOnDeserialized
{
    public const int MostStars = 5;

    [JsonIgnore]
    public IEnumerable<(string Id, int Stars)> Stickers =>
        Pages.SelectMany(page => page.Stars.Select((stars, i) => ($"{page.Id}-{i + 1}", stars)));

    public void OnDeserialized()
    {
        if (Enumerable.Range(1, MostStars).Except(Stickers.Select(sticker => sticker.Stars)).Any())
            throw new JsonException("There are stickers of one to five stars");
        LiveRules.CheckPages(Pages.Select(page => page.Id));
    }
}

/// <param name="Stars">The stars of each sticker.</param>
public sealed record PagePlan(string Id, int[] Stars, Reward Reward);
