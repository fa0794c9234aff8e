using Duzu;

namespace Vantor;

public sealed partial class VantorController
{
    private readonly Dictionary<string, Func<string>> eventStates_ = [];

    /// <summary>What events bring may change with the state of this one.</summary>
    /// <param name="feature">Its address.</param>
    /// <param name="state">The event's id and how it stands; empty without one.</param>
    public void WatchEvent(string feature, Func<string> state) => eventStates_[feature] = state;

    /// <summary>Since the states were last saved, also in an earlier run.</summary>
    public bool IsEventStateChangedInSession() => eventStates_.Any(watched => watched.Value() != DuzuCacheReaderWriter.Instance.GetStringFromCache(EventStateKey(watched.Key), ""));

    public void SaveEventState()
    {
        foreach (var (feature, state) in eventStates_) DuzuCacheReaderWriter.Instance.SaveStringToCache(EventStateKey(feature), state());
    }

    private string EventStateKey(string feature) => $"VTR_EVT_ST_{feature}_{Session?.PlayerId}";
}
