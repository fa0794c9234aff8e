namespace Duzu;

public static partial class Utils
{
    /// <summary>Says where a popup was opened, for its statistics.</summary>
    public static TrackingData currentSceneGameInstanceTrackingData(string family = "") =>
        new() { class_ = SceneController.Instance.CurrentSceneName, family = family, genus = Match.Current?.RoomId ?? "GAME_NULL" };
}
