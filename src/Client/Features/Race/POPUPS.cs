/*
 * Registers the race's popups: each Add takes a path and returns the number that the field keeps,
 * once, when the static class is initialised.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int RACE_EVENT_POPUP = Add("Popups/Lobby/RaceEvent/RaceEventPopup");
    public static readonly int RACE_EVENT_PROMO_POPUP = Add("Popups/Lobby/RaceEvent/RaceEventPromoPopup");
    public static readonly int RACE_EVENT_INFO_POPUP = Add("Popups/Lobby/RaceEvent/RaceEventInfoPopup");
    /// <summary>How a race has ended, and what it brings.</summary>
    public static readonly int VANTOR_END_RESULT_POPUP = Add("Popups/Lobby/VantorEndResultPopup");
}
