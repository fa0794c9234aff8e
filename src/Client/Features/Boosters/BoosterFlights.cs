/*
 * Connects boosters to the reward system and plays the flights that go with them. When a reward is
 * granted, the step in RewardSteps passes the new booster data to BoosterController before it
 * starts the experience flight. Keep sends a booster's picture to its card in the lobby. Both
 * flights are decoration: without the HUD layer or a target they are left out.
 */
namespace Duzu;

/// <summary>What a booster adds to experience flies after it.</summary>
public sealed class ActionPlayLobbyBoosterXpAnimation : PopupAction
{
    private const float Delay = .7f, Duration = 1.5f;
    private long Xp;

    public static ActionPlayLobbyBoosterXpAnimation Create(long xp) => new() { Xp = xp };

    public override void Start()
    {
        // Completes the action before anything flies, so that what waits for it isn't held up and
        // the early return below can't leave it open.
        OnComplete();
        if (PopupPool.instance?.HUDLayer is not { } layer || PersistentLobbyComponent?.GetLobbyHudComponent() is not IPurseDisplay { Xp: { } target }) return;
        TW.StatsController.CountV2("debug", 1, "xp_booster", "achievement_milestone");
        var flight = Views.Create("Widgets/BoosterXpFlight", layer).GetComponent<XpFlight>()!;
        flight.Frame.Position = layer.Frame.WorldBounds.Center;
        flight.Object.SetActive(false);
        Tween.Call(Delay, () =>
        {
            flight.Reset();
            SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
            // The target's place is read at take-off, not at creation, so a shift during the delay
            // is taken into account. Destroy is handed over as a callback for the flight to clean
            // up after itself.
            flight.PlayAnimation(Xp, target.WorldBounds.Center, flight.Object.Destroy, Duration);
        }).Target(flight.Object);
    }
}

/// <summary>Boosters fly to where they're kept.</summary>
internal static class BoosterFlights
{
    private const float Size = 150;

    /// <param name="from">Where it's seen now.</param>
    public static void Keep(BoosterType type, Frame from)
    {
        // The target is the first lobby card whose entry is named "boosters"; if the lobby has
        // none, nothing flies.
        if (PopupPool.instance?.HUDLayer is { } layer && ActionController.Instance.GetLobbyComponentHolder()?.Object.GetComponentsInChildren<LobbyCard>().FirstOrDefault(card => card.Entry?.Name == "boosters") is { } card)
            CoinFlight.Start(layer, BoosterController.PictureOf(type), from.WorldBounds.Center, card.Frame, 1, Size);
    }
}

public static partial class RewardSteps
{
    /// <summary>
    /// The field is there for its initializer, which registers the step when the class's static
    /// fields are set up.
    /// </summary>
    public static readonly bool Boosters = Granted.Add(rewards =>
    {
        if (rewards.boosters is { } boosters) BoosterController.Instance.BoosterApplyReward(boosters.userBoosterData);
        if (rewards.boosterXp > 0) ActionPlayLobbyBoosterXpAnimation.Create(rewards.boosterXp).RunAction();
    });
}

public static partial class RewardPreviewHandler
{
    /// <summary>
    /// These four register in the same way. Each handler ignores the reward it is given, so the
    /// preview depends on the reward's type alone and not on its amount.
    /// </summary>
    public static readonly bool XpBoosters = Add(TokkaraPassReward.RewardType.xp_booster, _ => ActionShowBoosterPreviewPopup.Create(BoosterType.XpBooster).RunAction());
    public static readonly bool CoinBoosters = Add(TokkaraPassReward.RewardType.recover_coins_booster, _ => ActionShowBoosterPreviewPopup.Create(BoosterType.RecoverCoinBooster).RunAction());
    public static readonly bool LeagueBoosters = Add(TokkaraPassReward.RewardType.league_point_booster, _ => ActionShowBoosterPreviewPopup.Create(BoosterType.LeagueBooster).RunAction());
    public static readonly bool PowerUpBoosters = Add(TokkaraPassReward.RewardType.power_up_booster, _ => ActionShowBoosterPreviewPopup.Create(BoosterType.PowerUpBooster).RunAction());
}
