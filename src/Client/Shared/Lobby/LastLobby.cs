using Vantor;

namespace Duzu;

/// <summary>An entry of the lobby as the player last saw it; it's shown so until the server has told what there is now.</summary>
public sealed class SeenEntry
{
    public string name = "", picture = "", title = "", colour = "";
    /// <summary>The name of a picture that an event has brought: its bundle is read later.</summary>
    public string? art;
}

/// <summary>Keeps how the player left the lobby, and shows it so until they are signed in: nothing moves under a hand that is about to press.</summary>
internal sealed class LastLobby
{
    /// <summary>How many times the lobby looks, after the login, whether the server has told the live events. Then it goes on without them.</summary>
    private const int MostQuestions = 10;
    /// <summary>Seconds after a press until the player is told that the server hasn't answered yet.</summary>
    private const double Patience = 3;
    /// <summary>An entry that isn't there yet, and when the player pressed it.</summary>
    private static readonly PerSession<(string Name, double At)> pressed_ = new(static () => ("", 0));
    /// <summary>The tiles, by player: a newcomer gets an id while they look round.</summary>
    private static readonly PerSession<Dictionary<string, List<string>>> tiles_ = new(static () => []);

    /// <summary>The names of the tiles, in the order in which the player has seen them.</summary>
    public static List<string> Tiles => tiles_.Value.TryGetValue(DuzuCache.Pid, out var tiles) ? tiles
        : tiles_.Value[DuzuCache.Pid] = Names(DuzuCache.LastLobby.GetValueOrDefault($"{LobbyPlace.Event}") ?? []);
    private static List<string> Names(List<SeenEntry> entries) => entries.ConvertAll(static entry => entry.name);

    private readonly Dictionary<LobbyPlace, List<LobbyEntry>> seen_ = [];
    /// <summary>The entries that were last stored for each place, and the language in which their titles were stored.</summary>
    private readonly Dictionary<LobbyPlace, (Languages Language, List<LobbyEntry> Entries)> known_ = [];
    private bool isOver_;
    private ActionShowGenericPopup? late_;
    private int questions_;

    public LastLobby() => pressed_.Value = ("", 0);

    /// <summary>
    /// The entries of a place as the player left it; null once the server has told the present ones, and for players who haven't been here before.
    /// </summary>
    public List<LobbyEntry>? Find(LobbyPlace place)
    {
        if (isOver_ || !DuzuCache.LastLobby.TryGetValue($"{place}", out var entries)) return null;
        if (!seen_.ContainsKey(place)) seen_[place] = [.. entries.Where(IsKnown).Select(entry => Recall(place, entry))];
        return seen_[place];
    }

    /// <summary>Whether this version of the game has the entry.</summary>
    private static bool IsKnown(SeenEntry seen) => LobbyEntries.All.Append(EventHubFeature.Hub).Any(entry => entry.Name == seen.name);

    private static LobbyEntry Recall(LobbyPlace place, SeenEntry seen)
    {
        var entry = LobbyEntries.All.Append(EventHubFeature.Hub).FirstOrDefault(entry => entry.Name == seen.name && entry.Place == place);
        if (entry != null && LobbyEntries.Ask(entry.IsThere)) return entry;
        if (seen.art != null) Engine.Art.Give(seen.picture, seen.art);
        // Its feature knows nothing yet, and isn't asked; a view of its own would leave a gap among the tiles.
        return new()
        {
            Name = seen.name, Place = place, FeatureSprite = seen.picture, Colour = seen.colour,
            // Texts of events may come with the login, too.
            TitleText = TWLanguageManager.Instance.KnownOr(seen.title, entry?.TitleText ?? ""),
            View = place == LobbyPlace.Event ? "" : entry?.View ?? "", IsThere = () => false, OnCardClick = () => { },
        };
    }

    public void Refresh()
    {
        if (isOver_) return;
        if (UserController.Instance is not { UserOnlineLoginComplete: true, ExtendedUserDataFetchComplete: true }
            || !VantorController.Instance.HasServerAnswered && ++questions_ <= MostQuestions)
        {
            if (pressed_.Value is not { Name.Length: > 0 } early || Clock.RealTime < early.At + Patience) return;
            pressed_.Value = (early.Name, double.MaxValue);
            late_ = Utils.OfflineMessage("CONNECTING_TOKEN");
            late_.Say(MachineFault.Server);
            late_.RunAction();
            return;
        }
        isOver_ = true;
        // Who has closed the message doesn't wait any more.
        var pressed = late_?.Withdraw() != false ? pressed_.Value.Name : "";
        pressed_.Value = ("", 0);
        Enum.GetValues<LobbyPlace>().SelectMany(LobbyEntries.Running).FirstOrDefault(entry => entry.Name == pressed)?.Press();
    }

    /// <summary>Remembers what the player has pressed: what it leads to comes with the login, and opens then.</summary>
    public static void Open(LobbyEntry entry) => pressed_.Value = (entry.Name, Clock.RealTime);

    public void Remember(LobbyPlace place, List<LobbyEntry> entries)
    {
        if (!isOver_ || known_.TryGetValue(place, out var known) && known.Language == DuzuCache.Language && known.Entries.SequenceEqual(entries)) return;
        known_[place] = (DuzuCache.Language, entries);
        var all = DuzuCache.LastLobby;
        List<SeenEntry> seen = all[$"{place}"] = [.. entries.Select(See)];
        DuzuCache.LastLobby = all;
        if (place != LobbyPlace.Event) return;
        // What is missing may only be late.
        Tiles.AddRange([.. Names(seen).Except(Tiles)]);
    }

    private static SeenEntry See(LobbyEntry entry)
    {
        var picture = LobbyEntries.Ask(entry.Face, entry.FeatureSprite)!;
        return new()
        {
            name = entry.Name, picture = picture, art = Engine.Art.Given(picture), title = LobbyEntries.Ask(entry.Title, entry.TitleText)!,
            colour = entry.Colour,
        };
    }
}
