namespace Duzu;

/// <summary>The player's own code; a press copies it.</summary>
public sealed class ReferralCopy : Component
{
    [Bound] private Label CodeText = null!;
    [Bound(Optional = true)] private SceneObject? CopyIcon = null;

    /// <summary>The place of the button, as statistics call it.</summary>
    public string Source { get; set; } = "";

    protected override void OnEnabled()
    {
        Follow(PromoController.Instance.ReferralEligibilityChanged, UpdateUI);
        UpdateUI();
    }

    /// <summary>Shows the player's code; without a server there may be none yet.</summary>
    private void UpdateUI()
    {
        CodeText.Text = FriendCode.Shown;
        CopyIcon?.SetActive(FriendCode.Shown.Length > 0);
    }

    private void CopyCode()
    {
        if (FriendCode.Shown.Length == 0) return;
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "friends", "refer_win_copy_code_tap", Source, UserController.GetCurrentUser()?.PromoCode ?? "");
        FriendCode.Copy();
    }
}
