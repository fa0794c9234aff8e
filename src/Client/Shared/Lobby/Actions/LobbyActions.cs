namespace Duzu;

/// <summary>Tells the lobby that the player's record is there, or has changed.</summary>
public sealed class ActionOnPlayerLoaded : LobbyAction
{
    public static ActionOnPlayerLoaded Create() => new();

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud)
    {
        lobby.OnPlayerLoaded();
        ActionController.Instance.RunActionInNextFrame(ActionUpdateLobbyHud.Create(-1));
        InventoryController.Instance.RearrangeOrders();
    }
}

/// <summary>Shows the player and their balances anew.</summary>
public sealed class ActionUpdateLobbyHud : LobbyAction
{
    private long coins_, cash_;
    private float duration_;

    public static ActionUpdateLobbyHud Create(long coins, long cash, float duration) => new() { coins_ = coins, cash_ = cash, duration_ = duration };
    public static ActionUpdateLobbyHud Create(float duration) =>
        UserController.GetCurrentUser() is { } user ? Create(user.Coins, user.Cash, duration) : Create(0, 0, duration);

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud)
    {
        hud.UpdateXpLevel();
        hud.UpdatePlayerProfile();
        hud.UpdateCurrencyValues(coins_, cash_, duration_);
    }
}

public sealed class ActionHideLobbySpinner : LobbyAction
{
    public static ActionHideLobbySpinner Create() => new();
    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud) => lobby.RemoveOnlineSpinner();
}

public sealed class ActionRearrangeLobbyButton : LobbyAction
{
    public static ActionRearrangeLobbyButton Create() => new();
    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud) => lobby.RearrangeMainButtons();
}

public sealed class ActionMarkLobbyStatus : LobbyAction
{
    public static ActionMarkLobbyStatus Create() => new();
    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud) => lobby.UpdateLobbyEnteredStatus();
}

public sealed class ActionShowInviteLoadingLayer : LobbyAction
{
    private int timer_;
    public static ActionShowInviteLoadingLayer Create(int timer) => new() { timer_ = timer };
    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud) => lobby.ShowLoadingLayer(timer_);
}
