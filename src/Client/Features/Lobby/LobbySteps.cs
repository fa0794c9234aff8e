namespace Duzu;

/// <summary>
/// What features do when the player comes into the lobby. A feature adds itself in its own folder, below its controller:
/// <code>public static readonly bool Quests = PlayerLoaded.Add(lobby => QuestController.Instance.ShowButton(lobby));</code>
/// </summary>
public static partial class LobbySteps
{
    // Made by the first Add, whichever file it stands in.
    private static AnswerSteps<LobbyComponent>? loaded_, playerLoaded_;

    /// <summary>The lobby stands.</summary>
    public static AnswerSteps<LobbyComponent> Loaded => loaded_ ??= new();
    /// <summary>The player's record is there. It comes again with every record: each step must be able to run twice.</summary>
    public static AnswerSteps<LobbyComponent> PlayerLoaded => playerLoaded_ ??= new();

    public static readonly bool OfFeatures = FeatureList.Join((feature, name) => PlayerLoaded.Add(feature.OnLobby, name: name));
    public static readonly bool Rooms = PlayerLoaded.Add(_ => LobbyComponent.CheckRooms());
    public static readonly bool DiskFull = PlayerLoaded.Add(_ => LobbyComponent.CheckAndShowDiskFullPopup());
}
