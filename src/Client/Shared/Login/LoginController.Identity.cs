namespace Duzu;

// Whom the device remembers, and forgetting them.
public sealed partial class LoginController
{
    /// <summary>
    /// Whether the player is still to be told that their session has ended, when they are next asked how to sign in. Outlives the controllers.
    /// </summary>
    private static bool hasSessionEnded_;

    /// <summary>The tokens of players whom this server doesn't know.</summary>
    private readonly HashSet<string> unknownHere_ = [];

    /// <summary>The token of the next remembered player of whom this server hasn't been asked yet; empty when none is left.</summary>
    private string NextToken => DuzuCache.WaitingPlayers.Keys.FirstOrDefault(token => !unknownHere_.Contains(token), "");

    private static bool IsGuest(string waiting) => !waiting.Contains(' ');
    /// <summary>Whether a player with a linked account waits on this device for their server.</summary>
    private static bool IsAccountWaiting => !DuzuCache.WaitingPlayers.Values.All(IsGuest);

    /// <summary>
    /// Goes on when the server doesn't know the device's player, as when another server has taken over the address. The other players whom the device
    /// remembers are tried before a new one begins.
    /// </summary>
    private void FindPlayer()
    {
        // Whoever wanted to be deleted is gone by now, and whoever else waits here hasn't been asked.
        if (UserController.GetCurrentUser() is { DeleteAccountStarted: true })
        {
            EndWait();
            AskToSignInAgain();
            return;
        }
        SetAside();
        if ((DuzuCache.LastLoginProvider.Length > 0 || IsAccountWaiting) && NextToken.Length == 0)
        {
            AskToSignInAgain();
            return;
        }
        StartLogin(LoginModes.LOGIN_ANONYMOUS);
        // What is in sight is the other player's.
        reloadCurScene = !SceneController.Instance.IsInLoading();
    }

    private void SetAside()
    {
        unknownHere_.Add(DuzuCache.AccessToken);
        if (DuzuCache.AccessToken.Length > 0) LetWait();
        ClearInvalidSessionIdentity();
    }

    private static void LetWait()
    {
        DuzuCache.WaitingPlayers = new(DuzuCache.WaitingPlayers)
        {
            [DuzuCache.AccessToken] = $"{DuzuCache.Pid} {DuzuCache.LastLoginProvider}".TrimEnd(),
        };
        DuzuCache.WaitingModel(DuzuCache.Pid).Value = DuzuCache.UserModel;
    }

    /// <summary>Whether the device's player is a guest, who can be found again only by this device.</summary>
    private static bool IsGuestHere => DuzuCache.Pid.Length > 0 && DuzuCache.AccessToken.Length > 0 && DuzuCache.LastLoginProvider.Length == 0;

    /// <summary>Keeps the device's guest while somebody else signs in here: they can go on when that player has signed out.</summary>
    internal static void KeepGuest()
    {
        if (IsGuestHere) LetWait();
    }

    /// <summary>Makes a player who has waited the device's player again, to ask the server for them.</summary>
    /// <returns>False when nobody is left to be asked for.</returns>
    private bool TakeWaiting()
    {
        if (NextToken is not { Length: > 0 } token) return false;
        Take(token);
        return true;
    }

    private static void Take(string token)
    {
        var waiting = DuzuCache.WaitingPlayers[token].Split(' ');
        DuzuCache.SaveUserInfo(waiting[0], SNUID.GUEST, "", token);
        DuzuCache.LastLoginProvider = waiting.ElementAtOrDefault(1) ?? "";
        DuzuCache.SaveUserModel(DuzuCache.WaitingModel(DuzuCache.Pid).Value);
        UserController.Instance.SetCurrentUser(Remember(DuzuCache.Pid, token));
    }

    /// <summary>What this device knows of somebody who waits.</summary>
    private static UserModel Remember(string pid, string token)
    {
        if (UserModel.FromJson(DuzuCache.WaitingModel(pid).Value) is { } known) return known;
        var player = UserController.Instance.BuildOfflineUserModel();
        player.SetOfflineData(pid, player.Name);
        player.accessToken = token;
        return player;
    }

    /// <summary>All guests who can go on here without signing in, by their tokens.</summary>
    internal static Dictionary<string, UserModel> FindGuests()
    {
        KeepGuest();
        var guests = DuzuCache.WaitingPlayers.Where(waiting => IsGuest(waiting.Value))
            .ToDictionary(waiting => waiting.Key, waiting => Remember(waiting.Value, waiting.Key));
        // The server may have asked for another sign-in, and the player would rather not.
        if (DuzuCache.AccessToken.Length > 0 && UserController.GetCurrentUser() is { } player) guests.TryAdd(DuzuCache.AccessToken, player);
        return guests;
    }

    /// <summary>Goes on as one of several guests, who has said who they are.</summary>
    /// <param name="token">The guest's token; empty for a new player.</param>
    internal static void GoOnAs(string token)
    {
        (DuzuCache.BlockAutoGuestLogin, LoginAccountController.HasLaunched) = (false, true);
        // What is in memory may be another's.
        Instance.ReloadGame();
        if (token.Length == 0 || token != DuzuCache.AccessToken)
        {
            clearCachedUser();
            if (token.Length > 0) Take(token);
            else Instance.unknownHere_.UnionWith(DuzuCache.WaitingPlayers.Keys);
        }
        StoredSettings.Current.Flush();
    }

    /// <summary>Ends the wait of the device's player: the server knows them.</summary>
    private void EndWait()
    {
        unknownHere_.Clear();
        var others = DuzuCache.WaitingPlayers.Where(waiting => waiting.Value.Split(' ')[0] != DuzuCache.Pid).ToDictionary();
        if (others.Count == DuzuCache.WaitingPlayers.Count) return;
        DuzuCache.WaitingPlayers = others;
        DuzuCache.WaitingModel(DuzuCache.Pid).Clear();
    }

    /// <summary>Asks a player with a linked account to sign in again: otherwise they would be made a guest without a word.</summary>
    private void AskToSignInAgain()
    {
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

    /// <summary>Forgets an identity that the server doesn't know.</summary>
    private static void ClearInvalidSessionIdentity()
    {
        FriendController.OnLogout();
        RemindersFeature.OnLogout();
        DuzuCache.SaveUserModel("");
        DuzuCache.SaveUserInfo("", SNUID.GUEST, "", "");
        UserController.Instance.LoadCachedUser();
    }

    /// <summary>
    /// Says that the key to the stored account is missing, and asks whether to try again or to begin anew: otherwise the player would lose everything
    /// without a word.
    /// </summary>
    private void AskForKey()
    {
        isWaiting_ = true;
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
