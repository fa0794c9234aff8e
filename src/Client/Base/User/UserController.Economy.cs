namespace Duzu;

/// <summary>Balances, and who is told when they change.</summary>
public sealed partial class UserController
{
    /// <summary>An amount with this value leaves its balance as it is.</summary>
    public const long Unchanged = -1;

    private readonly News<EconomyUpdateEventArgs> onEconomyUpdated_ = new();
    public News<EconomyUpdateEventArgs> EconomyUpdated => onEconomyUpdated_;

    public void AddEconomyUpdateListener(Action<EconomyUpdateEventArgs> listener) => onEconomyUpdated_.Add(listener);
    public void RemoveEconomyUpdateListener(Action<EconomyUpdateEventArgs> listener) => onEconomyUpdated_.Remove(listener);

    public Purse Purse => field ??= new(this);

    /// <summary>Stores balances that the server has told without a number, as games do.</summary>
    /// <param name="coins">All that the player has, or <see cref="Unchanged"/>.</param>
    /// <param name="cash">All that the player has, or <see cref="Unchanged"/>.</param>
    /// <param name="duration">Seconds for which the display counts; -1 lets it choose.</param>
    /// <param name="showDifrence">The display also shows what was gained.</param>
    public void UpdatePlayerEconomy(long coins, long cash, float duration = -1, bool showDifrence = false)
    {
        var owned = Purse.Owned;
        Purse.Set(new(coins >= 0 ? coins : owned.Coins, cash >= 0 ? cash : owned.Cash, owned.Xp), duration, showDifrence, coins >= 0, cash >= 0);
    }

    /// <summary>Shows balances on the displays.</summary>
    internal void Show(Money balances, float duration, bool showsGain, bool coins = true, bool cash = true)
    {
        if (user_ is not { } model) return;
        var change = new EconomyUpdateEventArgs
        {
            CoinsUpdated = coins,
            CashUpdated = cash,
            PrevCoinsValue = coins ? model.Coins : 0,
            PrevCashValue = cash ? model.Cash : 0,
            Duration = duration,
            ShowDifference = showsGain,
        };
        (model.Coins, model.Cash, model.Xp) = (balances.Coins, balances.Cash, balances.Xp);
        onEconomyUpdated_.Tell(change);
    }

    public void OnCoinsGrant(long coins) => UpdatePlayerEconomy(Purse.Owned.Coins + coins, Unchanged);
    public void OnCashGrant(long cash) => UpdatePlayerEconomy(Unchanged, Purse.Owned.Cash + cash);

    /// <summary>Whether the player has too little for a price. What is still on its way to the purse can be spent.</summary>
    public bool IsInsufficientCurrency(string currencyType, double price) => currencyType switch
    {
        ItemTypes.Cash => price > Purse.Owned.Cash,
        ItemTypes.Coins => price > Purse.Owned.Coins,
        _ => false,
    };
}
