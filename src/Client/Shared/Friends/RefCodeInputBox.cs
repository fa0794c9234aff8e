/*
 * Tidies a typed code, allows a lookup only at full length, and shows how it stands through the
 * button, its spinner and the warning. The owner sets OnValueChanged and OnSubmit, and ends a
 * lookup with ShowError or HideButton; a change of the text resets everything.
 */
namespace Duzu;

/// <summary>A field for another player's code, which can be typed in small letters and with spaces, too.</summary>
public sealed class RefCodeInputBox : Component
{
    private const int CodeLength = 7;

    [Bound] private TextField codeInput = null!;
    [Bound] private Button submitButton = null!;
    [Bound] private Label incorrectCodeWarning = null!;

    public Action<string>? OnValueChanged { private get; set; }
    public Func<string, Task>? OnSubmit { private get; set; }

    /// <summary>
    /// "ab c12 34" becomes "ABC1234", which is whole. Only spaces are dropped, and the capitals
    /// don't depend on the player's language.
    /// </summary>
    public string Code => codeInput.Text.Replace(" ", "").ToUpperInvariant();

    protected override void OnCreated()
    {
        codeInput.Changed += OnCodeChanged;
        codeInput.Submitted += _ => Log.Watch(OnSubmitClicked());
    }

    /// <param name="code">The code, which is looked up at once when it's whole.</param>
    public void Open(string code)
    {
        codeInput.SetSilently(code);
        ResetState();
        // ResetState has just set the button by the code's length, so an empty or partial code
        // starts nothing.
        if (submitButton.Interactable) Log.Watch(OnSubmitClicked());
    }

    public void Focus() => codeInput.Focus();

    private void ResetState()
    {
        HideError();
        UpdateInProgressState(false);
        RefreshState(Code);
    }

    private void OnCodeChanged(string value)
    {
        ResetState();
        OnValueChanged?.Invoke(Code);
    }

    private async Task OnSubmitClicked()
    {
        // The field can submit without the button, so its state is checked here, too.
        if (!submitButton.Interactable) return;
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        HideError();
        UpdateInProgressState(true);
        // The spinner isn't removed when the task ends; that is left to the owner's call.
        if (OnSubmit != null) await OnSubmit(Code);
    }

    public void ShowError(string messageToken)
    {
        UpdateInProgressState(false);
        incorrectCodeWarning.Object.SetActive(true);
        incorrectCodeWarning.UpdateTokenAndRefresh(messageToken);
        TW.StatsController.CountV2("popup", 0, "friends", "show", "refsearch_result", "invalid_code");
    }

    private void HideError() => incorrectCodeWarning.Object.SetActive(false);
    private void RefreshState(string value) => submitButton.Interactable = value.Length == CodeLength;

    private void UpdateInProgressState(bool inProgress)
    {
        // Brings back a button that HideButton took away, so typing after a result allows another
        // lookup.
        submitButton.Object.SetActive(true);
        if (inProgress) Utils.ShowSpinner(submitButton.Object);
        else Utils.HideSpinner(submitButton.Object);
    }

    /// <summary>Hides the button: what was looked for is there.</summary>
    public void HideButton() => submitButton.Object.SetActive(false);
}
