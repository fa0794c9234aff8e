namespace Duzu;

public sealed partial class SessionController
{
    /// <summary>Signed in, and found again after signing out.</summary>
    public bool IsLoggedIn() => LoginAccountController.Instance.HasAnyLinkedProviders() && LoginController.Instance.IsLoggedIn;
}
