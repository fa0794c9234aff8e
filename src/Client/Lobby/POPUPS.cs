/*
 * Registers a popup by its path and keeps the int that Add returns.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int ALL_EVENTS = Add("Popups/Lobby/AllEventsPopup");
}
