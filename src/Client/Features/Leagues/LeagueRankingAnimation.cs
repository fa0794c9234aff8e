using System.Numerics;

namespace Duzu;

/// <summary>Shows how a booster for league points begins: the league's badge comes to the middle, drinks it, and goes back to where it came from.</summary>
public sealed class LeagueRankingAnimation : AbstractAction
{
    private const float Comes = 1, Stays = 3.92f, Goes = .55f, Glows = 1, Small = .35f;

    public static LeagueRankingAnimation Create() => new();

    public override bool IsQueueable() => true;
    public override void ForceStop() { }

    public override void Start()
    {
        foreach (var popup in new[]
            { POPUPS.BOOSTER_PREVIEW_POPUP, POPUPS.BOOSTER_QUICK_ACCESS_POPUP, POPUPS.BOOSTER_CONGRATS_POPUP, POPUPS.INVENTORY_POPUP_V2 })
            PopupController.Instance.HidePopup(popup);
        if (PopupPool.instance?.HUDLayer is not { } layer || Home is not { } home)
        {
            OnComplete();
            return;
        }
        var flight = Views.Create("Widgets/LeagueBoosterFlight", layer).GetComponent<LeagueBoosterFlight>()!;
        flight.Show(home.Object.GetComponent<CanvasGroup>());
        var badge = flight.LeagueContent;
        (badge.Position, badge.Scale) = (home.WorldBounds.Center, new(Small));
        badge.Scale(1, Comes).Ease(Ease.OutBack);
        new Sequence().Append(badge.MoveThrough([Vector2.Zero], Comes, curved: true).Ease(Ease.InOutSine)).Append(flight.Drink).Wait(Stays).Append(flight.Leave)
            .Append(badge.MoveThrough([home.WorldBounds.Center], Goes, curved: true).Ease(Ease.InSine)).Join(badge.Scale(Small, Goes)).Append(() =>
            {
                Utils.PunchScale(home.Object, .15f, Glows);
                home.Object.GetComponent<LeagueLobbyButton>()?.ShowFeedbackGlow(Glows);
                OnComplete();
            })
            // A game that begins meanwhile stops it.
            .OnKill(flight.Object.Destroy);
    }

    /// <summary>The booster's button beside the standing, or the league's in the lobby; null when neither is seen.</summary>
    private static Frame? Home => (PopupController.Instance.GetPopup(POPUPS.LEAGUES_POPUP, onlyIfActive: true)
        ?? PopupController.Instance.GetPopup(POPUPS.LEAGUES_NEW_POPUP, onlyIfActive: true)) is { } popup
        ? popup.GetComponentInChildren<LeagueBoosterButton>()?.Frame
        : ActionController.Instance.GetLobbyComponentHolder()?.Object.GetComponentInChildren<LeagueLobbyButton>()?.Frame;
}

/// <summary>The league's badge on its way to the middle and back, with the text that it shows there.</summary>
public sealed class LeagueBoosterFlight : Component
{
    /// <summary>Seconds that are added to the time left: the answer was a moment on its way.</summary>
    private const int Rounding = 30;

    [Bound] public Frame LeagueContent = null!;
    [Bound] private Picture Icon = null!;
    [Bound] private Animator LeaguesBadgeAnimation = null!;
    [Bound] private Label LeagueMultiplierText = null!, Words = null!;

    private CanvasGroup? badgeLayer_;

    /// <param name="badgeLayer">The place where the badge comes from; it's hidden there meanwhile.</param>
    public void Show(CanvasGroup? badgeLayer = null)
    {
        badgeLayer_ = badgeLayer;
        if (badgeLayer != null) badgeLayer.Opacity = 0;
        var boosters = BoosterController.Instance;
        Icon.Art = LeagueController.BadgeOf(LeagueController.Instance.GetCurrentLeagueDef());
        LeagueMultiplierText.Text = $"×{boosters.GetRewardValue(BoosterType.LeagueBooster)}";
        Words.UpdateTokenAndRefresh("LEAGUE_BOOSTED",
            ("TIME", Utils.FormatOneTime((long)boosters.GetCurrentTimeLeft(BoosterType.LeagueBooster).TotalSeconds + Rounding)));
        LeaguesBadgeAnimation.Object.SetActive(false);
    }

    protected override void OnDestroyed()
    {
        if (badgeLayer_.Exists()) badgeLayer_!.Opacity = 1;
    }

    public void Drink()
    {
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_MILESTONE_REWARD_GRANT, SOUNDPOOL.COMMON);
        LeaguesBadgeAnimation.Object.SetActive(true);
        LeaguesBadgeAnimation.Play("Drink");
    }

    public void Leave() => LeaguesBadgeAnimation.Object.SetActive(false);
}
