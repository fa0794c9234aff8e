namespace Duzu;

public enum ConsentGrantStatus { None, Accepted, Declined }
public enum ConsentStatusCode { UNKNOWN, NOT_REQUIRED, REQUIRED, OBTAINED }

/// <summary>
/// Whether the game may learn from how the player plays. Nothing is noted before they have said so; the first start asks,
/// and the settings let them change it.
/// </summary>
public sealed class ConsentManagementController : AbstractController<ConsentManagementController>
{
    protected override bool BelongsToDevice => true;

    public event Action<ConsentGrantStatus, ConsentStatusCode>? OnConsentStatusUpdated;

    public ConsentGrantStatus CurrentConsentGrantStatus => DuzuCache.CmpConsentAcceptStatusCode;
    public ConsentStatusCode ConsentStatusCode => CurrentConsentGrantStatus == ConsentGrantStatus.None ? ConsentStatusCode.REQUIRED : ConsentStatusCode.OBTAINED;
    public bool ShouldRequestConsent => ConsentStatusCode == ConsentStatusCode.REQUIRED;

    public void UpdateCurrentConsents(ConsentGrantStatus status)
    {
        DuzuCache.CmpConsentAcceptStatusCode = status;
        TW.StatsController.CountV2("userinfo", (int)status, "cmp_consent");
        Log.Tell(OnConsentStatusUpdated, call => call(status, ConsentStatusCode));
    }
}

public static partial class DuzuCache
{
    public static ConsentGrantStatus CmpConsentAcceptStatusCode { get => cmpConsentStatus_.Value; set => cmpConsentStatus_.Value = value; }
    private static readonly CacheValue<ConsentGrantStatus> cmpConsentStatus_ = Choice<ConsentGrantStatus>("tw:cmpConsentStatusCode");
}
