using Vantor;

namespace Duzu;

/// <summary>Asks before coins or cash are spent: a tap on a price is quickly done.</summary>
public static class PurchaseConfirmation
{
    /// <param name="currency">"coins", "cash" or a kind of orbs.</param>
    /// <param name="price">What it costs.</param>
    /// <param name="title">Names what is bought.</param>
    /// <param name="verb">On the button.</param>
    public static Task<bool> Ask(string currency, long price, string title = "CONFIRM_TOKEN", string verb = "BUY")
    {
        var answer = new TaskCompletionSource<bool>();
        ActionShowGenericPopup.Create(title, "CONFIRM_INVENTORY_PURCHASE", () => answer.TrySetResult(true), () => answer.TrySetResult(false), verb,
            "CANCEL_TOKEN", twoButtons: true, showClose: true,
            secondaryActionOnClose: true,
            bodyArgs: new() { ["PRICE"] = $"{Utils.GetLocaleNumber(price)} <sprite name=\"{SpriteOf(currency)}\">" })
            .RunAction();
        return answer.Task;
    }

    private static string SpriteOf(string currency) => currency switch
    {
        ItemTypes.Cash => "cash", VANTOR_ECONOMY.BLUE_ORBS => "orb-blue", VANTOR_ECONOMY.GOLD_ORBS => "orb-gold", _ => "coin",
    };
}
