using System.Globalization;

namespace Duzu.Backend.Referral;

public sealed class ReferralState : PlayerState
{
    /// <summary>The player who has brought this one; empty for nobody.</summary>
    public string host = "";
    /// <summary>The number of newcomers for whom the player was rewarded, or will be.</summary>
    public int friends;
    /// <summary>The people whose gifts the player hasn't seen yet.</summary>
    public List<string> uncollected = [];
    /// <summary>When the player was last to be told of their code, in milliseconds since 1970.</summary>
    public long toldAt;
    /// <summary>
    /// <see cref="Counted"/> once the player has finished a game, and the host has been rewarded. Earlier versions waited for three games: a lower number means
    /// not yet.
    /// </summary>
    public int games;

    public const int Counted = 3;
}

/// <summary>
/// Gives a gift to a newcomer who uses another player's code, and to that player once the newcomer has played, whether or not the two are friends.
/// </summary>
public sealed class ReferralFeature(PlayerStates states, PlayerStore players, PlayerCodes codes, Friendships friends, Grants grants, Routers routers,
    ReferralProgramme programme, ContentFiles content) : Feature
{
    private const int AfterGame = 2;

    /// <param name="Days">How many days old a newcomer's account is at most.</param>
    /// <param name="Reward">The reward for each of the two.</param>
    /// <param name="Most">The number of newcomers who bring the player something.</param>
    /// <param name="TellEvery">The number of days after which players are told of their code again.</param>
    private sealed record Rules(int Days, Reward Reward, int Most, int TellEvery = 14);

    private readonly Content<Rules> rules_ = content.Open<Rules>("referral");

    public override void Map(Routes routes)
    {
        routes.Change("/earn/chips", UseCode);
        routes.Change("/user/{pid}/referrals/unCollectedRewards", Collect);
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var (state, rules) = (states.Read<ReferralState>(call.Pid), rules_.Always);
        var (isBrought, isNew, canBring) = (state.host.Length > 0, IsNewcomer(call.Player), state.friends < rules.Most);
        var now = ServerTime.Now.ToUnixTimeMilliseconds();
        // Newcomers look around first.
        var isTold = canBring && !isNew && now >= state.toldAt + rules.TellEvery * ServerTime.Day;
        if (isTold)
        {
            state.toldAt = now;
            states.Save(state);
        }
        user.AddPart(new ReferralLogin
        {
            hideReferralCode = isBrought || !isNew, promo_data = { whatsapp = isBrought ? 1 : 0 },
            // Nobody is promised what they no longer get.
            refGrant = canBring ? rules.Reward.Coins : 0,
            referralMeta = { placement = isTold ? AfterGame : 0, referralRewardMap = canBring ? rules.Reward.ToNode() : JSONNode.Object() },
        });
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        if (states.Read<ReferralState>(call.Pid).uncollected.Count > 0)
            answer.AddPart(new ReferralExtendedLogin { pendingUncollectedRewards = { referralRewards = true } });
    }

    private bool IsNewcomer(Player player) => player.CreatedAt >= ServerTime.Now.AddDays(-rules_.Always.Days).ToUnixTimeMilliseconds();

    private EarnChipsResponse UseCode(ApiCall call)
    {
        var (newcomer, code) = (call.Player, call.Read<ClaimPromotion>().code);
        var (state, reward) = (states.Read<ReferralState>(call.Pid), rules_.Always.Reward);
        if (codes.FindOwner(code) == null) throw new ApiException(ReturnCode.Error, "WRONG_CODE_MESSAGE");
        if (state.host.Length > 0 || !IsNewcomer(newcomer) || FindHost(newcomer, code) is not { } host)
            throw new ApiException(ReturnCode.Error, "INVALID_REFERRAL_CODE_TEXT");
        state.host = host.Pid;
        states.Save(state);
        grants.Give(call, "referral", reward);
        return new()
        {
            chips = reward.Coins, type = $"{(int)PromotionType.WhatsApp}", friend_name = host.Name, friend_pid = host.Pid,
            friend_chips = $"{reward.Coins}",
        };
    }

    /// <summary>The player of a code, unless the newcomer has brought them: two who have come together can't both have brought the other.</summary>
    private Player? FindHost(Player newcomer, string code) =>
        codes.FindOwner(code) is { } pid && !friends.AreApart(pid, newcomer.Pid) && players.Find(pid) is { } host && host.CreatedAt < newcomer.CreatedAt
            ? host
            : null;

    public override void OnGameFinished(GameResult result)
    {
        var state = states.Read<ReferralState>(result.Pid);
        if (state.host.Length == 0 || state.games >= ReferralState.Counted || result.IsLesson) return;
        state.games = ReferralState.Counted;
        states.Save(state);
        if (players.Find(state.host) == null) return;
        var host = states.Read<ReferralState>(state.host);
        if (host.friends < rules_.Always.Most)
        {
            host.friends++;
            host.uncollected.Add(players.Find(result.Pid)!.Name);
            states.Save(host);
            routers.Tell(host.Pid, new ReferralNews());
        }
        programme.Welcome(result.Pid);
    }

    private ReferralResponse Collect(ApiCall call)
    {
        var state = states.Read<ReferralState>(call.Pid);
        var friends = state.uncollected;
        if (friends.Count == 0) return new();
        state.uncollected = [];
        states.Save(state);
        grants.Give(call, "referral", friends.Select(_ => rules_.Always.Reward));
        return new() { rewardsUser = friends[^1], rewardFriends = friends.Count.ToString(CultureInfo.InvariantCulture) };
    }
}
