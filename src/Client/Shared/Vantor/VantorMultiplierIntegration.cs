using Vantor;

namespace Duzu;

/// <summary>Tells the start popups in which games higher bets bring more of an event.</summary>
internal sealed class VantorMultiplierIntegration(BaseEventController feature) : IEventMultiplierHandler
{
    public bool CheckEventIsActive(int ruleType, int gameType) => feature.CanProgressInThisGame((RuleType)ruleType, (GameType)gameType);

    public bool CheckForDoubleUp(out float boosterMultiplier)
    {
        boosterMultiplier = 1;
        return false;
    }
}
