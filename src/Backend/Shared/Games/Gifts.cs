namespace Duzu.Backend.Games;

/// <summary>Takes the money for what players give each other at a table.</summary>
[Service]
public sealed class Gifts(Database database, Purses purses)
{
    /// <summary>Takes the price. False when the player can't pay for all gifts; then nothing was taken.</summary>
    public bool Pay(string pid, string gift, ItemPrice price, int count)
    {
        try
        {
            database.Change(() => purses.Spend(pid, "gift " + gift, new() { purchaseWith = price.purchaseWith, amount = price.amount * count }));
            return true;
        }
        catch (ApiException) { return false; }
    }
}
