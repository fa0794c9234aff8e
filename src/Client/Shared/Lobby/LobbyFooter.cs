namespace Duzu;

/// <summary>
/// A bar at the bottom, or a rail beside a broad lobby: home in the middle, and around it the entries that have a place there. Without any it's hidden.
/// </summary>
public sealed class LobbyFooter : Component
{
    private const float PlaceWidth = 248, PlaceHeight = 192, RailSpacing = 40;

    [Bound] private Grid Places = null!;
    [Bound] private Toggle Home = null!;

    /// <summary>The number of places besides home.</summary>
    public int Count => Places.GetComponent<LobbyCards>()!.Count;

    protected override void OnCreated() => Home.Changed += isOn => { if (isOn) FireHomeStat(); };

    private static void FireHomeStat()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "home", "lobby");
    }

    protected override void OnEnabled()
    {
        Follow(PopupController.Instance.OnPopUpViewStateChangedEvent, OnFooterPopupClosed);
        OnClickHome();
    }

    // Whoever closes what a place opened, by whichever way, is at home again.
    private void OnFooterPopupClosed(string name, bool shown, int hash)
    {
        if (shown || PopupController.Instance.IsAnyPopupActive()) return;
        OnClickHome();
        foreach (var toolTip in Places.Object.GetComponentsInChildren<LobbyFooterToolTip>()) toolTip.OnRefreshState();
    }

    internal void OnClickHome()
    {
        ResetButtons();
        Home.SetSilently(true);
    }

    private void ResetButtons()
    {
        foreach (var place in Places.Object.GetComponentsInChildren<Toggle>()) place.SetSilently(false);
    }

    internal void Arrange(bool isRail)
    {
        var cards = Places.GetComponent<LobbyCards>()!.Objects;
        var count = cards.Count + 1;
        Home.Object.SiblingIndex = int.MaxValue;
        if (cards.Count > 0) Home.Object.SiblingIndex = cards[cards.Count / 2].SiblingIndex;
        // With all of its places a rail has less room between them.
        var spacing = Math.Clamp(Frame.Height / count - PlaceHeight, 0, RailSpacing);
        Places.Frame.Scale = new(isRail ? Math.Min(1, Frame.Height / (count * PlaceHeight)) : 1);
        Places.Spacing = new(0, isRail ? spacing : 0);
        if (isRail) Places.Columns = 1;
        else Places.Rows = 1;
        Places.Frame.Size = isRail ? new(PlaceHeight, count * (PlaceHeight + spacing)) : new(Math.Min(Frame.Width, count * PlaceWidth), PlaceHeight);
    }
}

/// <summary>A place of the bar. While what it leads to is open, nothing on it calls for the player.</summary>
public sealed class LobbyFooterButton : LobbyCard
{
    [Bound(Optional = true)] private SceneObject? ShineLayer = null;
    [Bound(Optional = true)] private Picture? Light = null;

    public override void UpdateDynamicUI()
    {
        base.UpdateDynamicUI();
        if (GetComponent<Toggle>()!.IsOn) OnSelected();
        else SetShineLayer(LobbyEntries.Ask(Entry.Shines));
    }

    private void OnSelected()
    {
        SetShineLayer(false);
        DeActiveRedDot();
    }

    /// <summary>Lets the picture of the place light up now and then.</summary>
    private void SetShineLayer(bool show)
    {
        ShineLayer?.SetActive(show);
        if (!show || Light == null || Icon == null) return;
        Light.Art = Icon.Art;
        ShineLayer!.Frame.Position = Icon.Frame.Position;
    }
}
