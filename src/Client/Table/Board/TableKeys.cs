namespace Duzu;

/// <summary>
/// Plays by keyboard: the space bar and Enter roll the die. The arrows go from pawn to pawn; the space bar and Enter then move the marked pawn.
/// </summary>
public sealed class TableKeys : Component
{
    private const float Gap = 14;

    [Bound] private Shape Mark = null!;
    private ComponentHolder table_ = null!;
    private Pawn? marked_;
    /// <summary>Whether the player has rolled by key, and so sees at once which pawn the next press moves.</summary>
    private bool playsByKeys_;

    protected override void OnCreated() => table_ = Object.GetComponentInParent<ComponentHolder>()!;
    protected override void OnEnabled() => Follow(Stage.Pointers.KeyPressed, OnKey);

    private static int Current => GameController.Instance.Game?.CurrentIndex ?? -1;

    /// <summary>The pawns to choose from: one for each cell, from left to right.</summary>
    private List<Pawn> Choices => !GameController.Instance.IsPlayedHere(Current) ? []
        : [.. table_.PawnManager.GetAllPawns().Where(pawn => pawn.isActive && CanPress(table_.boardComponent, pawn.Frame)).DistinctBy(pawn => pawn.cell_)
            .OrderBy(pawn => pawn.Frame.Position.X).ThenByDescending(pawn => pawn.Frame.Position.Y)];

    private void OnKey(KeyInput key)
    {
        if (PopupController.Instance.IsAnyPopupActive()) return;
        var choices = Choices;
        var step = key.Key switch { Key.Right or Key.Down => 1, Key.Left or Key.Up => -1, _ => 0 };
        if (step != 0 && choices.Count > 0)
        {
            // From now on the keys are the table's.
            Stage.Pointers.Focus = null;
            playsByKeys_ = true;
            var at = marked_ == null ? -1 : choices.IndexOf(marked_);
            marked_ = choices[at < 0 ? 0 : (at + step + choices.Count) % choices.Count];
        }
        if (key.Key is not (Key.Space or Key.Enter)) return;
        playsByKeys_ = true;
        if (choices.Count == 0) Roll();
        else if (marked_ is { isActive: true } chosen) chosen.OnPawnClicked();
        else marked_ = choices[0];
    }

    /// <summary>Whether a part of the table can be pressed. What lies over it keeps keys from it as well.</summary>
    private bool CanPress(Component part, Frame at) => Stage.Pointers.TargetAt(at.WorldBounds.Center)?.IsWithin(part.Object) == true;

    private void Roll()
    {
        var die = table_.PlayerController.GetPlayerComponent(Current)?.DiceRef;
        if (die != null && CanPress(die, die.Frame)) die.Tap();
    }

    protected override void OnFrame()
    {
        if (Stage.Pointers.Touches.Count > 0) playsByKeys_ = false;
        if (marked_ is not { isActive: true }) marked_ = playsByKeys_ ? Choices.FirstOrDefault() : null;
        Mark.Object.SetActive(marked_ != null && playsByKeys_);
        if (marked_ == null) return;
        var pawn = marked_.Bounds;
        Mark.Frame.Position = pawn.Center;
        Mark.Frame.Size = (pawn.Size + new System.Numerics.Vector2(2 * Gap)) / Mark.Frame.World.M11;
    }
}
