namespace Duzu;

/// <summary>Reports a main scene that stands alone: the popup scene, which every scene needs beside it, is missing.</summary>
public sealed class SceneMonitor : Component
{
    protected override void OnEnabled()
    {
        Stage.Scenes.SceneLoaded += Check;
        Stage.Scenes.SceneUnloaded += Check;
    }

    protected override void OnDisabled()
    {
        Stage.Scenes.SceneLoaded -= Check;
        Stage.Scenes.SceneUnloaded -= Check;
    }

    private void Check(Scene scene)
    {
        if (scene.Name != SceneController.LOADING_SCENE_NAME && scene.Name != SceneController.Instance.PopUpScene && Stage.Scenes.Loaded.Count == 1)
            TWLogger.LogException($"SceneMonitor::Only one scene {Stage.Scenes.Active.Name}");
    }
}
