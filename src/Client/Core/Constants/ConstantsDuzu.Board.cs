/*
 * Gathers the fixed tables of the board: colours of seats and cells, overlays by board name, and
 * lookups between numberings and between enumerations. GameColorOrder is read by position, so
 * reordering it recolours the seats. The other tables are read by key.
 */
using SkiaSharp;

namespace Duzu;

public static partial class ConstantsDuzu
{
    /// <summary>By the colour index of a seat.</summary>
    public static readonly IReadOnlyList<SKColor> GameColorOrder = [new(255, 0, 0), new(0, 255, 0), new(255, 235, 4), new(0, 0, 255)];

    // Tints of highlighted cells.
    public static readonly SKColor PREVIEW_RED = new(255, 121, 121);
    public static readonly SKColor PREVIEW_ORANGE = new(255, 170, 80);

    /// <summary>Overlay of a board's seats: red, green, blue and opacity.</summary>
    public static readonly IReadOnlyDictionary<string, string> BoardsHexColorVal = new Dictionary<string, string>
    {
        ["Default"] = "#273A6AAA", ["Ocean"] = "#09163573", ["Neon"] = "#09163574", ["Veggie"] = "#09163578", ["Tribal"] = "#09163578",
        ["Lava"] = "#09163596", ["Music"] = "#0916357D", ["Space"] = "#0916357D", ["Spooky"] = "#09163582",
    };

    /// <summary>
    /// The two cell maps serve opposite directions and must stay inverses of each other. The field
    /// is readonly but the dictionary isn't, so an entry changed here is changed for all who read
    /// it.
    /// </summary>
    public static readonly SortedDictionary<int, int> ServerPosToBoardPosMap = RushCells.ToBoard;
    public static readonly SortedDictionary<int, int> BoardToServerPosMap = RushCells.ToServer;

    /// <summary>
    /// Holds only features that are events. STORE, for one, has no entry, so the indexer would
    /// throw for it; use TryGetValue for an arbitrary feature.
    /// </summary>
    public static readonly IReadOnlyDictionary<DuzuFeature, EventsType> FeatureToEventTypeMap = new Dictionary<DuzuFeature, EventsType>
    {
        [DuzuFeature.CO_OP_EVENT] = EventsType.Coop, [DuzuFeature.STREAK_EVENT] = EventsType.Streak, [DuzuFeature.QUEST_EVENT] = EventsType.Quest,
        [DuzuFeature.RACE_EVENT] = EventsType.RaceEvent, [DuzuFeature.COLLECTION_EVENT] = EventsType.Collection, [DuzuFeature.ALBUM_EVENT] = EventsType.Album,
    };
}
