namespace Duzu;

/// <summary>Shares a place by words that wait in the clipboard: there is no share sheet on the desktop.</summary>
public static class LeaderboardShare
{
    public static void Copy(string text, string statistic)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CAMERA_BUTTON, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 0, statistic, "share_button");
        Utils.CopyToClipboard($"{text} {LinkConfigController.Instance.getLinkConfig().inviteNow2Link}");
        Toast.Show("INVITATION_COPIED");
    }
}
