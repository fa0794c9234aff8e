/*
 * Keeps the lists of muted and blocked players and passes each change on to the server and the
 * screen. Muting starts in AbuseController, which changes its list and then sends through
 * GameController. Blocking starts in GameController.BlockUser, which changes the list here and
 * then sends. Both ways meet in SendBlockUser.
 */
namespace Duzu;

/// <summary>Whom the player doesn't want to hear. The lists last until the game is closed; the server is told of every change.</summary>
public sealed class AbuseController : AbstractController<AbuseController>
{
    private readonly List<string> mutePidsCache = [], blockedPidsCache = [];

    public IReadOnlyList<string> MutePidsCache => mutePidsCache;
    public IReadOnlyList<string> BlockedPidsCache => blockedPidsCache;

    public void MutePid(string pid)
    {
        mutePidsCache.Add(pid);
        Tell(pid, true, "chat_mute");
    }

    public void UnmutePid(string pid)
    {
        mutePidsCache.Remove(pid);
        Tell(pid, false, "chat_mute_off");
    }

    private static void Tell(string pid, bool muted, string kingdom)
    {
        TW.StatsController.CountV2("gameplay", 1, kingdom, pid, "", "", GameController.Instance.getCurrentGameInstanceId());
        GameController.Instance.SendBlockUser(pid, muted);
        ActionShowBlockedToast.Create(pid, muted, false).RunAction();
    }

    /// <summary>
    /// Changes the list and nothing else; GameController.BlockUser is the call that tells the
    /// server too.
    /// </summary>
    public void BlockPid(string pid) => blockedPidsCache.Add(pid);
    public void UnblockPid(string pid) => blockedPidsCache.Remove(pid);
}

// A player who is blocked or muted: for the server both are the same.
public sealed partial class GameController
{
    public void SendBlockUser(string pid, bool isBlocked)
    {
        Run(ActionShowBlockedToast.Create(pid, isBlocked, true));
        // The packet carries only the player and on or off, so the server can't tell a mute from a
        // block by it.
        SendPacket(new BlockUserActionPacket(pid, isBlocked), -1);
    }

    public void BlockUser(string pid)
    {
        AbuseController.Instance.BlockPid(pid);
        SendBlockUser(pid, true);
    }

    public void UnBlockUser(string pid)
    {
        AbuseController.Instance.UnblockPid(pid);
        SendBlockUser(pid, false);
    }
}

/// <summary>Says who can no longer be heard, or can again.</summary>
public sealed class ActionShowBlockedToast : BoardAction
{
    private string pid = "";
    private bool blocked, hasBlockedNotMuted;

    public static ActionShowBlockedToast Create(string pid, bool blocked, bool hasBlockedNotMuted) => new() { pid = pid, blocked = blocked, hasBlockedNotMuted = hasBlockedNotMuted };
    public override bool IsQueueable() => false;

    public override void Start()
    {
        // Without a game, or when the player isn't in it, there is no name to show and nothing
        // happens.
        if (!PersistentComponent.Exists() || Game?.GetPlayerById(pid) is not { } player) return;
        var token = hasBlockedNotMuted ? blocked ? "PLAYER_BLOCKED_TOKEN" : "PLAYER_UNBLOCKED_TOKEN" : blocked ? "PLAYER_MUTE_TOKEN" : "PLAYER_UNMUTE_TOKEN";
        Toast.Show(token, new Dictionary<string, string> { ["PLAYER_NAME"] = Label.Quote(player.Name) });
        // Only a mute has a mark at the seat to bring up to date.
        if (!hasBlockedNotMuted) Seat(player.Index)?.GetMuteComponent().setMuteLayer();
    }
}
