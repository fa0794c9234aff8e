/*
 * Celebrates a new level with a banner, confetti and sound. Two ways lead to the popup, an action
 * and the automatic show in the lobby, and both depend on the cached flag LevelUpPopupShow.
 * Whichever shows it first clears the flag, so the other then finds nothing to do.
 */
namespace Duzu;

/// <summary>A new level, with some noise.</summary>
public sealed class LevelUpPopup : PopupBase, IPopupEnable
{
    [Bound] private Label LevelText = null!;
    [Bound] private Animator BannerAnimation = null!;
    [Bound] private ParticleEmitter Confeti = null!;

    public void OnPopupEnable()
    {
        SoundManager.Instance.StopChannel("music");
        SoundManager.Instance.PlaySound("Sounds/Duzu_NewLevelUp", SOUNDPOOL.COMMON);
        var level = $"{LevelProgress.Of(UserController.GetCurrentUser()?.Xp ?? 0).Level}";
        LevelText.Text = level;
        // Longer numbers get a smaller font: level 7 is set at 230, level 12 at 190 and level 100
        // at 145.
        LevelText.FontSize = level.Length switch { 1 => 230, 2 => 190, _ => 145 };
        BannerAnimation.Play("LevelUP_Banner");
        Confeti.Burst();
    }

    private void OnClickOkay()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        Hide();
        TW.StatsController.CountV2("button", 1, "okay", "level_up");
    }
}

/// <summary>Celebrates the level that was reached in the last game; once.</summary>
public sealed class ActionShowLevelUpPopup : AbstractAction
{
    public static ActionShowLevelUpPopup Create() => new();
    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        if (!DuzuCache.LevelUpPopupShow) return;
        PopupController.Instance.CreateAndGetPopupAsync(POPUPS.LEVELUP_POPUP, popup =>
        {
            // The flag is cleared only once the popup has really been shown; if it is refused, the
            // celebration stays due for a later try.
            if (!PopupController.Instance.ShowPopup(popup)) return;
            DuzuCache.LevelUpPopupShow = false;
            TW.StatsController.CountV2("debug", 1, "community", "marked_for_open", "level_up");
        });
    }
}

/// <summary>The same, when the player comes back into the lobby.</summary>
public sealed class LevelUpLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.LEVELUP_POPUP;
    public int GetPriority() => 491;
    public bool CanShow() => DuzuCache.LevelUpPopupShow;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        // As in the action, a popup that wasn't shown keeps its flag.
        if (shown) DuzuCache.LevelUpPopupShow = false;
    }
}
