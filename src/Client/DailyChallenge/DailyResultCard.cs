using System.Collections;

namespace Duzu;

/// <summary>Below a result: the challenge that the game has brought furthest. It leads to all of them.</summary>
public sealed class DailyResultCard : Component
{
    [Bound] private Picture TaskIcon = null!;
    [Bound] private Label Description = null!, Added = null!, ProgressCount = null!, StarCount = null!;
    [Bound] private ProgressBar Bar = null!;

    internal void Show(ChallengeTask task, int added)
    {
        TaskIcon.Art = PlayedTask.ArtOf(task);
        Description.UpdateTokenAndRefresh(PlayedTask.TokenOf(task), PlayedTask.ArgsOf(task));
        (Bar.Max, Bar.Value, ProgressCount.Text) = (task.quantity, task.progress, $"{task.progress} / {task.quantity}");
        (Added.Text, StarCount.Text) = ($"+{added}", $"{task.stars}");
        GetComponent<Looks>()!.Set("ready", task.IsReady);
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.DAILY_CHALLENGE_POPUP).RunAction();
    }
}

public static partial class ResultSteps
{
    private const float UntilChallengeIsTold = 4;

    public static readonly bool DailyChallenge = Add(game => DailyChallengeController.Instance.HasData && !GameController.Instance.IsOffline() ? ShowChallenge(game, DailyChallengeController.Instance.Data) : null, order: 1);

    private static IEnumerator ShowChallenge(FinishedGame game, DailyChallengeData before)
    {
        // Below four places there is no room for it beside the quest.
        if (game.Result.RewardsMeta.Count > 2) yield break;
        // What a game counts as a whole comes with the receipt.
        var until = Clock.Time + UntilChallengeIsTold;
        yield return Wait.Until(() => DailyChallengeController.Instance.Data != before || Clock.Time > until);
        var added = DailyChallengeController.Instance.AddedByGame.OrderByDescending(added => added.Task.IsReady).ThenByDescending(added => (float)added.Task.progress / added.Task.quantity).FirstOrDefault();
        if (added.Task != null && game.AddCard("Widgets/DailyResultCard") is { } card) card.GetComponent<DailyResultCard>()!.Show(added.Task, added.Added);
    }
}
