using Vantor;

namespace Gallery;

/// <summary>Live events that have just begun.</summary>
internal static class SampleEvents
{
    private const int Day = 86400;

    /// <param name="feature">The address of the event's feature.</param>
    /// <param name="config">The event.</param>
    /// <param name="player">What the player has in it.</param>
    /// <param name="waiting">What can be collected.</param>
    /// <param name="part">The part of the event; its key begins with "sample-".</param>
    public static void Begin(string feature, EventConfig config, PlayerSpecificData player, FeatureResultsInfo? waiting = null,
        (string Kind, string Id, FeatureNode Node)? part = null)
    {
        var info = new EventFeatureInfo
        {
            Season = 1, State = player.State, Start = Utils.SecondsNow() - Day, Expiry = Utils.SecondsNow() + 3 * Day,
            PlayerFeatureInfoMap = { [UserController.GetCurrentUser()!.Pid] = player },
        };
        var told = new FeaturePayload { EVI = { ["sample"] = new() { EC = config, PE = Records.ToNode(info) } } };
        if (part is var (kind, id, node)) told.EVI["sample"].embedded = new() { [kind] = new() { [id] = node } };
        if (waiting != null) told.RE[part == null ? "sample_1" : $"{part.Value.Id}_1"] = waiting;
        var message = JSONNode.Object();
        (message["UR"], message["FUR"], message["PY"]) = ("SCA", feature, Records.ToNode(told));
        TWLDeps.InitSession();
        VantorController.Instance.OnRouterMessageReceived(message);
    }

    /// <summary>Fills an event's invitation as the lobby shows it.</summary>
    public static void Invite(SceneObject view, BaseEventController live, Func<GenericEventPromoPopup.InitParams> build)
    {
        var popup = view.GetComponent<GenericEventPromoPopup>()!;
        Fill(view, live.Changed, () =>
        {
            popup.Init(build());
            popup.OnPopupEnable();
        });
    }

    /// <summary>Fills a view now, and again when the event's pictures have come: they take a moment.</summary>
    public static void Fill(SceneObject view, News changed, Action fill)
    {
        fill();
        changed.Add(Again);

        void Again()
        {
            if (view.Exists()) fill();
            else changed.Remove(Again);
        }
    }
}
