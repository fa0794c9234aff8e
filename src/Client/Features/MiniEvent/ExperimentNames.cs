/*
 * Names the experiments that MiniEventController checks: a variant above 0 offers the event, one
 * above 1 allows its key pack.
 */
namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_MINI_EVENTS = "duzu_mini_events";
    public const string DUZU_MINI_EVENT_IAP = "duzu_mini_event_iap";
}
