namespace Duzu;

/// <summary>The root component of a main scene. The back key closes the top popup; with none open the scene deals with it.</summary>
public abstract class SceneComponent : Component
{
    protected override void OnEnabled() => Stage.Pointers.Back += OnBackPressed;
    protected override void OnDisabled() => Stage.Pointers.Back -= OnBackPressed;

    /// <summary>The scene's own answer, when no popup is open.</summary>
    protected virtual bool OnKeyBack() => false;

    private bool OnBackPressed()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        TWLogger.Log("Halvik status on key back clicked");
        if (PopupController.Instance.TryClosingActivePopup()) TWLogger.Log("Halvik status TryClosingActivePopup");
        else OnKeyBack();
        return true;
    }
}
