/*
 * Registers the popups of a rematch and of a new level, and keeps the ids that open them.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int REMATCH_SENDER = Add("Popups/Game/RematchSenderPopup");
    public static readonly int REMATCH_POPUP = Add("Popups/Game/RematchPopup");
    public static readonly int REMATCH_RECIEVER = Add("Popups/Game/RematchRecieverPopup");
    public static readonly int LEVELUP_POPUP = Add("Popups/Lobby/LevelUpPopup");
}
