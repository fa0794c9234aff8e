namespace Duzu;

public sealed partial class Game
{
    private readonly GamePlayer?[] gamePlayers_ = new GamePlayer?[4];

    /// <summary>Everybody who came to the match, by player id; also those who have left.</summary>
    public Dictionary<string, GamePlayer> PlayerInfoMap { get; } = [];
    /// <summary>Everybody who came to the match, in order of arrival.</summary>
    public List<GamePlayer> PlayersList { get; } = [];
    public IEnumerable<GamePlayer> SeatedPlayers => gamePlayers_.OfType<GamePlayer>();

    public GamePlayer? GetPlayerById(string pid) => PlayerInfoMap.GetValueOrDefault(pid);
    public GamePlayer? GetPlayerByIndex(int seat) => (uint)seat < 4 ? gamePlayers_[seat] : null;
    public GamePlayer? GetMyPlayer() => GetPlayerById(myPid_);
    /// <summary>The seat of the player on this device; -1 without one.</summary>
    public int MyIndex => GetMyPlayer()?.Index ?? -1;
    public int GetCurrentPlayerCount() => PlayersList.Count;
    /// <summary>How many people are still at the table, also between two games; computer players don't count.</summary>
    public int PeopleHere => PlayersList.Count(player => !player.IsPlayerLeave() && !player.IsComputer);

    public int GetSeatedPlayers() => SeatedPlayers.Count();
    public override PlayerProfileModel? ProfileOf(int seat) => GetPlayerByIndex(seat)?.Profile;
    public override long? MyCash => GetMyPlayer()?.Cash;
    public override bool IsInGame(string pid) => GetPlayerById(pid) is { } player && !player.IsPlayerLeave();
    public int GetMyRank() => GetMyPlayer()?.Rank ?? -1;
    public bool HasPlayerWon(int seat) => GameEndRewardsMeta.Exists(result => result.Index == seat);

    /// <summary>The id of the player whom this computer player has replaced; for anybody else their own id.</summary>
    public string GetReplaced(string pid) => BotToPreviousUserId.GetValueOrDefault(pid, pid);
    public string GetReplacedName(string pid) => replacedNames_.GetValueOrDefault(pid, "");
    private readonly Dictionary<string, string> replacedNames_ = [];

    private void InitPlayerData(StringToPlayerInfoDictionary? records)
    {
        Array.Clear(gamePlayers_);
        PlayerInfoMap.Clear();
        PlayersList.Clear();
        foreach (var record in records?.Values ?? Enumerable.Empty<PlayerInfo>())
        {
            var player = new GamePlayer();
            player.InitWithPlayerInfo(record);
            // In a rematch only players who have agreed to play have a seat.
            if (IsInRematch() && player.Index >= 0) player.RematchStatus = RematchStatus.ACCEPT;
            AddPlayerInfo(player);
            // A record's coins include the prize of a player who is home. In Rush a rank says nothing: everybody has one all along.
            if (player.Rank > 0 && RuleType != RuleType.RUSH) paid_.Add(player.Pid);
        }
        CountAllSeats();
    }

    private void AddPlayerInfo(GamePlayer player)
    {
        // The key of a record is its seat or its player id, depending on the server: only the record's own id is certain.
        if (PlayerInfoMap.TryGetValue(player.Pid, out var old)) PlayersList.Remove(old);
        PlayerInfoMap[player.Pid] = player;
        PlayersList.Add(player);
        if ((uint)player.Index < 4) gamePlayers_[player.Index] = player;
        if (IsOfflineGame && player.Pid == myPid_ && UserController.GetCurrentUser() is { } user) player.UseOwnItems(user);
    }

    /// <summary>Frees a player's seat; the player stays known.</summary>
    private void RemovePlayerInfo(GamePlayer player)
    {
        CountSeats("RPI", player.Index < 0 ? "" : $"{player.Index}", "");
        FreeSeat(player);
    }

    private void FreeSeat(GamePlayer player)
    {
        if ((uint)player.Index < 4 && gamePlayers_[player.Index] == player) gamePlayers_[player.Index] = null;
    }

    public void ProcessNewUserJoin(RoomJoinUpdatePacket packet)
    {
        // When the bet changes, players who have a seat are announced again.
        if (GetPlayerById(packet.Pid) is { Index: >= 0 }) return;
        var player = new GamePlayer();
        player.InitWithRoomJoin(packet);
        AddPlayerInfo(player);
        CountSeats("APIF", $"{player.Index}", player.Pid);
    }

    public void SetIndexOfNewPlayer(JoinTablePacket packet)
    {
        TeamMap = packet.TeamMap;
        if (GetPlayerById(packet.UserId) is not { } player) return;
        FreeSeat(player);
        player.UpdateAfterJoinTable(packet);
        var isFree = (uint)packet.Index < 4 && gamePlayers_[packet.Index] == null;
        if (isFree) gamePlayers_[packet.Index] = player;
        CountSeats("SIOFNP", isFree ? $"{packet.Index}_" : "", packet.UserId);
    }

    public void ProcessUserLeave(UserLeavePacket packet)
    {
        SetCurrentIndex(packet.NextIndex);
        if (packet.NewHostPid.Length > 0) HostPid = packet.NewHostPid;
        if (GetPlayerById(packet.Pid) is { } player)
        {
            RemovePlayerInfo(player);
            player.OnLeave();
            if (player.RematchStatus != RematchStatus.NONE) player.RematchStatus = RematchStatus.REJECT;
        }
        ParseAndSetPlayerScoreMap(packet.PlayerScoreInfoMap);
    }

    public void UpdateStandup(StandupPacket packet)
    {
        if (GetPlayerByIndex(packet.Index) is { } player)
        {
            RemovePlayerInfo(player);
            player.OnStandup();
            player.State = UserGameState.INACTIVE;
        }
        SetCurrentIndex(packet.NextIndex);
    }

    public void StartRematch(RematchAckPacket packet)
    {
        RoomState = RoomState.REMATCH;
        foreach (var player in PlayersList)
        {
            RemovePlayerInfo(player);
            player.OnStandup();
            player.RematchStatus = packet.Pids.Contains(player.Pid) ? RematchStatus.PENDING : RematchStatus.NONE;
        }
    }

    /// <summary>Whether everybody who was asked wants to play again. Always false at a private table, where the host starts the rematch.</summary>
    public bool IsRematchAgreed => !IsPrivate() && PlayersList.Where(player => player.RematchStatus != RematchStatus.NONE).ToArray() is { Length: > 1 } asked
        && asked.All(player => player.RematchStatus == RematchStatus.ACCEPT);

    public void OnRematchDecline(string pid)
    {
        if (GetPlayerById(pid) is { } player) player.RematchStatus = RematchStatus.REJECT;
    }

    public void ProcessAutoplayUpdate(AutoplayPacket packet) => GetPlayerByIndex(packet.Index)?.OnAutoplayUpdate(packet);

    public void ProcessProfileGetPacket(ProfileGetPacket packet) => GetPlayerByIndex(packet.Index)?.OnProfileGet(packet);
    public void ProcessMoveQueryResponsePacket(MoveQueryResponsePacket packet) => GetPlayerByIndex(packet.Index)?.UpdatePowerupHighLightCells(packet);
}
