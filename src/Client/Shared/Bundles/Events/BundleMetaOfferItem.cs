/*
 * Turns the quantity of a bundle item into one, two or three pictures of the same reward, with the
 * number as text where it is above one.
 */
namespace Duzu;

/// <summary>Shows how many of an event's tokens an offer brings: a larger number has more pictures.</summary>
public sealed class BundleMetaOfferItem : Component
{
    private const int Few = 10, Some = 50;

    [Bound] private Label progressAmount = null!;
    [Bound] private Picture iconImage = null!;
    [Bound] private SceneObject twoIconRef = null!, threeIconRef = null!;
    [Bound] private Picture[] twoIcons = null!, threeIcons = null!;

    public void Init(BundleItem bundleItem)
    {
        progressAmount.Text = bundleItem.Quantity > 1 ? Utils.GetLocaleNumber(bundleItem.Quantity) : "";
        iconImage.Object.SetActive(bundleItem.Quantity < Few);
        // Both bounds belong to the pair: 9 shows one picture, 10 and 50 show two, 51 shows three.
        twoIconRef.SetActive(bundleItem.Quantity is >= Few and <= Some);
        threeIconRef.SetActive(bundleItem.Quantity > Some);
        var art = RewardRendererHelper.GetRenderValues(TokkaraPassReward.Of(bundleItem)).Art;
        foreach (var icon in twoIcons.Concat(threeIcons).Append(iconImage)) icon.Art = art;
    }
}
