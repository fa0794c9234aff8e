using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>Shows grants one after the other, and the parts of each in their order.</summary>
internal sealed class DuzuRewardSequencer
{
    private readonly Queue<DuzuRewards> grants_ = [];

    private static DuzuRewardController Controller => DuzuRewardController.Instance;

    public void Enqueue(DuzuRewards rewards) => grants_.Enqueue(rewards);

    /// <summary>Shows the grants; ends with the last of them.</summary>
    public IEnumerator ProcessNextReward()
    {
        while (grants_.TryDequeue(out var rewards))
        {
            // A grant that fails keeps nothing back, neither its own money nor the grants that wait behind it.
            yield return Controller.StartRoutine(Show(rewards));
            rewards.Arrival?.Dispose();
        }
    }

    private static IEnumerator Show(DuzuRewards rewards)
    {
        yield return RewardAssets.WaitUntilInventoryAssetsDownloaded([.. rewards.GetRewards(),
            .. (rewards.chests ?? []).SelectMany(chest => chest.Content?.GetRewards() ?? [])]);
        // What opens before the scenes have changed goes with the old one.
        while (SceneController.Instance.IsSwitching) yield return null;
        if (rewards.Parts == null && !HasGameBegun(rewards))
        {
            rewards.OnShow?.Invoke();
            yield return rewards.ShownBy?.Invoke(rewards);
            rewards.Parts = SetRewardSequence(rewards);
        }
        while (!HasGameBegun(rewards) && rewards.Parts!.TryDequeue(out var part)) yield return RewardSteps.Shown.Run(part, Controller);
        // Money that nothing has let fly is in the purse all the same.
        rewards.Arrival?.Dispose();
        if (HasGameBegun(rewards) && rewards.Parts is not { Count: 0 })
        {
            LobbyTurn.ShowSoon(() => Controller.TriggerRewardFlow(rewards));
            yield break;
        }
        if (!HasGameBegun(rewards)) rewards.OnSeen?.Invoke();
        // A game doesn't wait.
        if (rewards.IsSeen && SceneController.Instance.IsLobbyLoaded())
        {
            InventoryCardInfo[] things = [.. rewards.GetRewards()
                .Where(reward => reward.rentedAsset == null && !rewards.Unplaced.Contains(DuzuRewards.KeyOf(reward))).Select(RewardPreviewHandler.CardOf)
                .OfType<InventoryCardInfo>()];
            yield return PlayGratifications(things);
            if (!rewards.IsLeft) yield return ShowAssetPreviews(things, rewards.Source);
        }
        yield return RewardSteps.Seen.Run(rewards, Controller);
    }

    /// <summary>Whether a game has begun since the player asked for the rewards. What they haven't seen yet waits for them in the lobby.</summary>
    private static bool HasGameBegun(DuzuRewards rewards) => Match.HasBegunSince(rewards.AskedAt);

    /// <summary>
    /// The parts of a grant in their order: first the cards, then each chest before all else that was in it, and at last the grant's own packs.
    /// </summary>
    private static Queue<DuzuRewards> SetRewardSequence(DuzuRewards rewards)
    {
        var parts = new Queue<DuzuRewards>([rewards.GetCards()]);
        foreach (var chest in rewards.chests?.Where(chest => chest.Content != null) ?? [])
        {
            parts.Enqueue(new() { chests = [chest], Arrival = rewards.Arrival });
            EnqueuePacks(chest.Content!.vantorRewards);
            if (chest.Content.Others is not { } others) continue;
            others.Arrival = rewards.Arrival;
            foreach (var part in SetRewardSequence(others)) parts.Enqueue(part);
        }
        EnqueuePacks(rewards.vtrRewards);
        return parts;

        void EnqueuePacks(List<VantorRewardData>? packs)
        {
            if (packs is { Count: > 0 }) parts.Enqueue(new() { vtrRewards = packs });
        }
    }

    /// <summary>Plays the celebrations that some things have of their own: a view "Gratifications/dice/21".</summary>
    private static IEnumerator PlayGratifications(IEnumerable<InventoryCardInfo> things)
    {
        foreach (var view in things.Select(card => $"Gratifications/{card.Kind}/{card.assetId}").Where(Views.Exists))
            if (PopupPool.instance?.HUDLayer is { } layer)
                yield return (layer.GetComponent<GratificationHandler>() ?? layer.AddComponent<GratificationHandler>()).PlayGratification(view);
    }

    /// <summary>Shows things in play that have only flown away on their cards. They can be used at once.</summary>
    /// <param name="pack">The pack in which the things were bought; empty when they weren't.</param>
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
