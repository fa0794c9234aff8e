/*
 * Fills a popup with the chance of getting a pack at all and, below it, one row for each possible
 * pack. Initialize clears the rows of an earlier showing, then copies the template row for each
 * pack and lets the copy's Init draw it.
 */
namespace Duzu;

/// <summary>Shows the packs of stickers that may be in a chest, each with its odds.</summary>
public sealed class ChestAlbumDropInfoPopup : PopupBase
{
    [Bound] private Label headerProbabilityText = null!;
    [Bound] private SceneObject itemContainer = null!;
    [Bound] private ChestAlbumDropInfoItem Item = null!;

    public void Initialize(ExtraRewardProbabilityInfo info)
    {
        headerProbabilityText.UpdateTokenAndRefresh("CHANCE_OF_GETTING_PACK", ("num", Utils.GetDecimals(info.probability) + "%"));
        // The template lies in the same container and must survive, as the new rows are copied
        // from it. The array keeps the loop independent of the children that it destroys.
        foreach (var old in itemContainer.Children.Where(child => child != Item.Object).ToArray()) old.Destroy();
        // A reward may hold several packs; each gets its own row with the reward's whole
        // percentage.
        foreach (var chance in info.weightedRewards.Where(chance => chance.percent > 0))
            foreach (var pack in TokkaraPassReward.DeserializeBulk(chance.reward)) Views.Copy(Item, itemContainer).Init(pack, chance.percent);
    }
}

public sealed class ChestAlbumDropInfoItem : Component
{
    [Bound] private Picture packIcon = null!;
    [Bound] private Label PackName = null!, probabilityText = null!;

    public void Init(TokkaraPassReward pack, double probability)
    {
        var look = RewardRendererHelper.GetRenderValues(pack);
        packIcon.Art = look.Art;
        PackName.UpdateTokenAndRefresh(look.Token);
        probabilityText.UpdateTokenAndRefresh("ALBUM_PACK_DROP_CHANCE", ("num", Utils.GetDecimals(probability) + " %"));
    }
}
