namespace Duzu;

/// <summary>The game scene's answer to the back key: it opens and closes the menu, and never leaves the game by itself.</summary>
public sealed class GameComponent : SceneComponent
{
    protected override void OnStarted()
    {
        SceneController.Instance.MarkSceneLoaded();
        SceneController.Instance.RunQueuedActions(SceneController.GAME_SCENE_NAME);
    }

    protected override bool OnKeyBack()
    {
        TW.StatsController.CountV2("button", 1, "ingame_back");
        GetComponent<ComponentHolder>()?.InGameHudComponent.BurgerMenu.OnKeyBackClickedInternal();
        return true;
    }
}
