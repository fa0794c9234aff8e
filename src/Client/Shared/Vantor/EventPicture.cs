using Vantor;

namespace Duzu;

/// <summary>Gives the picture beside it the one that the live event brings; as long as that has none, it's the usual one.</summary>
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
