/*
 * Asks a question in a popup and keeps both answers' actions until OnCallback picks one.
 */
namespace Duzu;

/// <summary>A plain question with two answers. The texts come translated.</summary>
public sealed class NativeDialogController : AbstractController<NativeDialogController>
{
    /// <summary>
    /// One pair for all questions: a second Show replaces it, and a popup still open would then run
    /// the new actions.
    /// </summary>
    private Action? positiveAction, negativeAction;

    public void Show(string title, string body, string positiveText, string negativeText, Action positiveAction, Action negativeAction)
    {
        (this.positiveAction, this.negativeAction) = (positiveAction, negativeAction);
        // One blank text is enough to show no popup, and neither action runs by itself.
        if (new[] { title, body, positiveText, negativeText }.Any(string.IsNullOrWhiteSpace)) return;
        ActionShowGenericPopup.Create(title, body, () => OnCallback("1"), () => OnCallback("0"), positiveText, negativeText,
            twoButtons: true, backButtonClose: false, isToken: false).RunAction();
    }

    /// <param name="response">"0" for the negative answer.</param>
    public void OnCallback(string response) => (response == "0" ? negativeAction : positiveAction)?.Invoke();
}
