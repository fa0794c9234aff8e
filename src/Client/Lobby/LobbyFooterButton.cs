namespace Duzu;

/// <summary>One place of the bar at the bottom.</summary>
public sealed class LobbyFooterButton : Component
{
    /// <summary>The name of the popup behind it; none for the lobby itself.</summary>
    public string Popup = "";
    [Bound(Optional = true)] private Badge? RedDot = null;
    private Toggle Toggle => GetComponent<Toggle>()!;

    public int PopupHash => POPUPS.Hash(Popup);
    public bool IsBuilt => PopupController.IsBuilt(PopupHash);
    public bool IsOn => Toggle.IsOn;
    public bool IsRedDotHighlighting => RedDot is { Object.ActiveSelf: true };

    public void OnPressed(Action call) => Toggle.Changed += isOn => { if (isOn) call(); };

    public void OnSelected()
    {
        Toggle.SetSilently(true);
        DeActiveRedDot();
    }

    public void Deselected() => Toggle.SetSilently(false);

    /// <summary>With a number when there is one to tell.</summary>
    public void ActiveRedDot(int number)
    {
        if (RedDot == null) return;
        RedDot.Object.SetActive(true);
        if (number > 0) RedDot.Count = number;
        else if (RedDot.Label != null) RedDot.Label.Text = "";
    }

    public void DeActiveRedDot() => RedDot?.Object.SetActive(false);
}
