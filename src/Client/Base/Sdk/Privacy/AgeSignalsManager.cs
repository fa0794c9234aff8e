using System.Collections;
using System.Globalization;
using System.Text.Json;

namespace Duzu;

public enum AgeSignalStatus { StatusVerified, StatusSupervised, StatusApprovalPending, StatusApprovalDenied, StatusUnknown }

/// <summary>Failures of a store, by the numbers that it reports.</summary>
public enum AgeSignalErrorStatus { ErrorInternal = -100, ErrorAppNotOwned = -9, ErrorClientTransient = -8, ErrorApiNotAvailable = -1 }

public sealed class AgeSignalData
{
    public bool eligibleForAgeSignal;
}

/// <summary>What a store says about the player; null where it says nothing.</summary>
public sealed class AgeSignalsResultData
{
    [Key("ageLower")] public int? AgeLower;
    [Key("ageUpper")] public int? AgeUpper;
    [Key("userStatus")] public int? UserStatus;
}

/// <summary>Asks the device's store about the player, again where that may help, and keeps out those who may not play without a parent's consent.</summary>
internal sealed class AgeSignalsManager(AgeSignalsController host)
{
    private const int MaxRetryAttempts = 5;
    private const float RetryDelaySeconds = 2, RequestTimeoutSeconds = 8;
    private const string Timeout = "timeout";

    /// <summary>
    /// Asks the store: the first callback gets its answer as a JSON text, the second the code of a failure. Null on a desktop, which has no such store; for
    /// developers DUZU_AGE_SIGNAL=2 plays one.
    /// </summary>
    internal static Action<Action<string>, Action<string>>? Request { get; set; } =
        ConstantsDuzu.DEVELOPMENT_MODE == "dev" && Environment.GetEnvironmentVariable("DUZU_AGE_SIGNAL") is { Length: > 0 } played
            ? (success, _) => success($$"""{"userStatus":{{played}}}""")
            : null;

    internal static bool HasStore => Request != null;

    private int _attempt;
    private Routine? _flowRoutine;

    public void OnUserLoad()
    {
        _attempt = 0;
        RunRequest(0);
    }

    private void RunRequest(float delay)
    {
        _flowRoutine?.Stop();
        _flowRoutine = host.StartRoutine(Ask());

        IEnumerator Ask()
        {
            // Some answer at once, and then there has to be a routine to stop.
            yield return Wait.Seconds(delay);
            TWLogger.Log($"AgeSignals attempt {_attempt}/{MaxRetryAttempts} starting");
            try { Request!(OnAgeSignalsSuccess, OnAgeSignalsError); }
            catch (Exception exception)
            {
                TWLogger.LogException(exception);
                ReportFailure("init_failure", exception.Message);
                host.NotifyAgeSignalsFinished(false);
                yield break;
            }
            yield return Wait.Seconds(RequestTimeoutSeconds);
            OnAgeSignalsError(Timeout);
        }
    }

    private void OnAgeSignalsSuccess(string payload)
    {
        _flowRoutine?.Stop();
        try
        {
            var result = Records.Read<AgeSignalsResultData>(JSONNode.Parse(payload));
            static string Known(int? number) => number?.ToString(CultureInfo.InvariantCulture) ?? "null";
            TW.StatsController.CountV2("userinfo", 1, "age_signals", "success", Known(result.UserStatus), Known(result.AgeLower), Known(result.AgeUpper));
            host.NotifyAgeSignalsFinished(HandleResult((AgeSignalStatus?)result.UserStatus));
        }
        catch (JsonException exception)
        {
            TWLogger.LogException(exception);
            TW.StatsController.CountV2("userinfo", 1, "age_signals", "parse_failure", "parse_failure");
            host.NotifyAgeSignalsFinished(false);
        }
    }

    private void OnAgeSignalsError(string errorCode)
    {
        _flowRoutine?.Stop();
        if (_attempt < MaxRetryAttempts && IsRetryable(errorCode))
        {
            ReportFailure("retry", errorCode, $"{++_attempt}");
            RunRequest(RetryDelaySeconds);
            return;
        }
        ReportFailure("api_error", errorCode);
        TW.StatsController.CountV2("userinfo", 1, "age_signals", "api_error", errorCode);
        host.NotifyAgeSignalsFinished(false);
    }

    /// <summary>Whether to ask again after a failure: whoever doesn't own the game won't own it in two seconds.</summary>
    private static bool IsRetryable(string errorCode) => errorCode == Timeout || int.TryParse(errorCode, CultureInfo.InvariantCulture, out var code)
        && (AgeSignalErrorStatus)code is AgeSignalErrorStatus.ErrorInternal
            or >= AgeSignalErrorStatus.ErrorClientTransient and <= AgeSignalErrorStatus.ErrorApiNotAvailable;

    private static void ReportFailure(string reason, string detail, string attempt = "")
    {
        TWLogger.Log($"AgeSignals failure reason:{reason} detail:{detail}");
        TW.StatsController.CountV2("userinfo", 1, "age_signals", "failure", reason, detail, attempt);
    }

    private static bool HandleResult(AgeSignalStatus? status)
    {
        AgeSignalsPopup.InitParams? shown = status switch
        {
            AgeSignalStatus.StatusApprovalPending => new("WAITING_FOR_APPROVAL", "APPROVAL_DESCRIPTION1", "APPROVAL_DESCRIPTION2", CanShowLoader: true),
            AgeSignalStatus.StatusApprovalDenied => new("PERMISSION_NOT_GRANTED", "PERMISSION_DESCRIPTION1", "PERMISSION_DESCRIPTION2"),
            AgeSignalStatus.StatusUnknown => new("PERMISSION_NOT_GRANTED", "PERMISSION_DESCRIPTION3", "PERMISSION_DESCRIPTION4", "PERMISSION_DESCRIPTION5"),
            _ => null,
        };
        if (shown != null) ShowBlockingPopup(shown, (int)status!);
        return shown != null;
    }

    private static void ShowBlockingPopup(AgeSignalsPopup.InitParams shown, int status)
    {
        PopupController.Instance.ClearQueuedPopUpsNotShown();
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.AGE_SIGNAL_POPUP) is not { } popup) return;
        popup.GetComponent<AgeSignalsPopup>()!.Init(shown);
        PopupController.Instance.ShowPopup(popup);
        TW.StatsController.CountV2("popup", 1, "age_signals", shown.SubHeaderText, $"{status}");
        ReportFailure(shown.SubHeaderText, $"{status}");
    }
}
