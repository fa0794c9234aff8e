namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The code by whose link the player has come, until the server has answered: the session may end before. The process forgets it.</summary>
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

    /// <summary>How often the programme has introduced itself.</summary>
    internal static int IsReferralIntroPopupSeenCount { get => isReferralIntroPopupSeenCount_.Value; set => isReferralIntroPopupSeenCount_.Value = value; }
    private static readonly CacheValue<int> isReferralIntroPopupSeenCount_ = Number(PerPlayer("IsReferralIntroPopupSeenCount_"));

    /// <summary>When the player is told of their code: 2 for after the next game.</summary>
    internal static int ReferralPopupPlacement { get => referralPopupPlacement_.Value; set => referralPopupPlacement_.Value = value; }
    private static readonly CacheValue<int> referralPopupPlacement_ = Number(PerPlayer("tw:t:referralPopupPlacement"));

    /// <summary>Whether the made-up friend is there: she comes once the player has invited somebody.</summary>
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

    /// <summary>The made-up friend's tasks whose reward the player has.</summary>
    internal static string[] ReferralGrandmaCompletedTasks
    {
        get => grandmaTasks_.Value.Split(',', StringSplitOptions.RemoveEmptyEntries);
        set => grandmaTasks_.Value = string.Join(',', value);
    }
    private static readonly CacheValue<string> grandmaTasks_ = Text(PerPlayer("ReferralGrandmaCompletedTasks_"));
}
