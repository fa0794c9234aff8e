/*
 * Registers the popup that RecoverCoinController hides before going to the lobby.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int GAME_LEAVE_RESULT_POPUP = Add("Popups/Game/UserLeaveResultsPopUp");
}
