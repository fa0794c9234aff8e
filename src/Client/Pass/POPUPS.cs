/*
 * Registers the pass popup's path under the number that GoldPassNewSeasonPopup opens.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int TOKKARA_PASS_POPUP = Add("Popups/Lobby/Pass/TokkaraPassPopup");
}
