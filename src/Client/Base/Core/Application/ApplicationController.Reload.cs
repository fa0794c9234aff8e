namespace Duzu;

public sealed partial class ApplicationController
{
    /// <summary>Ends the player's session. The caller loads the loading scene, where login begins anew.</summary>
    public void OnReload()
    {
        ReloadCount++;
        TWLogger.Log("ApplicationController OnReload start ");
        TW.StatsController.CountV2("debug", 1, "app_reload");
        // Steps that are cut short may still ask their features.
        ActionController.Instance.Reset();
        StopAllDelayedExecutions();
        SceneController.Instance.Silence();
        PlayerSession.End();
        TWLogger.Log("ApplicationController OnReload end ");
    }
}
