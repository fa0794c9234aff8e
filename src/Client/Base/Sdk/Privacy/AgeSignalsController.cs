using System.Collections;

namespace Duzu;

/// <summary>
/// Finds out whether the player may play, or needs a parent's consent first. The server says about whom to ask, and the device's store knows the answer;
/// without an answer the player may play. Each login has one decision.
/// </summary>
public sealed class AgeSignalsController : AbstractController<AgeSignalsController>
{
    public const float DefaultDecisionTimeoutSeconds = 3;

    private AgeSignalsManager _manager = null!;
    private bool _ageSignalsDecisionReady = true, _ageSignalsPopupShown;
    private Routine? _decisionWait, _popupReadyWait;

    /// <summary>Told once whether the player is kept out.</summary>
    public News<bool> OnAgeSignalsFinished { get; } = new();

    protected override void Initialize() => _manager = new(this);

    public bool IsAgeSignalPopupEnabled() => PopupController.Instance.IsActive(POPUPS.AGE_SIGNAL_POPUP);

    public void OnUserLoad(AgeSignalData? data)
    {
        _popupReadyWait?.Stop();
        (_ageSignalsPopupShown, _ageSignalsDecisionReady) = (false, data is not { eligibleForAgeSignal: true } || !AgeSignalsManager.HasStore
            || IsAgeSignalPopupEnabled());
        if (!_ageSignalsDecisionReady) _popupReadyWait = StartRoutine(WaitForPopups());

        IEnumerator WaitForPopups()
        {
            yield return Wait.Until(SceneController.Instance.IsPopupSceneLoaded);
            _manager.OnUserLoad();
        }
    }

    internal void NotifyAgeSignalsFinished(bool popupShown)
    {
        if (_ageSignalsDecisionReady) return;
        (_ageSignalsDecisionReady, _ageSignalsPopupShown) = (true, popupShown);
        TWLogger.Log($"AgeSignalsController: decision finalized popupShown={popupShown}");
        OnAgeSignalsFinished.Tell(popupShown);
    }

    /// <summary>Calls back once with whether the player is kept out. Without an answer before the timeout they may play; the popup may still come.</summary>
    public void AwaitAgeSignalsDecision(Action<bool> onDecision, float timeoutSeconds = DefaultDecisionTimeoutSeconds)
    {
        _decisionWait?.Stop();
        if (_ageSignalsDecisionReady) onDecision(_ageSignalsPopupShown);
        else _decisionWait = StartRoutine(Decide());

        IEnumerator Decide()
        {
            var patience = Clock.RealTime + timeoutSeconds;
            yield return Wait.Until(() => _ageSignalsDecisionReady || Clock.RealTime > patience);
            onDecision(_ageSignalsPopupShown);
        }
    }
}

public sealed class AgeSignalsFeature : Feature
{
    public override void OnSettled(UserGetResponse answer) =>
        AgeSignalsController.Instance.OnUserLoad(answer.user.Node["ageSignalData"] is { IsObject: true } data ? Records.Read<AgeSignalData>(data) : null);
}
