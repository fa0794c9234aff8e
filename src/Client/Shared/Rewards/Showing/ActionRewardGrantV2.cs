/*
 * Puts a grant's rewards into a popup that shows them one by one, and lets a coroutine wait until
 * that popup is gone.
 */
using System.Collections;

namespace Duzu;

/// <summary>Shows a grant card by card.</summary>
public sealed class ActionRewardGrantV2 : PopupAction
{
    private DuzuRewards RewardsGranted_ = new();

    public static ActionRewardGrantV2 Create(DuzuRewards rewardGranted) => new() { RewardsGranted_ = rewardGranted };

    public override void Start()
    {
        // An empty grant must stop here: the layer reads its first reward as soon as it's enabled,
        // without checking that there is one.
        if (RewardsGranted_.ToShow() is not { Count: > 0 } rewards
            || PopupController.Instance.CreateAndGetPopup(POPUPS.SEQUENTIAL_GRANT_POPUP) is not { } popup)
            return;
        var layer = popup.GetComponent<SequentialGrantLayer>()!;
        // The layer invokes this once, when the first card is collected, not after the last.
        layer.OnCollectClicked = RewardsGranted_.OnCollectClicked;
        layer.Init(RewardsGranted_.title.Length > 0 ? RewardsGranted_.title : "CONGRATULATIONS_TOKEN", rewards, RewardsGranted_.Arrival,
            GrantStatistics.GetPurchase(RewardsGranted_.Source), RewardsGranted_.SGLActions);
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>Shows a grant; ends when the player has closed it. What is only lent has a popup of its own.</summary>
    internal static IEnumerator Show(DuzuRewards granted)
    {
        if (granted.IsLoan) yield break;
        Create(granted).RunAction();
        // Start may have shown nothing, and then there is nothing to wait for. The wait goes by
        // the popup's id, so another grant queued under it prolongs the wait.
        if (PopupController.Instance.IsActiveOrQueued(POPUPS.SEQUENTIAL_GRANT_POPUP))
            yield return Wait.Until(() => !PopupController.Instance.IsActiveOrQueued(POPUPS.SEQUENTIAL_GRANT_POPUP));
    }
}
