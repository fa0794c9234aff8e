namespace Duzu;

/// <summary>Pictures that clips have brought for a time.</summary>
public sealed partial class UserModel
{
    private Dictionary<string, DateTime> ltvProfileAdTimer_ = [];
    private long ltvAdProfileGrantDuration;

    internal void TakeLentAvatars(LentAvatarsLogin told)
    {
        ltvAdProfileGrantDuration = told.ltvAdProfileGrantDuration;
        foreach (var (avatar, until) in told.adAvatarTimer ?? []) SetCustomProfileTimer(avatar, DateTime.UnixEpoch.AddSeconds(until / 1000));
    }

    /// <summary>As long as the server has said.</summary>
    public void GrantCustomProfile(string avatarId) => SetCustomProfileTimer(avatarId, Clock.UtcNow.AddSeconds(ltvAdProfileGrantDuration / 1000));

    private void SetCustomProfileTimer(string avatarId, DateTime time) => ltvProfileAdTimer_[avatarId] = time;
    public bool CheckCustomProfileTimerExpired(string avatarId) => ltvProfileAdTimer_.GetValueOrDefault(avatarId) <= Clock.UtcNow;

    /// <summary>Whether there is something new where name and picture can be changed, or a picture has gone back.</summary>
    internal bool HasProfileNews => ExperimentController.Variant(ExperimentNames.DUZU_CUSTOM_PROFILE) > 1
        && (GamesPLayed > 0 && !DuzuCache.CustomProfileNotifSeen 
            || DuzuCache.ShouldCheckProfileAdExpiry && HasExpiredProfile && SnAvatarId == ChangeProfile.OwnPicture);
    internal bool HasExpiredProfile => ltvProfileAdTimer_.Keys.Any(CheckCustomProfileTimerExpired);
}

public static partial class ExperimentNames
{
    /// <summary>From 2 on there are pictures for clips.</summary>
    public const string DUZU_CUSTOM_PROFILE = "duzu_custom_profile";
}
