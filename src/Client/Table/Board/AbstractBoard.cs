using System.Numerics;
using SkiaSharp;

namespace Duzu;

/// <summary>What a board asks of the match: who sits where, in which colour.</summary>
public interface IGameControllerToBoard
{
    SKColor GetColorOfPlayer(int index, bool useSeatIndex);
    int getSeatIndex(int playerIndex);
}

/// <summary>
/// Turns the cell numbers of a match into cells of the board's view. The view is laid out for player 0 in the first
/// corner; <see cref="RearrangeBoard"/> turns the numbers so that whoever plays on this device sits there.
/// </summary>
public abstract class AbstractBoard : Component
{
    protected DuzuCell[] tilePaths_ = [];
    protected DuzuBase[] playerBases_ = [];
    protected DuzuCell[] homeTiles_ = [];
    protected BoardComponents boardComp = null!;
    protected Picture[] arrows_ = [];
    protected DuzuCell[] rearrangedTiles_ = [];
    protected DuzuRuleConfiguration ruleConfig = new();
    protected IGameControllerToBoard gameControllerFetcher = null!;
    protected SceneObject? boardInstance;

    /// <summary>The number of cells in one quarter of the track; <see cref="Ring"/> is the number in the whole track.</summary>
    protected int Quarter => 2 * ruleConfig.QuadrantLength + 1;
    protected int Ring => 4 * Quarter;
    protected int LaneLength => ruleConfig.QuadrantLength - 1;

    /// <summary>The number that a cell has on this board, from its number in the match: in some variants the two differ.</summary>
    protected virtual int ConvertToActualCellIndex(int index) => index;
    protected abstract SceneObject CreateBoardInstance(SceneObject parent);
    public abstract void RearrangeBoard(int shiftIndex, IReadOnlyCollection<int> safeLocations);
    public virtual bool IsSameBoard(RuleType rule) => false;
    public virtual void SetupGameStartState() { }
    public virtual void UpdateHomeLaneLockStatus(bool inLocked, int inIndex) { }

    public void Init(DuzuRuleConfiguration ruleConfiguration, IGameControllerToBoard gcFetcher, SceneObject parent)
    {
        Reset();
        (gameControllerFetcher, ruleConfig) = (gcFetcher, ruleConfiguration);
        boardInstance = CreateBoardInstance(parent);
        boardComp = boardInstance.GetComponent<BoardComponents>()!;
        tilePaths_ = [.. boardComp.BoardTiles.GetComponentsInChildren<DuzuCell>()];
        playerBases_ = [.. boardInstance.GetComponentsInChildren<DuzuBase>()];
        homeTiles_ = [.. boardComp.HomeTiles.Select(tile => tile.GetComponent<DuzuCell>()!)];
        arrows_ = [.. boardComp.ClassicArrows.Select(arrow => arrow.GetComponent<Picture>()!)];
        rearrangedTiles_ = tilePaths_;
        HideAllPlayerBase();
    }

    /// <summary>Removes the view.</summary>
    public void Reset()
    {
        if (boardInstance.Exists()) boardInstance.DestroyNow();
        boardInstance = null;
    }

    protected override void OnDestroyed() => Reset();

    public void HideAllPlayerBase()
    {
        foreach (var playerBase in playerBases_) playerBase.HidePlayerInfo();
    }

    /// <summary>Turns track and lanes so that the player on this device sits in the first corner, and paints and marks the cells.</summary>
    protected void Turn(int shiftIndex, ICollection<int> safeLocations, bool hasLanes)
    {
        var track = Rotated(tilePaths_[..Ring], Quarter * shiftIndex);
        rearrangedTiles_ = hasLanes ? [.. track, .. Rotated(tilePaths_[Ring..], LaneLength * shiftIndex)] : track;
        for (var i = 0; i < rearrangedTiles_.Length; i++) rearrangedTiles_[i].Initialize(i, safeLocations.Contains(i), GetCellColor(i));
        for (var corner = 0; corner < homeTiles_.Length && hasLanes; corner++)
            homeTiles_[corner].Initialize(-2, false, gameControllerFetcher.GetColorOfPlayer(corner, false));
    }

    /// <summary>Moves cells to the right: the last ones come first.</summary>
    private static DuzuCell[] Rotated(DuzuCell[] cells, int by) =>
        cells.Length == 0 ? cells : [.. cells[^(by % cells.Length)..], .. cells[..^(by % cells.Length)]];

    /// <summary>The colour of a cell: start cells and lanes have their player's.</summary>
    public SKColor GetCellColor(int index)
    {
        var start = ruleConfig.QuadrantStartIdx;
        if (index < Ring && index % Quarter == start) return gameControllerFetcher.GetColorOfPlayer(index / Quarter, true);
        return index < Ring ? SKColors.White : gameControllerFetcher.GetColorOfPlayer((index - Ring) / LaneLength, true);
    }

    /// <summary>
    /// The cell that has a number in the match. In a base it's the pawn's own place, at home that of its player. Null when the board has no such cell.
    /// </summary>
    public virtual DuzuCell? GetCell(int cellIndex, int playerIndex, int pawnIndex) =>
        Find(ConvertToActualCellIndex(cellIndex), gameControllerFetcher.getSeatIndex(playerIndex), pawnIndex, "cell_null");

    /// <param name="cellIndex">The number of the cell in the match.</param>
    /// <param name="seatIndex">The corner of the player.</param>
    /// <param name="pawnIndex">Chooses the place in the base.</param>
    public Vector2 GetWorldPositionCell(int cellIndex, int seatIndex, int pawnIndex) =>
        Find(ConvertToActualCellIndex(cellIndex), seatIndex, pawnIndex, "world_cell_null")?.Frame.Position ?? Vector2.Zero;

    private DuzuCell? Find(int cell, int seat, int pawn, string statistic)
    {
        if (cell >= 0) return cell < rearrangedTiles_.Length ? rearrangedTiles_[cell] : null;
        if (cell == -2 && (uint)seat < homeTiles_.Length) return homeTiles_[seat];
        if (cell != -1) return null;
        if ((uint)seat >= playerBases_.Length)
        {
            TWLogger.Log($"DuzuBoard GetBoardCell playerBases_ 1  {seat}  {playerBases_.Length}");
            return null;
        }
        var cells = playerBases_[seat].BaseCells;
        if ((uint)pawn < cells.Length) return cells[pawn];
        TWLogger.Log($"DuzuBoard GetBoardCell playerBases_ 2  {seat}  {playerBases_.Length}  {pawn}  {cells.Length}");
        if (cells.Length == 0) TW.StatsController.CountV2("debug", 1, statistic, $"{seat}_{pawn}", GameController.Instance.Game?.InstanceId ?? "");
        return null;
    }

    public SceneObject? GetLaneArrow(int seatIndex) => (uint)seatIndex < arrows_.Length ? arrows_[seatIndex].Object : null;
    public DuzuBase? GetDuzuBaseAtIndex(int index) => (uint)index < playerBases_.Length ? playerBases_[index] : null;

    public void UpdateBaseAndArrowWithPlayerColors()
    {
        for (var corner = 0; corner < playerBases_.Length; corner++) playerBases_[corner].UpdateColor(gameControllerFetcher.GetColorOfPlayer(corner, false));
        for (var corner = 0; corner < arrows_.Length; corner++)
            arrows_[corner].Color = DuzuCell.getLaneColor(gameControllerFetcher.GetColorOfPlayer(corner, false));
        if (boardComp.Middle is { } middle) middle.Art = $"Art/board-home-{PlayerColours.NameOf(gameControllerFetcher.GetColorOfPlayer(0, false))}";
    }

    public List<DuzuCell> GetSafeTiles() => [.. rearrangedTiles_.Where(cell => cell.safeZone_)];

    /// <summary>The first cells of a player's way, from the start cell on; -1 is the player on this device.</summary>
    public List<DuzuCell> GetNTilesFromBase(int n, int playerIndex)
    {
        if (n <= 0 || Ring <= 4 || rearrangedTiles_.Length < Ring) return [];
        var start = ruleConfig.QuadrantStartIdx + PlayerOrMe(playerIndex) * Quarter;
        return [.. Enumerable.Range(start, Math.Min(n, Ring)).Select(cell => rearrangedTiles_[cell % Ring])];
    }

    public List<DuzuCell> GetLastNHomeLaneTiles(int n, int playerIndex)
    {
        if (n <= 0 || LaneLength <= 0) return [];
        var first = Ring + PlayerOrMe(playerIndex) * LaneLength;
        var end = Math.Min(first + LaneLength, rearrangedTiles_.Length);
        return first >= end ? [] : [.. rearrangedTiles_[Math.Max(first, end - n)..end]];
    }

    /// <summary>The cells that a pawn would pass with that many steps; the last is where it would land.</summary>
    public virtual List<DuzuCell> GetWay(GamePlayer player, int pawnId, int steps)
    {
        var start = ruleConfig.QuadrantStartIdx + player.Index * Quarter;
        var at = ConvertToActualCellIndex(player.GetCellIndex(pawnId));
        if (at < 0) return at == BoardPosition.InBase ? [rearrangedTiles_[start]] : [];
        var way = new List<DuzuCell>();
        var lane = Ring + player.Index * LaneLength;
        for (; steps > 0; steps--)
        {
            if (at >= Ring) at++;
            else if (HasLaneFor(player) && at == (start + Ring - 2) % Ring) at = lane;
            else at = (at + 1) % Ring;
            if (at == lane + LaneLength) return [.. way, homeTiles_[gameControllerFetcher.getSeatIndex(player.Index)]];
            way.Add(rearrangedTiles_[at]);
        }
        return way;
    }

    /// <summary>The cell where a pawn would land with a roll of that many steps; null when it can't move that far.</summary>
    public DuzuCell? GetTarget(GamePlayer player, int pawnId, int steps)
    {
        if (player.GetCellIndex(pawnId) == BoardPosition.InBase)
            return GameRulesConfiguration.Packed.Rules[GameController.Instance.RuleType].StartingDice.Contains(steps)
                ? GetWay(player, pawnId, steps).FirstOrDefault()
                : null;
        return GetWay(player, pawnId, steps) is { } way && way.Count == steps ? way[^1] : null;
    }

    protected virtual bool HasLaneFor(GamePlayer player) => true;

    private static int PlayerOrMe(int playerIndex) => Math.Max(0, playerIndex >= 0 ? playerIndex : GameController.Instance.MyIndex);
}
