namespace Duzu;

/// <summary>Some features lose by a game, or would keep the player from it: they ask before it begins.</summary>
public static class BeforeGame
{
    /// <summary>The game can't be had any more, or the player is on the way to another one: nobody has to answer.</summary>
    public static News IsOver { get; } = new();

    /// <summary>The player chooses a game. They were asked before the choice, and it's the same game that they begin from there.</summary>
    public static bool IsChoiceOpen => OnlineGameStartPopupResolver.IsActive() || PopupController.Instance.IsActive(POPUPS.LOCAL_GAME_STARTV2);

    /// <param name="rule">None while the game is still being chosen; the same for the others.</param>
    /// <param name="type">The kind of table.</param>
    /// <param name="bet">What it costs.</param>
    /// <returns>Whether the player wants to play all the same.</returns>
    public static async Task<bool> Ask(RuleType rule = RuleType.NONE, GameType type = GameType.NONE, long bet = 0)
    {
        var plays = true;
        await FeatureList.InTurn(async feature => plays = plays && await feature.AskBeforeGame(rule, type, bet));
        return plays;
    }
}
