using Duzu.Backend.Api;
using Duzu.Backend.Friends;
using Duzu.Backend.Inbox;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Referral;

public sealed class ReferralState : PlayerState
{
    /// <summary>Who has brought the player; empty for nobody.</summary>
    public string host = "";
    /// <summary>Played since, until the host is thanked.</summary>
    public int games;
    /// <summary>Newcomers for whom the player has been thanked.</summary>
    public int friends;
}

/// <summary>Newcomers who enter a friend's code get a gift. The friend gets theirs when the newcomer has played, so that nobody earns by accounts that nobody uses.</summary>
public sealed class ReferralFeature : Feature
{
    private sealed record Rules(int Days, long Newcomer, int Games, long Host, int Most);

    private readonly PlayerStates states_;
    private readonly PlayerStore players_;
    private readonly Letters letters_;
    private readonly Content<Rules> rules_;

    public ReferralFeature(PlayerStates states, PlayerStore players, PlayerCodes codes, Letters letters, ContentFiles content)
    {
        (states_, players_, letters_, rules_) = (states, players, letters, content.Open<Rules>("referral"));
        codes.Used += Welcome;
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var (state, rules) = (states_.Read<ReferralState>(call.Pid), rules_.Always);
        user["referral"] = Records.ToNode(new ReferralTerms
        {
            newcomer = rules.Newcomer, host = rules.Host, games = rules.Games, friends = state.friends, most = rules.Most, canEnter = state.host.Length == 0 && IsNewcomer(call.Player),
        });
    }

    private bool IsNewcomer(Player player) => player.CreatedAt >= ServerTime.Now.AddDays(-rules_.Always.Days).ToUnixTimeMilliseconds();

    private void Welcome(string pid, string host)
    {
        var (state, rules) = (states_.Read<ReferralState>(pid), rules_.Always);
        if (state.host.Length > 0 || players_.Find(pid) is not { } newcomer || players_.Find(host) is not { } friend) return;
        // Two who have come together can't both have brought the other.
        if (!IsNewcomer(newcomer) || friend.CreatedAt >= newcomer.CreatedAt) return;
        state.host = host;
        states_.Save(state);
        letters_.Send(pid, "referral", new("mascot-wave", "REFERRAL_WELCOME_TITLE", "REFERRAL_WELCOME_TEXT") { From = friend.Pid, Args = { ["FRIEND"] = friend.Name }, Gift = Reward.Of(coins: rules.Newcomer) });
    }

    public override void OnGameFinished(GameResult result)
    {
        var (state, rules) = (states_.Read<ReferralState>(result.Pid), rules_.Always);
        if (state.host.Length == 0 || state.games >= rules.Games) return;
        state.games++;
        states_.Save(state);
        if (state.games < rules.Games || players_.Find(state.host) == null) return;
        var host = states_.Read<ReferralState>(state.host);
        if (host.friends >= rules.Most) return;
        host.friends++;
        states_.Save(host);
        letters_.Send(state.host, "referral of " + result.Pid, new("mascot-cheer", "REFERRAL_THANKS_TITLE", "REFERRAL_THANKS_TEXT")
        {
            From = result.Pid, Args = { ["FRIEND"] = players_.Find(result.Pid)!.Name }, Gift = Reward.Of(coins: rules.Host),
        });
    }
}
