using System.Collections;

namespace Duzu;

/// <summary>
/// What entries have to say: their card is ringed, or "All events" when the entry waits behind it. One after another, and only while the
/// player looks at the lobby.
/// </summary>
public sealed class EventHubLobbyType : Component
{
    private const float showDelay = .7f, showDuration = .6f, hideDuration = .3f, Stay = 5.45f, Pause = 3.3f;
    private const int MostAVisit = 3, MostKept = 40;

    [Bound] private EventHubLiveSlider liveSlider = null!;
    [Bound] private EventHubTaskSlider taskSlider = null!;

    private static bool IsQuiet =>
        !PopupController.Instance.IsAnyPopupActive() && PopupController.Instance.AutoPopupsInitialized && !LobbyAutoShowScheduler.IsGameAskedFor
            && !LobbyAutoShowScheduler.IsNewcomer;

    protected override void OnStarted() => StartRoutine(TellAll());

    private IEnumerator TellAll()
    {
        for (var told = 0; told < MostAVisit || EventHubController.IsEligibleForEventHubStatic();)
        {
            yield return Wait.Seconds(Pause);
            if (!IsQuiet || Find() is not var (entry, news, card)) continue;
            yield return Wait.Seconds(showDelay);
            if (!IsQuiet || !card.Exists() || NewsPlace.IsTaken || NewsPlace.Find() is not { } spot
                || !EventHubController.IsEligibleForEventHubStatic() && !LobbyTurn.Take())
                continue;
            told++;
            SaveEventLiveShown(news);
            if (news is EventHubTaskTryMeta task) ShowTaskSlider(entry, task, card, spot);
            else ShowLiveSlider(entry, news, card, spot);
            TW.StatsController.CountV2("tooltip", 0, "event_hub", entry.KindName, "slider");
            yield return Wait.Seconds(showDuration + (news.Stays ?? Stay));
            HideSliders();
        }
    }

    internal static void SaveEventLiveShown(LobbyNews news)
    {
        if (news.OnShowAction is { } remember) remember();
        else DuzuCache.LobbyNewsSeen = [.. DuzuCache.LobbyNewsSeen.TakeLast(MostKept), news.Id];
    }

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
        foreach (var slider in new EventHubSlider[] { taskSlider, liveSlider })
            if (slider.Object.ActiveSelf) slider.Hide(hideDuration);
    }
}
