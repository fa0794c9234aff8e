namespace Duzu;

/// <summary>Where newcomers choose what to play first: it stands where others have the lobby, until a game has begun.</summary>
/// <param name="Popup">All ways into a game.</param>
/// <param name="WithFriends">Over it, those with friends.</param>
public sealed record StartScreen(int Popup, int WithFriends)
{
    /// <summary>Without one, newcomers come into the lobby as everybody does.</summary>
    public static StartScreen? Current => FeatureList.Rows<StartScreen>().FirstOrDefault();
    /// <summary>The player stands before it, and in no lobby.</summary>
    public static bool IsShown => Current is { } screen && PopupController.Instance.IsActive(screen.Popup);
}
