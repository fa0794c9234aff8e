namespace Duzu;

public sealed partial class SessionController
{
    /// <summary>Whether the player is signed in, and found again after signing out.</summary>
    public bool IsLoggedIn() => LoginAccountController.Instance.HasAnyLinkedProviders() && LoginController.Instance.IsLoggedIn;
}
