namespace Duzu;

public enum ConsentGrantStatus { None, Accepted, Declined }
public enum ConsentStatusCode { UNKNOWN, NOT_REQUIRED, REQUIRED, OBTAINED }

/// <param name="status">What the player has said.</param>
/// <param name="code">Whether they have to be asked.</param>
/// <param name="privacyOptionRequired">Whether they can change their mind later.</param>
public delegate void ConsentCallback(ConsentGrantStatus status, ConsentStatusCode code, bool privacyOptionRequired);

/// <summary>Who asks the players, and keeps their answers.</summary>
public interface IConsentManagementHandler
{
    void fetchConsentStatus(ConsentCallback onComplete);
    void showConsentForm(ConsentCallback onComplete);
    void showPrivacyConsentForm(ConsentCallback onComplete);
}

/// <summary>
/// Knows whether the game may learn from how the player plays: the lobby asks, and the settings let them change the answer. Statistics are counted until
/// they say no; what tells how they like the game is only noted once they have said yes.
/// </summary>
public sealed class ConsentManagementController : AbstractController<ConsentManagementController>
{
    protected override bool BelongsToDevice => true;

    private readonly IConsentManagementHandler _consentManagementHandler = new ConsentFormHandler();
    private bool _consentFetchedOnceAtleast;

    /// <summary>Whether the player has said no: then nothing leaves the game that isn't needed to play, nor what was counted before.</summary>
    public static bool HasDeclined => DuzuCache.CmpConsentAcceptStatusCode == ConsentGrantStatus.Declined;

    public NewsOf<ConsentCallback> OnConsentStatusUpdated { get; } = new();

    public ConsentGrantStatus CurrentConsentGrantStatus { get; private set; }
    public ConsentStatusCode ConsentStatusCode { get; private set; }
    public bool PrivacyOptionRequired { get; private set; }
    public bool ConsentFetched => CurrentConsentGrantStatus != ConsentGrantStatus.None;
    public bool ShouldRequestConsent => ConsentStatusCode == ConsentStatusCode.REQUIRED;

    public void FetchConsent(Action? onConsentFetched = null) => _consentManagementHandler.fetchConsentStatus((status, code, isRequired) =>
    {
        _consentFetchedOnceAtleast = true;
        UpdateCurrentConsents(status, code, isRequired);
        onConsentFetched?.Invoke();
    });

    /// <summary>Shows the question, once it's known whether the player has to be asked.</summary>
    public void ShowConsentForm(Action<ConsentGrantStatus> onConsentFormDismissed)
    {
        if (_consentFetchedOnceAtleast) _consentManagementHandler.showConsentForm(TakeAnswer(onConsentFormDismissed));
    }

    public void ShowPrivacyForm(Action<ConsentGrantStatus> onPrivacyConsentFormDismissed)
    {
        if (_consentFetchedOnceAtleast && PrivacyOptionRequired) _consentManagementHandler.showPrivacyConsentForm(TakeAnswer(onPrivacyConsentFormDismissed));
    }

    private ConsentCallback TakeAnswer(Action<ConsentGrantStatus> dismissed) => (status, code, isRequired) =>
    {
        UpdateCurrentConsents(status, code, isRequired);
        dismissed(status);
    };

    private void UpdateCurrentConsents(ConsentGrantStatus status, ConsentStatusCode code, bool privacyOptionRequired)
    {
        (CurrentConsentGrantStatus, ConsentStatusCode, PrivacyOptionRequired) = (status, code, privacyOptionRequired);
        OnConsentStatusUpdated.Tell(heard => heard(status, code, privacyOptionRequired));
    }
}

/// <summary>The game's own consent form. The player's answer stays on this device.</summary>
public sealed class ConsentFormHandler : IConsentManagementHandler
{
    public void fetchConsentStatus(ConsentCallback onComplete)
    {
        var status = DuzuCache.CmpConsentAcceptStatusCode;
        onComplete(status, status == ConsentGrantStatus.None ? ConsentStatusCode.REQUIRED : ConsentStatusCode.OBTAINED, true);
    }

    public void showConsentForm(ConsentCallback onComplete)
    {
        if (Create(onComplete) is { } form) PopupController.Instance.QueueForShow(form, null, true);
    }

    public void showPrivacyConsentForm(ConsentCallback onComplete) => PopupController.Instance.ShowPopup(Create(onComplete));

    private SceneObject? Create(ConsentCallback onComplete)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.CONSENT_POPUP) is not { } form) return null;
        form.GetComponent<ConsentPopup>()!.Dismissed = () => fetchConsentStatus(onComplete);
        return form;
    }
}

public static partial class DuzuCache
{
    public static ConsentGrantStatus CmpConsentAcceptStatusCode { get => cmpConsentStatus_.Value; set => cmpConsentStatus_.Value = value; }
    private static readonly CacheValue<ConsentGrantStatus> cmpConsentStatus_ = Choice<ConsentGrantStatus>("tw:cmpConsentStatusCode");
}

public static partial class ExperimentNames
{
    /// <summary>The experiment with the question: 2 asks for consent, 3 tells why before.</summary>
    public const string DUZU_CURATED_ADS_CONSENT = "duzu_curated_ads_consent";
}
