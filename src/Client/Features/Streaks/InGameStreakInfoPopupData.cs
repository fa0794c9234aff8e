/*
 * Sorts the moves that change the streak into basic, advanced and negative lists for the info
 * popup. Of builds one list for each type: it filters InGameStreakMoveDefinition.All by the type's
 * moves, and asks the table's config for each move's tokens.
 */
namespace Duzu;

public enum MoveType { BASIC = 0, ADVANCED = 1, NEGATIVE = 2 }

/// <param name="image">The picture of the move.</param>
/// <param name="textLocalizationKey">The token of the move's name.</param>
/// <param name="tokenCount">How many tokens the move brings at this table, or costs.</param>
public sealed record InGameStreakInfoPopupItemData(string image, string textLocalizationKey, int tokenCount);

/// <summary>What fills the streak at this table, and what costs tokens.</summary>
public sealed record InGameStreakInfoPopupData(List<InGameStreakInfoPopupItemData> basicMoves, List<InGameStreakInfoPopupItemData> advancedMoves,
    List<InGameStreakInfoPopupItemData> negativeMoves)
{
    /// <summary>
    /// A move gets a row only if it is both in one of these arrays and in
    /// InGameStreakMoveDefinition.All.
    /// </summary>
    private static readonly GamePlayAction[] BasicMoves = [GamePlayAction.ROLL_SIX, GamePlayAction.LAND_SAFE, GamePlayAction.ENTER_HOME_LANE];
    private static readonly GamePlayAction[] AdvancedMoves = [GamePlayAction.REACH_HOME, GamePlayAction.PAWN_KILL];
    private static readonly GamePlayAction[] NegativeMoves = [GamePlayAction.PAWN_CAPTURED];

    public static InGameStreakInfoPopupData Of(InGameStreakConfigModel config) =>
        new(BuildInfoPopupItems(config, MoveType.BASIC), BuildInfoPopupItems(config, MoveType.ADVANCED), BuildInfoPopupItems(config, MoveType.NEGATIVE));

    /// <summary>
    /// Whatever is neither BASIC nor ADVANCED counts as negative.
    /// </summary>
    private static GamePlayAction[] GetMovesByType(MoveType type) => type switch
    {
        MoveType.BASIC => BasicMoves,
        MoveType.ADVANCED => AdvancedMoves,
        _ => NegativeMoves,
    };

    /// <summary>
    /// The rows keep the order of All, not that of the arrays: PAWN_KILL comes before REACH_HOME,
    /// although AdvancedMoves names it last.
    /// </summary>
    private static IEnumerable<InGameStreakMoveDefinition> GetMoveDefinitionsByCategory(MoveType category) =>
        InGameStreakMoveDefinition.All.Where(definition => GetMovesByType(category).Contains(definition.move));

    private static List<InGameStreakInfoPopupItemData> BuildInfoPopupItems(InGameStreakConfigModel config, MoveType category) =>
        [.. GetMoveDefinitionsByCategory(category)
            .Select(definition => new InGameStreakInfoPopupItemData(definition.image, definition.textLocalizationKey,
                config.GetMoveTokenCount(definition.move)))];
}
