using System.Collections;

namespace Duzu;

public enum AgeSignalStatus { StatusVerified, StatusSupervised, StatusApprovalPending, StatusApprovalDenied, StatusUnknown }

/// <summary>
/// Some players need a parent's word before they may play. The server says about whom to ask, the store of the device knows.
/// Whoever it says nothing about plays.
/// </summary>
public sealed class AgeSignalsController : AbstractController<AgeSignalsController>
{
    public const float DefaultDecisionTimeoutSeconds = 3;
    private const int MaxRetryAttempts = 5;
    private const float RetryDelaySeconds = 2, RequestTimeoutSeconds = 8;

    /// <summary>The store's answer, or null for a failure that may pass. A desktop has no such store; for developers DUZU_AGE_SIGNAL=2 plays one.</summary>
    internal static Func<Task<AgeSignalStatus?>>? Store { get; set; } =
        ConstantsDuzu.DEVELOPMENT_MODE == "dev" && Enum.TryParse<AgeSignalStatus>(Environment.GetEnvironmentVariable("DUZU_AGE_SIGNAL"), out var played) ? () => Task.FromResult<AgeSignalStatus?>(played) : null;

    private bool _ageSignalsDecisionReady = true, _ageSignalsPopupShown;
    private Routine? _decisionWait;

    public bool IsAgeSignalPopupEnabled() => PopupController.Instance.IsActive(POPUPS.AGE_SIGNAL_POPUP);

    public void OnUserLoad(bool eligibleForAgeSignal)
    {
        if (!eligibleForAgeSignal || Store == null || !_ageSignalsDecisionReady || IsAgeSignalPopupEnabled()) return;
        _ageSignalsDecisionReady = false;
        StartRoutine(Ask(Store));
    }

    private IEnumerator Ask(Func<Task<AgeSignalStatus?>> store)
    {
        for (var attempt = 0; attempt <= MaxRetryAttempts; attempt++)
        {
            if (attempt > 0) yield return Wait.Seconds(RetryDelaySeconds);
            var (answer, patience) = (store(), Clock.RealTime + RequestTimeoutSeconds);
            yield return Wait.Until(() => answer.IsCompleted || Clock.RealTime > patience);
            if (!answer.IsCompletedSuccessfully || answer.Result is not { } status) continue;
            TW.StatsController.CountV2("userinfo", 1, "age_signals", "success", $"{(int)status}");
            if (status > AgeSignalStatus.StatusSupervised)
            {
                yield return Wait.Until(() => PopupPool.instance != null);
                ShowBlockingPopup(status);
            }
            _ageSignalsDecisionReady = true;
            yield break;
        }
        TW.StatsController.CountV2("userinfo", 1, "age_signals", "api_error");
        _ageSignalsDecisionReady = true;
    }

    private void ShowBlockingPopup(AgeSignalStatus status)
    {
        _ageSignalsPopupShown = true;
        PopupController.Instance.ClearQueuedPopUpsNotShown();
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.AGE_SIGNAL_POPUP) is not { } popup) return;
        popup.GetComponent<AgeSignalsPopup>()!.Init(status);
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>Tells once whether the player is kept out. Who isn't known by then plays; the popup may still come.</summary>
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
    public override void OnSettled(UserGetResponse answer) => AgeSignalsController.Instance.OnUserLoad(answer.user.Node["ageSignalData"]["eligibleForAgeSignal"].Bool);
}
