/*
 * Plays the consent question through the popups of the lobby and the settings, and checks the
 * status that is stored. ClientWorld begins with consent accepted, so the tests reset the
 * controller, clear the status and choose the experiment variant before EnterLobby loads the
 * lobby.
 */
namespace Duzu.Tests;

public sealed class ConsentTests : OnlineLobby
{
    /// <summary>
    /// Variant 1 asks nothing and leaves the status at None. Variant 2 shows the consent popup, and
    /// variant 3 shows the iOS one before it. In the third case the iOS popup is agreed to, but
    /// closing the second still gives Declined.
    /// </summary>
    [Theory]
    [InlineData(1, false, ConsentGrantStatus.None)]
    [InlineData(2, true, ConsentGrantStatus.Accepted)]
    [InlineData(3, false, ConsentGrantStatus.Declined)]
    public void The_lobby_asks_once_whether_the_game_may_learn_and_the_settings_can_change_it(int variant, bool agrees, ConsentGrantStatus status)
    {
        ConsentManagementController.Instance.Reset();
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.None;
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_CURATED_ADS_CONSENT, variant);
        EnterLobby();
        Assert.Equal(variant == 3, IsShown(POPUPS.IOS_ATT_CONSENT_POPUP));
        if (variant == 3) Tap("AgreeButton");
        stage.Advance(1);
        Assert.Equal(variant > 1, IsShown(POPUPS.CONSENT_POPUP));
        // Whoever closes it hasn't agreed.
        if (variant > 1) Tap(agrees ? "AgreeButton" : "CloseButton");
        stage.Advance(1);
        Assert.Equal(status, DuzuCache.CmpConsentAcceptStatusCode);
        if (variant > 1) Assert.Contains($"userinfo/cmp_consent////", counted);
        EnterLobby();
        Assert.False(IsShown(POPUPS.CONSENT_POPUP) || IsShown(POPUPS.IOS_ATT_CONSENT_POPUP));

        ActionShowPopup.Create(POPUPS.SETTING_POPUP).RunAction();
        stage.Advance(1);
        Assert.Equal(variant > 1, play.Find("AdsConsentPrivacyButton") != null);
        if (variant == 1) return;
        Tap("AdsConsentPrivacyButton");
        stage.Advance(1);
        // Presses the opposite of the first answer, so the status has to differ whichever case
        // runs.
        Tap(agrees ? "DisagreeButton" : "AgreeButton");
        Assert.NotEqual(status, ConsentManagementController.Instance.CurrentConsentGrantStatus);
    }

    private void EnterLobby()
    {
        SceneController.Instance.loadLobbyScene(true);
        Await(() => InLobby);
        stage.Advance(3);
    }

    [Fact]
    public void Whose_game_closes_the_question_has_not_answered_it()
    {
        ConsentManagementController.Instance.Reset();
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.None;
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_CURATED_ADS_CONSENT, 2);
        EnterLobby();
        Assert.True(IsShown(POPUPS.CONSENT_POPUP));
        // Popups hidden by the program leave the status at None, so the next visit asks again.
        // Going back is the player's own act and counts as Declined.
        PopupController.Instance.HideAllActivePopups();
        Assert.Equal(ConsentGrantStatus.None, DuzuCache.CmpConsentAcceptStatusCode);
        EnterLobby();
        stage.Pointers.GoBack();
        Assert.Equal(ConsentGrantStatus.Declined, DuzuCache.CmpConsentAcceptStatusCode);
    }
}
