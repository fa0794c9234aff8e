namespace Duzu;

/// <summary>
/// The root component of a main scene. It makes one decision of each press of the back key:
/// quit when that is being asked, close the top popup, or let the scene deal with it.
/// </summary>
public abstract class SceneComponent : Component
{
    /// <summary>Who presses the key again and again only wants out of what is open, and hasn't read the question.</summary>
    private const double QuestionTime = .6;
    private double lastPress_ = double.MinValue;

    protected override void OnEnabled() => Stage.Pointers.Back += OnBackPressed;
    protected override void OnDisabled() => Stage.Pointers.Back -= OnBackPressed;

    /// <summary>The scene's own answer, when no popup is open.</summary>
    protected virtual bool OnKeyBack() => false;

    private bool OnBackPressed()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        TWLogger.Log("Halvik status on key back clicked");
        var isHasty = Clock.RealTime - lastPress_ < QuestionTime;
        lastPress_ = Clock.RealTime;
        if (PopupController.Instance.IsActive(POPUPS.EXIT_CONFIRMATION))
        {
            if (isHasty) return true;
            SoundManager.Instance.StopAllSounds();
            SceneController.Instance.QuitApplication();
        }
        else if (PopupController.Instance.TryClosingActivePopup()) TWLogger.Log("Halvik status TryClosingActivePopup");
        else OnKeyBack();
        return true;
    }
}
