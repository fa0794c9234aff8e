namespace Duzu;

/// <summary>Asks a question with two answers, in words of the player's language. The next question takes the place of the last one.</summary>
public sealed class NativeDialogController : AbstractController<NativeDialogController>
{
    private Action? positiveAction, negativeAction;

    public void Show(string title, string body, string positiveText, string negativeText, Action positiveAction, Action negativeAction)
    {
        (this.positiveAction, this.negativeAction) = (positiveAction, negativeAction);
        ActionShowGenericPopup.Create(title, body, () => OnCallback(true), () => OnCallback(false), positiveText, negativeText,
            twoButtons: true, isToken: false)
            .RunAction();
    }

    private void OnCallback(bool isPositive) => (isPositive ? positiveAction : negativeAction)?.Invoke();
}
