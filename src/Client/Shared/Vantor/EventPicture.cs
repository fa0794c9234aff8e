using Vantor;

namespace Duzu;

/// <summary>
/// Shows a picture that the live event brings in the <see cref="Picture"/> beside it. As long as the event has none, the usual one shows.
/// </summary>
public sealed class EventPicture : Component
{
    private BaseEventController? live_;

    /// <summary>The event's address: "MPM".</summary>
    public string Feature { get; set; } = "";
    /// <summary>The picture's name in the event's bundle.</summary>
    public string SpriteName { get; set; } = "";

    protected override void OnEnabled()
    {
        live_ = VantorController.Instance.GetFeatureHandler<BaseEventController>(Feature)!;
        Follow(live_.Changed, Refresh);
        Refresh();
    }

    private void Refresh() => GetComponent<Picture>()!.Image = live_!.GetSprite(SpriteName);
}
