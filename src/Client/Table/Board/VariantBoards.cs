/*
 * Adapts AbstractBoard to each rule type: which board is spawned, how it is turned to the player's
 * seat, and which cells a pawn can use. Classic and Bolt pass the safe cells to Turn as they come,
 * while Rush first translates them from the server's numbering. Bolt adds locking of home lanes,
 * and Dash replaces the cell lookups with plain indexing into rearrangedTiles_.
 */
namespace Duzu;

public sealed class ClassicBoard : AbstractBoard
{
    protected override SceneObject CreateBoardInstance(SceneObject parent) => BoardLoader.Instance.SpawnNewInstanceOfBoard(RuleType.CLASSIC, parent);
    public override bool IsSameBoard(RuleType rule) => rule == RuleType.CLASSIC;
    public override void RearrangeBoard(int shiftIndex, IReadOnlyCollection<int> safeLocations) => Turn(shiftIndex, [.. safeLocations], true);
}

/// <summary>The board of Bolt games: home lanes are locked until their player has captured.</summary>
public sealed class BoltBoard : AbstractBoard
{
    protected override SceneObject CreateBoardInstance(SceneObject parent) => BoardLoader.Instance.SpawnNewInstanceOfBoard(RuleType.BOLT, parent);
    public override bool IsSameBoard(RuleType rule) => rule == RuleType.BOLT;
    public override void RearrangeBoard(int shiftIndex, IReadOnlyCollection<int> safeLocations) => Turn(shiftIndex, [.. safeLocations], true);
    protected override bool HasLaneFor(GamePlayer player) => player.CanEnterHouse;
    public override void SetupGameStartState() => ActionController.Instance.RunAction(ActionInitializeHomelane.Create());

    public override void UpdateHomeLaneLockStatus(bool inLocked, int inIndex)
    {
        for (var player = 0; player < 4; player++)
        {
            // An inIndex of -1 means all players; 2, say, handles player 2 alone.
            if (inIndex != -1 && inIndex != player) continue;
            // Lanes follow the ring one after another, so player 2 owns the cells from Ring + 2 *
            // LaneLength up to, but not including, Ring + 3 * LaneLength.
            for (var cell = Ring + player * LaneLength; cell < Ring + (player + 1) * LaneLength; cell++)
                rearrangedTiles_[cell].ForceUpdateColor(PlayerColours.Grey, inLocked);
            GetCell(-2, player, 0)?.ForceUpdateColor(PlayerColours.Grey, inLocked);
            // Arrows are looked up by seat, unlike the cells above, so the player index is
            // converted first.
            if (!inLocked && GetLaneArrow(gameControllerFetcher.getSeatIndex(player)) is { } arrow) arrow.Frame.Rotation -= 90;
        }
    }
}

/// <summary>The board of Rush games: a track without lanes. The server numbers its cells as on the larger board.</summary>
public sealed class RushBoard : AbstractBoard
{
    protected override SceneObject CreateBoardInstance(SceneObject parent) => BoardLoader.Instance.SpawnNewInstanceOfBoard(RuleType.RUSH, parent);
    public override bool IsSameBoard(RuleType rule) => rule == RuleType.RUSH;
    public override void RearrangeBoard(int shiftIndex, IReadOnlyCollection<int> safeLocations) =>
        Turn(shiftIndex, [.. safeLocations.Select(ConvertToActualCellIndex)], false);

    protected override bool HasLaneFor(GamePlayer player) => false;

    protected override int ConvertToActualCellIndex(int index)
    {
        // An index missing from the map is logged, counted and returned unchanged, so the caller
        // still gets a number.
        if (ConstantsDuzu.ServerPosToBoardPosMap.TryGetValue(index, out var cell)) return cell;
        TWLogger.Log($"ConvertToActualCellIndex index not found {index}");
        TW.StatsController.CountV2("debug", 1, "actual_index_null", $"{index}", GameController.Instance.Game?.InstanceId ?? "");
        return index;
    }
}

/// <summary>The board of Dash games: straight lanes, with neither bases nor homes.</summary>
public sealed class DashBoard : AbstractBoard
{
    protected override SceneObject CreateBoardInstance(SceneObject parent) => BoardLoader.Instance.SpawnNewInstanceOfBoard(RuleType.DASH_DEATH, parent);
    /// <summary>
    /// Dash keeps its cells in their order, whatever the shift.
    /// </summary>
    public override void RearrangeBoard(int shiftIndex, IReadOnlyCollection<int> safeLocations) { }
    public override List<DuzuCell> GetWay(GamePlayer player, int pawnId, int steps)
    {
        // The way begins one cell past the pawn. From cell 4 with 3 steps it is cells 5, 6 and 7;
        // Math.Min cuts it at the last cell, so on 10 cells a pawn at 8 gets only cell 9.
        var at = player.GetCellIndex(pawnId) + 1;
        return [.. rearrangedTiles_[at..Math.Min(at + steps, rearrangedTiles_.Length)]];
    }

    public override DuzuCell? GetCell(int cellIndex, int playerIndex, int pawnIndex) =>
        (uint)cellIndex < rearrangedTiles_.Length ? rearrangedTiles_[cellIndex] : null;
}
