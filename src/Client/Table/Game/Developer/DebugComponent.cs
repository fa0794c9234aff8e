namespace Duzu;

/// <summary>
/// For developers: sets the next roll in games on this device, switches off the prediction of single actions, and sets up the board or the whole game anew.
/// </summary>
public sealed class DebugComponent : Component
{
    private const int Faces = 6, CellsToHome = 4;

    [Bound] private Button DiceButton = null!;
    [Bound] private Toggle Reroll = null!, Foreseen = null!;
    private readonly Dictionary<SimulationDebugOption, Toggle> simulationOption = [];

    protected override void OnCreated()
    {
        for (var face = 1; face <= Faces; face++)
        {
            var (value, button) = (face, Views.Copy(DiceButton, DiceButton.Object.Parent!));
            button.Object.GetComponentInChildren<Picture>(true)!.Art = $"Art/die-{face}";
            button.Clicked += () => OnDiceClicked(value);
        }
        foreach (var option in Enum.GetValues<SimulationDebugOption>())
        {
            var toggle = simulationOption[option] = Views.Copy(Foreseen, Foreseen.Object.Parent!);
            toggle.Object.GetComponentInChildren<Label>(true)!.Text = $"Foresee {option}";
            toggle.Changed += isOn => GameSimulator.SimulationDebugConf[option] = isOn;
        }
    }

    protected override void OnEnabled()
    {
        foreach (var (option, toggle) in simulationOption) toggle.SetSilently(GameSimulator.SimulationDebugConf.GetValueOrDefault(option, true));
    }

    private void OnDiceClicked(int value) => GameController.Instance.OnDebugDiceSelected(value, Reroll.IsOn);

    /// <summary>Asks the table for its whole state once more, as the game does by itself after a message that it couldn't follow.</summary>
    private void OnReinitClick() => GameController.Instance.SendReinitializeRequest();

    private void OnReloadClick()
    {
        PopupController.Instance.HideAllActivePopups();
        LoginController.Instance.ReloadGame();
    }

    /// <summary>Lets a copy of a pawn, which takes no part in the game, hop home along the player's home lane.</summary>
    private void OnDebugPawnMovement()
    {
        if (ActionController.Instance.componentHolder_ is not { boardComponent.CurrentBoard: { } board } table
            || table.PawnManager.GetAllPawns() is not [var own, ..])
            return;
        var home = board.GetCell(BoardPosition.Home, Math.Max(0, GameController.Instance.MyIndex), 0);
        DuzuCell[] way = [.. board.GetLastNHomeLaneTiles(CellsToHome, -1), .. home is null ? Array.Empty<DuzuCell>() : [home]];
        if (way.Length == 0) return;
        var pawn = Views.Copy(own, own.Object.Parent!);
        (pawn.Frame.Position, pawn.Frame.Z) = (way[0].Frame.Position, -1);
        for (var i = 1; i < way.Length; i++) DebugActionPawnJump.Create(pawn, way[i], way[i - 1]).RunAction();
        ActionGeneric.Create(() => { if (pawn.Exists()) pawn.Object.Destroy(); }).RunAction();
    }
}
