namespace Duzu;

/// <summary>Shows beside the player's picture in the lobby that stars can be taken, and whether there is something new about the profile.</summary>
public sealed class ProfileBadge : Component
{
    private const float Beat = 1;

    [Bound] private ReddotNotif NotifyLayer = null!;
    /// <summary>A light that shines when there are more rewards to collect than when the player last looked at them.</summary>
    [Bound] private SceneObject NotifyShimmer = null!;

    protected override void OnEnabled() => Schedule(UpdateProfileBadge, 0, Beat);
    protected override void OnDisabled() => CancelAll();

    private void UpdateProfileBadge()
    {
        var count = AchievementController.Instance is var medals && medals.IsAchievementRunning() ? medals.AchievementData!.GetClaimableTaskCount() : 0;
        NotifyShimmer.SetActive(count > DuzuCache.ShowAchievementShimmer);
        if (count > 0 && count != NotifyLayer.Count) TW.StatsController.CountV2("debug", count, "red_dot_shown", "lobby_profile_pic   ");
        if (count == 0 && UserController.GetCurrentUser()?.HasProfileNews == true) NotifyLayer.ShowDot();
        else NotifyLayer.UpdateNum(count);
    }
}
