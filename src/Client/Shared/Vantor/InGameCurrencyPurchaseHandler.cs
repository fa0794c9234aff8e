/*
 * Turns an event's request to pay into the game's own confirmation: the currency's name is
 * translated and checked first, then the answer of PurchaseConfirmation.Ask is returned as it is.
 */
using Vantor.ExposedInterface;

namespace Duzu;

/// <summary>Asks before an event takes coins or cash.</summary>
public sealed class InGameCurrencyPurchaseHandler : IInGameCurrencyPurchaseHandler
{
    public async Task<bool> OnPurchaseClicked(string purchaseType, long amount)
    {
        TW.StatsController.CountV2("debug", 1, "OnPurchaseClicked", purchaseType, $"{amount}");
        // Has to come before the check below, which would refuse "Gems" and return false without
        // asking the player.
        if (purchaseType == "Gems") purchaseType = ItemTypes.Cash;
        if (purchaseType is not (ItemTypes.Cash or ItemTypes.Coins) || UserController.GetCurrentUser() is not { } user) return false;
        TW.StatsController.CountV2("debug", 1, "OnPurchase", $"{(purchaseType == ItemTypes.Cash ? user.Cash : user.Coins)}", $"{amount}");
        return await PurchaseConfirmation.Ask(purchaseType, amount, "vantor_in_game");
    }
}
