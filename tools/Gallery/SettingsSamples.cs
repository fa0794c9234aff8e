/*
 * Fills the views for settings, language, country, account deletion and player profiles. A sample
 * usually signs in the sample player, puts made-up state into the shared controllers, and only
 * then opens or shows the view's component, which can read that state as it starts. The state
 * belongs to the whole program and isn't put back afterwards, so what one sample sets can still
 * show in another. Some samples only need a single call on their component.
 */
namespace Gallery;

internal sealed class SettingsSample : ISample
{
    public string View => "Popups/Lobby/SettingsPopup";

    public void Fill(SceneObject view)
    {
        // SignIn returns the shared user, so the code written here stays on the player after this
        // popup is gone.
        SamplePlayer.SignIn().userData_.promo_code = "FOX4827";
        PromoController.Instance.OnUserGetResponse(new());
        DuzuCache.Pid = "2002375350";
        DuzuCache.MusicEnabled = false;
        BetSelectionUIController.Instance.OnExtendedLogin(new() { dataNode = JSONNode.Parse("""{"betSelectionUI": {"featureActive": true}}""") });
        LinkedAccountsSample.SignIn();
        CommunitySample.Name();
        CrossPromoSample.Prepare();
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_SOCIAL_MEDIA, 3);
        // Comes after all the state above, so that the popup opens with it, and before the rows
        // below are switched on, as opening could otherwise change which of them are visible. The
        // first row found is left as the popup set it.
        view.GetComponent<SettingPopup>()!.OnPopupEnable();
        // The fullest it can be.
        foreach (var row in view.GetComponentsInChildren<SettingRow>(true).Skip(1)) row.Object.SetActive(true);
        // The button is switched off, made interactable and then switched on again by the loop
        // below, so it becomes active with that setting already in place.
        var link = view.FindDeep("CommonLinkProgressButton")!;
        link.SetActive(false);
        link.GetComponent<Button>()!.Interactable = true;
        foreach (var part in new[] { "CommonLinkProgressButton", "SignOutButton", "DeleteAccountButton" }) view.FindDeep(part)!.SetActive(true);
    }
}

internal sealed class CommunitySample : ISample
{
    public string View => "Popups/Lobby/CommunityPopup";

    /// <summary>
    /// Kept apart from Fill and static, so that the settings sample can name the communities too
    /// before its own popup opens.
    /// </summary>
    public static void Name() => CommunityController.Instance.Take(JSONNode.Parse("""
        { "communities": [{ "name": "chat", "title": "Duzu Chat", "description": "Talk with other players", "icon_url": "chat", "browser_url": "https://duzu.example/chat" },
                          { "name": "news", "title": "Duzu News", "description": "What comes next, and why", "icon_url": "bell", "browser_url": "https://duzu.example/news" }] }
        """));

    public void Fill(SceneObject view) { }
}

internal sealed class LanguageSample : ISample
{
    public string View => "Popups/Lobby/LanguageSelectPopup";
    public void Fill(SceneObject view) => view.GetComponent<LanguageSelectionPopup>()!.OnPopupEnable();
}

internal sealed class ProfileSample : ISample
{
    public string View => "Popups/Lobby/PlayerProfilePopup";

    public void Fill(SceneObject view)
    {
        var user = SamplePlayer.SignIn();
        user.userData_.promo_code = "FOX4827";
        PromoController.Instance.OnUserGetResponse(new());
        (user.GamesPLayed, user.TotalEarning, user.PawnCaptured) = (84, 126_400, 231);
        (user.ProfileMeta.gamesPlayed, user.ProfileMeta.gamesWon, user.ProfileMeta.winStreak, user.ProfileMeta.maxWinStreak) = (84, 37, 3, 8);
        (user.GameWonPerMode[GameType.TYPE_1v1], user.GameWonPerMode[GameType.TYPE_2v2], user.GameWonPerMode[GameType.TYPE_4p]) = (21, 7, 9);
        ExperimentController.Instance.AddExperiment("duzu_profile_win_streaks", 3);
        AchievementSample.Prepare();
        // The end is reckoned from the moment of filling, 6000 seconds or 100 minutes ahead, so
        // the boost is still running whenever the view is opened.
        SampleBoosters.Take(moreXpUntil: Utils.SecondsNow() + 6000);
        view.GetComponent<PlayerProfile>()!.Show(new()
        {
            pid = user.Pid, name = "Juniper", avatar = 6, country = "DE", xp = 5400, earnings = 126_400, captures = 231, played = 84, won = 37,
            streak = 3, bestStreak = 8,
            gw1 = 21, gw2 = 7, gw4 = 9, things = new() { ["dice"] = "7", ["pawn"] = "3", ["board"] = "4", ["frame"] = "5" },
        });
    }
}

/// <summary>A friend's profile, with all that one can do there.</summary>
internal sealed class FriendsProfileSample : ISample
{
    public string View => "Gallery/More/FriendsProfile";

    public void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        // The friend list and the limit go in before the profile is shown, so that the controller
        // already knows them when the profile for pid 7 is built.
        FriendController.Instance.OnUserGetResponse(
            new() { friendsLimit = 1000, guestParityConfig = { EnableFriends = true }, in_app_friend_list = ["7_1_"] }, new());
        ExperimentController.Instance.AddExperiment("duzu_profile_win_streaks", 3);
        // Large numbers and a long name try the room in the layout. They add up as well: 12,340 +
        // 1,370 + 1,230 = 14,940 games won.
        view.GetComponent<PlayerProfile>()!.Show(new()
        {
            pid = "7", name = "Marmalade von Apfelst", avatar = 4, country = "GB", xp = 540_000, earnings = 12_126_400, captures = 48_231,
            played = 38_400, won = 14_940, streak = 3, bestStreak = 18, gw1 = 12_340, gw2 = 1370, gw4 = 1230, things = new() { ["dice"] = "7" },
        });
    }
}

internal sealed class EditProfileSample : ISample
{
    public string View => "Popups/Lobby/EditProfilePopup";

    public void Fill(SceneObject view)
    {
        SamplePlayer.SignIn();
        // Has to be set before the popup is enabled, so that it opens with this variant of the
        // experiment.
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_CUSTOM_PROFILE, 2);
        view.GetComponent<EditProfilePopup>()!.OnPopupEnable();
    }
}

internal sealed class CountrySample : ISample
{
    public string View => "Popups/Lobby/CountryPopup";
    /// <summary>
    /// Starts with "IN" as the chosen country; the callback is empty, so another choice has no
    /// effect outside the popup.
    /// </summary>
    public void Fill(SceneObject view) => view.GetComponent<CountrySelectPopup>()!.Choose("IN", _ => { });
}

internal sealed class DeletionSample : ISample
{
    public string View => "Popups/Common/AccountDeletionPopUp";

    public void Fill(SceneObject view)
    {
        // The days are written to the shared user before Init, so they are there when the popup is
        // set up for deletion.
        SamplePlayer.SignIn().userData_.daysToDeleteAccount = 25;
        view.GetComponent<AccountDeletionPopup>()!.Init(AccountDeletionPopupType.Delete);
    }
}

/// <summary>The name of the language that is chosen.</summary>
internal sealed class LanguageNames : ISample
{
    public string View => "Popups/Lobby/LanguageTextList";
    /// <summary>
    /// Reads the language at the moment of filling; a later change of language needs the view
    /// filled again.
    /// </summary>
    public void Fill(SceneObject view) => view.GetComponent<LanguageTextList>()!.Show(LanguageManager.Instance.CurrentLanguage);
}
