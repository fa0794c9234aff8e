using Duzu;

namespace Vantor;

public sealed partial class VantorController
{
    /// <summary>The events on whose state the rewards of other events depend: stickers are only worth something while there is an album.</summary>
    private static readonly string[] eventStateCheckFeature = [FEATURE_URI.Album];

    private IEnumerable<AbstractFeatureController> Watched =>
        eventStateCheckFeature.Select(Features.GetFeatureControllerInternal).OfType<AbstractFeatureController>();

    /// <summary>Whether an event on whose state other rewards depend has changed since it was last saved, also in an earlier run.</summary>
    public bool IsEventStateChangedInSession() => Watched.Any(feature => feature.IsEventStateChanged());

    public void SaveEventState()
    {
        foreach (var feature in Watched) feature.SaveEventState();
    }
}
