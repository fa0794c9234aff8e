using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>What an offer holds, as a picture: the best thing in the middle, the others around it.</summary>
public sealed class BundleScene : Component
{
    private const float Beat = .09f;
    /// <summary>The place and the size of each thing, in a scene that is 1 high. In a narrow scene everything is smaller.</summary>
    private static readonly (Vector2 Place, float Size)[] places_ =
    [
        (new(0, .16f), .62f), (new(-.52f, .1f), .44f), (new(.52f, .1f), .44f), (new(-.88f, .05f), .36f), (new(.88f, .05f), .36f),
    ];
    private static readonly string[] rarities_ = ["COMMON", "RARE", "EPIC", "LEGENDARY"];

    [Bound] private Frame Things = null!;
    [Bound] private Picture Thing = null!;
    /// <summary>The bundle's own background, in place of the stage.</summary>
    [Bound(Optional = true)] private Picture? Backdrop = null;
    private readonly List<Picture> things_ = [];
    private BundlePackData? pack_;

    public void Show(IEnumerable<TokkaraPassReward> rewards, bool moves = true)
    {
        foreach (var old in things_) old.Object.Destroy();
        things_.Clear();
        foreach (var reward in rewards.OrderByDescending(Rank).Take(places_.Length))
        {
            var thing = Views.Copy(Thing, Things.Object);
            thing.Art = BundleItemCard.Heap(reward) ?? RewardRendererHelper.GetRenderValues(reward).Art;
            things_.Add(thing);
        }
        // What is in front comes last.
        for (var i = 0; i < things_.Count; i++) things_[i].Object.MoveToBack();
        Arrange();
        if (!moves) return;
        foreach (var (i, thing) in things_.Index())
        {
            thing.Frame.Scale = default;
            thing.Frame.Scale(1, .3f).Ease(Ease.OutBack).Delay(.15f + i * Beat);
        }
    }

    /// <summary>Shows what is in a bundle, in front of the bundle's own background once that has been loaded.</summary>
    /// <param name="pack">The bundle.</param>
    /// <param name="things">What of it is shown; null for all of it.</param>
    /// <param name="moves">Its things come one after the other.</param>
    public void Show(BundlePackData pack, IEnumerable<TokkaraPassReward>? things = null, bool moves = true)
    {
        pack_ = pack;
        Show(things ?? pack.Items.Shown(), moves);
        Backdrop!.Image = null;
        Backdrop.Object.SetActive(false);
        if (pack.AssetBundleName.Length == 0) return;
        AssetBundleRequestController.Instance.RequestAsset<SKImage>(BundleController.BackgroundOf(pack), "background", null, image =>
        {
            if (pack_ != pack || Object.IsDestroyed) return;
            // Its quiet side is where the words stand.
            (Backdrop.Image, Backdrop.Flip) = (image, Backdrop.Frame.IsMirrored);
            Backdrop.Object.SetActive(true);
        });
    }

    /// <summary>The rank of a reward: what can be owned comes first, the rarest of it; money is last.</summary>
    internal static int Rank(TokkaraPassReward reward) =>
        reward.IsMoney ? reward.type == TokkaraPassReward.RewardType.coins ? -1 : -2
            : Array.IndexOf(rarities_, RewardRendererHelper.GetRenderValues(reward).Rarity) + (reward.IsAssetReward ? rarities_.Length : 0);

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        if (things_.Count == 0) return;
        var isFull = things_.Count > 3;
        var unit = Math.Min(Things.Height, Things.Width / (isFull ? 1.62f : 1.25f));
        // The outermost stand at the edges.
        var (edge, outer) = places_[isFull ? ^1 : 2];
        var reach = (Things.Width / 2 - outer * unit / 2) / edge.X;
        // Two stand beside each other.
        var aside = things_.Count == 2 ? -places_[1].Place.X / 2 : 0;
        foreach (var (i, thing) in things_.Index())
        {
            var (place, size) = places_[i];
            thing.Frame.Size = new(size * unit);
            thing.Frame.AnchoredPosition = new((place.X + aside) * reach, place.Y * Things.Height);
        }
    }
}
