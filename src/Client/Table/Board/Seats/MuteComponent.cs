/*
 * Keeps the mute toggle of one seat in step with AbuseController, which holds the muted state by
 * player id. initializeMuteLayer has to run first, since it sets the id that later calls use;
 * buttonClick then mutes or unmutes and switches the icons.
 */
namespace Duzu;

/// <summary>Silences what a player at the table writes, and lets them be heard again.</summary>
public sealed class MuteComponent : Component
{
    private const int ShowsToggle = 2;

    [Bound] private SceneObject MuteUnmuteParentLayer = null!;
    /// <summary>Shown while the player can be heard.</summary>
    [Bound] private SceneObject MuteIconLayer = null!;
    [Bound] private SceneObject UnmuteIconLayer = null!;

    private string pid_ = "";

    private static string InstanceId => GameController.Instance.Game?.InstanceId ?? "";
    private bool IsMuted => AbuseController.Instance.IsMuted(pid_);

    public void initializeMuteLayer(int index, bool isOffline)
    {
        // Without a game or a player at the index, the id is empty.
        pid_ = GameController.Instance.Game?.GetPlayerByIndex(index)?.Pid ?? "";
        // The toggle appears only online, at another player's seat, and in variant 2.
        MuteUnmuteParentLayer.SetActive(!isOffline && index != GameController.Instance.MyIndex
            && ExperimentController.Variant(ExperimentNames.DUZU_CHAT_MUTE) == ShowsToggle);
        setMuteLayer();
    }

    public void setMuteLayer() => ActivateMuteLayer(IsMuted);

    public void ActivateMuteLayer(bool muted)
    {
        MuteIconLayer.SetActive(!muted);
        UnmuteIconLayer.SetActive(muted);
    }

    private void buttonClick()
    {
        // Read once before anything changes, so the count and the action agree.
        var muted = IsMuted;
        TW.StatsController.CountV2("button", 1, muted ? "unmute" : "mute", "game_screen", "", "", InstanceId);
        if (muted) UnmuteUser();
        else MuteUser();
    }

    public void MuteUser()
    {
        AbuseController.Instance.MutePid(pid_);
        ActivateMuteLayer(true);
    }

    public void UnmuteUser()
    {
        AbuseController.Instance.UnmutePid(pid_);
        ActivateMuteLayer(false);
    }
}
