using System.Collections;

namespace Duzu;

/// <summary>Shows before a game one badge for each event that gets more points from the bet.</summary>
public sealed class EventsMultiplierSpawner : Component
{
    private const float BoosterAfter = 1;
    /// <summary>How many badges are as wide as a bet's card.</summary>
    private const float Room = 4.5f;

    [Bound] public EventsMultiplierObject[] eventsMultiplerObj = null!;
    [Bound] private EventMultiplierToolTip tooltipRef = null!;
    [Bound] private Frame Badges = null!;
    private Routine? booster_;

    protected override void OnCreated()
    {
        foreach (var badge in eventsMultiplerObj) badge.Tapped += tooltipRef.ShowToolTip;
    }

    /// <summary>Shows the events, the most important first.</summary>
    public void Show(IEnumerable<(string Event, float Multiplier, bool IsBoosted)> events)
    {
        tooltipRef.Object.SetActive(false);
        var shown = events.OrderBy(one => EventsMultiplierController.Instance.GetPriority(one.Event)).ThenBy(one => one.Event, StringComparer.Ordinal).ToList();
        Object.SetActive(shown.Count > 0);
        Badges.Scale = new(Math.Min(1, Room / Math.Max(1, shown.Count)));
        Views.ShowEach(shown, eventsMultiplerObj, (one, badge) =>
        {
            badge.InitialiseObj(one.Event, one.IsBoosted, one.Multiplier);
            badge.SpawnObject();
        });
        booster_?.Stop();
        booster_ = Object.IsActive ? StartRoutine(ShowBoosterAnimation()) : null;
    }

    private IEnumerator ShowBoosterAnimation()
    {
        yield return Wait.RealSeconds(BoosterAfter);
        foreach (var badge in eventsMultiplerObj)
            if (badge.Object.IsActive) badge.StartRoutine(badge.AnimateSpawnQuick());
    }
}

/// <summary>A badge with an event, and the factor of its points.</summary>
public sealed class EventsMultiplierObject : Component
{
    private const string Boosted = "boosted";
    private const float SpawnTime = .4f, spawnStartScaleMultiplier = 1.5f;

    /// <param name="Place">The place of the event's points among all gains that a game's result shows.</param>
    private sealed record Face(string Art, string NameToken, string Code, int Place);

    private static readonly Dictionary<string, Face> faces_ = new()
    {
        [EventMultiplierEvents.STREAK] = new("Art/torch", "STREAK_EVENT_TOKEN", "SE", 50),
        [EventMultiplierEvents.MINIEVENT] = new("Art/mini-games", "MINI_EVENT_NAME", "ME", 12),
        [EventMultiplierEvents.PUZZLE] = new("Art/puzzle-token", "PUZZLE_MANIA_TOKEN_V2", "PE", 13),
        [EventMultiplierEvents.COLLECTIONEVENT] = new("Art/collection-moonflower", "COLLECTION_EVENT_NAME", "CE", 10),
        [EventMultiplierEvents.GOLDPASS] = new("Art/season-pass", "GOLDPASS_TOKEN", "GP", 40),
        [EventMultiplierEvents.RANKINGPOINTS] = new("Art/trophy", "RANKING_POINTS_TOKEN", "RP", 30),
    };
    [Bound] private Picture Icon = null!;
    [Bound] private Label multiplierTextNormal = null!;
    private string activeEvent = "";
    private bool isEventTextShouldBeColred;
    private float multiplierValForBetSelectScreen;

    public event Action<Frame, string, Dictionary<string, string>>? Tapped;

    public static string ArtOf(string eventName) => EventsMultiplierController.Instance.ArtOf(eventName) is { Length: > 0 } own ? own : faces_[eventName].Art;

    /// <summary>What the event's points are called, and where they stand among all that a game has brought.</summary>
    public static (string Token, int Place) WordOf(string eventName) => (faces_[eventName].NameToken, faces_[eventName].Place);

    /// <summary>The event's name in statistics.</summary>
    public static string CodeOf(string eventName) => faces_[eventName].Code;

    public void InitialiseObj(string eventName, bool isBoosted, float multiplier)
    {
        (activeEvent, isEventTextShouldBeColred, multiplierValForBetSelectScreen) = (eventName, isBoosted, multiplier);
        Icon.Art = ArtOf(eventName);
        multiplierTextNormal.Object.SetActive(multiplier != 1);
        multiplierTextNormal.Text = "x" + Utils.GetDecimals(multiplier, 1);
        GetComponent<Looks>()?.Set(Boosted, isBoosted);
    }

    public void SpawnObject()
    {
        Tweens.Kill(Frame);
        Frame.Scale = new(spawnStartScaleMultiplier);
        Frame.Scale(1, SpawnTime).Ease(Ease.OutBack);
    }

    /// <summary>Lets the badge of a boosted event grow for a moment, once for each event.</summary>
    public IEnumerator AnimateSpawnQuick()
    {
        if (!isEventTextShouldBeColred || !EventsMultiplierController.Instance.eventDoubleAnimationRegisty.Add(activeEvent)) yield break;
        yield return Frame.Scale(1.5f, .65f).Ease(Ease.OutCubic).RealTime().CompleteWhenStopped();
        yield return Wait.RealSeconds(.25f);
        yield return Frame.Scale(1, .08f).Ease(Ease.OutExpo).RealTime().CompleteWhenStopped();
    }

    private void ShowToolTip()
    {
        var (token, args) = Explain(activeEvent, isEventTextShouldBeColred, multiplierValForBetSelectScreen);
        Tapped?.Invoke(Frame, token, args);
    }

    /// <summary>What a badge says when it's pressed: a text, and what stands in it.</summary>
    internal static (string Token, Dictionary<string, string> Args) Explain(string eventName, bool isBoosted, float multiplier)
    {
        TW.StatsController.CountV2("button", 1, "event_multiplier", "multiplier_interaction", CodeOf(eventName), $"{multiplier}");
        var name = LanguageManager.Instance.GetText(faces_[eventName].NameToken);
        return (isBoosted ? "EVENT_MULTIPLIER_BOOSTER_TOKEN" : multiplier == 1 ? "EVENT_COUNTS_WINS" : "EVENT_NAME_MULTIPLIER", new()
        {
            ["EVENTNAME"] = name, ["EVENT_NAME"] = name, ["BOOSTED"] = LanguageManager.Instance.GetText("BOOSTED_TOKEN"),
        });
    }
}

/// <summary>Says in words what a badge means; goes by itself.</summary>
public sealed class EventMultiplierToolTip : Component
{
    private const float Stays = 1;

    [Bound] private Label toolTipText = null!;
    private Frame badge_ = null!;

    protected override void OnEnabled() => Follow(Stage.Reshaped, Stand);

    /// <param name="spawnerPos">What was pressed: it stands below that, as far as there is room.</param>
    /// <param name="token">The text.</param>
    /// <param name="args">What stands in it.</param>
    public void ShowToolTip(Frame spawnerPos, string token, Dictionary<string, string> args)
    {
        SoundManager.Instance.PlayClickSound();
        badge_ = spawnerPos;
        toolTipText.UpdateTokenAndRefresh(token, args);
        Object.SetActive(true);
        Stand();
        CancelAll();
        Schedule(() => Object.SetActive(false), Stays);
    }

    private void Stand()
    {
        Object.LayoutRebuild();
        var (room, half) = (Frame.Parent!.WorldBounds, Frame.WorldBounds.Width / 2);
        Frame.Position = Frame.Position with { X = Math.Clamp(badge_.WorldBounds.Center.X, room.X + half, Math.Max(room.X + half, room.Right - half)) };
    }
}
