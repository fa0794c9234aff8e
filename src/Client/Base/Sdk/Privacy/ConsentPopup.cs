namespace Duzu;

public static partial class POPUPS
{
    public static readonly int CONSENT_POPUP = Add("Popups/Common/ConsentPopup");
    public static readonly int IOS_ATT_CONSENT_POPUP = Add("Popups/Lobby/iOSATTConsentPopup");
}

/// <summary>Asks whether the game may learn from how the player plays. Both answers are as easy, and the present one is marked.</summary>
public sealed class ConsentPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Button AgreeButton = null!, DisagreeButton = null!;

    /// <summary>Called when the popup closes, however it ends.</summary>
    public Action? Dismissed;

    public void OnPopupEnable()
    {
        var now = DuzuCache.CmpConsentAcceptStatusCode;
        AgreeButton.IsSelected = now == ConsentGrantStatus.Accepted;
        DisagreeButton.IsSelected = now == ConsentGrantStatus.Declined;
    }

    public void OnPopupDisable() => Dismissed?.Invoke();

    protected override void OnCreated() => PopupComponent.CloseButton!.Clicked += TakeSilence;

    public override bool OnBack()
    {
        TakeSilence();
        return false;
    }

    /// <summary>Counts it as a no when the player closes the popup without an answer. When the game closes it, the player is asked again.</summary>
    private static void TakeSilence()
    {
        if (DuzuCache.CmpConsentAcceptStatusCode == ConsentGrantStatus.None) DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Declined;
    }

    private void OnPressAgree() => Answer(ConsentGrantStatus.Accepted);
    private void OnPressDisagree() => Answer(ConsentGrantStatus.Declined);

    private void Answer(ConsentGrantStatus status)
    {
        SoundManager.Instance.PlayClickSound();
        DuzuCache.CmpConsentAcceptStatusCode = status;
        Hide();
    }
}

/// <summary>Tells what the consent form is for before it asks.</summary>
public sealed class IOSATTConsentPopup : PopupBase
{
    private void OnPressAgree()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "idfa_consent_popup", "allow_idfa_tracking");
        ActionShowConsentPopUp.ShowConsentForm();
        ActionHidePopup.Create(POPUPS.IOS_ATT_CONSENT_POPUP).RunAction();
    }

    private void OnPressDisagree()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "idfa_consent_popup", "dont_allow_idfa_tracking");
        TW.StatsController.CountV2("userinfo", 1, "att_status", "not_determined");
        Hide();
    }
}

public sealed class ActionShowConsentPopUp : AbstractAction
{
    public static ActionShowConsentPopUp Create() => new();
    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        PopupController.Instance.CreateAndGetPopupAsync(POPUPS.IOS_ATT_CONSENT_POPUP, popup =>
        {
            if (popup != null) PopupController.Instance.QueueForShow(popup, null, true);
        });
        OnComplete();
    }

    public static void ShowConsentForm()
    {
        TW.StatsController.CountV2("popup", 1, "cmp_prompt", "show");
        ConsentManagementController.Instance.ShowConsentForm(status => TW.StatsController.CountV2("userinfo", (int)status, "cmp_consent"));
    }
}
