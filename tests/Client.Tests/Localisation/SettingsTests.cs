/*
 * Walks through the settings popup and the language choice that it opens, on a stage whose time
 * the test moves on by hand after each popup or tap on a card. Stored values and counted events
 * show what has taken effect, and the labels show what the player sees of it.
 */
namespace Duzu.Tests;

public sealed class SettingsTests : ClientWorld
{
    [Fact]
    public void Settings_hold_at_once_and_the_language_once_it_is_confirmed()
    {
        LanguageManager.Instance.ChangeLanguage(Languages.ENGLISH);
        _ = SceneController.Instance;
        // Only the popup scene gets a view; other scenes are built empty.
        stage.Scenes.Builder = name => name == "popupSceneLight" ? [Views.Load("Scenes/" + name)] : [];
        stage.Advance(.5);
        ActionShowPopup.Create(POPUPS.SETTING_POPUP).RunAction();
        stage.Advance(.5);
        var settings = stage.Scenes.FindComponent<SettingPopup>()!.Object;
        T Find<T>(SceneObject view, string name) where T : Component => view.FindDeep(name)!.GetComponent<T>()!;

        var music = Find<Toggle>(settings, "MusicToggleButton");
        music.IsOn = false;
        // Sound effects have a setting of their own and stay on.
        Assert.Equal((false, true), (DuzuCache.MusicEnabled, DuzuCache.SfxEnabled));
        Assert.Contains("settings/music/off///", counted);
        Find<Toggle>(settings, "NotificationToggleButton").IsOn = false;
        Assert.False(DuzuCache.NotificationEnabled);

        settings.GetComponentsInChildren<Button>(true).Single(b => b.Tap == "OpenLangaugeSelectMenu").Click();
        stage.Advance(.5);
        var choice = stage.Scenes.FindComponent<LanguageSelectionPopup>()!.Object;
        var french = choice.GetComponentsInChildren<LanguageSelectCard>(false).Single(c => c.Language == Languages.FRENCH).Object;
        new TestStage(stage).Tap(french);
        stage.Advance(.5);
        // Single also proves that no other card is still marked.
        Assert.Equal(french, choice.GetComponentsInChildren<Looks>(false).Single(looks => looks.Has("selected")).Object);
        // The tap only marks a card; the settings behind it still say English.
        Assert.Equal("English", Find<LanguageTextList>(settings, "LanguageTexts").Object.GetComponentInChildren<Label>()!.Text);
        choice.GetComponentsInChildren<Button>(true).Single(b => b.Tap == "ConfirmChangeLanguage").Click();
        // Confirming changes the label in the settings, stores the language and closes the choice.
        Assert.Equal(("Français", Languages.FRENCH, false),
            (Find<LanguageTextList>(settings, "LanguageTexts").Object.GetComponentInChildren<Label>()!.Text, DuzuCache.Language,
                choice.GetComponent<PopupComponent>()!.IsActive));
    }
}
