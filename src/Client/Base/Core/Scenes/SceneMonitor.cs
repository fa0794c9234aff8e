namespace Duzu;

/// <summary>Reports a main scene that stands alone: the popup scene, which every scene needs beside it, is missing.</summary>
public sealed class SceneMonitor : Component
{
    protected override void OnEnabled()
    {
        Follow(Stage.Scenes.SceneLoaded, Check);
        Follow(Stage.Scenes.SceneUnloaded, Check);
    }

    /// <param name="scene">The scene that has come or gone. Between two main scenes the popup scene stands alone.</param>
    private void Check(Scene scene)
    {
        // Whoever quits leaves all of them.
        if (Stage.Scenes.Loaded is [var left] && left.Name is not (SceneController.LOADING_SCENE_NAME or SceneController.QUIT)
            && left.Name != SceneController.Instance.PopUpScene)
            TWLogger.LogException($"SceneMonitor::Only one scene {left.Name}");
    }
}
