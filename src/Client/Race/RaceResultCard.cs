/*
 * Adds a result step that tells how a finished game moved the player in the current race. The step
 * waits for newer race data, compares it with the state from before the game and ends early when
 * no points were gained. Otherwise it shows a card on which a balloon for each racer flies from
 * its old place to the new one, or a short message when the card can't be used.
 */
using System.Collections;

namespace Duzu;

/// <summary>Below a result: how far the game has brought the player's balloon, and whom it has passed.</summary>
public sealed class RaceResultCard : Component
{
    private const float Starts = .5f, Flies = 1.6f, BetweenLanes = 26;

    [Bound] private SceneObject Way = null!;
    [Bound] private RaceBalloon Balloon = null!;
    [Bound] private Label Added = null!, Rank = null!;

    /// <param name="before">As the race was when the game began.</param>
    public void Show(PlayerRaceEventData[] racers, int target, RaceCacheModel before)
    {
        var me = Array.Find(racers, RaceEventController.IsMe)!;
        (Added.Text, Rank.Text) = ($"+{me.CurrentPoints - before.playerProgress[me.Pid]}", $"{me.Rank}");
        float PlaceOf(int points) => Way.Frame.Width * points / target;
        // The player's own is drawn above the others.
        foreach (var (i, racer) in racers.OrderByDescending(RaceEventController.IsMe).ThenBy(racer => racer.seat).Index().Reverse())
        {
            var balloon = Views.Copy(Balloon, Way);
            balloon.Index = i;
            balloon.GetComponent<Looks>()!.Set("other", i > 0);
            var frame = balloon.Frame;
            // Starting from the smaller of old and new points keeps a balloon from flying
            // backwards; a racer missing from the old state starts at 0. With 5 racers, i = 1 to 4
            // give lanes at -39, -13, 13 and 39, while the player (i = 0) stays at 0.
            frame.AnchoredPosition = new(PlaceOf(Math.Min(before.playerProgress.GetValueOrDefault(racer.Pid), racer.CurrentPoints)), i > 0 ? (i - .5f * racers.Length) * BetweenLanes : 0);
            frame.MoveAnchoredX(PlaceOf(racer.CurrentPoints), Flies).Delay(Starts).Ease(Ease.InOutCubic).CompleteWhenStopped();
        }
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        RaceEventController.ShowPopup();
    }
}

/// <summary>A balloon from afar.</summary>
public sealed class RaceBalloon : Component
{
    [Bound] private Picture Skin = null!;

    /// <summary>From 0, as the race's lanes.</summary>
    public int Index { set => Skin.Art = RaceProgressMarker.ArtOf(value); }
}

public static partial class ResultSteps
{
    private const float UntilRaceIsTold = 4;

    public static readonly bool Race = Add(game => RaceEventController.Instance.BeforeGame.raceId.Length > 0 && !GameController.Instance.IsOffline() ? ShowRace(game, RaceEventController.Instance.Event) : null);

    private static IEnumerator ShowRace(FinishedGame game, RaceEventInfo told)
    {
        var (controller, until) = (RaceEventController.Instance, Clock.Time + UntilRaceIsTold);
        // Goes on once another Event object replaces the one captured when the step was made, or
        // after 4 seconds with whatever data is there.
        yield return Wait.Until(() => controller.Event != told || Clock.Time > until);
        var (id, racers, target) = controller.Shown;
        var before = controller.BeforeGame;
        // The data must belong to the same race as before the game. With 30 points before and 45
        // now, added is 15; with no gain the step ends.
        if (before.raceId != id || Array.Find(racers, RaceEventController.IsMe) is not { } me || me.CurrentPoints - before.playerProgress.GetValueOrDefault(me.Pid) is not (> 0 and var added)) yield break;
        // Below four places there is no room for it.
        if (game.Result.RewardsMeta.Count <= 2 && game.AddCard("Widgets/RaceResultCard") is { } card) card.GetComponent<RaceResultCard>()!.Show(racers, target, before);
        else yield return game.Bring("Art/race-event", $"+{added}" + (before.RankOf(me.Pid) - me.Rank is > 0 and var places ? $" ↑{places}" : ""));
    }
}
