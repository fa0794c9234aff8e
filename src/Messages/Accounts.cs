namespace Duzu;

public static class LoginAccountProviders
{
    public const string Facebook = "facebook", Google = "google", Apple = "apple";
}

/// <summary>Whether players can sign in at the social network.</summary>
public sealed class FbLoginFlowSetupResponse
{
    [Key("enabled")] public bool FBLoginEnabled = true;
}

/// <summary>The back end's routes for linking accounts, for unlinking them, and for signing this device out.</summary>
public static class LoginAccountService
{
    public const string Route = "/user/loginAccount/", LinkRoute = Route + "link", UnlinkRoute = Route + "unlink", LogoutRoute = Route + "logout";
}

/// <summary>The result of linking or unlinking an account.</summary>
public static class LoginAccountStatus
{
    public const string Linked = "linked", Conflict = "conflict", AlreadyLinked = "already_linked", Unlinked = "unlinked";
}

/// <summary>What the browser needs to open a provider's sign-in page.</summary>
public sealed class SignInPage
{
    public string url = "", clientId = "", scope = "";
}

/// <summary>What the browser brings back from a provider's sign-in, with the proof that this device has asked for it.</summary>
public sealed class SignInProof
{
    public string provider = "", code = "", code_verifier = "", redirect_uri = "", nonce = "";
}

/// <summary>Proves for some minutes who has signed in at a provider.</summary>
public sealed class SignInTicket
{
    public string signInToken = "", id = "";
    /// <summary>
    /// The address at which the provider lists the player's friends, and the token that it asks for; empty when it has no such list.
    /// </summary>
    public string friendsUrl = "", friendsToken = "";
}

/// <summary>
/// Links the player to an account at a provider. When nobody is signed in, it signs in the player to whom that account belongs. Each provider has its
/// own fields for the account's id and its proof.
/// </summary>
public sealed class LinkAccount
{
    public string provider = "";
    public string? googleid, google_id_token, appleid, apple_identity_token;
    public string? snid, snuid, snat;
    /// <summary>The player with whom to go on, when the provider's account belongs to another player already.</summary>
    public string? target_pid;

    public string Proof => google_id_token ?? apple_identity_token ?? snat ?? "";
}

/// <summary>The player to whom a provider's account belongs, or a new player for an account that belongs to nobody.</summary>
public sealed class ProviderLoginResponse
{
    public string pid = "", access_token = "", provider = "";
    public bool isNewUser;
}

public sealed class UnlinkAccount
{
    public string provider = "";
}

/// <summary>The player's linked accounts after a change. It's also sent to a player whose account has been linked to another player.</summary>
[Grants("rewardsGrant", Other = "rewards_grant")]
[RouterMessage("AC", "LINKS")]
public sealed class LoginAccountResponse
{
    [Key("status", "linkStatus", "link_status")] public string status = "";
    [Key("linkedProviders", "linked_providers")] public List<string> linkedProviders = [];
    // What the server says nothing of is as before.
    [Key("rewardedProviders", "rewarded_providers")] public List<string>? rewardedProviders;
    public FriendSyncStatus? friendSync;
    /// <summary>The name of the player's own picture; empty for none.</summary>
    public string? accountPicture;
    [Key("rewardsGrant", "rewards_grant")] public JSONNode rewardsGrant = JSONNode.None;
    /// <summary>
    /// The player's own account. Like <see cref="conflicts"/> it's only sent when nothing was linked, because the provider's account belongs to
    /// another player.
    /// </summary>
    [Key("currentAccount", "current_account", "currentUser", "current_user")] public LoginAccountSnapshot? currentAccount;
    /// <summary>A list of <see cref="LoginAccountConflict"/>.</summary>
    [Key("conflicts", "conflictAccounts", "conflict_accounts")] public JSONNode conflicts = JSONNode.None;
    /// <summary>The conflict, where a server knows of one only.</summary>
    [Key("conflict", "conflictAccount", "conflict_account")] public JSONNode conflict = JSONNode.None;
    /// <summary>The player to whom the provider's account belongs, when this device has switched to that player.</summary>
    [Key("targetAccount", "target_account", "selectedAccount", "selected_account")] public LoginAccountSnapshot? targetAccount;
    [Key("targetAccessToken", "target_access_token")] public string? targetAccessToken;

    public IEnumerable<LoginAccountConflict> Conflicts =>
        (conflicts is { IsArray: true, Count: > 0 } ? conflicts : conflict.IsObject ? [conflict] : Enumerable.Empty<JSONNode>())
            .Select(LoginAccountConflict.Read);
}

public sealed class LoginAccountConflict
{
    [Key("provider", "provider_name", "providerName")] public string provider = "";
    [Key("existingPid", "existing_pid", "target_pid")] public string existingPid = "";
    [Key("existingAccount", "existing_account", "account", "snapshot")] public LoginAccountSnapshot? existingAccount;

    /// <summary>Reads a conflict. Some servers describe the account beside the provider, others name only its id.</summary>
    public static LoginAccountConflict Read(JSONNode node)
    {
        var conflict = Records.Read<LoginAccountConflict>(node);
        var account = conflict.existingAccount ??= node.Has("pid") || node.Has("name") || node.Has("level")
            ? Records.Read<LoginAccountSnapshot>(node)
            : new() { name = PlayerNames.Guest };
        if (account.pid.Length == 0) account.pid = conflict.existingPid;
        return conflict;
    }
}

public sealed class LoginAccountLogoutResponse
{
    public string status = "";
    /// <summary>Whether the player has no linked account, so that this device stays signed in; null from servers that don't say it.</summary>
    public bool? isGuest;
}

/// <summary>The details of an account, by which the player can tell it from another one.</summary>
public sealed class LoginAccountSnapshot
{
    public string pid = "";
    [Key("name", "userName", "username")] public string name = "";
    [Key("snuid", "sn_uid")] public string snuid = "";
    [Key("profileUrl", "profile_url", "picUrlId", "picUrlID", "pic_url_id")] public string profileUrl = "";
    [Key("avatarId", "avatar_id", "sn_avatar_id", "snAvt", "snAvtId")] public int avatarId = -1;
    public int level;
    public long coins, cash;
}

/// <summary>What a login says of linked accounts, apart from the links themselves.</summary>
public sealed class LoginAccountLogin
{
    /// <summary>Whether the social network is to be offered in this visit.</summary>
    public bool? showFbPopup;
    /// <summary>Whether the player already has the reward for their first linked account: the sign-in screen promises none then.</summary>
    [Key("login_reward_granted")] public bool? loginRewardGranted;
    public JSONNode fbConnectReward = JSONNode.None;
    /// <summary>How often the player has changed devices. After a change they already know what they got on the other device.</summary>
    public int moves;
}

/// <summary>What an extended login says of linked accounts.</summary>
public sealed class LoginAccountExtended
{
    /// <summary>Whether guests are signed in at once when the game starts; false for those who are asked each time.</summary>
    public bool? isGuestEligibleForAutoLogin;
}

/// <summary>How far the player is with bringing their friends from the social network into the game.</summary>
public enum FbSyncState { NotConnected, ConnectedNeedsSync, ReconnectRequired, Hidden }

public sealed class FriendSyncStatus
{
    /// <summary>The provider that lists the player's friends; empty for none.</summary>
    public string provider = "";
    public FbSyncState state;
    public bool isOn;
    /// <summary>The reward for turning friend sync on for the first time.</summary>
    public JSONNode reward = JSONNode.None;
}

[Choice]
public sealed class SyncFriends
{
    /// <summary>Whether friend sync is to be on: 1 for yes.</summary>
    public int enabled;
}

/// <summary>Whether friend sync is on after the player's change: the server has the last word.</summary>
[Grants("reward")]
public sealed class SyncResponse
{
    public bool sync;
}

/// <summary>The short form of <see cref="FriendSyncStatus"/> that some servers send in a login: the client works out the rest.</summary>
public sealed class FriendSyncPayload
{
    public bool on;
    /// <summary>Whether the reward has been claimed.</summary>
    public bool rc;
    public JSONNode rw = JSONNode.None;
}
