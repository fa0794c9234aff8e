using System.Collections;

namespace Duzu;

/// <summary>Shows players what they have been granted; it's theirs already. One grant waits until the one before has been seen.</summary>
public sealed class DuzuRewardController : AbstractController<DuzuRewardController>
{
    private readonly Queue<DuzuRewards> waiting_ = [];
    private Routine? showing_;

    /// <param name="rewards">What to show.</param>
    /// <param name="arrival">The money among it, while the purse doesn't show it yet.</param>
    public void TriggerRewardFlow(DuzuRewards rewards, Purse.Arrival? arrival = null)
    {
        rewards.Arrival = arrival;
        waiting_.Enqueue(rewards);
        if (showing_ is not { IsDone: false }) showing_ = StartRoutine(Show());
    }

    private IEnumerator Show()
    {
        while (waiting_.TryDequeue(out var rewards))
        {
            rewards.OnShow?.Invoke();
            yield return rewards.ShownBy?.Invoke(rewards);
            foreach (var part in rewards.InOrder()) yield return RewardSteps.Shown.Run(part);
            // What nobody let fly is there all the same.
            rewards.Arrival?.Dispose();
            // A game doesn't wait.
            if (rewards.IsSeen && SceneController.Instance.IsLobbyLoaded()) yield return ShowThings(rewards);
        }
    }

    /// <summary>What has only flown away on its card is seen in play, and can be used at once.</summary>
    private static IEnumerator ShowThings(DuzuRewards rewards)
    {
        foreach (var card in rewards.GetRewards().Where(reward => reward.rentedAsset == null).Select(RewardPreviewHandler.CardOf).OfType<InventoryCardInfo>())
        {
            if (PopupController.Instance.CreateAndGetPopup(POPUPS.ASSET_PREVIEW_POPUP) is not { } popup) yield break;
            PopupController.Instance.ShowPopup(popup);
            popup.GetComponent<AssetPreviewPopup>()!.Show(card, new([], 0));
            yield return Wait.Until(() => !PopupController.Instance.IsPopupActive(popup));
        }
    }
}
