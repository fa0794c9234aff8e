namespace Duzu;

/// <summary>Asks before coins or cash are spent: a tap on a price is quickly done.</summary>
public static class PurchaseConfirmation
{
    /// <param name="currency">"coins" or "cash".</param>
    /// <param name="price">What it costs.</param>
    /// <param name="title">Names what is bought.</param>
    /// <param name="verb">On the button.</param>
    public static Task<bool> Ask(string currency, long price, string title = "CONFIRM_TOKEN", string verb = "BUY")
    {
        var answer = new TaskCompletionSource<bool>();
        ActionShowGenericPopup.Create(title, "CONFIRM_INVENTORY_PURCHASE", () => answer.TrySetResult(true), () => answer.TrySetResult(false), verb,
            "CANCEL_TOKEN", twoButtons: true, showClose: true,
            secondaryActionOnClose: true,
            bodyArgs: new() { ["PRICE"] = $"{Utils.GetLocaleNumber(price)} <sprite name=\"{(currency == ItemTypes.Cash ? "cash" : "coin")}\">" })
            .RunAction();
        return answer.Task;
    }
}
