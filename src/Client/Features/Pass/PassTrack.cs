using System.Numerics;

namespace Duzu;

/// <summary>The background of one track of rewards. Its head says that the player owns the track, or what the pass for it costs.</summary>
public sealed class PassTrack : Component
{
    [Bound] private Frame Head = null!;
    [Bound] private SceneObject Owned = null!, Tick = null!;
    [Bound] private Label Note = null!;
    [Bound] private Button PriceButton = null!;
    [Bound] private SeasonPassDiscountLayer Discount = null!;
    [Bound] private ParticleEmitter Glint = null!;

    public event Action? Buying;

    /// <param name="isOwned">Whether the track is the player's.</param>
    /// <param name="price">The price; null for a track that costs nothing.</param>
    /// <param name="offerPercent">The pass's discount: "20%".</param>
    public void Show(bool isOwned, string? price, string offerPercent)
    {
        Owned.SetActive(isOwned);
        Tick.SetActive(price != null);
        Note.UpdateTokenAndRefresh(price == null ? "PASS_FOR_EVERYONE" : "PASS_YOURS");
        PriceButton.Object.SetActive(!isOwned);
        PriceButton.Label!.UpdateTextAndRefresh(price ?? "");
        Discount.Init(offerPercent);
    }

    public void Arrange(bool isSideways, float width, float height)
    {
        Head.Size = new(width, height);
        var ground = GetComponent<Shape>()!;
        (ground.FillAngle, ground.Radii) = !isSideways ? (90, new(48, 48, 0, 0)) : Frame.IsMirrored ? (180, new Vector4(0, 48, 48, 0)) : (0, new(48, 0, 0, 48));
    }

    /// <summary>Celebrates that the pass is the player's now.</summary>
    public void Celebrate()
    {
        Glint.Burst();
        Utils.PunchScale(Head.Object, .16f, .6f);
    }

    private void OnBuy() => Log.Tell(Buying);
}
