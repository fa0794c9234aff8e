namespace Duzu;

public static partial class DuzuCache
{
    // What a provider has said of who the player is there: good for some minutes, and never stored.
    public static string GoogleIdToken { get; set; } = "";
    public static string GoogleLoginUserKey { get; set; } = "";
    public static string AppleIdToken { get; set; } = "";
    public static string AppleLoginUserKey { get; set; } = "";

    /// <summary>Whether the server lets players sign in at the social network.</summary>
    public static bool FbLoginEnabled { get => fbLoginEnabled_.Value; set => fbLoginEnabled_.Value = value; }
    private static readonly CacheValue<bool> fbLoginEnabled_ = Flag(CacheKeys.SN_LOGIN_ENABLED, true, When.Changed);

    /// <summary>
    /// The variant of the experiment with linked accounts: above 1 they can be linked. Until a server says otherwise they can, so that players find theirs
    /// again on a new device.
    /// </summary>
    public static int LoginAccountExperimentVariant { get => loginAccountExperimentVariant_.Value; set => loginAccountExperimentVariant_.Value = value; }
    private static readonly CacheValue<int> loginAccountExperimentVariant_ = Number("tw:t:LoginAccountExperimentVariant", 2, When.Changed);

    /// <summary>The version of the document that says how to sign in.</summary>
    public static int LoginAccountConfigVersion => loginAccountConfigVersion_.Value;
    private static readonly CacheValue<int> loginAccountConfigVersion_ = Number("tw:t:LoginAccountConfigVersion");

    /// <summary>The name of the picture that came with a linked account; empty for none.</summary>
    public static string OwnPicture { get => ownPicture_.Value; set => ownPicture_.Value = value; }
    private static readonly CacheValue<string> ownPicture_ = Text(PerPlayer("tw:t:ownPicture_"), when: When.Changed);

    /// <summary>When somebody last signed in at a provider on this device, in seconds.</summary>
    public static long ProviderSignInTime { get => providerSignInTime_.Value; set => providerSignInTime_.Value = value; }
    private static readonly CacheValue<long> providerSignInTime_ = Long("tw:t:providerSignInTime");

    /// <summary>Whether guests come in by themselves; otherwise the server wants them asked at each start.</summary>
    public static bool IsGuestEligibleForAutoLogin { get => isGuestEligibleForAutoLogin_.Value; set => isGuestEligibleForAutoLogin_.Value = value; }
    private static readonly CacheValue<bool> isGuestEligibleForAutoLogin_ = Flag(PerPlayer("tw:t:isGuestEligibleForAutoLogin_"), true, When.Changed);

    /// <summary>Whether the last player here could still get the reward for linking a first account.</summary>
    public static bool CanShowLoginAdoptionIncentive { get => canShowLoginAdoptionIncentive_.Value; set => canShowLoginAdoptionIncentive_.Value = value; }
    private static readonly CacheValue<bool> canShowLoginAdoptionIncentive_ = Flag("tw:t:can_show_fb_adoption_incentive", when: When.Changed);

    /// <summary>Whether the last player here has had the reward for linking a first account.</summary>
    public static bool IsLoginAdoptionCoinRewardCollected
    {
        get => isLoginAdoptionCoinRewardCollected_.Value;
        set => isLoginAdoptionCoinRewardCollected_.Value = value;
    }
    private static readonly CacheValue<bool> isLoginAdoptionCoinRewardCollected_ = Flag("tw:t:login_adoption_coinReward_collected", when: When.Changed);

    /// <summary>The coins for linking a first account, as earlier games kept them.</summary>
    public static int FbAdoptionCoinReward => fbAdoptionCoinReward_.Value;
    private static readonly CacheValue<int> fbAdoptionCoinReward_ = Number("tw:t:fb_adoption_coinReward");

    /// <summary>The reward for linking a first account, as the last login said.</summary>
    public static string SnConnectReward { get => snConnectReward_.Value; set => snConnectReward_.Value = value; }
    private static readonly CacheValue<string> snConnectReward_ = Text(CacheKeys.SN_CONNECT_REWARD, when: When.Changed);
}
