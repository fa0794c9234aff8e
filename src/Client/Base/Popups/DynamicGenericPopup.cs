/*
 * Fills its labels and button from one record, then shows itself through PopupController. The two
 * Init methods differ only in their texts: one takes them as they stand, the other as tokens with
 * arguments. Both end in Show, which keeps the callback and the tracking name for
 * PrimaryButtonClick until OnPopupDisable clears them.
 */
namespace Duzu;

/// <summary>A message that one call fills: title, text, two smaller texts that may be missing, and a button. The caller hides it.</summary>
public sealed class DynamicGenericPopup : PopupBase, IPopupDisable
{
    public sealed record InitParams(string HeaderText, string BodyText, string SubHeaderText = "", string FooterText = "", string PrimaryButtonLabel = "",
        Action? OnPrimaryClicked = null, string TrackingKingdom = "");

    public sealed record LocalisedInitParams(TWLanguageLocalisedMsg? HeaderText, TWLanguageLocalisedMsg? BodyText, TWLanguageLocalisedMsg? SubHeaderText = null,
        TWLanguageLocalisedMsg? FooterText = null, TWLanguageLocalisedMsg? PrimaryButtonLabel = null, Action? OnPrimaryClicked = null,
        string TrackingKingdom = "");

    [Bound] private Label headerText = null!, bodyText = null!, subHeaderText = null!, footerText = null!;
    [Bound] private Button primaryButton = null!;
    private Action? onPrimaryClicked;
    private string trackingKingdom = "";

    protected override void OnStarted() => primaryButton.SetClickListener(PrimaryButtonClick);

    public void Init(InitParams texts)
    {
        headerText.UpdateTextAndRefresh(texts.HeaderText);
        bodyText.UpdateTextAndRefresh(texts.BodyText);
        SetOptional(subHeaderText, texts.SubHeaderText);
        SetOptional(footerText, texts.FooterText);
        // An empty label leaves the button's text as it is, even one that an earlier Init has set.
        if (texts.PrimaryButtonLabel.Length > 0) primaryButton.Label?.UpdateTextAndRefresh(texts.PrimaryButtonLabel);
        Show(texts.OnPrimaryClicked, texts.TrackingKingdom);
    }

    public void Init(LocalisedInitParams texts)
    {
        ApplyToken(headerText, texts.HeaderText);
        ApplyToken(bodyText, texts.BodyText);
        ApplyOptionalToken(subHeaderText, texts.SubHeaderText);
        ApplyOptionalToken(footerText, texts.FooterText);
        // The token is checked here because ApplyToken would empty the button's label when there
        // is none.
        if (!string.IsNullOrEmpty(texts.PrimaryButtonLabel?.Token) && primaryButton.Label is { } label) ApplyToken(label, texts.PrimaryButtonLabel);
        Show(texts.OnPrimaryClicked, texts.TrackingKingdom);
    }

    /// <summary>
    /// Switches the label's object off for an empty text, and on again when a later Init brings
    /// one.
    /// </summary>
    private static void SetOptional(Label target, string text)
    {
        target.Object.SetActive(text.Length > 0);
        target.UpdateTextAndRefresh(text);
    }

    /// <summary>
    /// A missing message or an empty token empties the label, so that no text of an earlier Init
    /// stays.
    /// </summary>
    private static void ApplyToken(Label target, TWLanguageLocalisedMsg? msg)
    {
        if (string.IsNullOrEmpty(msg?.Token)) target.UpdateTextAndRefresh("");
        else target.UpdateTokenAndRefresh(msg.Token, msg.Args);
    }

    private static void ApplyOptionalToken(Label target, TWLanguageLocalisedMsg? msg)
    {
        target.Object.SetActive(!string.IsNullOrEmpty(msg?.Token));
        ApplyToken(target, msg);
    }

    /// <summary>
    /// Sets both fields before the popup shows, so that a click finds the values of this Init.
    /// </summary>
    private void Show(Action? onPrimary, string kingdom)
    {
        (onPrimaryClicked, trackingKingdom) = (onPrimary, kingdom);
        PopupController.Instance.ShowPopup(Object);
    }

    private void PrimaryButtonClick()
    {
        SoundManager.Instance.PlayClickSound();
        // Counted before the callback, which may hide the popup and so lead to the tracking name
        // being cleared.
        TW.StatsController.CountV2("button", 1, trackingKingdom, "primaryBtn");
        onPrimaryClicked?.Invoke();
    }

    public void OnPopupDisable() => (onPrimaryClicked, trackingKingdom) = (null, "");
}
