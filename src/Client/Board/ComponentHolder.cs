namespace Duzu;

/// <summary>What the game scene offers to steps. Its object is tagged "componentHolder".</summary>
public partial class ComponentHolder : Component
{
    [Bound] public Board boardComponent = null!;
    [Bound] public PawnManager PawnManager = null!;
    [Bound] public PlayerController PlayerController = null!;
    [Bound] public InGameHudComponent InGameHudComponent = null!;
    [Bound] public Timer RushTimer = null!;
    /// <summary>Popups that belong to the table lie here.</summary>
    [Bound] public SceneObject WorldCanvas = null!;

    public Board GetBoard() => boardComponent;

    public void InitGameSceneComponents(GameInputDispatcher inputDispatcher)
    {
        PlayerController.Initialize(inputDispatcher);
        PawnManager.Initialize(boardComponent, inputDispatcher);
    }
}
