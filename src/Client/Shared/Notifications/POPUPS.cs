/*
 * Registers two notification popups by path and keeps the resulting ids.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int INGAME_NOTIFICATION = Add("Popups/Common/InGameNotification");
    public static readonly int PROGRESS_NOTIF_TOASTER = Add("Popups/Lobby/ProgressNotification");
}
