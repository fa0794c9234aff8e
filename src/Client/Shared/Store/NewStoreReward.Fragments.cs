namespace Duzu;

// Pieces of a thing: how many the player had, and how many there are now.
public sealed partial class NewStoreReward
{
    private const float ProgressTime = 2.5f;

    [Bound] private SceneObject FragmentLayer = null!, FragmentGrantedLayer = null!;
    [Bound] private Picture FragmentItemImage = null!, fragIcon = null!;
    [Bound] private Label FragmentGrantedValue = null!, InventoryFragmentsText = null!;
    /// <summary>The bars for a thing that still lacks pieces, for a complete one, and for one that has no level left to reach.</summary>
    [Bound] private ProgressBar ProgressBlueBar = null!, ProgressGreenBar = null!, ProgressGradientBar = null!;
    private InventoryCardInfo? fragmentItem_;
    private int fragementGranted_;

    /// <summary>The thing and the number of its pieces, when a grant holds nothing but pieces of one thing; else null.</summary>
    internal static (InventoryCardInfo Thing, int Count)? PiecesOf(DuzuRewards granted) =>
        granted is { chests: not { Count: > 0 }, fragments.Count: > 0 }
            && granted.GetRewards() is [{ type: TokkaraPassReward.RewardType.fragments, assetId: { } thing } pieces]
        && InventoryController.Instance.FindCard(thing) is { } card ? (card, pieces.quantity) : null;

    private void SetFragmentGrantItem(InventoryCardInfo thing, int fragmentCount)
    {
        (fragmentItem_, fragementGranted_, collect_) = (thing, fragmentCount, OnFragmentCollectClick);
        FragmentLayer.SetActive(true);
        FragmentGrantedLayer.SetActive(true);
        CollectButton.Label!.UpdateTokenAndRefresh("COLLECT_TEXT");
        FragmentItemImage.Art = PictureOf(thing);
        fragIcon.Art = Art.Pictures.Find("fragment", thing.rarity)!;
        FragmentGrantedValue.Text = $"+{fragmentCount}";
        Say(thing.Item.Title);
        SetFragmentProgress(0, Math.Max(0, thing.Fragments - fragmentCount));
    }

    private void SetFragmentProgress(int progressStart, int progressEnd)
    {
        var max = fragmentItem_!.MaxFragments;
        var bar = max == 0 ? ProgressGradientBar : progressEnd < max ? ProgressBlueBar : ProgressGreenBar;
        foreach (var one in new[] { ProgressBlueBar, ProgressGreenBar, ProgressGradientBar }) one.Object.SetActive(one == bar);
        InventoryFragmentsText.Text = max == 0 ? $"+{fragmentItem_.Fragments}" : $"{progressEnd} / {max}";
        bar.Max = Math.Max(1, max);
        bar.Value = max == 0 ? 1 : Math.Min(progressStart, max);
        if (max > 0) bar.Run(Math.Min(progressEnd, max), ProgressTime);
    }

    private Task OnFragmentCollectClick()
    {
        var now = fragmentItem_!.Fragments;
        SetFragmentProgress(Math.Max(0, now - fragementGranted_), now);
        FragmentGrantedLayer.SetActive(false);
        CollectButton.Object.SetActive(false);
        CloseButtonLayer.SetActive(true);
        return Task.CompletedTask;
    }
}
