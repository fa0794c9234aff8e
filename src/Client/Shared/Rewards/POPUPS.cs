/*
 * Gives each reward popup a number: what Add returns for its path. The fields are filled in
 * textual order when the class is initialised, so the numbers exist only at run time and can't
 * serve as case labels.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int SEQUENTIAL_GRANT_POPUP = Add("Popups/Common/SequentialGrantPopup");
    public static readonly int TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP = Add("Popups/Lobby/tokkarapass/TokkaraPassUncollectedRewardPopup");
    public static readonly int DUZU_REWARD_POPUP = Add("Popups/Common/DuzuRewardsPopup");
    public static readonly int GENERIC_REWARD_POPUP = Add("Popups/Common/GenericRewardPopup");
    public static readonly int GRANT_ITEM_POPUP = Add("Popups/Lobby/SnapPort/GrantItemsPopup");
    public static readonly int USER_REWARD_POPUP = Add("Popups/Lobby/UserRewardPopUp");
    public static readonly int SINGLE_REWARD_POPUP = Add("Popups/Lobby/SingleRewardPopup");
}
