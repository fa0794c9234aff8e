namespace Duzu;

/// <summary>The race event, as the server has last told it, and what the player has seen of it.</summary>
public sealed class RaceEventController : AbstractController<RaceEventController>
{
    /// <summary>Seconds between two looks at the clock.</summary>
    private const float Beat = 2, LastStretch = .7f;

    private long toldAt_;
    private bool isAsking_;

    public RaceEventInfo Event { get; private set; } = new();
    /// <summary>The race as it was when the last game began.</summary>
    public RaceCacheModel BeforeGame { get; private set; } = new();
    public event Action? Changed;

    private long Since => Utils.MillisecondsNow() - toldAt_;
    private long Left => Math.Max(0, Event.changesIn - Since);
    /// <summary>Of the event; 0 when none runs.</summary>
    public long SecondsLeft => IsOn ? Left / 1000 : 0;
    public long SecondsToNext => IsOn ? 0 : Left / 1000;

    public static bool IsMe(PlayerRaceEventData racer) => racer.Pid == UserController.GetCurrentUser()?.Pid;
    /// <summary>Null between two races.</summary>
    public PlayerRaceEventData? Me => Array.Find(Event.racers, IsMe);

    /// <summary>The present race; one that is over stays as it was then, until the player has seen to it.</summary>
    public (string Id, PlayerRaceEventData[] Racers, int Target) Shown => Event.result is { } result ? (result.raceId, result.racers, result.target) : (Event.raceId, Event.racers, Event.target);
    /// <summary>Which race it is, and of how many: for the text.</summary>
    public Dictionary<string, string> LevelArgs => Event.result is { } result ? new() { ["NUM"] = $"{result.level}", ["LAST"] = $"{result.levels}" } : new() { ["NUM"] = $"{Event.level}", ["LAST"] = $"{Event.levels}" };
    /// <summary>Little is left of that way.</summary>
    public static bool IsLastStretch(int points, int target) => points >= target * LastStretch;

    private bool IsOn => Event.id.Length > 0 && Left > 0;
    /// <summary>The player takes part, and there is still something to win.</summary>
    public bool IsRaceEventActive => Event.result != null || IsOn && Event.state is FeatureUserState.USER_ACTIVE or FeatureUserState.USER_PAUSED;
    public bool IsLocked => IsOn && Event.state == FeatureUserState.USER_NONE;
    public bool HasCompletedAll => IsOn && Event.result == null && Event.state == FeatureUserState.USER_COMPLETED;
    public bool IsAnnounced => Event.id.Length == 0 && Event.result == null && Left > 0 && UserController.GetCurrentUser()?.GamesPLayed >= Event.games;

    protected override void Initialize()
    {
        Schedule(FollowTime, Beat, Beat);
        GameController.Instance.GameStarted += OnGameStarted;
    }

    protected override void OnDestroyed()
    {
        if (GameController.NullableInstance is { } games) games.GameStarted -= OnGameStarted;
        base.OnDestroyed();
    }

    private void OnGameStarted(Game? game) => BeforeGame = RaceCacheModel.Of(Event.raceId, Event.racers);

    public void Take(RaceEventInfo race)
    {
        (Event, toldAt_) = (race, Utils.MillisecondsNow());
        _TWSDK.NotificationHelper.Remind("race_start_notification", "RACE_EVENT", "RACE_NEWS", IsAnnounced ? _TWSDK.NotificationHelper.UntilPolite(SecondsToNext) : 0, "race_event");
        _TWSDK.NotificationHelper.RemindOfLastDay("race_end_notification", "RACE_EVENT", IsRaceEventActive ? SecondsLeft : 0, "race_event");
        Log.Tell(Changed);
    }

    /// <summary>Somebody else in the player's race has come, or has come further.</summary>
    internal void OnUpdate(RaceUpdatePacket news)
    {
        if (news.raceId != Event.raceId) return;
        // What that means for the player only the server knows.
        if (news.racer.CurrentPoints >= Event.target) Log.Watch(Refresh());
        var racers = Event.racers.Where(racer => racer.seat != news.racer.seat).ToList();
        racers.Insert(Math.Min(news.racer.Rank - 1, racers.Count), news.racer);
        for (var i = 0; i < racers.Count; i++) racers[i].Rank = i + 1;
        Event.racers = [.. racers];
        Log.Tell(Changed);
    }

    /// <summary>The event begins or ends, or a computer player comes further.</summary>
    private void FollowTime()
    {
        if (toldAt_ > 0 && !isAsking_ && (Left == 0 || Event.movesIn > 0 && Since >= Event.movesIn) && !NetworkController.Instance.IsUserOffline()) Log.Watch(Refresh());
    }

    public async Task Refresh()
    {
        isAsking_ = true;
        try
        {
            if (await Server.Call<RaceAnswer>("/vantor/minirace/getProgress") is { Success: true } answer) Take(answer.Payload!.race);
        }
        finally { isAsking_ = false; }
    }

    /// <summary>Into the next race.</summary>
    public async Task<bool> StartRace(Button button)
    {
        Utils.ShowSpinner(button.Object);
        var answer = await Server.Call<RaceAnswer>("/vantor/minirace/start", new StartRace { fid = Event.id });
        Utils.HideSpinner(button.Object);
        if (answer.Success) Take(answer.Payload!.race);
        else Claim.Explain(answer.ErrorCode, answer.ErrorMessage);
        return answer.Success;
    }

    /// <summary>The player has seen all of them where they are now.</summary>
    internal static void Remember(string raceId, PlayerRaceEventData[] racers)
    {
        var before = DuzuCache.RaceSeen;
        if (before.raceId == raceId && Array.Find(racers, IsMe) is { } me && before.RankOf(me.Pid) is > 0 and var rank && rank != me.Rank) TW.StatsController.CountV2("events", me.Rank, "race_event", "rank_movement", raceId);
        DuzuCache.RaceSeen = RaceCacheModel.Of(raceId, racers);
    }

    /// <summary>Who was behind the player when they last looked, and is ahead now; the nearest of them. Null for nobody.</summary>
    public PlayerRaceEventData? OvertakenBy => Me is { } me && DuzuCache.RaceSeen is var seen && seen.raceId == Event.raceId
        ? Array.FindLast(Event.racers, racer => racer.Rank < me.Rank && seen.RankOf(racer.Pid) > seen.RankOf(me.Pid)) : null;

    /// <summary>Names what somebody was invited to.</summary>
    internal static string IntroOf(RaceEventInfo race) => $"{race.id}_{race.level}";

    /// <summary>Where the player stands: in a race, before one, or at the end of one.</summary>
    internal static ActionShowPopup PopupAction => ActionShowPopup.Create(Instance.Event is { result: not null } or { state: FeatureUserState.USER_ACTIVE } ? POPUPS.RACE_EVENT : POPUPS.RACE_EVENT_PROMO);

    public static void ShowPopup() => PopupAction.RunAction();
}

public static partial class RouterMessages
{
    public static readonly bool Race = Hear<RaceUpdatePacket>(news => RaceEventController.Instance.OnUpdate(news));
}

public static partial class LoginSteps
{
    public static readonly bool Race = Told<RaceEventInfo>("miniRace", race => RaceEventController.Instance.Take(race));
}
