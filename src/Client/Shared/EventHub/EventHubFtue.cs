using System.Collections;

namespace Duzu;

/// <summary>Shows once how the lobby's events gather in one picture, which flies to the tile behind which all of them are.</summary>
public sealed class EventHubFtue : PopupBase, IPopupEnable, IPopupDisable
{
    private const float BeforeShade = .9f, FadeTime = .3f, BeforeFlight = 1.3f, BeforeText = .4f, TextTime = .2f, BeforeProceed = 3, JumpTime = .15f,
        FlightTime = .5f, Grown = 1.3f, Landed = .63f;
    private static readonly EventsType[] first_ = [EventsType.Quest, EventsType.Collection, EventsType.MiniEvent];

    [Bound] private CanvasGroup overlayImage = null!;
    [Bound] private SceneObject IconParent = null!, FTUE = null!, ButtonParent = null!;
    /// <summary>Pictures that lie over the lobby's events, and fly from there to their places in the hub's picture.</summary>
    [Bound] private Picture MoveEventImage = null!, MoveCEImage = null!, MoveMiniImage = null!;
    [Bound] private Frame EventImage = null!, CEImage = null!, MiniImage = null!;
    [Bound] private Picture movingIcon = null!;
    [Bound] private Label allEventText = null!;
    [Bound] private Button proceedButton = null!;
    private LobbyCard? EventHubLobbyBtn;
    private Routine? guide_;
    private bool isTapped;

    /// <summary>The lobby's tile that leads to the hub; null when there is room for all events.</summary>
    internal static LobbyCard? Hub => Cards.FirstOrDefault(card => card.Entry == EventHubFeature.Hub);
    private static IEnumerable<LobbyCard> Cards => Stage.Current.Scenes.FindComponents<LobbyCard>();

    protected override void OnCreated() => Follow(Stage.Reshaped, StayOverTile);

    /// <summary>Keeps the picture that has landed on the lobby's tile over it when the window changes its shape.</summary>
    private void StayOverTile()
    {
        if (ButtonParent.ActiveSelf && EventHubLobbyBtn.Exists()) ButtonParent.Frame.Position = movingIcon.Frame.Position = EventHubLobbyBtn.Frame.Position;
    }

    public void OnPopupEnable()
    {
        isTapped = false;
        EventHubLobbyBtn = Hub;
        ShowTile(false);
        guide_ = StartRoutine(ShowFTUE());
        Count("start");
    }

    public void OnPopupDisable()
    {
        guide_?.Stop();
        ShowTile(true);
    }

    internal static void Count(string what) => TW.StatsController.CountV2("popup", 1, "events_hub_ftue", what);

    private void ShowTile(bool isShown)
    {
        if (EventHubLobbyBtn is { } tile && tile.Exists()) tile.Frame.Scale = new(isShown ? 1 : 0);
    }

    private IEnumerator ShowFTUE()
    {
        foreach (var later in new[] { IconParent, FTUE, allEventText.Object, proceedButton.Object, ButtonParent }) later.SetActive(false);
        overlayImage.Opacity = 0;
        // The popup has its places by then.
        yield return null;
        ShowEventsOfLobby();
        yield return Wait.Seconds(BeforeShade);
        overlayImage.Fade(1, FadeTime);
        yield return Wait.Seconds(BeforeFlight);
        yield return Gather();
        IconParent.SetActive(false);
        FTUE.SetActive(true);
        yield return Wait.Seconds(BeforeText);
        allEventText.Object.SetActive(true);
        allEventText.Frame.Scale = default;
        yield return allEventText.Frame.Scale(1, TextTime).Ease(Ease.OutBack);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_EVENT_HUB_FTUE, SOUNDPOOL.COMMON);
        yield return Wait.Seconds(BeforeProceed);
        proceedButton.Object.SetActive(true);
        yield return Wait.Until(() => isTapped);
        proceedButton.Object.SetActive(false);
        yield return allEventText.Frame.Scale(0, TextTime).Ease(Ease.InSine);
        allEventText.Object.SetActive(false);
        if (!EventHubLobbyBtn.Exists())
        {
            Hide();
            yield break;
        }
        ButtonParent.Frame.Position = EventHubLobbyBtn!.Frame.Position;
        yield return movingIcon.Frame.Scale(Grown, JumpTime).Ease(Ease.OutSine);
        yield return new Sequence().Append(movingIcon.Frame.Move(ButtonParent.Frame.Position, FlightTime).Ease(Ease.InOutSine))
            .Join(movingIcon.Frame.Scale(Landed, FlightTime).Ease(Ease.InOutSine));
        ButtonParent.SetActive(true);
    }

    /// <summary>
    /// Lays pictures over the lobby's tiles: of the quest, the collection event and the mini event, or of others where these are missing.
    /// </summary>
    private void ShowEventsOfLobby()
    {
        IconParent.SetActive(true);
        var cards = Cards.Where(card => card.Entry is { Place: LobbyPlace.Event } entry && entry != EventHubFeature.Hub)
            .OrderBy(card => Array.IndexOf(first_, card.Entry.EventType) is >= 0 and var place ? place : first_.Length);
        Views.ShowEach(cards, [MoveEventImage, MoveCEImage, MoveMiniImage], (card, picture) =>
        {
            // Exactly over the tile's own picture: its name stays in sight.
            picture.Art = LobbyEntries.Ask(card.Entry.Face, card.Entry.FeatureSprite)!;
            picture.Frame.Scale = new(1);
            picture.Frame.Scale = new(card.Face.WorldBounds.Height / picture.Frame.WorldBounds.Height);
            picture.Frame.Position = card.Face.WorldBounds.Center;
        });
    }

    private Tween Gather() =>
        new Sequence().Append(Fly(MoveEventImage, EventImage, .5f)).Join(Fly(MoveCEImage, CEImage, .6f)).Join(Fly(MoveMiniImage, MiniImage, .7f));

    private static Tween Fly(Picture picture, Frame place, float seconds) =>
        new Sequence().Append(picture.Frame.Move(place.Position, seconds).Ease(Ease.OutCubic)).Join(picture.Frame.Scale(1, seconds).Ease(Ease.OutCubic));

    private void OnProceed()
    {
        SoundManager.Instance.PlayClickSound();
        Count("tap1");
        isTapped = true;
    }

    private void OnEventPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
        EventHubController.ShowEventHub();
    }
}

/// <summary>Shows the way to players with more events than the lobby has room for.</summary>
public sealed class EventHubFTUELobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.EVENT_HUB_FTUE;
    public int GetPriority() => 400;
    public bool CanShow() => EventHubController.CanShowFTUE() && EventHubFtue.Hub != null && LobbyEntries.Listed.Count > 1;

    public void OnShowComplete(bool shown)
    {
        if (!shown) return;
        EventHubController.ChangeFTUEPendingStatus(false);
        DuzuCache.HasSeenEventHubFtue = true;
        EventHubFtue.Count("close");
    }
}
