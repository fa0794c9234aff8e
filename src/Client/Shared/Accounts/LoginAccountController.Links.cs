namespace Duzu;

// Linking, unlinking and signing out, from any of their buttons.
public sealed partial class LoginAccountController
{
    /// <summary>Seconds that a sign-in in the browser may take.</summary>
    private const float SignInTime = 40;
    /// <summary>
    /// The most seconds that signing out may take when the server doesn't answer. The lobby is covered meanwhile, so that nobody begins a game that signing
    /// out would end.
    /// </summary>
    private const int SignOutTime = 30;

    /// <summary>The rows of all providers that are offered.</summary>
    internal IEnumerable<ProviderToggleRowInitData> BuildLinkPopupData() =>
        GetProviderOrder().Select(provider => new ProviderToggleRowInitData(provider, IsProviderLinked(provider), GetProviderRewardAmount(provider),
            IsProviderRewardCash(provider), IsProviderRewarded(provider)));

    /// <summary>Links the player's account at a provider. If it's linked already, the server learns what has changed there.</summary>
    /// <param name="provider">Where the player signs in, in the browser.</param>
    /// <param name="button">The button that was pressed. It can be pressed again after a while, as the player may have closed the browser.</param>
    /// <param name="from">The reward's picture.</param>
    /// <param name="onTimeout">Counts that the sign-in has taken too long; without it, it's counted as the lobby's.</param>
    /// <returns>False when no account was linked, or the player has to choose between two first.</returns>
    public async Task<bool> RequestLink(string provider, Button button, Frame from, Action? onTimeout = null)
    {
        Utils.ShowSpinner(button.Object);
        button.Schedule(nameof(OnFbTimeout), () => OnFbTimeout(button, onTimeout), SignInTime);
        var isSignedIn = await TryStartProviderLogin(provider);
        if (!button.Exists()) return false;
        button.Cancel(nameof(OnFbTimeout));
        Utils.HideSpinner(button.Object);
        return isSignedIn && await LinkIdentity(provider, button, from);
    }

    private static void OnFbTimeout(Button button, Action? count)
    {
        if (count != null) count();
        else TW.StatsController.CountV2("fb_connect", 1, "lobby_scene", "timeout");
        Utils.HideSpinner(button.Object);
    }

    /// <summary>Signs in at a provider, and after a failure tries again if the player wants it.</summary>
    private static async Task<bool> TryStartProviderLogin(string provider)
    {
        while (true)
        {
            var isSocial = provider == LoginAccountProviders.Facebook;
            var failure = await (isSocial ? FacebookManager.StartFbLogin() : LoginAccountOAuthController.Instance.StartProviderLogin(provider));
            if (isSocial && failure == null) TW.StatsController.CountV2("fb_connect", 1, "ingame_login_success");
            else if (isSocial) TW.StatsController.OpenV2("fb_connect_ingame_cancel:" + LoginController.SanitiseAndResize(failure!, '-', 50), 0);
            if (failure is null or LoginAccountOAuthController.Cancelled or LoginAccountOAuthController.Offline) return failure == null;
            if (!await ShowErrorPopup("LOGIN_ACCOUNT_PROVIDER_LINK_ERROR_BODY", Named(provider))) return false;
        }
    }

    private async Task<bool> LinkIdentity(string provider, Button button, Frame from)
    {
        var identity = BuildLinkRequest(provider)!;
        ForgetIdentityToken(provider);
        if (await ExecuteLinkRequest(LoginAccountService.LinkRoute, identity, button, from) is { } links) return OnLinkResponse(links, identity);
        // It may be somebody else who has signed in there.
        ClearProviderCache(provider);
        return false;
    }

    /// <summary>Asks the server to link or unlink an account, and after a failure tries again if the player wants it, without another sign-in.</summary>
    private static async Task<LoginAccountResponse?> ExecuteLinkRequest(string path, object request, Button button, Frame? from = null)
    {
        while (true)
        {
            var mayTryAgain = false;
            var answer = await Claim.Take<LoginAccountResponse>(button, path, request, from, closes: false, new()
            {
                Refused = (code, reason) =>
                {
                    // A refusal for which the server names a reason won't change.
                    mayTryAgain = !TWLanguageManager.Instance.ContainsToken(reason) && button.Exists();
                    if (!mayTryAgain) Claim.Explain(code, reason);
                },
            });
            if (answer != null || !mayTryAgain || !await ShowErrorPopup("LOGIN_ACCOUNT_LINK_ERROR_BODY") || !button.Exists()) return answer;
        }
    }

    /// <summary>Counts a reward as shown and collected, though it flies into the purse without a popup.</summary>
    private static void CountReward(JSONNode granted)
    {
        var money = new[] { "coins", "cash", "xp" }.Where(kind => granted[kind].Long > 0).ToArray();
        if (granted.Count == 0) return;
        var (amount, item) = ((int)Math.Max(1, money.Sum(kind => granted[kind].Long)), money.Length > 0 ? string.Join('_', money) : "mixed");
        foreach (var (what, action) in new[] { ("popup", "show"), ("button", "collect"), ("popup", "hide") })
            TW.StatsController.CountV2(what, amount, "auth", action, "reward", item, DuzuCache.Duid);
    }

    /// <returns>False while the player has to choose between two accounts.</returns>
    internal bool OnLinkResponse(LoginAccountResponse links, LinkAccount identity)
    {
        if (links.status == LoginAccountStatus.Conflict)
        {
            OpenConflictPopup(identity, links);
            return false;
        }
        hasNewLink_ = links.status == LoginAccountStatus.Linked;
        CountReward(links.rewardsGrant);
        // Some servers list only the links from before.
        if (links.status is LoginAccountStatus.Linked or LoginAccountStatus.AlreadyLinked) links.linkedProviders.Add(identity.provider);
        Take(links);
        return true;
    }

    private static void OpenConflictPopup(LinkAccount identity, LoginAccountResponse payload)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.LOGIN_ACCOUNT_CONFLICT_POPUP) is not { } popup) return;
        EnsureCurrentAccountSnapshot(payload);
        popup.GetComponent<LinkProgressConflictPopup>()!.Init(identity, payload);
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>Fills in what the server has left out of this device's account.</summary>
    private static void EnsureCurrentAccountSnapshot(LoginAccountResponse payload)
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        var account = payload.currentAccount ??= new() { avatarId = -1, level = user.Level, coins = user.Coins, cash = user.Cash };
        if (account.pid.Length == 0) account.pid = user.Pid;
        if (account.name.Length == 0) account.name = user.Name;
        if (account.avatarId < 0) account.avatarId = user.SnAvatarId;
    }

    /// <summary>Forgets the sign-in at a provider when the player chooses neither of two accounts: it belongs to another player.</summary>
    internal static void HandleConflictPopupDismissed(string provider) => ClearProviderCache(provider);

    /// <summary>Signs in as the other player, whom the account led to.</summary>
    /// <returns>False when the server names no other player.</returns>
    internal static bool ApplyTargetLogin(LoginAccountResponse payload, string provider)
    {
        if (payload is not { targetAccount.pid: { Length: > 0 } pid, targetAccessToken: { Length: > 0 } token }) return false;
        ApplyProviderLogin(pid, token, provider);
        return true;
    }

    /// <summary>Unlinks an account, but asks first: without the last one, only this device leads back to the player.</summary>
    public void RequestUnlink(string provider, Button button)
    {
        var unlink = new StatusButton("LOGIN_ACCOUNT_UNLINK_BUTTON", "unlink", PopupButtonColor.Red, () => Log.Watch(ExecuteUnlinkRequest(provider, button)));
        if (linkedProviders is [var only] && only == provider)
            ShowStatusPopup("ATTENTION_TEXT", "LOGIN_ACCOUNT_LAST_UNLINK_WARNING_BODY", unlink,
                new("LOGOUT", "logout", PopupButtonColor.Yellow, ExecuteLogoutRequest), "attention_2", trackCloseAction: true);
        else
            ShowStatusPopup("ATTENTION_TEXT", "LOGIN_ACCOUNT_UNLINK_WARNING_BODY", unlink, new("CANCEL_TOKEN", "cancel", PopupButtonColor.Green), "attention_1",
                trackCloseAction: true, bodyArgs: Named(provider));
    }

    private async Task ExecuteUnlinkRequest(string provider, Button button)
    {
        if (await ExecuteLinkRequest(LoginAccountService.UnlinkRoute, new UnlinkAccount { provider = provider }, button) is { } links)
            OnUnlinkResponse(links, provider);
    }

    private void OnUnlinkResponse(LoginAccountResponse links, string provider)
    {
        ClearProviderCache(provider);
        if (provider == LoginAccountProviders.Facebook)
        {
            linkedFacebookReconnect.PendingSnuid = "";
            linkedFacebookReconnect.MarkSyncCompleted();
        }
        Take(links);
    }

    /// <summary>Signs the player out, but asks first. Players without a linked account are warned that only this device leads back to them.</summary>
    /// <param name="onLogout">Called when the player has confirmed it.</param>
    public void RequestLogout(Action? onLogout = null)
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        ShowStatusPopup("ATTENTION_TEXT", HasAnyLinkedProviders() ? "LOGIN_ACCOUNT_LOGOUT_WARNING_BODY" : "LOGIN_ACCOUNT_LAST_UNLINK_WARNING_BODY",
            new("LOGOUT", "logout", PopupButtonColor.Red, () =>
            {
                onLogout?.Invoke();
                ExecuteLogoutRequest();
            }), new("CANCEL_TOKEN", "cancel", PopupButtonColor.Green), "attention_3");
    }

    private static void ExecuteLogoutRequest()
    {
        TW.StatsController.GetInstance()?.setPid("");
        PopupController.Instance.HideAllActivePopups();
        PopupController.Instance.ShowInputBlocker(RELOGIN_BLOCKER_NAME, CanvasType.BlockingCanvas, SignOutTime);
        ActionShowInviteLoadingLayer.Create(SignOutTime).RunAction();
        Log.Watch(LoginController.Instance.SignOut());
    }
}
