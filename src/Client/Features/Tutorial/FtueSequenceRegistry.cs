namespace Duzu;

/// <summary>What the first game can explain, by the names that the server uses.</summary>
public enum FtueStep
{
    SHOW_BASE, SHOW_BASE_INFO_1, SHOW_BASE_INFO_2, SHOW_BASE_INFO_3, SHOW_DICE, HIGHLIGHT_PAWN, SHOW_PAWN_TRACK, SHOW_HOME_LANE, SIX_GIVES_EXTRA_ROLL,
    HIGHLIGHT_PAWN_FOR_KILL, NEARER_TO_REWARD,
    PAWN_KILL_EXTRA_ROLL, PAWN_HIGHLIGHT_HOME, PAWN_REACHED_HOME, YOU_ARE_AHEAD, YOU_WON_GAME, GAME_RESUME, SHOW_PROGRESS, DELAY_TMP, HIDE_FTUE,
    CLOSER_TO_REWARD, GOT_A_DICE, HIDE_OVERLAY,
}

public static class FtueSequenceRegistry
{
    /// <param name="textToken">The token of what is said: a heading, and a sentence on the next line. Null leaves what was said before.</param>
    /// <param name="delay">Seconds until the next step; 0 waits for the player.</param>
    public sealed record StepData(string? textToken, float delay);

    public static readonly IReadOnlyDictionary<FtueStep, StepData> FtueMetaData = new Dictionary<FtueStep, StepData>
    {
        [FtueStep.SHOW_BASE] = new(null, 3.3f),
        [FtueStep.SHOW_BASE_INFO_1] = new(null, 1.2f),
        [FtueStep.SHOW_BASE_INFO_2] = new("FTUE_V2_INFO_1", .01f),
        [FtueStep.SHOW_BASE_INFO_3] = new(null, 0),
        [FtueStep.SHOW_DICE] = new(null, 0),
        [FtueStep.HIGHLIGHT_PAWN] = new("FTUE_V2_INFO_3", 0),
        [FtueStep.SHOW_PAWN_TRACK] = new("FTUE_V2_INFO_4", 0),
        [FtueStep.SHOW_HOME_LANE] = new(null, 0),
        [FtueStep.SIX_GIVES_EXTRA_ROLL] = new("FTUE_V2_INFO_2", 0),
        [FtueStep.HIGHLIGHT_PAWN_FOR_KILL] = new("FTUE_V2_INFO_5", 0),
        [FtueStep.NEARER_TO_REWARD] = new("FTUE_V2_INFO_6", 0),
        [FtueStep.PAWN_KILL_EXTRA_ROLL] = new("FTUE_V2_INFO_7", 1),
        [FtueStep.PAWN_HIGHLIGHT_HOME] = new("FTUE_V2_INFO_8", 0),
        [FtueStep.PAWN_REACHED_HOME] = new("FTUE_V2_INFO_9", 0),
        [FtueStep.YOU_ARE_AHEAD] = new("FTUE_V2_INFO_10", 0),
        [FtueStep.YOU_WON_GAME] = new("FTUE_V2_INFO_11", 2),
        [FtueStep.GAME_RESUME] = new(null, 2),
        [FtueStep.SHOW_PROGRESS] = new(null, 1),
        [FtueStep.DELAY_TMP] = new(null, 1),
        [FtueStep.HIDE_FTUE] = new(null, 1),
        [FtueStep.CLOSER_TO_REWARD] = new("FTUE_V2_INFO_17", 1),
        [FtueStep.GOT_A_DICE] = new("FTUE_V2_INFO_18", 5),
        [FtueStep.HIDE_OVERLAY] = new(null, .001f),
    };
}
