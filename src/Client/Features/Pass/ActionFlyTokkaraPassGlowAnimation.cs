/*
 * Sends stars, or gems for a diamond name, flying to the player's name in the lobby, and has
 * ShowName colour it once they have landed.
 */
using System.Numerics;

namespace Duzu;

/// <summary>Lets the player's name take the colour of the pass that they have got.</summary>
public sealed class ActionFlyTokkaraPassGlowAnimation : LobbyAction
{
    private const int Stars = 8;

    public static ActionFlyTokkaraPassGlowAnimation Create() => new();

    public static void ShowName() =>
        ActionController.Instance.GetLobbyComponentHolder()?.GetLobbyHudComponent()?.OnGoldNameFlyCompleted(TokkaraPassController.Instance.NameInGoldEnabled);

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud)
    {
        if (PopupPool.instance?.HUDLayer is not { } layer || hud.NameFrame is not { } name) return;
        // Takes the look off during the flight. The early return has to come before this, as
        // without a flight nothing here would call ShowName to bring it back.
        hud.OnGoldNameFlyCompleted("");
        CoinFlight.Start(layer, TokkaraPassController.Instance.NameInGoldEnabled == "diamond" ? "Art/gem" : "Art/star", Vector2.Zero, name, Stars)
            .OnComplete(ShowName);
    }
}
