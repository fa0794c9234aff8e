/*
 * Shows a toast for the progress towards one star of a task, its bar running from the earlier
 * progress to the present one. Initialize fills in everything and starts the bar. If the target is
 * reached, ShineStar follows when the bar is full, swaps the blue bar for the green one and lights
 * the star. A press in the lobby closes the toast and opens one's own achievements.
 */
namespace Duzu;

/// <summary>What a notification says of a star that is half way, or reached.</summary>
public sealed class AchievementProgressNotificationInfo : NotifcationUIInfo
{
    public required AchievementTask Task { get; init; }
    /// <summary>How far the task was before.</summary>
    public required int From { get; init; }
    /// <summary>The number of the star, from 0.</summary>
    public required int Star { get; init; }

    internal override int Popup => POPUPS.ACHIEVEMENT_NOTIF_TOASTER;
}

/// <summary>A notification at the top edge with a medal and the progress towards its next star. In the lobby a press opens all achievements.</summary>
public sealed class AchievementProgressNotification : InGameNotifBase
{
    private const float FillTime = 1.2f;

    [Bound] private Picture Medal = null!;
    [Bound] private Picture[] StarObjects = [];
    [Bound] private Label Title = null!, Description = null!, ProgressString = null!;
    [Bound] private ProgressBar BlueProgressBar = null!, GreenProgressBar = null!;

    public override void Initialize(NotifcationUIInfo notification)
    {
        var info = (AchievementProgressNotificationInfo)notification;
        var (task, target) = (info.Task, info.Task.GetTargetValue(info.Star));
        // Capped at the target, so that equality is enough to tell below whether the star is
        // reached.
        var now = Math.Min(task.GetProgress(), target);
        TW.StatsController.CountV2("events", 1, "task_notif_shown", "", "", task.TaskId);
        AchievementController.Instance.OnTold(task);
        Medal.Art = AchievementController.ArtOf(task.TaskId);
        Title.UpdateTokenAndRefresh(task.GetTitle());
        Description.UpdateTextAndRefresh(task.GetDescription(info.Star));
        ProgressString.Text = $"{Utils.GetShortNumber(now)}/{Utils.GetShortNumber(target)}";
        // The star in question stays empty here even when reached, as ShineStar lights it later.
        // With Star 1, only the first picture is lit.
        for (var i = 0; i < StarObjects.Length; i++) StarObjects[i].Art = i < info.Star ? "Art/star" : "Art/star-empty";
        (BlueProgressBar.Max, BlueProgressBar.Value) = (Math.Max(1, target), Math.Min(info.From, now));
        // Starts at the lower of From and now, so the bar can't run backwards.
        Tween.To(() => BlueProgressBar.Value, value => BlueProgressBar.Value = value, now, FillTime).Target(BlueProgressBar);
        ShowBar(isReached: false);
        // Waits exactly as long as the bar takes to fill.
        if (now == target) Schedule(ShineStar, FillTime);

        void ShineStar()
        {
            ShowBar(isReached: true);
            StarObjects[info.Star].Art = "Art/star";
            Utils.PunchScale(StarObjects[info.Star].Object, .5f, .3f);
            SoundManager.Instance.PlaySound(SOUNDS.ACHIEVEMENT_BADGE_1, SOUNDPOOL.ACHIEVEMENTS);
        }
    }

    private void ShowBar(bool isReached)
    {
        BlueProgressBar.Object.SetActive(!isReached);
        GreenProgressBar.Object.SetActive(isReached);
    }

    private void OnPressed()
    {
        if (!SceneController.Instance.IsInLobby()) return;
        SoundManager.Instance.PlayClickSound();
        HideSelf();
        AchievementProfile.Open(null, true);
    }
}
