using System.Collections;
using System.Globalization;

namespace Duzu;

/// <summary>What the bet has made of a game's points for events is seen below its result.</summary>
public sealed class EventMultipliersFeature : Feature
{
    private static EventsMultiplierController Multipliers => EventsMultiplierController.Instance;

    public override IEnumerable<object> Rows =>
    [
        new AtTable<BootCollectPacket>(_ => Multipliers.OnGameStart()), new AtTable<TurnAckPacket>(turn => Multipliers.ApplyEventMultiplierProgress(turn.Win)),
        new AtTable<GameEndPacket>(end => Multipliers.ApplyEventMultiplierProgress(end.WinMeta)),
        new AtTable<WinMetaExtraDataPacket>(won => Multipliers.UpdateMultipliersExtraData(won)),
    ];

    public override int ResultOrder => 2;

    public override IEnumerator? Show(FinishedGame game) =>
        GameController.Instance.IsOffline() || !Multipliers.isConfigLoadedAndFeatureActive ? null : ShowEventMultipliersPostResult(game);

    private static IEnumerator ShowEventMultipliersPostResult(FinishedGame game)
    {
        yield return Wait.RealSeconds(EventMultiplierResults.Delay);
        if (Multipliers.Results is not { Count: > 0 } events
            || game.AddCard("Widgets/EventMultiplierResults")?.GetComponent<EventMultiplierResults>() is not { } card)
            yield break;
        card.ShowEventsMultiplier(events);
        yield return card.PlaySpawnsThenCounts();
    }
}

/// <summary>One badge for each event: its points before, the bet's stamp, and its points after.</summary>
public sealed class EventMultiplierResults : Component
{
    internal const float Delay = 1.5f;
    private const float spawnDur = .3f, SpawnGap = .25f, StartScale = 2;

    [Bound] private EventMultiplierResult Badge = null!;

    /// <summary>The order of statistics, which isn't that of the badges.</summary>
    private static readonly string[] counted_ = ["RP", "CE", "ME", "GP", "PM", "SE"];
    private readonly List<EventMultiplierResult> badges_ = [];

    public void ShowEventsMultiplier(IReadOnlyList<(string Event, EventsMultiplierMeta Points)> events)
    {
        var counted = events.Select(one =>
            (Code: EventsMultiplierObject.CodeOf(one.Event) is "PE" ? "PM" : EventsMultiplierObject.CodeOf(one.Event), one.Points))
            .OrderBy(one => Array.IndexOf(counted_, one.Code)).ToArray();
        TW.StatsController.CountV2("tooltip", 1, "event_multiplier", "result_screen",
            string.Join('_', counted.Select(one => one.Code)),
            string.Join('_', counted.Select(one => one.Points.multiplierVal.ToString("0.##", CultureInfo.InvariantCulture))),
            GameController.Instance.Game?.InstanceId ?? "");
        foreach (var (name, points) in events)
        {
            var badge = Views.Copy(Badge, Object);
            badges_.Add(badge);
            badge.PrepareForResult(name, points);
            badge.Object.SetActive(false);
        }
    }

    /// <summary>First all stand there, then one after the other tells what has become of it.</summary>
    public IEnumerator PlaySpawnsThenCounts()
    {
        foreach (var badge in badges_)
        {
            badge.Object.SetActive(true);
            badge.Frame.Scale = new(StartScale);
            yield return badge.Frame.Scale(1, spawnDur).Ease(Ease.OutBack).RealTime().CompleteWhenStopped();
            yield return Wait.RealSeconds(SpawnGap);
        }
        foreach (var badge in badges_) yield return badge.AnimateResultScreenTexts();
    }
}

public sealed class EventMultiplierResult : Component
{
    private const float StampFrom = 4, StampTime = .12f, SettleTime = .08f, countDur = .45f;

    [Bound] private Picture Icon = null!;
    [Bound] private Label multiplierTextBottom = null!, multipierTextTop = null!;
    [Bound] private Frame Stamp = null!;
    private long initailMuliplierVal, finalValRef;
    private string activeEvent = "";
    private bool isEventTextShouldBeColred;
    private float multiplierVal;

    public void PrepareForResult(string name, EventsMultiplierMeta points)
    {
        (activeEvent, isEventTextShouldBeColred, multiplierVal) = (name, points.doubleup, points.multiplierVal);
        (initailMuliplierVal, finalValRef) = ((long)points.initialValue, (long)MathF.Round(points.finalValue));
        Icon.Art = EventsMultiplierObject.ArtOf(name);
        multiplierTextBottom.Text = Utils.GetLocaleNumber(initailMuliplierVal);
        multipierTextTop.Text = (points.Bet.Type == "add" ? "+" : "x") + Utils.GetDecimals(multiplierVal, 1);
        GetComponent<Looks>()!.Set("boosted", isEventTextShouldBeColred);
        Stamp.Scale = default;
    }

    private void ShowToolTip()
    {
        SoundManager.Instance.PlayClickSound();
        var (token, args) = EventsMultiplierObject.Explain(activeEvent, isEventTextShouldBeColred, multiplierVal);
        Tooltip.Show(Object, token, args);
    }

    public IEnumerator AnimateResultScreenTexts()
    {
        Stamp.Scale = new(StampFrom);
        yield return Stamp.Scale(.85f, StampTime).Ease(Ease.InQuad).RealTime().CompleteWhenStopped();
        yield return Stamp.Scale(1, SettleTime).Ease(Ease.OutQuad).RealTime().CompleteWhenStopped();
        SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON);
        yield return multiplierTextBottom.Frame.Scale(2, .15f).Ease(Ease.OutQuad).RealTime().CompleteWhenStopped();
        yield return multiplierTextBottom.Frame.Scale(1, .1f).Ease(Ease.InQuad).RealTime().CompleteWhenStopped();
        yield return Tween.Number(initailMuliplierVal, finalValRef, countDur, count => multiplierTextBottom.Text = Utils.GetLocaleNumber(count))
            .Target(this).CompleteWhenStopped();
    }
}
