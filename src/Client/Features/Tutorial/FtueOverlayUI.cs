/*
 * Darkens the table around the die or pawn that a new player has to press. A hint action gets the
 * overlay from the table's ComponentHolder, which creates it on first use, and the overlay hands
 * the frames and text to its TableHint. The action then reports to FTUEController, which keeps the
 * overlay arranged until the hint is over. ComponentHolder also holds a separate overlay for the
 * tutorial's game, which has to be initialised before it can be fetched.
 */
namespace Duzu;

public partial class ComponentHolder
{
    private FtueOverlayUI? ftueUI_;
    private FtueV2Overlay? ftueV2UI_;

    /// <summary>The overlay, made when somebody needs it.</summary>
    public FtueOverlayUI GetFtueUI() => ftueUI_ ??= Views.Create<FtueOverlayUI>("Board/FtueOverlay", WorldCanvas);

    /// <summary>The overlay of the tutorial's game; null where nothing is taught.</summary>
    public FtueV2Overlay? GetFtueV2UI() => Ftuev2Controller.Instance.isEnabled && ftueV2UI_.Exists() ? ftueV2UI_ : null;

    /// <summary>
    /// Can be called repeatedly: an existing overlay is kept, but initialised again with this
    /// table.
    /// </summary>
    public void InitializeFtueV2UI()
    {
        if (!ftueV2UI_.Exists()) ftueV2UI_ = Views.Create<FtueV2Overlay>("Board/Tutorial", WorldCanvas);
        ftueV2UI_.Initialize(this);
    }

    public void ResetFTUEV2()
    {
        if (ftueV2UI_.Exists()) ftueV2UI_.Object.Destroy();
        ftueV2UI_ = null;
    }
}

/// <summary>Darkens the table, but for what the player has to press.</summary>
public sealed class FtueOverlayUI : Component
{
    [Bound] private TableHint Hint = null!;

    public void ShowDiceMask(ComponentHolder componentHolder, Frame die) => Show(componentHolder, die, [], "FTUE_FIRST_ROLL");

    /// <summary>Lights a pawn and its yard.</summary>
    public void ShowPawnMask(ComponentHolder componentHolder, Frame pawn) =>
        Show(componentHolder, pawn, componentHolder.boardComponent.GetPlayerBaseByIndex(GameController.Instance.MyIndex) is { } yard ? [yard.Frame] : [],
            "FTUE_FIRST_MOVE");

    private void Show(ComponentHolder componentHolder, Frame press, Frame[] lit, string token)
    {
        Hint.Show(press, lit);
        Hint.Say(token);
        Arrange(componentHolder);
    }

    /// <summary>
    /// Runs once on showing and then from FTUEController's frames while the hint is visible.
    /// </summary>
    public void Arrange(ComponentHolder componentHolder)
    {
        // The seat's own hand may have come meanwhile.
        componentHolder.PlayerController.GetPlayerComponent(GameController.Instance.MyIndex)?.HideHand();
        Hint.Arrange(componentHolder);
    }

    public void HidePopup() => Hint.Hide();
}

/// <summary>Points at the die or a pawn. Chat lines that the player could be choosing from are closed.</summary>
public abstract class FtueHintAction : BoardAction
{
    protected Frame Press { get; init; } = null!;
    /// <summary>
    /// Counts from 1 for the statistics, whereas FTUEController counts from 0: the die is 1 here
    /// and 0 there.
    /// </summary>
    protected abstract int Step { get; }

    public override void Start()
    {
        // Without a table the step is not counted, so the controller can offer the same hint
        // again.
        if (!PersistentComponent.Exists()) return;
        ShowMask(PersistentComponent);
        // Marks the hint as visible; otherwise the controller would start it again on a later
        // frame.
        FTUEController.Instance.StepComplete();
        PersistentComponent.GameSocialController.ChatPopup.HideQuickChatPopup();
        TW.StatsController.CountV2("ftue", Step, "ingame");
    }

    protected abstract void ShowMask(ComponentHolder componentHolder);
}

public sealed class ActionShowDiceFTUE : FtueHintAction
{
    protected override int Step => 1;
    public static ActionShowDiceFTUE Create(Frame die) => new() { Press = die };
    protected override void ShowMask(ComponentHolder componentHolder) => componentHolder.GetFtueUI().ShowDiceMask(componentHolder, Press);
}

public sealed class ActionShowPawnFTUE : FtueHintAction
{
    protected override int Step => 2;
    public static ActionShowPawnFTUE Create(Frame pawn) => new() { Press = pawn };
    protected override void ShowMask(ComponentHolder componentHolder) => componentHolder.GetFtueUI().ShowPawnMask(componentHolder, Press);
}

public sealed class ActionHideFTUE : BoardAction
{
    public static ActionHideFTUE Create() => new();

    public override void Start()
    {
        if (PersistentComponent.Exists()) PersistentComponent.GetFtueUI().HidePopup();
    }
}
