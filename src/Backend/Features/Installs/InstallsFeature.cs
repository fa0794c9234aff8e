/*
 * Answers /user/conversionData with the reward that the rules list for the named campaign, once
 * per player and only while the account is new.
 */
namespace Duzu.Backend.Installs;

public sealed class InstallState : PlayerState
{
    public bool isRewarded;
}

/// <summary>Gives new players what the campaign that brought them has promised.</summary>
public sealed class InstallsFeature(PlayerStates states, Grants grants, ContentFiles content) : Feature
{
    private sealed record Rules(int Days, Dictionary<string, Reward> Campaigns);

    private readonly Content<Rules> rules_ = content.Open<Rules>("installs");

    public override void Map(Routes routes) => routes.Change("/user/conversionData", call =>
    {
        var (rules, state) = (rules_.Always, states.Read<InstallState>(call.Pid));
        // The comparison is strict: with Days at 7, an account that is exactly 7 days old is no
        // longer new.
        var isNew = ServerTime.Now.ToUnixTimeMilliseconds() - call.Player.CreatedAt < rules.Days * ServerTime.Day;
        if (state.isRewarded || !isNew || !rules.Campaigns.TryGetValue(call["campaign"], out var reward))
            throw new ApiException(ReturnCode.Error, "Nothing was promised");
        // The mark is saved before the reward is given, so a later call is refused above.
        state.isRewarded = true;
        states.Save(state);
        grants.Give(call, "campaign " + call["campaign"], reward);
        return new InstallRewardGrantResponse();
    });
}
