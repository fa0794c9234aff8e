namespace Duzu;

/// <summary>What the lobby offers to steps. Its object is tagged "lobbyComponentHolder".</summary>
public partial class LobbyComponentHolder : Component
{
    [Bound] private SceneObject CoinObject = null!;
    [Bound] private SceneObject CashObject = null!;
    [Bound] private SceneObject XPObject = null!;
    [Bound] private SceneObject LobbyMainCanvasTrans = null!;
    [Bound] private LobbyHudComponent LobbyHudComponent = null!;

    public Frame LobbyMainCanvasTransform => LobbyMainCanvasTrans.Frame;
    public LobbyHudComponent GetLobbyHudComponent() => LobbyHudComponent;
    public LobbyComponent GetLobbyComponent() => GetComponent<LobbyComponent>()!;

    /// <summary>A new coin that can fly to the purse; the caller's to destroy.</summary>
    public SceneObject GetCoinsObject(SceneObject? parent = null) => Copy(CoinObject, parent);
    public SceneObject GetCashObject(SceneObject? parent = null) => Copy(CashObject, parent);
    public SceneObject GetXPObject(SceneObject? parent = null) => Copy(XPObject, parent);

    private static SceneObject Copy(SceneObject template, SceneObject? parent)
    {
        var copy = template.Copy(parent);
        copy.SetActive(true);
        return copy;
    }
}
