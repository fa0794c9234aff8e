/*
 * Plays flights on the HUD layer: XP to the player's level, and a booster's picture to the lobby
 * card named "boosters". They are only shown, and change neither XP nor stock. Without the layer
 * or the target, nothing flies.
 */
namespace Duzu;

/// <summary>Lets the XP that a booster adds fly to the player's level.</summary>
public sealed class ActionPlayLobbyBoosterXpAnimation : PopupAction
{
    private const float Delay = .7f, Duration = 1.5f;
    private long Xp;

    public static ActionPlayLobbyBoosterXpAnimation Create(long xp) => new() { Xp = xp };

    public override void Start()
    {
        // Completes first, so that the action ends even when there is nothing to fly to, and
        // doesn't wait for the .7 seconds of delay and 1.5 of flight.
        OnComplete();
        if (PopupPool.instance?.HUDLayer is not { } layer
            || (PersistentLobbyComponent?.GetLobbyHudComponent() as IPurseDisplay)?.GetXPPosition() is not { } target)
            return;
        TW.StatsController.CountV2("debug", 1, "xp_booster", "achievement_milestone");
        var flight = Views.Create("Widgets/BoosterXpFlight", layer).GetComponent<XpFlight>()!;
        flight.Frame.Position = layer.Frame.WorldBounds.Center;
        flight.Object.SetActive(false);
        Tween.Call(Delay, () =>
        {
            flight.Reset();
            SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
            // The target's centre is read only now, after the delay, so the flight heads for where
            // the level is at that moment.
            flight.PlayAnimation(Xp, target.WorldBounds.Center, flight.Object.Destroy, Duration);
        }).Target(flight.Object);
    }
}

/// <summary>Lets boosters fly to where they're kept.</summary>
internal static class BoosterFlights
{
    private const float Size = 150;

    /// <param name="from">Where the booster is seen now.</param>
    public static void Keep(BoosterType type, Frame from)
    {
        if (PopupPool.instance?.HUDLayer is { } layer
            && ActionController.Instance.GetLobbyComponentHolder()?.Object.GetComponentsInChildren<LobbyCard>()
                .FirstOrDefault(card => card.Entry?.Name == "boosters") is { } card)
            CoinFlight.Start(layer, BoosterController.PictureOf(type), from.WorldBounds.Center, card.Frame, 1, Size);
    }
}
