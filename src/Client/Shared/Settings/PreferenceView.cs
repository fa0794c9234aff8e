/*
 * Fills the settings page with its switches and its buttons for language, account, help and
 * rating. OnCreated copies a row for each SettingSwitch and hooks up the fixed switches through
 * Follow, which SettingRow uses as well. A press then goes to DuzuCache or the feature's own
 * setter, after which the features are told. RefreshUI works the other way, from the stored values
 * to the controls, and SettingPopup calls it at each opening. CheckRateUsText can also be called
 * alone, as RateUs does through SettingPopup after a rating.
 */
namespace Duzu;

/// <summary>What players can set, and the ways to help. A switch writes its setting at once; there is nothing to save.</summary>
public sealed class PreferenceView : Component
{
    [Bound]
    private Toggle soundToggleButton = null!, musicToggleButton = null!, notificationToggleButton = null!, chatToggleButton = null!,
        giftToggleButton = null!, boardShowOffToggleButton = null!;
    [Bound] private SettingRow Row = null!;
    [Bound] private Button signOutButton = null!, deleteAccountButton = null!, CommonLinkProgressButton = null!;
    [Bound] private SceneObject Rows = null!, PawnSelection = null!, AdsConsentPrivacyButton = null!, AllLocalNotifButton = null!;
    [Bound] private LanguageTextList LanguageTexts = null!;
    [Bound] private Label userIDText = null!, versionText = null!, RateUsLabel = null!;

    private readonly List<SettingRow> rows_ = [];

    protected override void OnCreated()
    {
        Follow(LanguageManager.OnLanguageSet, SetLanguageText);
        foreach (var setting in FeatureList.Rows<SettingSwitch>())
        {
            rows_.Add(Views.Copy(Row, Rows));
            // Show only ties the copy to its setting and hooks up its switch. The picture, name
            // and state come with RefreshUI, so a new row isn't ready to be seen before that.
            rows_[^1].Show(setting);
        }
        // The first name is for the count of presses, where "settings_" is put before it, the
        // second for the count of settings. The board switch, for example, is counted as
        // "settings_board_show_off" and then as "board_flaunt_toggle".
        Follow(soundToggleButton, "sounds", "sound", ToggleSoundSetting);
        Follow(musicToggleButton, "music", "music", ToggleMusicSetting);
        Follow(chatToggleButton, "chat", "chat", ToggleChatSetting);
        Follow(giftToggleButton, "gift", "gift", ToggleGiftSetting, "settings");
        Follow(boardShowOffToggleButton, "board_show_off", "board_flaunt_toggle", ToggleBoardShowOff);
        Follow(notificationToggleButton, "notifications", "notification", ToggleNottificationSetting);
    }

    /// <summary>
    /// The assignment inside the call stores the value and passes the same one on, so the stored
    /// setting and the sound that plays agree.
    /// </summary>
    private static void ToggleSoundSetting(bool on) => SoundManager.Instance.SetSoundFxState(DuzuCache.SfxEnabled = on);
    private static void ToggleMusicSetting(bool on) => SoundManager.Instance.SetMusicState(DuzuCache.MusicEnabled = on);
    private static void ToggleChatSetting(bool on) => DuzuCache.ChatEnabled = on;
    private static void ToggleGiftSetting(bool on) => DuzuCache.GiftEnabled = on;
    private static void ToggleNottificationSetting(bool on) => DuzuCache.NotificationEnabled = on;

    private static void ToggleBoardShowOff(bool on)
    {
        DuzuCache.BoardShowOffFeatureToggleOn = on;
        // The setting is stored first, then the merged bundles are dropped, then packs are
        // fetched. Fetching before the other two steps could still work with what belongs to the
        // old setting.
        BundleController.Instance.InvalidateMergedBundleCaches();
        BundleController.Instance.FetchBundlePacks();
    }


    /// <summary>
    /// Adds the handler that the fixed switches and the features' rows share. The order matters:
    /// set runs before the features are told, so that OnSettings finds the new value. A row's set
    /// only starts a task, which may still be under way when they are told. Each call adds another
    /// handler, so a second call for the same toggle would do everything twice.
    /// </summary>
    internal static void Follow(Toggle toggle, string button, string setting, Action<bool> set, string place = "") => toggle.Changed += on =>
    {
        var now = on ? "on" : "off";
        TW.StatsController.CountV2("button", 1, "settings_" + button, now, place);
        SoundManager.Instance.PlayClickSound();
        set(on);
        FeatureList.Tell(feature => feature.OnSettings());
        TW.StatsController.CountV2("settings", 1, setting, now);
    };

    /// <summary>Shows every switch as its setting is now.</summary>
    public void RefreshUI()
    {
        // The switches are set silently, since this only shows what is stored. Going through
        // Changed would count presses that nobody made, play clicks and write the settings again.
        soundToggleButton.SetSilently(DuzuCache.SfxEnabled);
        musicToggleButton.SetSilently(DuzuCache.MusicEnabled);
        chatToggleButton.SetSilently(DuzuCache.ChatEnabled);
        giftToggleButton.SetSilently(DuzuCache.GiftEnabled);
        foreach (var row in rows_) row.Refresh();
        notificationToggleButton.SetSilently(DuzuCache.NotificationEnabled);
        boardShowOffToggleButton.SetSilently(DuzuCache.BoardShowOffFeatureToggleOn);
        // The parent is hidden, not just the toggle, so that what stands beside the switch goes
        // with it. Variants up to 1 don't have this setting.
        boardShowOffToggleButton.Object.Parent!.SetActive(ExperimentController.Variant(ExperimentNames.BOARD_FLAUNTING_V1) > 1);
        SetLanguageText();
        AdsConsentPrivacyButton.SetActive(ConsentManagementController.Instance.PrivacyOptionRequired);
        AllLocalNotifButton.SetActive(ConstantsDuzu.DEVELOPMENT_MODE == "dev");
        // The start popup with bets on cards has no choice of a colour: it's here then.
        PawnSelection.SetActive(BetSelectionUIController.Instance.IsNewBetUiEnabled());
        SetupAuthButton();
        EnsureLinkProgressButton();
        CheckRateUsText();
        // Not in the middle of a game.
        deleteAccountButton.Object.SetActive(!NetworkController.Instance.IsUserOffline() && SceneController.Instance.isLobbyScene());
        ShowPlayerId(userIDText);
        versionText.UpdateTokenAndRefresh("PROFILE_POPUP_BUILD_VERSION_TEXT", ("BUILD", $"{DuzuCache.ClientVersion}"));
    }

    internal static void ShowPlayerId(Label label)
    {
        // With an empty id the label is hidden, as there would be nothing to read out to support.
        label.UpdateTokenAndRefresh("PLAYER_ID", ("ID", DuzuCache.Pid));
        label.Object.SetActive(DuzuCache.Pid.Length > 0);
    }

    /// <summary>
    /// Shows the button to sign out. Guests have none, as they have nothing to come back with, nor has anybody at a table, which they would leave
    /// without a word.
    /// </summary>
    private void SetupAuthButton() => signOutButton.Object.SetActive(LoginController.Instance.IsLoggedIn && !SceneController.Instance.isGameScene());

    /// <summary>Shows the way to linked accounts; during a game it can only be seen.</summary>
    private void EnsureLinkProgressButton()
    {
        CommonLinkProgressButton.Object.SetActive(LoginAccountController.Instance.IsFeatureEnabled());
        CommonLinkProgressButton.Interactable = SceneController.Instance.isLobbyScene();
    }

    private void SetLanguageText() => LanguageTexts.Show(LanguageManager.Instance.CurrentLanguage);

    private void OpenLangaugeSelectMenu()
    {
        // This counts the language in use before any choice; LanguageSelectionPopup counts the
        // chosen one when it's confirmed.
        TW.StatsController.CountV2("button", 1, "settings_language", $"{LanguageManager.Instance.CurrentLanguage}");
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.LANGUAGE_SELECT_MENU).RunAction();
    }

    private void OnSignOut()
    {
        TW.StatsController.CountV2("button", 1, "settings_feedback");
        SoundManager.Instance.PlayClickSound();
        LoginAccountController.Instance.RequestLogout(static () => TW.StatsController.CountV2("button", 1, "settings_fb_button", "logout"));
    }

    /// <summary>
    /// Only variant 2 opens the popup that deletes the account in the game, and only with a
    /// connection. Any other variant writes a mail instead and returns before the offline check,
    /// with counts of its own.
    /// </summary>
    private void ShowDeleteAccountPopup()
    {
        if (ExperimentController.Variant(ExperimentNames.DUZU_DELETE_ACCOUNT) != 2)
        {
            SendDeleteEmail();
            return;
        }
        TW.StatsController.CountV2("button", 1, "settings", "delete_account");
        SoundManager.Instance.PlayClickSound();
        if (!Utils.CheckAndShowOfflinePopup()) ActionShowDeleteAccountPopup.Create(AccountDeletionPopupType.Delete).RunAction();
    }

    /// <summary>Writes a mail that asks to delete the account, for when the game can't do it by itself.</summary>
    private static void SendDeleteEmail()
    {
        TW.StatsController.CountV2("button", 1, "delete_account");
        TW.StatsController.CountV2("settings", 1, "delete_account");
        // The player's id is in the subject, so that whoever reads the mail knows which account is
        // meant.
        Utils.SendSupportEmail("Delete my account " + DuzuCache.Pid,
            request: "Please let us know where we went wrong, and why you want to delete your account");
    }

    /// <summary>Opens the privacy policy, and counts it twice, as reports have always had it.</summary>
    private void OpenPrivacyPolicyUrl()
    {
        TW.StatsController.CountV2("button", 1, "settings_policy");
        SoundManager.Instance.PlayClickSound();
        OpenURLWithOptions.Open(ConstantsDuzu.PrivacyPolicyURL);
        TW.StatsController.CountV2("button", 1, "settings_policy");
    }

    private void SendSupportEmail()
    {
        TW.StatsController.CountV2("button", 1, "settings_support");
        TW.StatsController.CountV2("settings", 1, "support");
        Utils.SendSupportEmail();
    }

    /// <summary>
    /// True if either this device remembers the rating or the user's record has it. The record
    /// covers a rating that DuzuCache doesn't know of; without a current user only DuzuCache
    /// counts.
    /// </summary>
    private static bool HasRated => DuzuCache.RateUsClicked || UserController.GetCurrentUser() is { RatingGiven: true };

    /// <summary>
    /// The label has to match what ShowRateUsPopup will do, so both ask HasRated: feedback for
    /// those who have rated, the rating for the others.
    /// </summary>
    internal void CheckRateUsText() => RateUsLabel.UpdateTokenAndRefresh(HasRated ? "FEEDBACK_TEXT_TOKEN" : "IOS_RATING");

    /// <summary>
    /// Players who have rated go straight to the feedback popup with 0 stars, so no rating goes
    /// with their words. The others get the stars first. The press is counted even if the player is
    /// offline and neither popup opens.
    /// </summary>
    private void ShowRateUsPopup()
    {
        TW.StatsController.CountV2("summary", 1, "rating");
        TW.StatsController.CountV2("button", 1, HasRated ? "settings_feedback" : "settings_rateus");
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        if (HasRated) FeedbackPopup.OpenFeedBack(0);
        else ActionShowPopup.Create(POPUPS.RATE_US_POPUP, source: "settings").RunAction();
    }

    private void TriggerAllNotifs()
    {
        SoundManager.Instance.PlayClickSound();
        _TWSDK.NotificationHelper.TriggerAllLocalNotifs();
    }

    private void ShowAdsPolicyConsent()
    {
        TW.StatsController.CountV2("button", 1, "settings", "consent_privacy");
        SoundManager.Instance.PlayClickSound();
        // The count waits for the form's answer, whose status goes out as a number in the place
        // where other counts have a 1.
        ConsentManagementController.Instance.ShowPrivacyForm(status =>
        {
            TWLogger.Log("Settings: Privacy consent dismissed ");
            TW.StatsController.CountV2("userinfo", (int)status, "cmp_consent");
        });
    }
}

public static partial class ExperimentNames
{
    /// <summary>The experiment with the end of accounts: with 2 they are deleted in the game; else by mail.</summary>
    public const string DUZU_DELETE_ACCOUNT = "duzu_delete_account";
}
