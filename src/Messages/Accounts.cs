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

/// <summary>Where links are made, ended, and left with this device.</summary>
public static class LoginAccountService
{
    public const string Route = "/user/loginAccount/", LinkRoute = Route + "link", UnlinkRoute = Route + "unlink", LogoutRoute = Route + "logout";
}

/// <summary>What has become of a link.</summary>
public static class LoginAccountStatus
{
    public const string Linked = "linked", Conflict = "conflict", AlreadyLinked = "already_linked", Unlinked = "unlinked";
}

/// <summary>What a browser is opened with to sign in at a provider.</summary>
public sealed class SignInPage
{
    public string url = "", clientId = "", scope = "";
}

/// <summary>What the browser has brought back, with what proves that it was asked for here.</summary>
public sealed class SignInProof
{
    public string provider = "", code = "", code_verifier = "", redirect_uri = "", nonce = "";
}

/// <summary>Stands for who somebody is at a provider, for some minutes.</summary>
public sealed class SignInTicket
{
    public string signInToken = "", id = "";
    /// <summary>The address where the provider tells who the player's friends are, and what it tells them for; empty where it doesn't.</summary>
    public string friendsUrl = "", friendsToken = "";
}

/// <summary>
/// Links the player's account at a provider. Without a player it signs in as whom it leads to. Who somebody is there, and what
/// proves it, each provider has fields of its own for.
/// </summary>
public sealed class LinkAccount
{
    public string provider = "";
    public string? googleid, google_id_token, appleid, apple_identity_token;
    public string? snid, snuid, snat;
    /// <summary>The one of two accounts that the player goes on with.</summary>
    public string? target_pid;

    public string Proof => google_id_token ?? apple_identity_token ?? snat ?? "";
}

/// <summary>The player whom a provider's account leads to; one is made for an account that nobody has seen before.</summary>
public sealed class ProviderLoginResponse
{
    public string pid = "", access_token = "", provider = "";
    public bool isNewUser;
}

public sealed class UnlinkAccount
{
    public string provider = "";
}

/// <summary>How the player's links stand after a change; also said to who has lost one to another player.</summary>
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
    /// The player's own account. It and <see cref="conflicts"/> are there when nothing has changed, for the provider's account leads to another player.
    /// </summary>
    [Key("currentAccount", "current_account", "currentUser", "current_user")] public LoginAccountSnapshot? currentAccount;
    /// <summary>A list of <see cref="LoginAccountConflict"/>.</summary>
    [Key("conflicts", "conflictAccounts", "conflict_accounts")] public JSONNode conflicts = JSONNode.None;
    /// <summary>The conflict, where a server knows of one only.</summary>
    [Key("conflict", "conflictAccount", "conflict_account")] public JSONNode conflict = JSONNode.None;
    /// <summary>The account that the player goes on with: the one that the provider's led to.</summary>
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

    /// <summary>Some servers describe the account beside the provider, others name only its id.</summary>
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
    /// <summary>Whether nothing but this device leads back to the player: it stays signed in. Not every server says so.</summary>
    public bool? isGuest;
}

/// <summary>What a player can tell two accounts apart by.</summary>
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

/// <summary>What a login says of accounts elsewhere, beside how they stand.</summary>
public sealed class LoginAccountLogin
{
    /// <summary>Whether the social network is to be offered in this visit.</summary>
    public bool? showFbPopup;
    /// <summary>What the first account elsewhere brings, the player has: nothing is promised on the sign-in screen.</summary>
    [Key("login_reward_granted")] public bool? loginRewardGranted;
    public JSONNode fbConnectReward = JSONNode.None;
    /// <summary>How often the player has gone from one device to another: who has been elsewhere meanwhile knows what they have got there.</summary>
    public int moves;
}

/// <summary>What an extended login says of accounts elsewhere.</summary>
public sealed class LoginAccountExtended
{
    /// <summary>Whether guests go on at once; false for those who are asked whenever the game is started.</summary>
    public bool? isGuestEligibleForAutoLogin;
}

/// <summary>What is to be done until friends at the social provider become friends here by themselves.</summary>
public enum FbSyncState { NotConnected, ConnectedNeedsSync, ReconnectRequired, Hidden }

public sealed class FriendSyncStatus
{
    /// <summary>The provider that knows who is whose friend.</summary>
    public string provider = "";
    public FbSyncState state;
    public bool isOn;
    /// <summary>The reward for the first time that it's turned on.</summary>
    public JSONNode reward = JSONNode.None;
}

[Choice]
public sealed class SyncFriends
{
    /// <summary>Whether it's turned on: 1 for yes.</summary>
    public int enabled;
}

/// <summary>The server has the last word.</summary>
[Grants("reward")]
public sealed class SyncResponse
{
    public bool sync;
}

/// <summary>How friends are brought along, as a login says it on servers that leave the rest to the client.</summary>
public sealed class FriendSyncPayload
{
    public bool on;
    /// <summary>Whether the reward has been claimed.</summary>
    public bool rc;
    public JSONNode rw = JSONNode.None;
}
