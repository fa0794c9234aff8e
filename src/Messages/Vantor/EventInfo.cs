namespace Duzu;

/// <summary>The state of an event's season; servers know it by number.</summary>
public enum FeatureState { NONE_STATE = -2, PUBLISHED = 3, STARTED = 5, END = 7, INCOOLDOWN = 9, REWARD_COLLECT = 13 }

/// <summary>Where a player stands in an event.</summary>
public enum FeatureUserState
{
    /// <summary>The player takes no part.</summary>
    USER_NONE = -2,
    USER_START = -1, USER_IN_ELIGIBILITY_WINDOW = 0, USER_ELIGIBILITY_MET = 1, USER_ASSIGNED = 2, USER_ACTIVE = 4,
    /// <summary>The event waits for the player to decide something.</summary>
    USER_PAUSED = 6,
    USER_COMPLETED = 50,
}

/// <summary>The present season of an event, and who is in it.</summary>
public sealed class EventFeatureInfo
{
    [Key("SE")] public int Season;
    [Key("SeasonState")] public FeatureState SeasonState;
    [Key("ST", "state")] public FeatureUserState State;
    /// <summary>When the event begins, in seconds since 1970; <see cref="Expiry"/> is when it ends.</summary>
    [Key("STA")] public long Start;
    [Key("EX")] public long Expiry = -1;
    [Key("UI")] public string UniqueId = "";
    /// <summary>What is known of each player in the event, by their id. Data of a single player may stand here without an id.</summary>
    [Key("DT")] public Dictionary<string, PlayerSpecificData> PlayerFeatureInfoMap = [];

    /// <summary>Updates the players that a message names; the others stay as they are.</summary>
    public void ApplyIncrementalUpdate(JSONNode node)
    {
        foreach (var (pid, player) in node["DT"].Entries)
            if (PlayerFeatureInfoMap.TryGetValue(pid, out var known)) known.ApplyIncrementalUpdate(player);
            else PlayerFeatureInfoMap[pid] = Records.Read<PlayerSpecificData>(player);
    }
}

/// <summary>What is known of one player in one event.</summary>
public sealed class PlayerSpecificData
{
    [Key("state")] public FeatureUserState State = FeatureUserState.USER_NONE;
    [Key("points")] public int Points;
    /// <summary>How many of the points have come since the player last collected.</summary>
    [Key("ptsSinceClaim")] public int? PointsSinceLastClaim;
    /// <summary>The place, from 1, where players compete.</summary>
    [Key("rank")] public int? Rank;
    [Key("recovery")] public Recovery? Recovery;
    /// <summary>Which parts of an event are in play, by their kind.</summary>
    [Key("activeEmbeddedFeatures")] public Dictionary<string, ActiveEmbeddedFeatureState>? ActiveEmbeddedFeatures;
    [Key("currency")] public Dictionary<string, CurrencyData>? Currency;
    [Key("pages")] public Dictionary<string, Page>? Pages;

    public int Lives => Recovery?.Lives.TotalLives ?? 0;
    public int GetCurrencyCount(string name) => Currency?.GetValueOrDefault(name)?.Count ?? 0;
    public Page? GetPage(string id) => Pages?.GetValueOrDefault(id);

    /// <summary>Updates what a message names: state, parts in play, currencies and cards. Points only come with a whole record.</summary>
    public void ApplyIncrementalUpdate(JSONNode node)
    {
        var news = JSONNode.Object();
        foreach (var key in new[] { "state", "activeEmbeddedFeatures", "currency" })
            if (node[key].Exists) news[key] = node[key];
        Records.Fill(this, news);
        foreach (var (id, told) in node["pages"].Entries)
        {
            Pages ??= [];
            if (!Pages.TryGetValue(id, out var page)) Pages[id] = page = new();
            foreach (var (card, owned) in told["cards"].Entries)
                if (owned.Has("count")) page.Cards[card] = new() { Count = owned["count"].Int };
        }
    }

    public sealed class Page
    {
        [Key("cards")] public Dictionary<string, CurrencyData> Cards = [];

        /// <summary>How many of a card the player has.</summary>
        /// <param name="id">The card's id, with or without its page's.</param>
        public int CardCount(string id) => Cards.GetValueOrDefault(id[(id.IndexOf('-') + 1)..])?.Count ?? 0;
        public int UniqueOwnedCardCount => Cards.Values.Count(card => card.Count > 0);
    }

    public sealed class CurrencyData
    {
        [Key("count")] public int Count;
    }
}

public sealed class Recovery
{
    [Key("lives")] public Lives Lives = new();
}

public sealed class Lives
{
    [Key("totalLives")] public int TotalLives;
}

public sealed class ActiveEmbeddedFeatureState
{
    [Key("set")] public List<string> Set = [];
}

/// <summary>Rewards that wait, under the event's season: "torchValley_4", or "wayfarers-moon_2" for a part of it.</summary>
public sealed class FeatureResultsInfo
{
    [Key("RW")] public JSONNode RewardsJson = JSONNode.None;
    /// <summary>How many of the season's rewards the player has collected.</summary>
    [Key("CRI")] public int ClaimedRewardIndices;
    [Key("rank", "RA")] public int? Rank;
    [Key("clientMeta")] public ClientMeta? ClientMeta;
}
