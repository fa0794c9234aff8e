using System.Collections;

namespace Duzu;

/// <summary>A booster gives back a part of what was lost: the server says how much after the game.</summary>
public sealed class BoosterCoinsBackFeature : Feature
{
    private const float CoinsBackTime = 4;

    public override IEnumerator? Show(FinishedGame game) =>
        game.MyRank != 1 && BoosterController.Instance.isBoosterAvailable(BoosterType.RecoverCoinBooster)
            ? TellOfCoinsBack(game, BoosterController.Instance.CoinsBack)
            : null;
    public override int ResultOrder => 6;

    private static IEnumerator TellOfCoinsBack(FinishedGame game, long before)
    {
        var until = Clock.Time + CoinsBackTime;
        yield return Wait.Until(() => BoosterController.Instance.CoinsBack > before || Clock.Time > until);
        if (BoosterController.Instance.CoinsBack - before is not (> 0 and var coins)) yield break;
        TW.StatsController.CountV2("debug", 1, "recover_coins_booster", Match.Current?.RoomId ?? "");
        yield return game.Bring("Art/booster-coins", "+" + Utils.GetLocaleNumber(coins));
    }
}
