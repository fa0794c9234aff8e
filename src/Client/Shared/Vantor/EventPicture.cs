using Vantor;

namespace Duzu;

/// <summary>Beside a picture that live events may bring: as long as the present one has none, it's the usual one.</summary>
public sealed class EventPicture : Component
{
    private BaseEventController? live_;

    /// <summary>The event's address: "MPM".</summary>
    public string Feature { get; set; } = "";
    /// <summary>What it's called in the event's bundle.</summary>
    public string SpriteName { get; set; } = "";

    protected override void OnEnabled()
    {
        live_ = VantorController.Instance.GetFeatureHandler<BaseEventController>(Feature)!;
        Follow(live_.Changed, Refresh);
        Refresh();
    }

    private void Refresh() => GetComponent<Picture>()!.Image = live_!.GetSprite(SpriteName);
}
