using Engine;

namespace Duzu;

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
    public string signInToken = "";
}

/// <summary>The player whom a provider's account leads to; one is made for an account that nobody has seen before.</summary>
public sealed class ProviderLoginResponse
{
    public string pid = "", access_token = "", provider = "";
    public bool isNewUser;
}

public sealed class LinkAccount
{
    public string signInToken = "";
    /// <summary>The player wants it although it leads to another account until now.</summary>
    public bool takesOver;
}

public sealed class UnlinkAccount
{
    public string provider = "";
}

/// <summary>How the player's links stand after a change.</summary>
public sealed class LoginAccountResponse
{
    public List<string> linkedProviders = [], rewardedProviders = [];
    public FriendSyncStatus friendSync = new();
    /// <summary>The name of the player's own picture; empty for none.</summary>
    public string accountPicture = "";
    /// <summary>Both are there when nothing has changed, for the provider's account leads to another player.</summary>
    public LoginAccountSnapshot? currentAccount, existingAccount;
}

/// <summary>What a player can tell two accounts apart by.</summary>
public sealed class LoginAccountSnapshot
{
    public string pid = "", name = "";
    public int avatarId, level;
    public long coins, cash;
}

/// <summary>What is to be done until friends at the social provider become friends here by themselves.</summary>
public enum FbSyncState { NotConnected, ConnectedNeedsSync, ReconnectRequired, Hidden }

public sealed class FriendSyncStatus
{
    /// <summary>The one that knows who is whose friend.</summary>
    public string provider = "";
    public FbSyncState state;
    public bool isOn;
    /// <summary>For the first time that it's turned on.</summary>
    public JSONNode reward = JSONNode.None;
}

public sealed class SyncFriends
{
    public bool enabled;
}
