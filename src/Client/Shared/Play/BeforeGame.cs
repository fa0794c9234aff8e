namespace Duzu;

/// <summary>
/// Lets features ask the player before a game that would cost them something, such as a streak, or a match in which they are expected.
/// </summary>
public static class BeforeGame
{
    /// <summary>Told when the question needs no answer any more: the game can't be joined now, or the player is on the way to another one.</summary>
    public static News IsOver { get; } = new();

    /// <summary>Whether a popup is open in which the player chooses a game.</summary>
    public static bool IsChoiceOpen => OnlineGameStartPopupResolver.IsActive() || PopupController.Instance.IsActive(POPUPS.LOCAL_GAME_STARTV2);

    /// <returns>Whether the player wants to play all the same.</returns>
    public static async Task<bool> Ask(RuleType rule, GameType type, long bet)
    {
        var plays = true;
        await FeatureList.InTurn(async feature => plays = plays && await feature.AskBeforeGame(rule, type, bet));
        return plays;
    }
}
