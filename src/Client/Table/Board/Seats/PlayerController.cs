namespace Duzu;

/// <summary>The four seats around the board. Whoever plays on this device always has the first one.</summary>
public sealed class PlayerController : Component
{
    /// <summary>The seats, clockwise from the lower left.</summary>
    [Bound] public PlayerComponent[] playerComponents_ = [];

    public void Initialize(GameInputDispatcher inputDispatcher)
    {
        foreach (var seat in playerComponents_) seat.DiceRef.inputDispatcher = inputDispatcher;
    }

    public PlayerComponent? GetPlayerComponent(int index)
    {
        var seat = index < 0 ? -1 : GameController.Instance.getModifiedComponentIndex(index);
        return (uint)seat < playerComponents_.Length ? playerComponents_[seat] : null;
    }

    /// <summary>Clears all seats for a new board.</summary>
    public void InitializePlayers()
    {
        var isShared = GameController.Instance.IsLocalModeGame();
        for (var seat = 0; seat < playerComponents_.Length; seat++)
        {
            playerComponents_[seat].HidePlayerUi();
            playerComponents_[seat].SetProfileFlip(seat, isShared);
        }
    }
}
