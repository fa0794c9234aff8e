namespace Duzu;

/// <summary>Invites friends, tells who has come since, and has the player collect what they bring.</summary>
public sealed class InviteController(ReferralController referral)
{
    private const float UntilMarked = .5f;

    /// <summary>The ladder, while the player looks at it.</summary>
    private InviteScreen? m_inviteScreen;
    /// <summary>Whether new friends are on their way up the ladder.</summary>
    private bool isCelebrating_;

    public int GetInviteProgress() => referral.GetCurrentPlayerData().Points;
    /// <summary>For how many friends the player has collected the rewards.</summary>
    public int GetClaimedCount() => GetInviteProgress() - GetNewFriendsJoinedCount();
    /// <summary>How many friends have come since the player last collected rewards for them.</summary>
    public int GetNewFriendsJoinedCount() => referral.GetCurrentPlayerData().PointsSinceLastClaim ?? 0;

    public void SetInviteScreen(InviteScreen? inviteScreen) => (m_inviteScreen, isCelebrating_) = (inviteScreen, false);

    public void RefreshView()
    {
        if (m_inviteScreen == null || isCelebrating_) return;
        m_inviteScreen.Init(GetClaimedCount());
        CheckAndShowNewInvites();
    }

    private void CheckAndShowNewInvites()
    {
        if (referral.Tour.IsFtueActive() || GetNewFriendsJoinedCount() == 0 || !referral.KnowsWhoHasCome) return;
        isCelebrating_ = true;
        // Whose account is gone by now has brought something all the same.
        if (referral.NewFriends.ToArray() is { Length: > 0 } joined) FriendsJoinedPopup.Show(joined, Climb);
        else Climb();
    }

    private void Climb() => m_inviteScreen?.SetProgression(GetInviteProgress(), targets => Log.Watch(ShowRewardPopup(targets)));

    /// <summary>Collects what friends have brought, and lights their rungs. If that fails, all of it is offered again.</summary>
    private async Task ShowRewardPopup(IReadOnlyList<int> targetsCompleted)
    {
        if (await referral.ClaimReward()) await Tween.Call(UntilMarked, () => m_inviteScreen?.MarkTargetsCompleted(targetsCompleted)).RealTime();
        isCelebrating_ = false;
    }

    /// <param name="source">The button that the player has pressed, such as "invite_tab_main".</param>
    public void DoInviteAction(string source)
    {
        DuzuCache.IsReferralInviteButtonClicked = true;
        TW.StatsController.CountV2("button", GetInviteProgress(), "referral", "invite_friends", "", source);
        PromoController.ShareReferralCode(source);
        TW.StatsController.CountV2("referral", GetInviteProgress(), "requested", "clipboard", "1", source);
    }
}
