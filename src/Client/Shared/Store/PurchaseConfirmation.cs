using Vantor;

namespace Duzu;

/// <summary>Asks the player before anything is paid with coins, cash or orbs. Players who have too little are offered help instead.</summary>
public static class PurchaseConfirmation
{
    /// <param name="currency">"coins", "cash" or a kind of orbs.</param>
    /// <param name="price">What it costs.</param>
    /// <param name="source">What the player wants, for statistics when they can't pay.</param>
    /// <param name="title">Names what is bought.</param>
    /// <param name="verb">The text on the button.</param>
    /// <param name="help">Helps a player who can't pay, in place of the usual packs.</param>
    /// <returns>The player can pay, and wants to.</returns>
    public static Task<bool> Ask(string currency, long price, string source, string title = "CONFIRM_TOKEN", string verb = "BUY", Action? help = null) =>
        !CanPay(currency, price, source, help: help)
            ? Task.FromResult(false)
            : ActionShowGenericPopup.Create(title, "CONFIRM_INVENTORY_PURCHASE", primaryButtonText: verb, twoButtons: true, showClose: true,
                bodyArgs: new() { ["PRICE"] = $"{Utils.GetLocaleNumber(price)} <sprite name=\"{SpriteOf(currency)}\">" }).Ask();

    /// <summary>Whether the player can pay. For bets, and for popups that ask the player themselves.</summary>
    /// <param name="isBet">Whether the price is a bet: there may be lower ones.</param>
    /// <returns>False for who has too little, and is helped.</returns>
    public static bool CanPay(string currency, long price, string source, bool isBet = false, Action? help = null)
    {
        if (!IsTooDear(currency, price)) return true;
        (help ?? ActionShowInsufficientFundsPopup.Create(currency, price, isBet, source).RunAction)();
        return false;
    }

    private static bool IsTooDear(string currency, long price) => currency switch
    {
        VANTOR_ECONOMY.BLUE_ORBS => price > VantorController.Instance.PlayerMeta.Economy.blueOrbs.free,
        VANTOR_ECONOMY.GOLD_ORBS => price > VantorController.Instance.PlayerMeta.Economy.goldOrbs.free,
        _ => UserController.Instance.IsInsufficientCurrency(currency, price),
    };

    private static string SpriteOf(string currency) => currency switch
    {
        ItemTypes.Cash => "cash",
        VANTOR_ECONOMY.BLUE_ORBS => "orb-blue",
        VANTOR_ECONOMY.GOLD_ORBS => "orb-gold",
        _ => "coin",
    };
}
