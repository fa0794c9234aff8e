namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>
    /// The code of the friend whose link the player has followed, until the server has answered. It outlives the session, but not the program.
    /// </summary>
    internal static string ReferralCode
    {
        get
        {
            // A newcomer gets an id while they look round.
            if (referral_ is { Player.Length: 0, Code.Length: > 0 }) referral_.Player = Pid;
            return referral_.Player == Pid ? referral_.Code : "";
        }
        set => referral_ = value.Length == 0 ? ("", "") : (Pid, value);
    }
    private static (string Player, string Code) referral_ = ("", "");

    /// <summary>How often the player has seen the introduction to the referral programme.</summary>
    internal static int IsReferralIntroPopupSeenCount { get => isReferralIntroPopupSeenCount_.Value; set => isReferralIntroPopupSeenCount_.Value = value; }
    private static readonly CacheValue<int> isReferralIntroPopupSeenCount_ = Number(PerPlayer("IsReferralIntroPopupSeenCount_"));

    /// <summary>When the player is told of their own code: 2 for after the next game, 0 for not at all.</summary>
    internal static int ReferralPopupPlacement { get => referralPopupPlacement_.Value; set => referralPopupPlacement_.Value = value; }
    private static readonly CacheValue<int> referralPopupPlacement_ = Number(PerPlayer("tw:t:referralPopupPlacement"));

    /// <summary>Whether the player has pressed "Invite". From then on Grandma, the made-up friend, is among their friends.</summary>
    internal static bool IsReferralInviteButtonClicked
    {
        get => HasDone("IsReferralInviteButtonClicked_");
        set => DuzuCacheReaderWriter.Instance.SaveBoolToCache("IsReferralInviteButtonClicked_" + Pid, value);
    }
    internal static bool IsReferralFtueVisited
    {
        get => HasDone("IsReferralFtueVisited_");
        set => DuzuCacheReaderWriter.Instance.SaveBoolToCache("IsReferralFtueVisited_" + Pid, value);
    }
    private static bool HasDone(string key) => DuzuCacheReaderWriter.Instance.GetBoolFromCache(key + Pid);

    /// <summary>The ids of Grandma's tasks whose rewards the player has collected.</summary>
    internal static string[] ReferralGrandmaCompletedTasks
    {
        get => grandmaTasks_.Value.Split(',', StringSplitOptions.RemoveEmptyEntries);
        set => grandmaTasks_.Value = string.Join(',', value);
    }
    private static readonly CacheValue<string> grandmaTasks_ = Text(PerPlayer("ReferralGrandmaCompletedTasks_"));
}
