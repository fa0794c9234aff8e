/*
 * Registers the inbox popup's path and keeps the number it's created by.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int INBOX_POPUP = Add("Popups/Lobby/InboxPopup");
}
