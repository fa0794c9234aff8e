namespace Duzu;

/// <summary>Collects what a team has won, for one of its players.</summary>
public static class VantorControllerDep
{
    /// <summary>Collects a reward of the team's.</summary>
    /// <param name="button">The button that was pressed; it waits for the answer.</param>
    /// <param name="featureUniqueId">The event's season.</param>
    /// <param name="reached">How many milestones the team had reached when the reward was offered.</param>
    /// <returns>False when the player doesn't get it, and has been told so: it waits on.</returns>
    public static async Task<bool> ClaimReward(Button button, string featureUniqueId, string featureName, string teamId, int? reached, Action? gone = null)
    {
        var (isRefused, askedAt) = (false, Match.Here);
        var asked = new CollectTeamReward
        {
            client_version = $"{DuzuCache.ClientVersion}", fname = featureName, fid = featureUniqueId, tid = teamId, reached = reached,
        };
        var answer = await Claim.Take<TeamRewardAnswer>(button, FeatureApiRoutes.CollectReward, asked, more: new()
        {
            Gone = gone, Confirm = given => Task.FromResult(!(isRefused = given.data is not { isSuccess: true, rewardsResponse.Exists: true })),
        });
        if (isRefused) LobbyTurn.ShowUnlessPlaying(
            ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "ERROR_CLAIM_LB_MSG", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction, askedAt);
        return answer != null;
    }
}
