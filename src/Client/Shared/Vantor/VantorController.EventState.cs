using Duzu;

namespace Vantor;

public sealed partial class VantorController
{
    /// <summary>What other events bring may change with the state of these: stickers are only worth something while there is an album.</summary>
    private static readonly string[] eventStateCheckFeature = [FEATURE_URI.Album];

    private IEnumerable<AbstractFeatureController> Watched =>
        eventStateCheckFeature.Select(Features.GetFeatureControllerInternal).OfType<AbstractFeatureController>();

    /// <summary>Since the states were last saved, also in an earlier run.</summary>
    public bool IsEventStateChangedInSession() => Watched.Any(feature => feature.IsEventStateChanged());

    public void SaveEventState()
    {
        foreach (var feature in Watched) feature.SaveEventState();
    }
}
