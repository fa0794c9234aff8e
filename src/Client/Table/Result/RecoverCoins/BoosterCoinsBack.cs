using System.Collections;

namespace Duzu;

/// <summary>Shows the part of what was lost that a booster gives back: the server says how much after the game.</summary>
public sealed class BoosterCoinsBackFeature : Feature
{
    public override IEnumerator? Show(FinishedGame game) =>
        game.MyRank != 1 && BoosterController.Instance.isBoosterAvailable(BoosterType.RecoverCoinBooster)
            ? TellOfCoinsBack(game, BoosterController.Instance.CoinsBack)
            : null;

    private static IEnumerator TellOfCoinsBack(FinishedGame game, long before)
    {
        yield return game.Until(() => BoosterController.Instance.CoinsBack > before);
        if (BoosterController.Instance.CoinsBack - before is not (> 0 and var coins)) yield break;
        TW.StatsController.CountV2("debug", 1, "recover_coins_booster", Match.Current?.RoomId ?? "");
        game.Bring(new(70, "Art/booster-coins", "+" + Utils.GetLocaleNumber(coins), "RESULT_SAVED"));
    }
}
