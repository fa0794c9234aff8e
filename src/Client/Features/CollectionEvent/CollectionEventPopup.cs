using System.Collections;

namespace Duzu;

/// <summary>Where the tokens of the event have led, what the next steps bring, and who has taken how many. What is reached is collected by itself.</summary>
public sealed partial class CollectionEventPopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>Others take tokens, too.</summary>
    private const float BetweenLooks = 20;
    private const float Pause = 1;

    [Bound] private Label EventName = null!, timerUIUI = null!, PlacesTitle = null!;
    [Bound] private Picture Scene = null!;
    [Bound] private CollectionProgressUI progressUI = null!;
    [Bound] private CollectionMultiplierActiveNotification ModifierPill = null!;
    [Bound] private CellList Places = null!;
    [Bound] private SceneObject HowLayer = null!;
    [Bound] private CollectionHow[] How = null!;

    private static CollectionEventController Event => CollectionEventController.Instance;

    public void OnPopupEnable()
    {
        Event.Changed += Refresh;
        Places.Fill = (index, cell) => cell.GetComponent<CollectionPlace>()!.Show(Event.Model.leaderboard.players[index], Event.Model.leaderboard.RewardFor(index + 1));
        TW.StatsController.CountV2("popup", 1, "collection_event", "show", $"{Event.State.completedTier}");
        Refresh();
        Schedule(ShowTime, 0, 1);
        Schedule(() => Log.Watch(Event.Refresh()), BetweenLooks, BetweenLooks);
        StartRoutine(CollectAll());
    }

    public void OnPopupDisable()
    {
        CancelAll();
        StopAllRoutines();
        AssetPreviewFtueView.Hide(Object);
        if (CollectionEventController.NullableInstance is { } collection) collection.Changed -= Refresh;
    }

    private void ShowTime()
    {
        ModifierPill.Refresh();
        if (!Event.IsOpen && !Event.IsCoolingDown) Hide();
        else timerUIUI.UpdateTokenAndRefresh(Event.IsOpen ? "SEASON_TIME_LEFT" : "COLLECTION_RESULTS_IN", new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText(Event.IsOpen ? Event.SecondsLeft : Event.SecondsToResults) });
    }

    private void Refresh()
    {
        if (!IsRunning || Event.Model.tiers.Length == 0) return;
        EventName.UpdateTokenAndRefresh(Event.TextOf("TITLE"));
        Scene.Art = Event.Scene;
        progressUI.Show(Event.Model, Event.State);
        var players = Event.Model.leaderboard.players;
        HowLayer.SetActive(players.Length == 0);
        PlacesTitle.UpdateTokenAndRefresh(players.Length == 0 ? "COLLECTION_HOW" : "COLLECTION_PLACES", new Dictionary<string, string> { ["NUM"] = $"{players.Length}" });
        for (var i = 0; i < How.Length; i++) How[i].Show(i == 0 ? Event.TokenArt : "", $"COLLECTION_HOW_{i + 1}");
        Places.Docked = Array.FindIndex(players, player => player == Event.Me);
        if (Places.Count == players.Length) Places.Refill();
        else Places.Count = players.Length;
    }

    private IEnumerator CollectAll()
    {
        // The steps have their places by then.
        yield return null;
        var isFirstTime = Event.Model.freeReward > 0;
        // Whoever comes for the first time sees where it leads.
        progressUI.ScrollTo(isFirstTime ? Event.Model.tiers.Length : Event.Model.collected, 0);
        yield return Wait.Seconds(Pause);
        if (isFirstTime)
        {
            progressUI.ScrollTo(0, Pause);
            yield return Wait.Seconds(Pause);
            var (gift, taking) = (Event.Model.freeReward, Event.claimFreeReward());
            yield return Wait.Until(() => taking.IsCompleted);
            if (taking is { IsCompletedSuccessfully: true, Result: true }) yield return progressUI.Receive(Scene.Frame.Position, gift);
            yield return Wait.Seconds(Pause);
        }
        while (Event.State.Claimable > 0)
        {
            progressUI.ScrollTo(Event.Model.collected, Pause / 2);
            yield return Wait.Seconds(Pause);
            var tier = progressUI[Event.Model.collected];
            var claim = Event.Claim(tier.GetComponent<Button>()!, tier.Frame);
            yield return Wait.Until(() => claim.IsCompleted);
            if (!claim.IsCompletedSuccessfully || !claim.Result) yield break;
            // What it has brought is seen first.
            yield return Wait.Seconds(Pause);
            yield return Wait.Until(() => PopupController.Instance.IsOnTop(Object));
        }
    }

    private void OnPlayPressed()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "collection_event", "play");
        Hide();
        ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
    }

    private void OnClickInfo()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "collection_event", "info");
        LobbyEntries.ShowCollectionRules();
    }

    private void OnClosePressed()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}

/// <summary>What the event asks of players, in a sentence with a picture.</summary>
public sealed class CollectionHow : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Text = null!;

    /// <param name="art">Empty for that of the view.</param>
    public void Show(string art, string token)
    {
        if (art.Length > 0) Icon.Art = art;
        Text.UpdateTokenAndRefresh(token);
    }
}
