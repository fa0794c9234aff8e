/*
 * Fills a popup with one line for each task of the running season and a bar for the points counted
 * today. All of it is read when the popup is enabled and no updates are followed here, so the
 * numbers are those of the moment of opening. TokkaraPassTaskInfo is the line itself: the popup
 * copies it from a template and hands it the task and the ticket picture.
 */
namespace Duzu;

/// <summary>Explains what earns points, and how many of them count today.</summary>
public sealed class TokkaraPassInfoPopup : SeasonPopup
{
    [Bound] private SceneObject TokkaraPassTaskInfoProxy = null!;
    [Bound] private TokkaraPassTaskInfo TokkaraPassTaskTemplate = null!;
    [Bound] private Label Today = null!;
    [Bound] private ProgressBar DayBar = null!;

    public override void OnPopupEnable()
    {
        base.OnPopupEnable();
        if (Pass.TokkaraPassData is not { } season) return;
        TW.StatsController.CountV2("popup", 1, "tokkara_pass", "show", "info", season.eventId);
        // The template is spared, since the new lines are copied from it; copies from an earlier
        // opening go, or the tasks would be listed twice.
        foreach (var old in TokkaraPassTaskInfoProxy.Children.Where(child => child != TokkaraPassTaskTemplate.Object).ToArray()) old.Destroy();
        foreach (var task in season.tasks.OrderByDescending(task => task.point))
            Views.Copy(TokkaraPassTaskTemplate, TokkaraPassTaskInfoProxy).Init(task, Pass.TicketIcon);
        Today.UpdateTokenAndRefresh("PASS_POINTS_TODAY",
            ("NUM", Utils.GetLocaleNumber(season.dayProgress)), ("MAX", Utils.GetLocaleNumber(season.dayProgressLimit)));
        (DayBar.Max, DayBar.Value) = (season.dayProgressLimit, season.dayProgress);
    }

    public override void OnPopupDisable()
    {
        base.OnPopupDisable();
        // The season or its controller may be gone when the popup closes, so the event id falls
        // back to an empty one.
        TW.StatsController.CountV2("popup", 1, "tokkara_pass", "hide", "info", TokkaraPassController.NullableInstance?.TokkaraPassData?.eventId ?? "");
    }
}

/// <summary>A line about one way to earn points.</summary>
public sealed class TokkaraPassTaskInfo : Component
{
    [Bound] private Picture TaskImage = null!, TicketImage = null!;
    [Bound] private Label taskName = null!, taskPoint = null!;

    /// <param name="task">What is to be done.</param>
    /// <param name="ticketSprite">The picture of the player's ticket.</param>
    public void Init(TokkaraPassTaskData task, string ticketSprite)
    {
        // A task name that isn't listed gets the plain die.
        TaskImage.Art = task.name switch
        {
            "WIN_GAME_TOKEN" => "Art/trophy",
            "REACH_HOME_TOKEN" => "Art/house",
            "KILL_PAWN_TOKEN" => "Art/capture-sword",
            "ROLL_SIX_TOKEN" => "Art/die-6",
            "USE_POWER_TOKEN" => "Art/power",
            _ => "Art/die",
        };
        taskName.UpdateTokenAndRefresh(task.name);
        taskPoint.Text = $"+{task.point}";
        TicketImage.Art = ticketSprite;
    }
}
