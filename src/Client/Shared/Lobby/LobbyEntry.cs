namespace Duzu;

/// <summary>
/// The places for entries: the strip below the games, the tiles below it, the row below those, the round buttons at the top, the bar at the bottom, the popup
/// of what is free, the tile with an offer, the popup of all events.
/// </summary>
public enum LobbyPlace { Season, Event, Row, Top, Footer, RewardHub, Offer, Hub }

/// <summary>
/// A way from the lobby into a feature. The lobby asks again and again, so what an entry says follows by itself, and it is only there
/// while it has something to say.
/// </summary>
public class LobbyEntry
{
    /// <summary>The entry's name, also in statistics: "piggy_bank".</summary>
    public required string Name { get; init; }
    public required LobbyPlace Place { get; init; }
    public EventsType EventType => EventsTypes.Of(Name);
    /// <summary>The entry's name in statistics of all events.</summary>
    public string KindName => EventType == EventsType.None ? Name : $"{EventType}";
    /// <summary>The entry's picture: "Art/piggy-bank".</summary>
    public string FeatureSprite { get; init; } = "";
    public string TitleText { get; init; } = "";
    /// <summary>The text on the entry itself, in place of <see cref="TitleText"/>, for a name that changes.</summary>
    public Func<string>? Title { get; init; }
    /// <summary>The colour of the entry's tile: plum, berry, teal or cream.</summary>
    public string Colour { get; init; } = "plum";
    /// <summary>A view of its own in place of the usual card; in a <see cref="LobbyPlace.Row"/> it is 1184 wide and 340 high.</summary>
    public string View { get; init; } = "";

    /// <summary>The entry's rank: the highest comes first; of equal ones that which ends first.</summary>
    public int Priority { get; init; }
    /// <summary>The place that is kept for the entry, from 1; 0 for none. A tile only begins there: later it stays where the player has seen it.</summary>
    public int KeptPlace { get; init; }

    public Func<bool> IsThere { get; init; } = () => true;
    /// <summary>How many things wait behind the entry for the player to take. What a clip would bring doesn't count.</summary>
    public Func<int>? Badge { get; init; }
    /// <summary>Whether something behind the entry is new, which a dot without a number says until the player has seen it.</summary>
    public Func<bool>? CanShowRedDot { get; init; }
    /// <summary>Whether the entry has something new to see. In the bar a light passes over the entry; a tile's picture glows.</summary>
    public Func<bool>? Shines { get; init; }
    /// <summary>The feature for which the badge counts. Only so many features show a badge at once; the others wait.</summary>
    public DuzuFeature? Feature { get; init; }
    public Func<long>? SecondsLeft { get; init; }
    /// <summary>The percentage off something that is sold behind the entry.</summary>
    public Func<int>? Sale { get; init; }
    /// <summary>A text in place of the time that is left.</summary>
    public Func<string>? Note { get; init; }
    /// <summary>The entry's picture at the moment, in place of <see cref="FeatureSprite"/>, when it changes.</summary>
    public Func<string>? Face { get; init; }
    /// <summary>The number of coins that the entry shows while it has no time to show; below 0 for none.</summary>
    public Func<long>? Amount { get; init; }
    /// <summary>The player's progress towards the next step; null while there is none to show.</summary>
    public Func<EventMileStoneMetaForView?>? GetCardProgress { get; init; }
    /// <summary>News that it says once, in a bubble beside it; null for nothing.</summary>
    public Func<LobbyNews?>? News { get; init; }
    /// <summary>
    /// The picture of something that the player has won for this entry while it was behind "All events": when those open, it flies to the entry's card.
    /// </summary>
    public string TrailSprite { get => trails_.Value.GetValueOrDefault(Name, ""); set => trails_.Value[Name] = value; }
    private static readonly PerSession<Dictionary<string, string>> trails_ = new(static () => []);
    /// <summary>Called when the entry's card has come into sight.</summary>
    public Action? Shown { get; init; }
    /// <summary>The view of a <see cref="LobbyFooterToolTip"/> at its place of the bar.</summary>
    public string ToolTip { get; init; } = "";
    /// <summary>Whether the entry works without a connection; all others say that they need one.</summary>
    public bool WorksOffline { get; init; }
    public required Action OnCardClick { get; init; }

    public void Press()
    {
        SoundManager.Instance.PlayClickSound();
        if (!WorksOffline && Utils.CheckAndShowOfflinePopup(Press)) return;
        TW.StatsController.CountV2("button", 1, "lobby_entry", Name);
        // Whoever has found it needn't be told, nor what would be said next of the same place.
        var told = new HashSet<string>();
        while (LobbyEntries.Ask(News) is { IsSeen: false } news && (told.Count == 0 || news.OnSliderButtonClick == null) && told.Add(news.Id))
            EventHubLobbyType.SaveEventLiveShown(news);
        if (LobbyEntries.Ask(IsThere, true)) OnCardClick();
        else LastLobby.Open(this);
    }
}

/// <summary>All entries of the lobby. Features add theirs as rows.</summary>
public static class LobbyEntries
{
    private const int MostTiles = 6;
    private static readonly LobbyEntry[] ofFeatures_ = [.. FeatureList.Rows<LobbyEntry>()];

    public static IReadOnlyList<LobbyEntry> All { get; set; } = ofFeatures_;
    /// <summary>Finds an entry by its name. When its feature isn't part of the game, returns an entry that never shows.</summary>
    public static LobbyEntry Find(string name) => Array.Find(ofFeatures_, entry => entry.Name == name)
        ?? new() { Name = name, Place = LobbyPlace.Hub, IsThere = static () => false, OnCardClick = static () => { } };

    /// <summary>An entry for a feature that newcomers can't use yet: they find it among all events, with the level that opens it.</summary>
    /// <param name="show">Shows what can be seen of it until then; null for a word alone.</param>
    internal static EventHubUI Locked(string name, string picture, string token, Func<int> level, Func<bool> isThere, Action? show = null)
    {
        Dictionary<string, string> Level() => new() { ["NUM"] = $"{level()}" };
        return new()
        {
            Name = name + "_locked", Place = LobbyPlace.Hub, FeatureSprite = picture, TitleText = token, IsThere = isThere,
            LevelLock = level, OnCardClick = show ?? (() => Toast.Show("UNLOCK_TEXT_TOKEN", Level())),
        };
    }

    /// <summary>How many entries there is room for.</summary>
    /// <param name="place">The place of the entries.</param>
    /// <param name="count">How many would like to stand there.</param>
    private static int Room(LobbyPlace place, int count) => place switch
    {
        LobbyPlace.Event => EventHubController.HasHub ? 3 : count > MostTiles ? MostTiles - 1 : MostTiles,
        LobbyPlace.Top => 2,
        LobbyPlace.Footer => 5,
        _ => 1,
    };

    /// <summary>The entries of a place that have something to say, the most important first.</summary>
    public static IEnumerable<LobbyEntry> Running(LobbyPlace place) => All.Where(entry => entry.Place == place && Ask(entry.IsThere))
        .OrderByDescending(entry => entry.Priority).ThenBy(entry => Ask(entry.SecondsLeft, long.MaxValue));

    /// <summary>The entries for which a place has room. Tiles stay where they are, also from visit to visit, and what is new takes the last place.</summary>
    public static List<LobbyEntry> Shown(LobbyPlace place)
    {
        var (kept, others) = (new List<LobbyEntry>(), new List<LobbyEntry>());
        // Among equals, tiles that were there before stay.
        var running = place != LobbyPlace.Event ? Running(place)
            : Running(place).OrderByDescending(entry => entry.Priority).ThenBy(entry => !LastLobby.Tiles.Contains(entry.Name));
        if (place == LobbyPlace.Event && !EventHubController.HasHub) running = running.Concat(WithoutRoom).Concat(Running(LobbyPlace.Hub));
        else if (place == LobbyPlace.Event && EventHubController.IsEligibleForEventHubStatic())
            running = running.Where(entry => entry.EventType == EventsType.None);
        foreach (var entry in running) (entry.KeptPlace > 0 ? kept : others).Add(entry);
        foreach (var entry in kept.OrderBy(entry => entry.KeptPlace)) others.Insert(Math.Min(entry.KeptPlace - 1, others.Count), entry);
        var shown = others.Take(Room(place, others.Count));
        if (place == LobbyPlace.Event) shown = shown.OrderBy(entry => LastLobby.Tiles.IndexOf(entry.Name) is >= 0 and var before ? before : int.MaxValue);
        return [.. shown];
    }

    private static IEnumerable<LobbyEntry> WithoutRoom => new[] { LobbyPlace.Season, LobbyPlace.Row, LobbyPlace.Top, LobbyPlace.Footer }.SelectMany(place =>
        Running(place)
            .Except(Shown(place)));

    /// <summary>Whether some events can only be reached through "All events".</summary>
    internal static bool HasMore(List<LobbyEntry> tiles) =>
        EventHubController.HasHub ? Listed.Count > tiles.Count : Listed.Exists(entry => entry.Place != LobbyPlace.Offer && !tiles.Contains(entry));

    /// <summary>The entries of the popup of all events: the events, entries that found no room elsewhere, and at the end what is sold.</summary>
    public static List<LobbyEntry> Listed =>
        [.. Running(LobbyPlace.Event).Where(entry => entry.View.Length == 0), .. Running(LobbyPlace.Hub), .. WithoutRoom, .. Running(LobbyPlace.Offer)];

    /// <summary>
    /// Asks a feature something. When there is no question, or it fails, the answer is <paramref name="otherwise"/>: one feature's failure doesn't disturb
    /// the others.
    /// </summary>
    internal static T Ask<T>(Func<T>? question, T otherwise = default!)
    {
        if (question == null) return otherwise;
        var answer = otherwise;
        Log.Guard(() => answer = question());
        return answer;
    }
}
