namespace Duzu;

/// <summary>What the game scene offers to steps. Its object is tagged "componentHolder".</summary>
public partial class ComponentHolder : Component
{
    [Bound] public Board boardComponent = null!;
    [Bound] public PawnManager PawnManager = null!;
    [Bound] public PlayerController PlayerController = null!;
    [Bound] public InGameHudComponent InGameHudComponent = null!;
    [Bound] public Timer RushTimer = null!;
    /// <summary>Holds the popups that belong to the table.</summary>
    [Bound] public SceneObject WorldCanvas = null!;
    [Bound] public TileTrailViewManager TileTrailView = null!;
    [Bound] private SceneObject CoinObject = null!;
    [Bound] private SceneObject CashObject = null!;

    /// <summary>Told when the player's own turn has reached another state.</summary>
    public News<PowerupState> TurnChanged { get; } = new();

    /// <summary>The pot: what the players have paid in.</summary>
    public SceneObject GetTrophyContainer() => InGameHudComponent.WinAmtInfo.Object;
    public void SetWinAmtTxt(string text) => InGameHudComponent.WinAmtInfo.SetWinAmtTxt(text);

    /// <summary>Shows on which seats somebody can be invited, after players have come or gone.</summary>
    public void UpdateInviteButtons(bool forceDisable = false) => InGameHudComponent.UpdateInviteButtonsState(PlayerController, forceDisable);

    /// <summary>Makes a new coin, which the caller shows and destroys.</summary>
    public SceneObject GetCoinsObject() => CoinObject.Copy();
    public SceneObject GetCashObject() => CashObject.Copy();

    public void InitGameSceneComponents(GameInputDispatcher inputDispatcher)
    {
        PlayerController.Initialize(inputDispatcher);
        PawnManager.Initialize(boardComponent, inputDispatcher);
    }
}
