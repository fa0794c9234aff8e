/*
 * Draws the rows of the chat's list, one kind for a player's words and one for the server's. Init
 * stores the speaker and fills the row; ReInit redraws all but the message, so it can be repeated
 * when the speaker leaves or is silenced. The row holds no state of its own for blocking and
 * muting: it reads AbuseController's caches by the player's Pid, and the menu's handlers change
 * them through AbuseController or GameController.
 */
namespace Duzu;

/// <summary>A line that another player has said, with a small menu to open their profile or to silence them.</summary>
public sealed class ChatBoxOpp : Component
{
    /// <summary>
    /// The lowest variant of the experiment that offers Mute: at 1 the menu has Block, at 2 or 3 it
    /// has Mute.
    /// </summary>
    private const int Mutes = 2;

    [Bound] private Portrait Proficepic = null!;
    [Bound] private Label Name = null!, TextMsg = null!;
    [Bound] private SceneObject PlayerLeft = null!, Blocked = null!, Dotoption = null!;
    [Bound] private Button Dot = null!, Block = null!, Mute = null!;
    private GamePlayer player_ = null!;

    private static AbuseController Abuse => AbuseController.Instance;
    private static string InstanceId => GameController.Instance.Game?.InstanceId ?? "";

    protected override void OnCreated() => Dot.Clicked += DotActive;

    public void Init(GamePlayer player, string message)
    {
        // Must come before ReInit, which reads the player, as the menu's handlers do later.
        player_ = player;
        Chat.ShowText(TextMsg, message);
        ReInit();
    }

    public void ReInit()
    {
        Proficepic.Show(player_.Pid, player_.Avatar);
        Name.UpdateTextAndRefresh(player_.Name);
        PlayerLeft.SetActive(player_.IsPlayerLeave());
        checkAndSetBlockOrMuteStatus();
        Dot.Object.SetActive(!player_.IsPlayerLeave());
        // Only closes the menu: a redraw leaves it open for a player who is still here, but one
        // who has left loses the dots and with them the way to close it.
        if (!Dot.Object.ActiveSelf) Dotoption.SetActive(false);
    }

    private void checkAndSetBlockOrMuteStatus()
    {
        var mutes = ExperimentController.Variant(ExperimentNames.DUZU_CHAT_MUTE) >= Mutes;
        var (isBlocked, isMuted) = (Abuse.BlockedPidsCache.Contains(player_.Pid), Abuse.MutePidsCache.Contains(player_.Pid));
        Block.Object.SetActive(!mutes);
        Mute.Object.SetActive(mutes);
        Block.Label!.UpdateTokenAndRefresh(isBlocked ? "UNBLOCK_TEXT" : "BLOCK_TEXT");
        Mute.Label!.UpdateTokenAndRefresh(isMuted ? "UNMUTE_TOKEN" : "MUTE_TOKEN");
        // Shows for either state, whichever button is offered, so a blocked player is still marked
        // while the menu has only Mute.
        Blocked.SetActive(isBlocked || isMuted);
    }

    private void DotActive()
    {
        if (Dotoption.ActiveSelf)
        {
            DotDeactive();
            return;
        }
        TW.StatsController.CountV2("button", 1, "threeDotBubble", "show");
        TW.StatsController.CountV2("button", 1, "ChatMsg", "onDotsPressed");
        Dotoption.SetActive(true);
    }

    private void DotDeactive()
    {
        TW.StatsController.CountV2("button", 1, "threeDotBubble", "hide");
        Dotoption.SetActive(false);
    }

    private void ViewPlayerProfile()
    {
        TW.StatsController.CountV2("button", 1, "ChatMsg", "onProfileClicked");
        GameController.Instance.SendViewProfilePacket(player_.Index);
    }

    /// <summary>Asks the player whether they really want to silence somebody. To hear them again takes no question.</summary>
    private static void Ask(string title, string body, string button, Action confirmed) =>
        ActionShowGenericPopup.Create(title, body, confirmed, primaryButtonText: button, showClose: true, secondaryActionOnClose: true).RunAction();

    private void BlockPopupActive()
    {
        TW.StatsController.CountV2("button", 1, "ChatMsg", "onBlockClicked");
        // Read at the click and kept for Confirm, so the popup's answer does what was asked even
        // if the cache changes meanwhile.
        var block = !Abuse.BlockedPidsCache.Contains(player_.Pid);
        if (block) Ask("BLOCK_USER_TOKEN", "REPORT_USER_TOKEN", "BLOCK_TEXT", Confirm);
        else Confirm();

        void Confirm()
        {
            TW.StatsController.CountV2("chat", 1, "blockConfirmed", player_.Pid, "", "", InstanceId);
            if (block) GameController.Instance.BlockUser(player_.Pid);
            else GameController.Instance.UnBlockUser(player_.Pid);
        }
    }

    private void MutePopupActive()
    {
        var mute = !Abuse.MutePidsCache.Contains(player_.Pid);
        if (mute) Ask("MUTE_USER_TOKEN", "USER_MUTE_TOKEN", "MUTE_TOKEN", Confirm);
        else Confirm();

        void Confirm()
        {
            // Only muting is counted here, while Confirm for blocking counts both directions.
            if (mute) TW.StatsController.CountV2("button", 1, "mute", "chat_window", "", "", InstanceId);
            if (mute) Abuse.MutePid(player_.Pid);
            else Abuse.UnmutePid(player_.Pid);
        }
    }
}

/// <summary>What the server says.</summary>
public sealed class ChatBoxSystem : Component
{
    [Bound] private Label TextMsg = null!;

    public void Init(string message) => TextMsg.UpdateTextAndRefresh(message);
}
