namespace Duzu;

public static partial class Utils
{
    private static GamePlayer? PlayerAtTheTable => GameController.NullableInstance?.Game?.GetPlayerById(UserController.GetCurrentUser()?.Pid ?? "");

    /// <summary>Shows currencies at once that were won in the middle of a game.</summary>
    public static void ApplyGameEconomyRewardUiEvent(DuzuRewards rewards)
    {
        // Servers that number what they tell of the purse have told it already.
        if (UserController.Instance.Purse.IsNumbered) ShowPurseAtTheTable();
        else if (PlayerAtTheTable is { } player) ShowAtTheTable(player, new(player.Coins + rewards.coins, player.Cash + rewards.cash, 0));
    }

    /// <summary>Shows the player's whole purse at the table. New coins aren't added to the old amount there: they may be counted in it already.</summary>
    public static void ShowPurseAtTheTable()
    {
        if (PlayerAtTheTable is { } player) ShowAtTheTable(player, UserController.Instance.Purse.Owned);
    }

    private static void ShowAtTheTable(GamePlayer player, Money money)
    {
        player.UpdateCurrency(money.Coins, money.Cash);
        ActionController.Instance.RunActionInNextFrame(ActionUpdateInGameHud.Create());
    }

    /// <summary>Lets power-ups that were won in the middle of a game be used at once.</summary>
    public static void ApplyPowerupGameRewardUiEvent(DuzuRewards rewards)
    {
        if (rewards.powerup != 0 && GameController.NullableInstance?.GetMyPlayer() is { } me) ActionUpdatePowerUp.Create(me).RunAction();
    }
}
