namespace Duzu;

/// <summary>The player's control panel, reached from the lobby and from a game.</summary>
public sealed class SettingPopup : PopupBase, IPopupEnable
{
    public void OnPopupEnable() => GetComponent<PreferenceView>()!.RefreshUI();
}
