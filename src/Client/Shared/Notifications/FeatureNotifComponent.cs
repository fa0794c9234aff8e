namespace Duzu;

/// <summary>The number on a feature's button. It's there only while it's the feature's turn to call for the player.</summary>
public sealed class FeatureNotifComponent : Component
{
    /// <summary>The feature whose number it is; null for buttons that may always show theirs.</summary>
    private DuzuFeature? mDuzuFeature;

    private ReddotNotif RedDot => GetComponent<ReddotNotif>()!;
    public int redCount => RedDot.Count;

    public void SetZaziraviFeature(DuzuFeature? feature) => mDuzuFeature = feature;

    /// <param name="count">The number of rewards that are ready.</param>
    /// <param name="isNew">Whether a dot says, when the number is 0, that there is something to see.</param>
    public void SetRedCount(int count, bool isNew)
    {
        var waits = mDuzuFeature is { } feature && !LobbyNotificationController.Instance.IsFeatureActive(feature);
        if (count == 0 && isNew) RedDot.ShowDot();
        else RedDot.UpdateNum(waits ? 0 : count);
    }
}
