using System.Globalization;

namespace Duzu;

public static partial class Utils
{
    public static string GetRewardStringForPointsModifier(PointsModifierPerkMeta meta) => meta.operation switch
    {
        "add" => string.Create(CultureInfo.InvariantCulture, $"{meta.qty}+"),
        "multiply" => string.Create(CultureInfo.InvariantCulture, $"{meta.qty}x"),
        _ => "",
    };

    /// <summary>Currencies won in the middle of a game show at once.</summary>
    public static void ApplyGameEconomyRewardUiEvent(DuzuRewards rewards)
    {
        if (GameController.NullableInstance?.Game is not { } game || game.GetPlayerById(UserController.GetCurrentUser()?.Pid ?? "") is not { } player) return;
        player.Coins += rewards.coins;
        player.Cash += rewards.cash;
        ActionController.Instance.RunActionInNextFrame(ActionUpdateInGameHud.Create());
    }

    /// <summary>Power-ups won in the middle of a game can be used at once.</summary>
    public static void ApplyPowerupGameRewardUiEvent(DuzuRewards rewards)
    {
        if (rewards.powerup == 0 || GameController.NullableInstance is null) return;
        ActionUpdatePowerUp.Create().RunAction();
    }
}
