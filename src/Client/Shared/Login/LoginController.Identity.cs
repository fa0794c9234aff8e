namespace Duzu;

// Whom the device remembers, and forgetting them.
public sealed partial class LoginController
{
    /// <summary>The next choice of ways to sign in says why there is one. Outlives the controllers.</summary>
    private static bool hasSessionEnded_;

    /// <summary>This device has been signed out elsewhere. Whoever has a way back isn't made a guest without a word.</summary>
    private void AskToSignInAgain()
    {
        hasSessionEnded_ = true;
        AskHowToSignIn();
        clearCachedUser();
        if (SceneController.Instance.IsInLoading()) OfferLoginButtons();
        else ReloadGame();
    }

    private static void clearCachedUser()
    {
        foreach (var provider in LoginAccountController.SupportedProviders) LoginAccountController.ClearProviderCache(provider);
        DuzuCache.LastLoginProvider = "";
        ClearInvalidSessionIdentity();
    }

    /// <summary>The server doesn't know the player.</summary>
    private static void ClearInvalidSessionIdentity()
    {
        FriendController.OnLogout();
        DuzuCache.SaveUserModel("");
        DuzuCache.SaveUserInfo("", SNUID.GUEST, "", "");
        UserController.Instance.LoadCachedUser();
    }

    /// <summary>Signed in as somebody new, the player would have lost everything without a word.</summary>
    private void AskForKey()
    {
        isPlayerChoosing_ = true;
        ShowWhenPossible(ActionShowGenericPopup.Create("KEY_LOST_TITLE", "KEY_LOST_TEXT", TryKeyAgain, BeginAnew, "BTN_RETRY", "KEY_LOST_NEW", twoButtons: true,
            backButtonClose: false));
    }

    private void TryKeyAgain()
    {
        Secrets.Forget();
        startLoginProcess();
    }

    private void BeginAnew()
    {
        DuzuCache.LeaveLockedAccount();
        clearCachedUser();
        startLoginProcess();
    }
}
