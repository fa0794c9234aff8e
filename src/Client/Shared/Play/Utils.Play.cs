namespace Duzu;

public static partial class Utils
{
    /// <summary>Tells with a popup's statistics where it was opened.</summary>
    public static TrackingData currentSceneGameInstanceTrackingData(string family = "") =>
        new() { class_ = SceneController.Instance.CurrentSceneName, family = family, genus = Match.Current?.RoomId ?? "GAME_NULL" };
}
