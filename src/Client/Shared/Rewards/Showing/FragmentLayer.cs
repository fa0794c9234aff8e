namespace Duzu;

/// <summary>Shows how many pieces of a thing the player has, with those that were just won.</summary>
public sealed class FragmentLayer : Component
{
    private const float GrowTime = 2.5f;

    [Bound] private Label AssetNameText = null!, AssetLevelText = null!, InventoryFragmentsText = null!;
    [Bound] private SceneObject upgradeAvailableLayer = null!, ReadyToClaim = null!;
    /// <summary>The bars for a thing that still lacks pieces, for a complete one, and for one that has no level left to reach.</summary>
    [Bound] private ProgressBar ProgressBlueBar = null!, ProgressGreenBar = null!, ProgressGradientBar = null!;

    /// <summary>Shows the pieces of a thing. Returns whether the last one has come.</summary>
    public bool SetFragmentLayer(InventoryCardInfo card, int count)
    {
        AssetNameText.UpdateTokenAndRefresh(card.Item.Title);
        AssetLevelText.Object.SetActive(card.IsOwned);
        if (card.MaxFragments > 0) AssetLevelText.UpdateTokenAndRefresh("LEVEL_TOKEN", ("NUM", $"{card.Level}"));
        else AssetLevelText.UpdateTokenAndRefresh("CC_MAX_LEVEL_TOKEN");
        upgradeAvailableLayer.SetActive(card.IsUpgradePossible);
        ReadyToClaim.SetActive(card.state == InventoryCardState.FRAGMENTS_COMPLETE);
        return SetFragmentProgress(card.Fragments - count, card.Fragments, card.MaxFragments);
    }

    private bool SetFragmentProgress(int progressStart, int progressEnd, int target)
    {
        var (hasTarget, isWhole) = (target > 0, target > 0 && progressEnd >= target);
        ProgressBlueBar.Object.SetActive(hasTarget && !isWhole);
        ProgressGreenBar.Object.SetActive(isWhole);
        ProgressGradientBar.Object.SetActive(!hasTarget);
        InventoryFragmentsText.Text = hasTarget ? $"{progressEnd} / {target}" : $"+{progressEnd - progressStart}";
        if (hasTarget && !isWhole)
        {
            ProgressBlueBar.Max = target;
            _ = Tween.Number(Math.Max(0f, progressStart), progressEnd, GrowTime, value => ProgressBlueBar.Value = value).Ease(Ease.OutQuad)
                .Target(ProgressBlueBar);
        }
        return isWhole;
    }
}
