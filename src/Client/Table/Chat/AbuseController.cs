namespace Duzu;

/// <summary>
/// The people whom the player doesn't want to hear: neither words nor emojis nor gifts of theirs are shown. The server is told of every change.
/// </summary>
public sealed class AbuseController : AbstractController<AbuseController>
{
    /// <summary>True: whom the player has muted stays muted until the program ends.</summary>
    protected override bool BelongsToDevice => true;
    private string pid_ = "";

    /// <summary>The people whom the player has muted, in the order in which they were muted.</summary>
    public List<string> MutePidsCache { get; private set; } = [];
    public List<string> BlockedPidsCache { get; } = [];
    /// <summary>What tables have been told since the login: by person, whether the player has silenced them.</summary>
    private readonly Dictionary<string, bool> said_ = [];
    private string room_ = "";

    public bool IsMuted(string pid) => MutePidsCache.Contains(pid);
    public bool IsSilenced(string pid) => IsMuted(pid) || BlockedPidsCache.Contains(pid);

    /// <summary>Stores the people whom the player has muted, as the server keeps them.</summary>
    /// <param name="pid">The player who signs in; another one has lists of their own.</param>
    /// <param name="muted">The ids of these people; null where the server doesn't keep them.</param>
    public void OnLogin(string pid, List<string>? muted)
    {
        said_.Clear();
        if (pid != pid_)
        {
            (pid_, MutePidsCache) = (pid, []);
            BlockedPidsCache.Clear();
        }
        MutePidsCache = muted ?? MutePidsCache;
    }

    public void MutePid(string pid)
    {
        if (pid.Length == 0 || IsMuted(pid)) return;
        MutePidsCache.Add(pid);
        Tell(pid, true, "chat_mute");
    }

    public void UnmutePid(string pid)
    {
        if (MutePidsCache.Remove(pid)) Tell(pid, false, "chat_mute_off");
    }

    /// <summary>Lets somebody be heard again, however the player has silenced them.</summary>
    public void Hear(string pid)
    {
        if (!IsSilenced(pid)) return;
        UnmutePid(pid);
        if (BlockedPidsCache.Contains(pid)) GameController.Instance.UnBlockUser(pid);
        // From a voice room nothing goes to a table.
        if (SceneController.Instance.IsInLobby()) Log.Watch(Server.Insist<HearAgain>("/voice/rooms/hear", new HearAgain { other = pid }));
    }

    private void Tell(string pid, bool muted, string kingdom)
    {
        TW.StatsController.CountV2("gameplay", 1, kingdom, pid, "", "", GameController.Instance.getCurrentGameInstanceId());
        TellTable(pid, muted);
        ActionShowBlockedToast.Create(pid, muted, false).RunAction();
    }

    internal void TellTable(string pid, bool isSilenced)
    {
        said_[pid] = isSilenced;
        GameController.Instance.SendPacket(new BlockUserActionPacket(pid, isSilenced), -1);
    }

    internal void OnTable(string room)
    {
        if (room != room_) ForgetComputers();
        room_ = room;
        // The line to the last table may have been cut as it was told.
        foreach (var (pid, isSilenced) in said_) GameController.Instance.SendPacket(new BlockUserActionPacket(pid, isSilenced), -1);
    }

    /// <summary>Forgets computer players: those of all tables have the same ids, and what was chosen for one ends with its table.</summary>
    private void ForgetComputers()
    {
        static bool IsComputer(string pid) => pid.StartsWith(LocalGamePlayer.BotPrefix, StringComparison.Ordinal);
        MutePidsCache.RemoveAll(IsComputer);
        foreach (var pid in said_.Keys.Where(IsComputer).ToArray()) said_.Remove(pid);
    }

    public void BlockPid(string pid)
    {
        if (!BlockedPidsCache.Contains(pid)) BlockedPidsCache.Add(pid);
    }

    public void UnblockPid(string pid) => BlockedPidsCache.Remove(pid);
}

public sealed class AbuseFeature : Feature
{
    public override IEnumerable<object> Rows =>
        [muteButton_, new AtTable<RoomJoinAckPacket>(_ => AbuseController.Instance.OnTable(GameController.Instance.Game?.RoomId ?? ""))];

    /// <summary>The button on the profiles of players at the same table.</summary>
    private static readonly ProfileButton muteButton_ = new()
    {
        Name = "mute", Order = 7, IsQuiet = true, Token = pid => AbuseController.Instance.IsMuted(pid) ? "UNMUTE_TOKEN" : "MUTE_TOKEN",
        IsThere = pid => SceneController.Instance.isGameScene() && GameController.Instance.Game is { IsOfflineGame: false } game
            && game.GetPlayerById(pid) != null,
        Press = (person, _) =>
        {
            TW.StatsController.CountV2("button", 1, AbuseController.Instance.IsMuted(person.pid) ? "unmute" : "mute", "player_profile", "", "",
                GameController.Instance.getCurrentGameInstanceId());
            if (AbuseController.Instance.IsMuted(person.pid)) AbuseController.Instance.UnmutePid(person.pid);
            else AbuseController.Instance.MutePid(person.pid);
        },
    };
}
