/*
 * Plays a guide in which the pictures of up to three event tiles fly together, give way to one
 * icon, and that icon lands on the hub's tile. OnPopupEnable starts the routine ShowFTUE, which
 * pauses until OnProceed sets isTapped and ends by putting EventButton where the tile is; pressing
 * that closes the popup and opens the hub. Meanwhile the real tile is scaled to 0, and
 * OnPopupDisable brings it back. The auto-show class decides when the popup may appear and clears
 * the pending status once it was shown.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>Once: the lobby's events gather in one picture, and that flies to the tile behind which all of them are.</summary>
public sealed class EventHubFtue : PopupBase, IPopupEnable, IPopupDisable
{
    private const float BeforeShade = .9f, BeforeText = .4f, FadeTime = .3f, TextTime = .2f, JumpTime = .15f, FlightTime = .5f, Grown = 1.3f, Landed = .63f;

    [Bound] private CanvasGroup overlayImage = null!;
    [Bound] private Picture movingIcon = null!, MoveEventImage = null!;
    [Bound] private Label allEventText = null!;
    [Bound] private Button proceedButton = null!, EventButton = null!;
    private LobbyCard? EventHubLobbyBtn;
    private Routine? guide_;
    private bool isTapped;

    /// <summary>The lobby's tile that leads to the hub; null when there is room for all events.</summary>
    internal static LobbyCard? Hub => Cards.FirstOrDefault(card => card.Entry == EventHubFeature.Hub);
    private static IEnumerable<LobbyCard> Cards => Stage.Current.Scenes.FindComponents<LobbyCard>();

    public void OnPopupEnable()
    {
        isTapped = false;
        Count("start");
        guide_ = StartRoutine(ShowFTUE());
    }

    /// <summary>
    /// The popup can close while the routine is at any step, so the tile's scale is restored here
    /// and not at the routine's end.
    /// </summary>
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
        foreach (var later in new[] { movingIcon.Object, allEventText.Object, proceedButton.Object, EventButton.Object }) later.SetActive(false);
        overlayImage.Opacity = 0;
        EventHubLobbyBtn = Hub;
        ShowTile(false);
        var (middle, events) = (movingIcon.Frame.Position, Cards.Where(card => card.Entry is { Place: LobbyPlace.Event } entry && entry != EventHubFeature.Hub).Take(3).ToArray());
        // ToArray makes the copies once; a lazy query would copy the pictures anew in both loops
        // below.
        var pictures = events.Select(card =>
        {
            var picture = Views.Copy(MoveEventImage, Object);
            (picture.Art, picture.Frame.Position) = (card.Entry.Face?.Invoke() ?? card.Entry.FeatureSprite, card.Frame.Position);
            return picture;
        }).ToArray();
        yield return Wait.Seconds(BeforeShade);
        yield return overlayImage.Fade(1, FadeTime);
        yield return Wait.Seconds(1);
        // An empty sequence gives the yield below something to wait for when there are no events.
        Tween last = new Sequence();
        // Three pictures stop at -90, 0 and 90 from the middle, after .5, .6 and .7 seconds. The
        // one started last also takes longest, so waiting for it covers the others.
        foreach (var (i, picture) in pictures.Index()) last = picture.Frame.Move(middle + new Vector2(90 * (i - 1), 0), .5f + .1f * i).Ease(Ease.OutCubic);
        yield return last;
        foreach (var picture in pictures) picture.Object.Destroy();
        movingIcon.Object.SetActive(true);
        yield return Wait.Seconds(BeforeText);
        allEventText.Object.SetActive(true);
        allEventText.Frame.Scale = default;
        yield return allEventText.Frame.Scale(1, TextTime).Ease(Ease.OutBack);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_EVENT_HUB_FTUE, SOUNDPOOL.COMMON);
        yield return Wait.Seconds(3);
        // With three events the button comes about 6.5 seconds after the start: .9 + .3 + 1 + .7 +
        // .4 + .2 + 3.
        proceedButton.Object.SetActive(true);
        yield return Wait.Until(() => isTapped);
        proceedButton.Object.SetActive(false);
        yield return allEventText.Frame.Scale(0, TextTime).Ease(Ease.InSine);
        // The wait for the tap has no time limit, and the tile may be gone by then; without it the
        // icon has no target.
        if (!EventHubLobbyBtn.Exists())
        {
            Hide();
            yield break;
        }
        yield return movingIcon.Frame.Scale(Grown, JumpTime).Ease(Ease.OutSine);
        yield return new Sequence().Append(movingIcon.Frame.Move(EventHubLobbyBtn!.Frame.Position, FlightTime).Ease(Ease.InOutSine)).Join(movingIcon.Frame.Scale(Landed, FlightTime).Ease(Ease.InOutSine));
        // The tile itself is still scaled to 0, so this button takes the tap in its place.
        EventButton.Frame.Position = EventHubLobbyBtn.Frame.Position;
        EventButton.Object.SetActive(true);
    }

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

/// <summary>For players with more events than the lobby has room for.</summary>
public sealed class EventHubFTUELobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.EVENT_HUB_FTUE;
    public int GetPriority() => 400;
    public bool CanShow() => EventHubController.CanShowFTUE() && EventHubFtue.Hub != null && LobbyEntries.Shown(LobbyPlace.Event).Count > 1;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        if (!shown) return;
        EventHubController.ChangeFTUEPendingStatus(false);
        EventHubFtue.Count("close");
    }
}
