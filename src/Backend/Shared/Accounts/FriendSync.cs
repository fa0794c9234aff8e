namespace Duzu.Backend.Accounts;

public sealed class FriendSyncState : PlayerState
{
    public bool isOn, isRewarded;
}

/// <summary>Makes players friends who are friends at a provider, when both have allowed that.</summary>
[Service]
public sealed class FriendSync(PlayerStates states, Friendships friendships, Routers routers, Grants grants, Providers providers,
    Database database, ContentFiles content)
{
    /// <param name="Days">How many days a friend list from the provider is good for: later the player may know other people.</param>
    /// <param name="InviteEvery">One login in this many invites a player to link the social network.</param>
    private sealed record Rules(int Days, Reward Reward, int InviteEvery);

    private readonly Content<Rules> rules_ = content.Open<Rules>("friendSync");

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    public FriendSyncStatus StatusOf(string pid)
    {
        var (provider, state, rules) = (providers.Social, states.Read<FriendSyncState>(pid), rules_.Always);
        var links = database.Query("SELECT toldFriendsAt, hasSynced FROM identities WHERE pid = $pid AND provider = $provider",
            row => (ToldAt: row.GetInt64(0), HasSynced: row.GetBoolean(1)), ("$pid", pid), ("$provider", provider));
        return new()
        {
            provider = provider, isOn = state.isOn, reward = state.isRewarded || links is [{ HasSynced: true }] ? JSONNode.None : rules.Reward.ToNode(),
            state = links is not [var link] ? FbSyncState.NotConnected
                : !state.isOn && state.isRewarded ? FbSyncState.Hidden
                : Now - link.ToldAt > TimeSpan.FromDays(rules.Days).TotalMilliseconds ? FbSyncState.ReconnectRequired
                : state.isOn ? FbSyncState.Hidden : FbSyncState.ConnectedNeedsSync,
        };
    }

    /// <summary>Whether the player hears with this login what a link to the social network brings.</summary>
    public bool IsInviteDue(LoginAccountResponse links, long loginCount) =>
        links.friendSync is { provider.Length: > 0, state: FbSyncState.NotConnected } told && !links.rewardedProviders!.Contains(told.provider)
            && rules_.Always.InviteEvery is > 0 and var every && loginCount % every == every - 1;

    /// <summary>Introduces the player to the friends that the provider has named at a sign-in, if the player allows it to name them.</summary>
    internal void Learn(string pid, Identity identity)
    {
        if (identity.Friends is not { } friends) return;
        database.Execute("UPDATE identities SET toldFriendsAt = $now WHERE provider = $provider AND subject = $subject", ("$now", Now),
            ("$provider", identity.Provider), ("$subject", identity.Subject));
        foreach (var subject in friends)
            foreach (var friend in database.Query("SELECT pid FROM identities WHERE provider = $provider AND subject = $subject AND pid <> $pid",
                row => row.GetString(0),
                ("$provider", identity.Provider), ("$subject", subject), ("$pid", pid)))
                friendships.Introduce(pid, friend);
        if (states.Read<FriendSyncState>(pid).isOn) Befriend(pid);
    }

    public void Set(ApiCall call, bool isOn)
    {
        var (pid, state, reward) = (call.Pid, states.Read<FriendSyncState>(call.Pid), rules_.Always.Reward);
        if (isOn && StatusOf(pid).state is FbSyncState.NotConnected or FbSyncState.ReconnectRequired)
            throw new ApiException(ReturnCode.Error, "SIGN_IN_FAILED");
        state.isOn = isOn;
        if (isOn && !state.isRewarded)
        {
            state.isRewarded = true;
            // An account that goes from player to player pays once.
            if (database.Execute("UPDATE identities SET hasSynced = 1 WHERE pid = $pid AND provider = $provider AND NOT hasSynced", ("$pid", pid),
                ("$provider", providers.Social)) > 0)
                grants.Give(call, "friend sync", reward);
        }
        states.Save(state);
        if (isOn) Befriend(pid);
    }

    private void Befriend(string pid)
    {
        List<string> found = [];
        foreach (var other in friendships.KnownBy(pid)
            .Where(other => states.Read<FriendSyncState>(other).isOn && friendships.CountFriends(other) < friendships.Limit))
        {
            if (friendships.CountFriends(pid) >= friendships.Limit) break;
            friendships.Befriend(pid, other);
            found.Add(other);
        }
        if (found.Count > 0) routers.TellNews(pid, found);
    }
}
