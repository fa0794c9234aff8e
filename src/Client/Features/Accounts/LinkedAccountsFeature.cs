/*
 * Puts an entry in the lobby's event place that opens the popup for linking accounts. It is there
 * only while no provider is linked and the reward is of type coins; its amount is read anew from
 * the same reward, or is 0 without one.
 */
using static Duzu.TokkaraPassReward;

namespace Duzu;

public sealed class LinkedAccountsFeature : Feature
{
    public override IEnumerable<object> Rows => [linkedAccountsEntry_];

    /// <summary>While nothing is linked, and linking brings something.</summary>
    private static readonly LobbyEntry linkedAccountsEntry_ = new()
    {
        Name = "linked_accounts", Place = LobbyPlace.Event, Picture = "Art/mascot-wave", Token = "LOGIN_ACCOUNT_LINK_BUTTON", Colour = "teal", Priority = -1,
        IsThere = () => !LoginAccountController.Instance.HasAnyLinkedProviders() && LoginAccountController.Instance.GetUnifiedExperimentRewardData() is { type: RewardType.coins },
        Amount = () => LoginAccountController.Instance.GetUnifiedExperimentRewardData()?.point ?? 0,
        Open = () => LoginAccountController.OpenLinkProgressPopup(),
    };
}
