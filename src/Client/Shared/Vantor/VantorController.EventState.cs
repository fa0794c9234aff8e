using Duzu;

namespace Vantor;

public sealed partial class VantorController
{
    /// <summary>The events with whose state it may change what other events bring: stickers are only worth something while there is an album.</summary>
    private static readonly string[] eventStateCheckFeature = [FEATURE_URI.Album];

    private IEnumerable<AbstractFeatureController> Watched =>
        eventStateCheckFeature.Select(Features.GetFeatureControllerInternal).OfType<AbstractFeatureController>();

    /// <summary>Whether the state of one of them has changed since it was last saved, also in an earlier run.</summary>
    public bool IsEventStateChangedInSession() => Watched.Any(feature => feature.IsEventStateChanged());

    public void SaveEventState()
    {
        foreach (var feature in Watched) feature.SaveEventState();
    }
}
