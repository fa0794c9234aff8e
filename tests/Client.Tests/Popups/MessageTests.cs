/*
 * Checks what single messages show and what their buttons do: server-made popups, dynamic and
 * picture messages, the generic one in each language, the purse and the progress banner. The
 * constructor loads the popup scene, which the tests need before they make or show a popup. Make
 * then creates one by its number, and Button and Text reach into it by the names of its elements.
 * Buttons are clicked directly, so whether a finger could reach them isn't tested here.
 */
namespace Duzu.Tests;

public sealed class MessageTests : ClientWorld
{
    private readonly PopupController popups_ = PopupController.Instance;

    public MessageTests()
    {
        LanguageManager.Instance.ChangeLanguage(Languages.ENGLISH);
        Views.Load("Scenes/popupSceneLight").MoveTo(stage.Scenes.Active);
        stage.Step(.02);
    }

    private T Make<T>(int name) where T : Component => popups_.CreateAndGetPopup(name)!.GetComponent<T>()!;
    /// <summary>
    /// Exists is asked first, because a popup may have been destroyed when it was hidden.
    /// </summary>
    private static bool IsShown(PopupBase popup) => popup.Exists() && popup.PopupComponent.IsActive;
    private static Button Button(Component popup, string name) => popup.Object.FindDeep(name)!.GetComponent<Button>()!;
    /// <summary>
    /// Finds labels that are inactive too, so a text can be read even where nothing shows.
    /// </summary>
    private static string Text(Component popup, string name) => popup.Object.FindDeep(name)!.GetComponentInChildren<Label>(true)!.Text;

    /// <summary>
    /// The first case names a colour that doesn't exist, which must not keep the popup from
    /// working. The second has an action but no leave to hide, so it stays open. The third may hide
    /// on its action but has none, so it stays open as well and counts nothing.
    /// </summary>
    [Theory]
    [InlineData("""{"Title": "OKAY_TOKEN", "ButtonCount": 2, "PrimaryText": "BTN_RETRY", "PrimaryButtonColor": "unheard of", "PrimaryAction": "Hide", "PrimaryButtonStat": "go","""
        + """ "ShouldHideOnAction": true, "PopupName": "p"}""", true, "button/p/go popup/p/hide")]
    [InlineData("""{"ButtonCount": 1, "PrimaryAction": "Openurl", "PrimaryButtonStat": "go", "PopupName": "p"}""", false, "button/p/go")]
    [InlineData("""{"ButtonCount": 1, "ShouldHideOnAction": true, "PopupName": "p"}""", false, "")]
    public void The_server_says_what_a_popup_shows_and_does(string data, bool hides, string told)
    {
        DuzuCache.CommonPopupData = JSONNode.Parse(data);
        var popup = Make<CommonPopup>(POPUPS.COMMON_POPUP);
        popups_.ShowPopup(popup.Object);
        stage.Step(.02);
        Assert.Equal((popup.PopupData.ButtonCount == 2, false),
            (Button(popup, "SecondaryButton").Object.ActiveSelf, popup.PopupComponent.CloseButton!.Object.ActiveSelf));
        if (popup.PopupData.Title.Length > 0) Assert.Equal(("OK", "Try again"), (Text(popup, "TitleTxt"), Text(popup, "PrimaryButton")));
        // Forgets what showing the popup has counted, so that only the effects of the click are
        // compared. Empty fields at the end of a count are trimmed away as slashes.
        counted.Clear();
        Button(popup, "PrimaryButton").Click();
        Assert.Equal(!hides, IsShown(popup));
        Assert.Equal(told, string.Join(' ', counted.Where(c => c.Contains("/p/")).Select(c => c.TrimEnd('/'))));
    }

    [Fact]
    public void A_message_that_comes_while_another_is_open_is_shown_too()
    {
        foreach (var title in new[] { "OKAY_TOKEN", "BTN_RETRY" })
        {
            // The second message overwrites the shared CommonPopupData before the stage has taken
            // a step, so each popup must have its own data by then. The titles are sorted, which
            // leaves open which of the two lies on top.
            DuzuCache.CommonPopupData = JSONNode.Parse($$"""{"Title": "{{title}}", "ButtonCount": 1}""");
            ActionShowCommonPopup.Create().RunAction();
        }
        stage.Step(.02);
        Assert.Equal(["OK", "Try again"], PopupPool.instance!.Object.GetComponentsInChildren<CommonPopup>().Where(IsShown)
            .Select(popup => Text(popup, "TitleTxt")).Order());
    }

    [Fact]
    public void A_dynamic_message_hides_what_it_has_no_text_for_and_is_hidden_by_its_caller()
    {
        var popup = Make<DynamicGenericPopup>(POPUPS.DYNAMIC_GENERIC_POPUP);
        var heard = 0;
        // The null is the sub-header, whose element has to disappear, while the footer has a text
        // and stays. A click only calls back: the popup is open until the caller hides it, and
        // after that the same click is no longer heard.
        popup.Init(new DynamicGenericPopup.LocalisedInitParams(new("OKAY_TOKEN"), new("PLAYER_ID", new Dictionary<string, string> { ["ID"] = "7" }), null,
            new("BTN_RETRY"), OnPrimaryClicked: () => heard++));
        stage.Step(.02);
        Assert.Equal(("OK", "Player ID: 7", false, true), (Text(popup, "HeaderText"), Text(popup, "BodyText"),
            popup.Object.FindDeep("SubHeaderText")!.ActiveSelf, popup.Object.FindDeep("FooterText")!.ActiveSelf));
        Button(popup, "PrimaryButton").Click();
        Assert.Equal((1, true), (heard, IsShown(popup)));
        popups_.HidePopup(popup.Object);
        Button(popup, "PrimaryButton").Click();
        Assert.Equal(1, heard);
    }

    [Fact]
    public void A_message_with_a_picture_keeps_its_callbacks_for_the_next_time()
    {
        var popup = Make<GenericImagePopup>(POPUPS.GENERIC_IMAGE_POPUP);
        var heard = "";
        (popup.OnPrimaryClicked, popup.OnSecondaryClicked) = (() => heard += "p", () => heard += "s");
        // The callbacks are set once for all four rounds. The continue button answers like the
        // primary one and the close button like the secondary one, which gives "psps", and hiding
        // the popup must not clear either callback.
        foreach (var button in new[] { "PrimaryButton", "SecondaryButton", "ContinueButton", "CloseButton" })
        {
            popups_.ShowPopup(popup.Object);
            stage.Step(.02);
            Button(popup, button).Click();
            Assert.False(IsShown(popup));
        }
        Assert.Equal("psps", heard);
    }

    [Theory]
    [InlineData("REJOIN_TITLE", "REJOIN_MESSAGE", "CONTINUE_TOKEN", "CANCEL_TOKEN")]
    [InlineData("SWITCH_TABLE_POPUP_TABLE", "LEAVE_GAME_CONFIRM_TEXT", "SWITCH_TABLE", "BACK_TO_GAME")]
    [InlineData("BOARD_BUY_MSG", "ZEDERU_MATCH_CHECKED_IN", "2V2_REPLACE_BOT", "LOGOUT")]
    public void A_message_can_be_read_in_every_language(params string[] texts)
    {
        // The popup stays open while the language changes, so its texts must be translated and
        // fitted anew in place. Every visible label with a text has to reach a size of at least 36
        // and a true second value in Standing.
        var popup = popups_.GetGenericPopup()!.GetComponent<PopUp>()!;
        popup.SetContentLocalised(texts[0], texts[1], true);
        popup.ButtonEnabler(true, true, false, false, false, false, false, false);
        popup.SetButtonNameLocalised(texts[2], texts[3], "");
        popups_.ShowPopup(popup.Object);
        foreach (var language in LanguageTable.All)
        {
            LanguageManager.Instance.ChangeLanguage(language);
            stage.Step(.02);
            Assert.All(popup.Object.GetComponentsInChildren<Label>(false).Where(l => l.Text.Length > 0),
                label => Assert.True(label.Standing is ( >= 36, true), $"{label.Text}: {label.Standing}"));
        }
    }

    [Fact]
    public void The_purse_counts_up_to_what_the_player_owns()
    {
        var purse = Views.Load("Widgets/PopupHud");
        purse.MoveTo(stage.Scenes.Active);
        var hud = purse.GetComponent<PopupHud>()!;
        hud.SetHUdCoinAndCash(10_000, 5);
        hud.UpdateCurrencyValues(10_500, 5);
        stage.Advance(1);
        // After one second the number must be under way, strictly between the old and the new
        // amount. After three it must have arrived exactly, with its separator.
        Assert.InRange(int.Parse(Text(hud, "HudCoins").Replace(",", "")), 10_001, 10_499);
        stage.Advance(2);
        Assert.Equal(("10,500", "5"), (Text(hud, "HudCoins"), Text(hud, "HudCash")));
    }

    [Fact]
    public void A_banner_comes_down_shows_what_was_won_and_goes()
    {
        var banner = Make<ProgressNotification>(POPUPS.PROGRESS_NOTIF_TOASTER);
        banner.Initialize(new BaseProgressionInfo { from = 2, to = 3, max = 10, title_token = "Games", secondProgressionToken = "OKAY_TOKEN" });
        popups_.ShowPopup(banner.Object);
        banner.SlideIn(NewsPlace.AtTop(0, 6));
        stage.Advance(.45);
        // The bar's share of its full width runs from 2/10 to 3/10. At .45 seconds it's still
        // moving, though the text already says 3/10.
        var bar = banner.BlueProgressBar.Width / banner.progressBarMaxSize.Width;
        Assert.True(bar is > .2f and < .29f && banner.Frame.WorldBounds.Top <= stage.ScreenSize.Y / 2, $"{bar} {banner.Frame.WorldBounds}");
        Assert.Equal("3/10", banner.Progression.Text);
        // The stage is now at 1.95 seconds, where the bar is full and the second text has replaced
        // the count. The banner still stands at 3.15 and has gone by 3.95, without anybody hiding
        // it.
        stage.Advance(1.5);
        Assert.Equal((.3f, "OK"), (MathF.Round(banner.BlueProgressBar.Width / banner.progressBarMaxSize.Width, 3), banner.Progression.Text));
        stage.Advance(1.2);
        Assert.True(IsShown(banner));
        stage.Advance(.8);
        Assert.False(IsShown(banner));
    }
}
