using Vantor;

namespace Duzu;

/// <summary>Tells the start popups how much more an event gets from higher bets.</summary>
internal sealed class VantorMultiplierIntegration(BaseEventController feature) : IEventMultiplierHandler
{
    public bool CheckEventIsActive(int ruleType, int gameType) => feature.CanProgressInThisGame((RuleType)ruleType, (GameType)gameType);

    public bool CheckForDoubleUp(out float boosterMultiplier)
    {
        boosterMultiplier = 1;
        return false;
    }
}
