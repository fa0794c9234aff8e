/*
 * Tells the player of unseen news in the lobby, one bubble at a time. A single routine, TellAll,
 * waits, lets Find pick news and the card to point at, remembers it as seen, flies a picture from
 * that card to the room for news, and shows one of the two sliders there. NewsPlace.Speaker is
 * shared with whatever else speaks in the lobby: the flying picture takes it first, then the
 * slider.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>
/// Shows what entries have to say: their card is ringed, or "All events" when the entry waits behind it. One after another, and only while the player looks at
/// the lobby.
/// </summary>
public sealed class EventHubLobbyType : Component
{
    private const float showDelay = .7f, showDuration = .6f, hideDuration = .3f, Stay = 5.45f, Pause = 3.3f;
    private const int MostAVisit = 3, MostKept = 40;
    private const float FlightTime = .4f, BetweenCards = 14, BetweenDots = 52, DotFades = .9f;

    [Bound] private EventHubLiveSlider liveSlider = null!;
    [Bound] private EventHubTaskSlider taskSlider = null!;
    [Bound] private Picture Flier = null!;
    [Bound] private Shape Dot = null!;

    private static bool IsQuiet =>
        Stage.Current.IsInUse && !PopupController.Instance.IsAnyPopupActive() && PopupController.Instance.AutoPopupsInitialized
            && !LobbyAutoShowScheduler.IsGameAskedFor && !LobbyAutoShowScheduler.IsNewcomer;

    /// <summary>Whether an entry's news is being shown.</summary>
    internal static bool IsTelling => NewsPlace.IsTaken && NewsPlace.Speaker!.GetComponentInParent<EventHubLobbyType>() != null;

    protected override void OnStarted() => StartRoutine(TellAll());

    private IEnumerator TellAll()
    {
        // Only news that is really shown raises told, so a try that fails uses up none of the
        // three. With the static hub the loop has no end.
        for (var told = 0; told < MostAVisit || EventHubController.IsEligibleForEventHubStatic();)
        {
            // The wait comes first, so that each continue below pauses too instead of spinning
            // within one frame.
            yield return Wait.Seconds(Pause);
            if (!IsQuiet || Find() is not var (entry, news, card)) continue;
            yield return Wait.Seconds(showDelay);
            // Asked again, since popups, cards and the room may have changed during the delay. The
            // static hub ignores the limit of LobbyTurn, yet what it shows is still counted there.
            if (!IsQuiet || !card.Exists() || NewsPlace.IsTaken || NewsPlace.Find() is not { } spot
                || !EventHubController.IsEligibleForEventHubStatic() && !LobbyTurn.HasRoomFor(LobbyWeight.News, passesBy: true))
                continue;
            LobbyTurn.CountShown(passesBy: true);
            told++;
            SaveEventLiveShown(news);
            yield return Fly(news.Picture.Length > 0 ? news.Picture : entry.FeatureSprite, card.Frame, spot.Room);
            if (news is EventHubTaskTryMeta task) ShowTaskSlider(entry, task, card, spot);
            else ShowLiveSlider(entry, news, card, spot);
            TW.StatsController.CountV2("tooltip", 0, "event_hub", entry.KindName, "slider");
            yield return Wait.Seconds(showDuration + (news.Stays ?? Stay));
            HideSliders();
        }
    }

    /// <summary>Lets a picture come out of its tile, and through the gaps between the cards.</summary>
    private IEnumerator Fly(string picture, Frame card, Box room)
    {
        // The way rises to 14 above the tile, runs right to 14 past the cards' parent, turns to
        // the height of the room, and ends in its middle.
        var (tile, cards) = (card.WorldBounds, card.Parent!.WorldBounds);
        var (above, beside) = (tile.Top + BetweenCards, cards.Right + BetweenCards);
        Vector2[] way = [tile.Center, new(tile.Center.X, above), new(beside, above), new(beside, room.Y), room.Center];
        var length = way.Zip(way.Skip(1), Vector2.Distance).Sum();
        Flier.Art = picture;
        Flier.Object.SetActive(true);
        NewsPlace.Speaker = Flier.Object;
        var dots = 0;
        for (var time = 0f; time < FlightTime; time += Clock.Delta)
        {
            var gone = length * time / FlightTime;
            // Keeps dots 52 apart at any frame rate: once 110 are gone, those at 0, 52 and 104 lie
            // there, even if one slow frame had to drop them all.
            for (; dots * BetweenDots < gone; dots++) DropDot(At(way, dots * BetweenDots));
            Flier.Frame.Position = At(way, gone);
            yield return null;
        }
        Flier.Object.SetActive(false);
    }

    /// <summary>
    /// Takes off each part that is passed: with parts of 30 and 40, a way of 50 leaves 20, the
    /// middle of the second. Past the end it gives the last point; a part without length is
    /// skipped, never divided by.
    /// </summary>
    private static Vector2 At(Vector2[] way, float gone)
    {
        for (var i = 1; i < way.Length; i++)
        {
            var part = Vector2.Distance(way[i - 1], way[i]);
            if (gone < part) return Vector2.Lerp(way[i - 1], way[i], gone / part);
            gone -= part;
        }
        return way[^1];
    }

    private void DropDot(Vector2 place)
    {
        var dot = Views.Copy(Dot, Object);
        dot.Frame.Position = place;
        dot.Fade(0, DotFades).OnComplete(dot.Object.Destroy);
    }

    internal static void SaveEventLiveShown(LobbyNews news)
    {
        if (news.OnShowAction is { } remember)
        {
            remember();
            return;
        }
        // Only news that no entry would tell any more is forgotten, however old the rest is.
        var said = Enum.GetValues<LobbyPlace>().SelectMany(LobbyEntries.Running).Select(entry => LobbyEntries.Ask(entry.News)?.Id).ToHashSet();
        // False sorts before true and equal ones keep their order, so ids that are no longer told
        // stand in front and are dropped first. From 41 ids 40 stay, and the new one makes 41
        // again.
        DuzuCache.LobbyNewsSeen = [.. DuzuCache.LobbyNewsSeen.OrderBy(said.Contains).TakeLast(MostKept), news.Id];
    }

    /// <summary>
    /// Goes by place, then by the order of Running. News with neither a card of its own nor "All
    /// events" to stand for it is passed over and stays unseen.
    /// </summary>
    private (LobbyEntry, LobbyNews, LobbyCard)? Find()
    {
        var cards = Object.GetComponentInParent<LobbyFeatures>()!.Object.GetComponentsInChildren<LobbyCard>();
        foreach (var entry in Enum.GetValues<LobbyPlace>().SelectMany(LobbyEntries.Running))
        {
            if (LobbyEntries.Ask(entry.News) is not { } news || news.IsSeen) continue;
            if ((cards.FirstOrDefault(card => card.Entry == entry) ?? cards.FirstOrDefault(card => card.Entry == EventHubFeature.Hub)) is { } card)
                return (entry, news, card);
        }
        return null;
    }

    private void ShowLiveSlider(LobbyEntry entry, LobbyNews news, LobbyCard card, NewsPlace.Spot spot)
    {
        liveSlider.LiveSliderData(entry, news);
        liveSlider.Show(card, spot, showDuration);
    }

    private void ShowTaskSlider(LobbyEntry entry, EventHubTaskTryMeta task, LobbyCard card, NewsPlace.Spot spot)
    {
        taskSlider.TaskSliderData(entry, task);
        taskSlider.Show(card, spot, showDuration);
    }

    private void HideSliders()
    {
        // A slider stays active until it has shrunk, which takes .3 seconds and so ends within the
        // next pause.
        foreach (var slider in new EventHubSlider[] { taskSlider, liveSlider })
            if (slider.Object.ActiveSelf) slider.Hide(hideDuration);
    }
}
