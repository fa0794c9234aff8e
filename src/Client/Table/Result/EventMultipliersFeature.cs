/*
 * Passes the packets of a game on to EventsMultiplierController, which keeps the points, and after
 * the game turns its Results into cells of the result screen. Show starts a coroutine that waits,
 * reads Results, counts them for statistics and then adds a cell for each event. Pressing a cell
 * opens a tooltip that explains the factor.
 */
using System.Collections;
using System.Globalization;

namespace Duzu;

/// <summary>Puts a stamp with the bet's factor beside the points that a game has brought for events.</summary>
public sealed class EventMultipliersFeature : Feature
{
    private const float Delay = 1.2f;

    private static readonly string[] counted_ = ["RP", "CE", "ME", "GP", "PM", "SE"];

    private static EventsMultiplierController Multipliers => EventsMultiplierController.Instance;

    public override IEnumerable<object> Rows =>
    [
        new AtTable<BootCollectPacket>(_ => Multipliers.OnGameStart()), new AtTable<TurnAckPacket>(turn => Multipliers.ApplyEventMultiplierProgress(turn.Win)),
        new AtTable<GameEndPacket>(end => Multipliers.ApplyEventMultiplierProgress(end.WinMeta)),
        new AtTable<WinMetaExtraDataPacket>(won => Multipliers.UpdateMultipliersExtraData(won)),
    ];

    /// <summary>
    /// Null, when offline or while the feature isn't active, means that nothing is waited for or
    /// shown.
    /// </summary>
    public override IEnumerator? Show(FinishedGame game) =>
        GameController.Instance.IsOffline() || !Multipliers.isConfigLoadedAndFeatureActive ? null : ShowEventMultipliersPostResult(game);

    private static IEnumerator ShowEventMultipliersPostResult(FinishedGame game)
    {
        // Live events tell of theirs a little later.
        yield return Wait.RealSeconds(Delay);
        // Results is read after the wait, so that what arrives during it still counts; with null
        // or an empty list nothing is counted or shown.
        if (Multipliers.Results is not { Count: > 0 } events) yield break;
        Count(events);
        foreach (var (name, points) in events)
        {
            var factor = (points.Bet.Type == "add" ? "+" : "x") + Utils.GetDecimals(points.multiplierVal, 1);
            var (token, place) = EventsMultiplierObject.WordOf(name);
            // MathF.Round takes halves to the even number: 12.5 points become 12, and 13.5 become
            // 14.
            var all = "+" + Utils.GetLocaleNumber((long)MathF.Round(points.finalValue));
            game.Multiply(new(place, EventsMultiplierObject.ArtOf(name), all, token)
            {
                Event = name, Stamps = [(factor, points.doubleup)], Pressed = cell => Explain(cell, name, points),
            });
        }
    }

    /// <summary>Counts the points, in the order of statistics, which isn't that of the stall.</summary>
    private static void Count(List<(string Event, EventsMultiplierMeta Points)> events)
    {
        // PE is counted as PM. A code that isn't in counted_ gets the index -1 and so comes before
        // RP.
        var counted = events.Select(one =>
            (Code: EventsMultiplierObject.CodeOf(one.Event) is "PE" ? "PM" : EventsMultiplierObject.CodeOf(one.Event), one.Points))
            .OrderBy(one => Array.IndexOf(counted_, one.Code)).ToArray();
        // Both lists keep the same order, so that each factor can be matched to its code: RP with
        // 2 and PE with 1.5 give "RP_PM" and "2_1.5". The invariant culture keeps the decimal
        // point the same in every language.
        TW.StatsController.CountV2("tooltip", 1, "event_multiplier", "result_screen",
            string.Join('_', counted.Select(one => one.Code)),
            string.Join('_', counted.Select(one => one.Points.multiplierVal.ToString("0.##", CultureInfo.InvariantCulture))),
            GameController.Instance.Game?.InstanceId ?? "");
    }

    private static void Explain(ResultCell cell, string name, EventsMultiplierMeta points)
    {
        SoundManager.Instance.PlayClickSound();
        var (token, args) = EventsMultiplierObject.Explain(name, points.doubleup, points.multiplierVal);
        Tooltip.Show(cell.Object, token, args);
    }
}
