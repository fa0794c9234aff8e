namespace Duzu;

/// <summary>Pictures that clips have brought for a time.</summary>
public sealed partial class UserModel
{
    /// <summary>Until when pictures are lent, in milliseconds by the server's clock.</summary>
    private readonly Dictionary<string, long> ltvProfileAdTimer_ = [];
    private long ltvAdProfileGrantDuration;

    internal void TakeLentAvatars(LentAvatarsLogin told)
    {
        ltvAdProfileGrantDuration = told.ltvAdProfileGrantDuration;
        foreach (var (avatar, until) in told.adAvatarTimer ?? []) SetCustomProfileTimer(avatar, until);
    }

    /// <summary>Lends a picture for as long as the server has said.</summary>
    public void GrantCustomProfile(string avatarId) => SetCustomProfileTimer(avatarId, UserController.Instance.ServerNow + ltvAdProfileGrantDuration);

    private void SetCustomProfileTimer(string avatarId, long time) => ltvProfileAdTimer_[avatarId] = time;
    public bool CheckCustomProfileTimerExpired(string avatarId) => ltvProfileAdTimer_.GetValueOrDefault(avatarId) <= UserController.Instance.ServerNow;

    /// <summary>
    /// Whether the player's card points to something new: that name and picture can be changed, or that a lent picture has gone back.
    /// </summary>
    internal bool HasProfileNews => ExperimentController.Variant(ExperimentNames.DUZU_CUSTOM_PROFILE) > 1
        && (GamesPLayed > 0 && !DuzuCache.CustomProfileNotifSeen
            || DuzuCache.ShouldCheckProfileAdExpiry && HasExpiredProfile && !ltvProfileAdTimer_.ContainsKey($"{SnAvatarId}"));
    internal bool HasExpiredProfile => ltvProfileAdTimer_.Keys.Any(CheckCustomProfileTimerExpired);
}

public static partial class ExperimentNames
{
    /// <summary>The experiment with pictures for clips, which are there from 2 on.</summary>
    public const string DUZU_CUSTOM_PROFILE = "duzu_custom_profile";
}
