namespace Duzu;

/// <summary>In the lobby: what a booster adds to experience flies after it, and boosters fly to where they're kept.</summary>
internal static class BoosterFlights
{
    private const float Delay = .7f, Duration = 1.5f, Size = 150;

    private static SceneObject? Layer => PopupPool.instance?.HUDLayer;
    private static LobbyComponentHolder? Lobby => ActionController.Instance.GetLobbyComponentHolder();

    public static void ShowXp(int amount)
    {
        if (Layer is not { } layer || Lobby?.GetLobbyHudComponent() is not IPurseDisplay { Xp: { } target }) return;
        var flight = Views.Create("Widgets/BoosterXpFlight", layer).GetComponent<XpFlight>()!;
        flight.Frame.Position = layer.Frame.WorldBounds.Center;
        flight.Object.SetActive(false);
        Tween.Call(Delay, () =>
        {
            flight.Reset();
            SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
            flight.PlayAnimation(amount, target.WorldBounds.Center, flight.Object.Destroy, Duration);
        }).Target(flight.Object);
    }

    /// <param name="from">Where it's seen now.</param>
    public static void Keep(BoosterType type, Frame from)
    {
        if (Layer is { } layer && Lobby?.Object.GetComponentsInChildren<LobbyCard>().FirstOrDefault(card => card.Entry?.Name == "boosters") is { } card)
            CoinFlight.Start(layer, BoosterController.PictureOf(type), from.WorldBounds.Center, card.Frame, 1, Size);
    }
}

public static partial class RewardSteps
{
    public static readonly bool Boosters = Granted.Add(rewards =>
    {
        foreach (var (type, data) in (rewards.boosters?.userBoosterData ?? []).SelectMany(kinds => kinds)) BoosterController.Instance.OnBoosterDataOfTypeUpdated(type, data);
        if (rewards.boosterXp > 0) BoosterFlights.ShowXp(rewards.boosterXp);
    });
}

public static partial class RewardPreviewHandler
{
    public static readonly bool XpBoosters = Add(TokkaraPassReward.RewardType.xp_booster, _ => ActionShowBoosterPreviewPopup.Create(BoosterType.XpBooster).RunAction());
    public static readonly bool CoinBoosters = Add(TokkaraPassReward.RewardType.recover_coins_booster, _ => ActionShowBoosterPreviewPopup.Create(BoosterType.RecoverCoinBooster).RunAction());
    public static readonly bool LeagueBoosters = Add(TokkaraPassReward.RewardType.league_point_booster, _ => ActionShowBoosterPreviewPopup.Create(BoosterType.LeagueBooster).RunAction());
    public static readonly bool PowerUpBoosters = Add(TokkaraPassReward.RewardType.power_up_booster, _ => ActionShowBoosterPreviewPopup.Create(BoosterType.PowerUpBooster).RunAction());
}
