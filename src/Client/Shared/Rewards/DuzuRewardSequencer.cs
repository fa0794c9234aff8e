using System.Collections;

namespace Duzu;

/// <summary>The order in which grants are seen, and the parts of each: one waits until the one before has been.</summary>
internal sealed class DuzuRewardSequencer
{
    private readonly Queue<DuzuRewards> grants_ = [];
    /// <summary>The parts of the present one.</summary>
    private readonly Queue<DuzuRewards> _rewardQueue = [];

    public void Enqueue(DuzuRewards rewards) => grants_.Enqueue(rewards);

    /// <summary>Ends with the last of them.</summary>
    public IEnumerator ProcessNextReward()
    {
        while (grants_.TryDequeue(out var rewards))
        {
            yield return RewardAssets.WaitUntilInventoryAssetsDownloaded([.. rewards.GetRewards(),
                .. (rewards.chests ?? []).SelectMany(chest => chest.Content?.GetRewards() ?? [])]);
            rewards.OnShow?.Invoke();
            yield return rewards.ShownBy?.Invoke(rewards);
            SetRewardSequence(rewards);
            while (_rewardQueue.TryDequeue(out var part)) yield return RewardSteps.Shown.Run(part);
            // What nobody let fly is there all the same.
            rewards.Arrival?.Dispose();
            // A game doesn't wait.
            if (rewards.IsSeen && SceneController.Instance.IsLobbyLoaded())
            {
                InventoryCardInfo[] things = [.. rewards.GetRewards()
                    .Where(reward => reward.rentedAsset == null && !rewards.Unplaced.Contains(DuzuRewards.KeyOf(reward))).Select(RewardPreviewHandler.CardOf)
                    .OfType<InventoryCardInfo>()];
                yield return PlayGratifications(things);
                if (!rewards.IsLeft) yield return ShowAssetPreviews(things, rewards.Source);
            }
        }
    }

    /// <summary>First the cards, then each chest before the packs that were in it, and at last the grant's own packs.</summary>
    private void SetRewardSequence(DuzuRewards rewards)
    {
        _rewardQueue.Enqueue(rewards.GetCards());
        foreach (var chest in rewards.chests ?? [])
            if (chest.Content != null) EnqueueDuzuChestWithNestedVantor(chest, rewards.Arrival);
        _rewardQueue.Enqueue(new() { vtrRewards = rewards.vtrRewards });
    }

    private void EnqueueDuzuChestWithNestedVantor(ChestRewardResponse response, Purse.Arrival? arrival)
    {
        _rewardQueue.Enqueue(new() { chests = [response], Arrival = arrival });
        _rewardQueue.Enqueue(new() { vtrRewards = response.Content!.vantorRewards });
    }

    /// <summary>Some things have a celebration of their own: a view "Gratifications/dice/21".</summary>
    private static IEnumerator PlayGratifications(IEnumerable<InventoryCardInfo> things)
    {
        foreach (var view in things.Select(card => $"Gratifications/{card.Kind}/{card.assetId}").Where(Views.Exists))
            if (PopupPool.instance?.HUDLayer is { } layer)
                yield return (layer.GetComponent<GratificationHandler>() ?? layer.AddComponent<GratificationHandler>()).PlayGratification(view);
    }

    /// <summary>What has only flown away on its card is seen in play, and can be used at once.</summary>
    /// <param name="pack">What they were bought as, if they were.</param>
    private static IEnumerator ShowAssetPreviews(IEnumerable<InventoryCardInfo> things, string pack)
    {
        foreach (var card in things)
        {
            if (PopupController.Instance.CreateAndGetPopup(POPUPS.ASSET_PREVIEW_POPUP) is not { } popup) yield break;
            PopupController.Instance.ShowPopup(popup);
            popup.GetComponent<AssetPreviewPopup>()!.Initialize(card, new([], 0), pack.Length > 0 ? "store" : "tmp", pack: pack);
            yield return Wait.Until(() => !PopupController.Instance.IsPopupActive(popup));
        }
    }
}
