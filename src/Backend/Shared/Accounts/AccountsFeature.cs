/*
 * Ties players to identities that outside providers confirm. SignIn exchanges a provider's proof
 * for an identity and hands out a token for it. The link route takes that token back and logs in,
 * switches to another account or links, depending on whether the call has a pid and which one it
 * targets. These paths ask OwnerOf who holds the identity, and store what they learn through Own
 * or Learn. The identities table keeps one row per provider and subject, and unlinking clears its
 * pid without deleting it.
 */
namespace Duzu.Backend.Accounts;

/// <summary>Lets players find their account again, on any device, by accounts they have elsewhere.</summary>
public sealed class AccountsFeature(PlayerStore players, PlayerStates states, Providers providers, Grants grants, FriendSync sync, PlayerPictures pictures,
    Routers routers, Database database, ContentFiles content) : Feature
{
    public sealed class AccountState : PlayerState
    {
        /// <summary>The providers that have brought their reward.</summary>
        public List<string> rewarded = [];
        /// <summary>The device on which the player has last signed in.</summary>
        public string device = "";
        /// <summary>
        /// Goes up at each login from another device than the last, the first known device
        /// included.
        /// </summary>
        public int moves;
    }

    // What is optional only clients read.
    private sealed record Order(string[] DefaultOrder, Dictionary<string, string[]>? Regions = null);
    /// <summary>
    /// The ids are keys of AllRewards in LinkReward; one that is missing there throws when the
    /// reward is given.
    /// </summary>
    private sealed record ProviderReward(int[] RewardIds);
    private sealed record LinkReward(Dictionary<string, ProviderReward> Providers, Dictionary<int, Reward> AllRewards, bool RewardOncePerProvider = true);
    private sealed record Cadence(int Sessions, int CooldownHours);
    private sealed record Nudges(int LevelThreshold, Cadence PreLevel, Cadence PostLevel, int[] RewardIds, string? PlayerCount = null);
    private sealed record Reminder(bool Enabled, int SessionGap, int CooldownHours, [property: BelowZero] int MaxShowsPerPid);
    private sealed record Settings(int Version, Order ProviderOrder, LinkReward LinkReward, Nudges Nudges, Reminder LinkedFacebookReconnectNudge,
        JSONNode? ProviderSessionCheckOnLaunch = null, JSONNode? ProviderSessionReauthTtlSeconds = null);

    private const string Reason = "linked account";

    private readonly Content<Settings> settings_ = content.Open<Settings>("loginAccount");
    /// <summary>
    /// Identities wait here between the sign-in and the request that uses them. After that time
    /// Find throws and the player has to sign in again.
    /// </summary>
    private readonly Tickets<Identity> tickets_ = new(TimeSpan.FromMinutes(15));
    /// <summary>The answers to sign-ins, by the whole request: one that is repeated finds its answer here, as a provider takes each code only once.</summary>
    private readonly Tickets<Lazy<SignInTicket>> signedIn_ = new(TimeSpan.FromMinutes(15));

    public override void Map(Routes routes)
    {
        routes.Read("/user/fbLoginFlowSetup", _ => new FbLoginFlowSetupResponse { FBLoginEnabled = providers.Social.Length > 0 });
        routes.Read("/user/loginAccount/page", call => providers.Describe(call["provider"], call.Host));
        routes.Read("/user/loginAccount/signIn", SignIn);
        // Without a pid the call is a login, which may create a player. With one, GoOnAsOther
        // looks first whether the player has chosen another account. Both open their own database
        // change; Link doesn't.
        routes.Change(LoginAccountService.LinkRoute, Link, call => call["pid"].Length == 0 ? Login(call) : GoOnAsOther(call));
        routes.Choose(LoginAccountService.UnlinkRoute, Unlink);
        routes.Read(LoginAccountService.LogoutRoute, Logout);
        // Earlier versions of the game look for pictures in the second folder.
        foreach (var folder in new[] { "botProfilePics", "profilePictures" })
            routes.Endpoints.MapGet($"/content/assets/{folder}/{{name}}.png",
                (string name) => pictures.Find(name) is { } picture ? Results.Bytes(picture) : Results.NotFound());
        routes.Choose("/user/friends/sync", call =>
        {
            var isOn = call.Read<SyncFriends>().enabled > 0;
            sync.Set(call, isOn);
            return new SyncResponse { sync = isOn };
        });
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var links = Links(call.Pid);
        user["linkedProviders"] = Records.ToNode(links.linkedProviders);
        user["rewardedProviders"] = Records.ToNode(links.rewardedProviders);
        user["friendSync"] = Records.ToNode(links.friendSync);
        user["accountPicture"] = pictures.NameOf(call.Pid);
        user["loginAccountConfig"] = settings_.Told;
        user.AddPart(new LoginAccountLogin { showFbPopup = sync.IsInviteDue(links, call.Player.LoginCount), moves = CountMoves(call) });
        var subject = database.Query("SELECT subject FROM identities WHERE pid = $pid AND provider = $provider", row => row.GetString(0), ("$pid", call.Pid),
            ("$provider", providers.Social));
        // Matches exactly one row only; a player without this link gets neither field.
        if (subject is [var snuid]) (user["snid"], user["snuid"]) = (SNUID.FACEBOOK, snuid);
    }

    /// <summary>
    /// Counts and saves in one go, so it belongs to a login and not to a mere question. Device A, A
    /// again, B and back to A give 1, 1, 2 and 3. A call without a device id changes nothing.
    /// </summary>
    private int CountMoves(ApiCall call)
    {
        var (device, state) = (call["duid"], states.Read<AccountState>(call.Pid));
        if (device.Length == 0 || device == state.device) return state.moves;
        (state.device, state.moves) = (device, state.moves + 1);
        states.Save(state);
        return state.moves;
    }

    private SignInTicket SignIn(ApiCall call)
    {
        var proof = call.Read<SignInProof>();
        // The proof is part of the key, so a request id that comes with another proof isn't given
        // the old answer. Lazy lets callers who share an entry wait for a single exchange, and it
        // keeps an exception too: repeating a failed request fails the same way.
        return call.RequestId.Length == 0 ? SignIn(call, proof)
            : signedIn_.FindOrAdd($"{call.RequestId} {Records.Write(proof)}", () => new(() => SignIn(call, proof))).Value;
    }

    private SignInTicket SignIn(ApiCall call, SignInProof proof)
    {
        var identity = providers.Exchange(proof, call.Host);
        // The friends' address and token go out together or not at all: without a token no address
        // is asked for, and without an address the token is withheld.
        var friendsUrl = identity.FriendsToken.Length > 0 ? providers.FriendsUrl(identity.Provider, call.Host) : "";
        return new()
        {
            signInToken = tickets_.Issue(identity), id = identity.Subject, friendsUrl = friendsUrl,
            friendsToken = friendsUrl.Length > 0 ? identity.FriendsToken : "",
        };
    }

    private Identity Find(string ticket) => tickets_.Find(ticket) ?? throw new ApiException(ReturnCode.Expired, "SIGN_IN_FAILED");

    /// <summary>
    /// Has three answers: null for an identity that was never stored, empty for one that was
    /// unlinked, otherwise the owner's pid. Link gives a reward only for null, so the first two
    /// must stay distinct.
    /// </summary>
    private string? OwnerOf(Identity identity) =>
        database.Query("SELECT coalesce(pid, '') FROM identities WHERE provider = $provider AND subject = $subject", row => row.GetString(0), Values(identity))
            .FirstOrDefault();

    private static (string, object?)[] Values(Identity identity, string? pid = null) =>
        [("$provider", identity.Provider), ("$subject", identity.Subject), ("$pid", pid)];

    private ProviderLoginResponse Login(ApiCall call) => database.Change(() =>
    {
        var identity = Find(call.Read<LinkAccount>().Proof);
        var answer = new ProviderLoginResponse { provider = identity.Provider };
        // An identity that was unlinked has an empty owner and leads to a new player, just as an
        // unknown one does.
        if (OwnerOf(identity) is { Length: > 0 } pid)
        {
            (answer.pid, answer.access_token) = (pid, players.SignIn(pid));
            Learn(pid, identity);
        }
        else
        {
            (var player, answer.access_token) = players.Create(call.Region, call.Int("locale"));
            (answer.pid, answer.isNewUser) = (player.Pid, true);
            Own(identity, player.Pid);
            // The call names no player yet, so the reward goes to the new pid and not through the
            // call.
            grants.Send(player.Pid, Reason, "LOGIN_ACCOUNT_LINK_PROGRESS_TITLE", Reward(player.Pid, identity.Provider));
        }
        return answer;
    });

    /// <summary>
    /// Makes the player the only owner: a row that exists, whether unlinked or somebody else's, is
    /// moved to the new pid.
    /// </summary>
    private void Own(Identity identity, string pid)
    {
        database.Execute("""
            INSERT INTO identities (provider, subject, pid) VALUES ($provider, $subject, $pid) ON CONFLICT (provider, subject) DO UPDATE SET pid = $pid
            """, Values(identity, pid));
        Learn(pid, identity);
    }

    /// <summary>Stores the friends and the picture that a sign-in brings, as they may be others each time.</summary>
    private void Learn(string pid, Identity identity)
    {
        sync.Learn(pid, identity);
        if (identity.Picture is { } picture) pictures.Keep(pid, identity.Provider, picture);
    }

    private LoginAccountResponse Link(ApiCall call)
    {
        var request = call.Read<LinkAccount>();
        var (identity, pid) = (Find(request.Proof), call.Pid);
        // Both are read before Own changes the table. Read afterwards, the provider would already
        // count as linked and so as rewarded, and no reward would be given.
        var (owner, links) = (OwnerOf(identity), Links(pid));
        // A player has at most one identity per provider, so a second one is refused, whoever owns
        // it.
        if (owner != pid && links.linkedProviders.Contains(identity.Provider)) throw new ApiException(ReturnCode.Error, "LOGIN_ACCOUNT_FB_MISMATCH_BODY");
        // Somebody else's identity moves only when the request targets the asking player. Until
        // then nothing is changed, and the answer describes both accounts to choose from.
        if (owner is { Length: > 0 } && owner != pid && request.target_pid != pid) return new()
        {
            status = LoginAccountStatus.Conflict, currentAccount = Describe(pid),
            conflicts = JSONNode.Array([Records.ToNode(new LoginAccountConflict
            {
                provider = identity.Provider, existingPid = owner, existingAccount = Describe(owner),
            })]),
        };
        Own(identity, pid);
        // Comes after Own, so that the earlier owner is told of links without this one.
        if (owner is { Length: > 0 } && owner != pid) routers.Tell(owner, Links(owner));
        if (owner == null && !links.rewardedProviders!.Contains(identity.Provider)) grants.Give(call, Reason, Reward(pid, identity.Provider));
        return Links(pid, owner == pid ? LoginAccountStatus.AlreadyLinked : LoginAccountStatus.Linked);
    }

    /// <summary>
    /// Signs the player in to another account of theirs, to which their account at the provider leads, when they have chosen it; null for other questions.
    /// </summary>
    private LoginAccountResponse? GoOnAsOther(ApiCall call)
    {
        var request = call.Read<LinkAccount>();
        // The identity must belong to the very account that is targeted; naming a pid alone
        // doesn't sign anybody in to it.
        if (request.target_pid is not { Length: > 0 } pid || pid == call.Pid || Find(request.Proof) is not { } identity || OwnerOf(identity) != pid)
            return null;
        return database.Change(() =>
        {
            Learn(pid, identity);
            var answer = Links(pid, LoginAccountStatus.Linked);
            (answer.targetAccount, answer.targetAccessToken) = (Describe(pid), players.SignIn(pid));
            return answer;
        });
    }

    /// <summary>The reward for a provider's first link; from now on it counts as given.</summary>
    private IEnumerable<Reward> Reward(string pid, string provider)
    {
        // Call this only when the reward will be given: the provider is noted at once, even if the
        // settings promise nothing for it, while the rewards are looked up only as the result is
        // enumerated.
        var state = states.Read<AccountState>(pid);
        state.rewarded.Add(provider);
        states.Save(state);
        var offer = settings_.Always.LinkReward;
        return offer.Providers.GetValueOrDefault(provider) is { } promised ? promised.RewardIds.Select(id => offer.AllRewards[id]) : [];
    }

    /// <summary>Tells which providers are linked, and which bring no reward any more: those that are linked, and those that have brought it.</summary>
    private LoginAccountResponse Links(string pid, string status = "")
    {
        var linked = database.Query("SELECT provider FROM identities WHERE pid = $pid", row => row.GetString(0), ("$pid", pid));
        return new()
        {
            status = status, linkedProviders = linked, rewardedProviders = [.. linked.Union(states.Read<AccountState>(pid).rewarded)],
            friendSync = sync.StatusOf(pid), accountPicture = pictures.NameOf(pid),
        };
    }

    private LoginAccountSnapshot Describe(string pid)
    {
        // Expects a pid that exists; there is no answer for an unknown one.
        var player = players.Find(pid)!;
        return new()
        {
            pid = pid, name = player.Name, avatarId = player.Avatar, level = player.Level,
            coins = player.Coins, cash = player.Cash, profileUrl = pictures.NameOf(pid),
        };
    }

    private LoginAccountResponse Unlink(ApiCall call)
    {
        var provider = call.Read<UnlinkAccount>().provider;
        // The row stays with an empty pid, so linking the identity again brings no second reward.
        // Asking for the pid leaves other players' links alone.
        database.Execute("UPDATE identities SET pid = NULL WHERE pid = $pid AND provider = $provider", ("$pid", call.Pid), ("$provider", provider));
        pictures.Forget(call.Pid, provider);
        return Links(call.Pid, LoginAccountStatus.Unlinked);
    }

    /// <summary>Ends this device's token. A player without links keeps it: it is all they have.</summary>
    private LoginAccountLogoutResponse Logout(ApiCall call)
    {
        var isGuest = Links(call.Pid).linkedProviders.Count == 0;
        if (!isGuest) players.SignOut(call.Pid, call["access_token"]);
        return new() { status = "logged_out", isGuest = isGuest };
    }
}
