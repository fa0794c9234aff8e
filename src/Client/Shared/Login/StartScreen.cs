namespace Duzu;

/// <summary>Where newcomers choose what to play first: it stands where others have the lobby, until a game has begun.</summary>
/// <param name="Popup">The popup with all ways into a game.</param>
/// <param name="WithFriends">The popup over it with games among friends.</param>
public sealed record StartScreen(int Popup, int WithFriends)
{
    /// <summary>The start screen; without one, newcomers come into the lobby as everybody does.</summary>
    public static StartScreen? Current => FeatureList.Rows<StartScreen>().FirstOrDefault();
    /// <summary>Whether the start screen is open, in place of the lobby.</summary>
    public static bool IsShown => Current is { } screen && PopupController.Instance.IsActive(screen.Popup);
}
