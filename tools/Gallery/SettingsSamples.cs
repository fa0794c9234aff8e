using Duzu;
using Engine;

namespace Gallery;

internal sealed class SettingsSample : ISample
{
    public string View => "Popups/Lobby/SettingsPopup";

    public void Fill(SceneObject view)
    {
        DuzuCache.Pid = "1048576";
        DuzuCache.MusicEnabled = false;
        view.GetComponent<SettingPopup>()!.OnPopupEnable();
    }
}

internal sealed class LanguageSample : ISample
{
    public string View => "Popups/Lobby/LanguageSelectPopup";
    public void Fill(SceneObject view) => view.GetComponent<LanguageSelectionPopup>()!.OnPopupEnable();
}
