using SkiaSharp;

namespace Duzu;

// The player on this device always sits at the bottom.
public sealed partial class GameController : IGameControllerToBoard
{
    private int indexShift_;

    /// <summary>The seat of the player on this device; -1 without one.</summary>
    public int MyIndex => Game?.MyIndex ?? -1;
    public int ShiftIndex => indexShift_;
    public GamePlayer? GetMyPlayer() => Game?.GetMyPlayer();

    /// <summary>Turns the board to the player's seat. Who reads a result while the others take their seats anew still sees the colours of that game.</summary>
    private void CalculateShiftIndex() => indexShift_ = Math.Max(0, MyIndex >= 0 ? MyIndex : Game?.WinMeta?.RewardsMeta.Find(IsMine)?.Index ?? 0);

    public int getSeatIndex(int playerIndex) => playerIndex < 0 ? -1 : (playerIndex + 4 - indexShift_) % 4;

    /// <summary>The corner where a player is shown. In a Dash game for two, the rival gets the lanes beside the player's own.</summary>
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
    /// <summary>Whether people share this device: each in turn rolls and moves here.</summary>
    public bool IsLocalModeGame() => IsOffline() && !IsComputerMode();
    /// <summary>Whether whoever has the seat plays at this device.</summary>
    public bool IsPlayedHere(int index) => index >= 0 && (index == MyIndex || IsLocalModeGame());
    public bool IsMyTurn() => Game is { } game && game.CurrentIndex == game.MyIndex;
    /// <summary>Whether the server advises the player to use a power-up now.</summary>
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

    public void SendGameStart(bool isRematch) => SendPacket(new GameStartActionPacket(isRematch, Start.Values.NoOfBots), -1);
}
