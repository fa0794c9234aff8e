namespace Duzu;

/// <summary>Tells of re-rolls, and leads to a game where they can be asked for.</summary>
public sealed class ReRollPopup : PopupBase
{
    private void ShowStartOnline()
    {
        SoundManager.Instance.PlayClickSound();
        ActionHidePopup.Create(POPUPS.REROLL_LOBBY_POPUP).RunAction();
        ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction();
    }
}

/// <summary>Shows the popup in the lobby a few times, to players who have the level for re-rolls.</summary>
public sealed class ReRollPromoLobbyAutoShow : ILobbyAutoShow
{
    /// <summary>The popup is shown again as long as it hasn't been shown more often than this.</summary>
    private const int RerollIntro = 2;

    private static long RerollPopupCooldown => RerollToggleController.Instance.RerollPopupCooldown;
    private static DateTime Now => Clock.UtcNow.ToLocalTime();

    public int GetPopUpId() => POPUPS.REROLL_LOBBY_POPUP;
    public int GetPriority() => 294;
    public bool CanShow() => UserController.GetCurrentUser() is { } user && user.Level >= user.ReRollUnlockLevel && RerollPopupCooldown >= 1
        && DuzuCache.RerollIntroPopupCount <= RerollIntro && (Now - DuzuCache.GetLastReRollIntroPopupOpened).TotalSeconds >= RerollPopupCooldown;

    public void OnShowComplete(bool shown)
    {
        if (!shown) return;
        DuzuCache.GetLastReRollIntroPopupOpened = Now;
        DuzuCache.RerollIntroPopupCount++;
    }
}
