using SkiaSharp;

namespace Duzu;

// The own player always sits at the bottom, and several people can share the device.
public sealed partial class GameController : IGameControllerToBoard
{
    /// <summary>The lines of the people beside the first; each has one, as if it sat at a device of its own.</summary>
    private readonly Dictionary<string, GameConnectionHandler> localPlayerServerConnHandler_ = [];
    private int indexShift_;
    private bool startGameSent_;

    /// <summary>The seat of who plays on this device; -1 without one.</summary>
    public int MyIndex => Game?.MyIndex ?? -1;
    public int ShiftIndex => indexShift_;
    public GamePlayer? GetMyPlayer() => Game?.GetMyPlayer();

    /// <summary>Who reads a result while the others take their seats anew still sees the colours of that game.</summary>
    private void CalculateShiftIndex() => indexShift_ = Math.Max(0, MyIndex >= 0 ? MyIndex : Game?.WinMeta?.RewardsMeta.Find(IsMine)?.Index ?? 0);

    public int getSeatIndex(int playerIndex) => playerIndex < 0 ? -1 : (playerIndex + 4 - indexShift_) % 4;

    /// <summary>The corner where a player is shown. In a Dash of two the rival gets the lanes beside the own ones.</summary>
    public int getModifiedComponentIndex(int playerIndex)
    {
        var seat = getSeatIndex(playerIndex);
        return Game is { RuleType: RuleType.DASH_DEATH, GameType: GameType.TYPE_1v1 } ? seat switch { 2 => 3, 3 => 2, _ => seat } : seat;
    }

    public SKColor GetColorOfPlayer(int index, bool useSeatIndex)
    {
        var colors = ConstantsDuzu.GameColorOrder;
        var own = 0;
        for (var i = 0; i < colors.Count; i++)
            if (colors[i] == Start.Color) own = i;
        return colors[((useSeatIndex ? getModifiedComponentIndex(index) : index) + own) % colors.Count];
    }

    public bool IsActive() => Game?.IsActive() ?? false;
    public bool IsOffline() => Game?.IsOfflineGame ?? false;
    public bool IsComputerMode() => Start.Values.NoOfBots > 0;
    /// <summary>People share this device: each in turn rolls and moves here.</summary>
    public bool IsLocalModeGame() => IsOffline() && !IsComputerMode();
    /// <summary>Whoever has the seat plays at this device.</summary>
    public bool IsPlayedHere(int index) => index >= 0 && (index == MyIndex || IsLocalModeGame());
    public bool IsMyTurn() => Game is { } game && game.CurrentIndex == game.MyIndex;
    /// <summary>The server advises the player to use a power-up now.</summary>
    public bool CanShowPowerupHighlight() =>
        IsMyTurn() && Game is { IsOfflineGame: false, PowerupHighlight.Id: not ("" or "0" or "-1") } game && game.GetMyPlayer() is { PowerupCount: > 0 };
    public bool IsSpectator() => MyIndex < 0;
    public bool IsPidSeatedInCurrentGame(string pid) => Game?.IsInGame(pid) ?? false;
    public bool IsRush() => RuleType == RuleType.RUSH;
    public bool IsBolt() => RuleType == RuleType.BOLT;
    public bool IsDashModeGame() => RuleType == RuleType.DASH_DEATH;
    public bool IsPrivate() => Game?.IsPrivate() ?? false;
    public bool IsTeamGame() => Game?.IsTeamGame() ?? false;
    public string getCurrentGameInstanceId() => Game is { } game ? game.InstanceId.SanitizeOrFallback("ii_empty") : "game_null";

    /// <summary>Nobody has told what guests and computer players look like: no two look alike.</summary>
    private void ChooseFaces()
    {
        foreach (var player in Game!.PlayersList.Where(player => player.SnAvt == 0))
        {
            var face = Portrait.NumberOf(player.Pid, 0);
            while (Game.PlayersList.Exists(other => other.SnAvt == face)) face = Portrait.NumberOf("", face + 1);
            player.SnAvt = face;
        }
    }

    /// <summary>Seats the people at this device one by one, then starts.</summary>
    private void AddNextPlayerOrStartForOfflineGame()
    {
        var start = Start.Values;
        var known = Game!.GetCurrentPlayerCount();
        if (known < start.NoOfPlayers)
            AddOfflinePlayer($"Local_player_{known + 1}", start.NamesInOrderOfJoining.ElementAtOrDefault(known) ?? $"Player {known + 1}");
        else if (!startGameSent_)
        {
            startGameSent_ = true;
            SendGameStart(false);
        }
    }

    private void AddOfflinePlayer(string pid, string name)
    {
        if (localPlayerServerConnHandler_.ContainsKey(pid)) return;
        var start = Start.Values;
        var link = localPlayerServerConnHandler_[pid] = GameConnectionHandler.Create(this);
        // Everybody is told the same: the game follows one line, that of the first who is still there.
        link.OnMessageListener(text => { if (Game?.PlayersList.Find(player => !player.IsPlayerLeave())?.Pid == pid) OnMessage(text); });
        link.ConnectToOfflineServer();
        link.SendPacket(new RoomJoinPacket(pid, name, "receipt", (int)start.RuleType, (int)start.GameType, Game!.RoomId));
    }

    public void SendGameStart(bool isRematch) => SendPacket(new GameStartActionPacket(isRematch, Start.Values.NoOfBots), -1);

    private void OfflineLeaveTable(string pid)
    {
        if (localPlayerServerConnHandler_.Remove(pid, out var left)) Close(left);
    }

    private void CloseOfflinePlayers()
    {
        foreach (var link in localPlayerServerConnHandler_.Values) Close(link);
        localPlayerServerConnHandler_.Clear();
    }

    private static void Close(GameConnectionHandler link)
    {
        link.Disconnect();
        link.Close();
        link.Object.Destroy();
    }
}
