/*
 * Lets other code change the lobby without holding a reference to it: Create builds an action, and
 * the base class's Start hands it the lobby and its HUD. Where no lobby exists, the action
 * completes without doing anything and isn't kept for later. ActionOnPlayerLoaded also leads to
 * ActionUpdateLobbyHud, one frame on.
 */
namespace Duzu;

/// <summary>Tells the lobby that the player's record is there, or has changed.</summary>
public sealed class ActionOnPlayerLoaded : LobbyAction
{
    public static ActionOnPlayerLoaded Create() => new();

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud)
    {
        lobby.OnPlayerLoaded();
        // Runs after OnPlayerLoaded and the rearranging below have returned; if the lobby has gone
        // by the next frame, the update does nothing.
        ActionController.Instance.RunActionInNextFrame(ActionUpdateLobbyHud.Create());
        InventoryController.Instance.RearrangeOrders();
    }
}

/// <summary>Shows the player and their balances anew.</summary>
public sealed class ActionUpdateLobbyHud : LobbyAction
{
    public static ActionUpdateLobbyHud Create() => new();

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud)
    {
        hud.UpdateXpLevel();
        hud.UpdatePlayerProfile();
        // With no current user the balances keep what they showed, though level and profile are
        // still updated.
        if (UserController.GetCurrentUser() is { } user) hud.UpdateCurrencyValues(user.Coins, user.Cash, -1);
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
    /// <summary>
    /// Set only in Create, and passed on unchanged when the action starts.
    /// </summary>
    private int timer_;
    public static ActionShowInviteLoadingLayer Create(int timer) => new() { timer_ = timer };
    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud) => lobby.ShowLoadingLayer(timer_);
}
