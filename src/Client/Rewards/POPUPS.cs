/*
 * Registers two reward popups by path and keeps the ids that open them.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int SEQUENTIAL_GRANT_POPUP = Add("Popups/Lobby/SequentialGrantLayer");
    public static readonly int TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP = Add("Popups/Lobby/TokkaraPassUncollectedRewardPopup");
}
