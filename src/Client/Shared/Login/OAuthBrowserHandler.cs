namespace Duzu;

/// <summary>Shows the page where somebody signs in.</summary>
public interface IOAuthBrowserHandler
{
    void Open(string url);
}

/// <summary>Opens the player's own browser.</summary>
public sealed class DefaultOAuthBrowserHandler(LoginAccountOAuthController controller) : IOAuthBrowserHandler
{
    public void Open(string url)
    {
        if (!Application.OpenLink(url)) controller.OnAuthCallbackError("auth_open_failed");
    }
}

public static class OAuthPlatformFactory
{
    /// <summary>Makes the handler; tests are the browser themselves.</summary>
    internal static Func<LoginAccountOAuthController, IOAuthBrowserHandler> Create { get; set; } =
        static controller => new DefaultOAuthBrowserHandler(controller);
}
