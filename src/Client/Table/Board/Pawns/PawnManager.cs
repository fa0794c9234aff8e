/*
 * Creates, finds, moves and recycles the pawns of the players. IntializePawns fills a list per
 * player id in pidPawnsMap_ and the flat allPawns with the same pawns, so both must change
 * together; removed pawns go to pawnPool_, from which Take serves the next player. Lookups by seat
 * index first ask the current Game for the player, then use their Pid. Initialize has to run
 * before pawns are created or events handled, as it sets the board, dispatcher and event handler.
 */
using System.Numerics;

namespace Duzu;

/// <summary>All pawns on the board, by player.</summary>
public sealed class PawnManager : Component, IPawnController
{
    [Bound] private Pawn pawnTemplate = null!;
    [Bound] private SceneObject pawnContainer_ = null!;

    private readonly Dictionary<string, List<Pawn>> pidPawnsMap_ = new(4);
    private readonly List<Pawn> allPawns = new(16);
    private readonly Stack<Pawn> pawnPool_ = new(16);
    private ICellProvider boardManager = null!;
    private GameInputDispatcher inputDispatcher = null!;
    private PawnEventHandler pawnEventHandler = null!;

    private static Game? Game => GameController.Instance.Game;

    public void Initialize(ICellProvider board, GameInputDispatcher dispatcher)
    {
        (boardManager, inputDispatcher) = (board, dispatcher);
        // The handler finds its pawns through this manager and its cells through the board.
        pawnEventHandler = new(this, board);
    }

    private static void Count(string phylum, string classs, string family = "") =>
        TW.StatsController.CountV2("debug", 1, "pawn_miss", phylum, classs, family, Game?.InstanceId ?? "");

    public void IntializePawns(GamePlayer player)
    {
        var colour = GameController.Instance.GetColorOfPlayer(player.Index, true);
        // A second call for the same player id leaves the existing pawns as they are, and only
        // counts and logs.
        if (pidPawnsMap_.ContainsKey(player.Pid))
        {
            Count("IPN", player.Pid, $"{player.Index}");
            TWLogger.Log("PawnManager::IntializePawns: Trying to Reinit Pawn again!");
            return;
        }
        var pawns = pidPawnsMap_[player.Pid] = new(4);
        foreach (var (pawnId, cellIndex) in player.PawnPos)
        {
            var pawn = Take();
            // Lookups take the pawn id as the place in this list, so PawnPos has to yield the ids
            // in order from 0.
            pawns.Add(pawn);
            allPawns.Add(pawn);
            var cell = boardManager.GetBoardCell(cellIndex, player.Index, pawnId);
            // Without a cell the pawn is still created, at position zero and depth 0, and joins no
            // cell.
            pawn.Frame.Position = cell?.Frame.Position ?? Vector2.Zero;
            pawn.Frame.Z = cell?.GlobalZ ?? 0;
            pawn.Initialize(player.Index, pawnId, colour, cellIndex, cell, inputDispatcher);
            if (player.QuestAssetUsed.TryGetValue("pawn", out var look)) pawn.SetTheme(look);
            cell?.AddPawn(pawn);
        }
        Count("IP", player.Pid, $"{player.Index}");
    }

    private Pawn Take()
    {
        // A pooled pawn comes back hidden and perhaps scaled, so both are reset; the template is
        // copied only when the pool is empty.
        if (!pawnPool_.TryPop(out var pawn)) return Views.Copy(pawnTemplate, pawnContainer_);
        pawn.Object.SetActive(true);
        pawn.Frame.Scale = Vector2.One;
        return pawn;
    }

    public bool HasPawns(string pid) => pidPawnsMap_.ContainsKey(pid);

    /// <summary>Gives a player's pawns, as they stand, to the computer player who takes over.</summary>
    public void ReinitPawnsOnBotReplace(GamePlayer player, string oldPid)
    {
        // The same list moves to the new id, so the pawns keep their places and allPawns needs no
        // change. Nothing moves when the new id already has pawns or the old one has none.
        var isNew = !pidPawnsMap_.ContainsKey(player.Pid);
        TW.StatsController.CountV2("reconnect", 1, "reinit", "reinitPawns", isNew ? player.Pid : "no replace");
        if (!isNew) TWLogger.Log("PawnManager::ReinitPawnsOnBotReplace: Trying to Reinit Pawn again!");
        else if (pidPawnsMap_.Remove(oldPid, out var pawns)) pidPawnsMap_[player.Pid] = pawns;
    }

    public Pawn? GetPawnById(PawnIdentifier pawnIdentifier) => GetPawnById(pawnIdentifier.UserIndex, pawnIdentifier.PawnId);

    public Pawn? GetPawnById(int playerIndex, int pawnId)
    {
        // Null comes back when there is no game, no player at the index, no list for the player or
        // no such pawn, and each case is logged.
        if (Game?.GetPlayerByIndex(playerIndex) is not { } player)
        {
            TWLogger.Log($"GetPawnById player null index: {playerIndex} pawnId: {pawnId}");
            return null;
        }
        if (pidPawnsMap_.TryGetValue(player.Pid, out var pawns))
        {
            // The cast makes one comparison reject negative ids too: -1 becomes 4294967295, which
            // is beyond the count.
            if ((uint)pawnId < pawns.Count) return pawns[pawnId];
            TWLogger.Log($"GetPawnById pidPawnMap pawnCount mismatch pid: {player.Pid} index: {playerIndex} pawnId: {pawnId}");
            return null;
        }
        Count("GPI", player.Pid, $"{playerIndex}");
        TWLogger.Log($"GetPawnById pidPawnMap does not contains pid: {player.Pid} index: {playerIndex} pawnId: {pawnId}");
        return null;
    }

    /// <summary>
    /// Finds the pawn without needing a current game, and stays silent on a miss.
    /// </summary>
    public Pawn? GetPawnById(int pawnId, GamePlayer player) =>
        pidPawnsMap_.TryGetValue(player.Pid, out var pawns) && (uint)pawnId < pawns.Count ? pawns[pawnId] : null;
    public List<Pawn>? GetAllPawnsByPid(string pid) => pidPawnsMap_.GetValueOrDefault(pid);
    /// <summary>
    /// This is the live list, not a copy: adding or removing pawns while looping over it breaks the
    /// loop.
    /// </summary>
    public List<Pawn> GetAllPawns() => allPawns;

    public void SetAPawnsVisibility(bool visible)
    {
        foreach (var pawn in GetAllPawns()) pawn.Object.SetActive(visible);
    }

    /// <summary>Puts a player's pawns where the match has them, without any animation.</summary>
    public void TeleportPawnToCell(GamePlayer player)
    {
        if (!pidPawnsMap_.TryGetValue(player.Pid, out var pawns))
        {
            TWLogger.Log($" Player is not in pidPawnsMap_ {player.Pid}");
            return;
        }
        for (var i = 0; i < pawns.Count; i++)
        {
            var pawn = pawns[i];
            // Movement is stopped first, so that a running step doesn't compete with the position
            // set below.
            pawn.StopMovement();
            pawn.isSafe = false;
            var cellIndex = player.PawnPos[i];
            var cell = boardManager.GetBoardCell(cellIndex, player.Index, i);
            // The pawn leaves its old cell before it joins the new one. With the order reversed, a
            // pawn whose cell stays the same would end up removed from it. cell_ still names the
            // old cell here, as UpdateCellIndex comes last.
            pawn.cell_?.RemovePawn(pawn);
            if (cell != null)
            {
                pawn.Frame.Position = cell.Frame.Position;
                // Scale and depth are reset only for index -1; for other cells just the position
                // is set here.
                if (cellIndex == -1) (pawn.Frame.Scale, pawn.Frame.Z) = (Vector2.One, cell.GlobalZ);
                cell.AddPawn(pawn);
            }
            else TW.StatsController.CountV2("debug", 1, "cell_null", "teleport", $"{cellIndex}_{player.Index}_{i}", "", Game?.InstanceId ?? "instance_null");
            // Runs for a missing cell too: the pawn then takes the index with a null cell, but
            // stays where it was drawn.
            pawn.UpdateCellIndex(cellIndex, cell);
        }
    }

    public void ActivatePawns(int playerIndex, int pawnId)
    {
        if (PawnsOf(playerIndex) is not { } pawns || (uint)pawnId >= pawns.Count) return;
        pawns[pawnId].Activate();
    }

    public void DisablePawns(int playerIndex)
    {
        // Missing pawns are logged only for a player who is in the game and hasn't completed it.
        if (Game?.GetPlayerByIndex(playerIndex) is { SelfGameCompleted: false } player && GetAllPawnsByPid(player.Pid) == null)
            TWLogger.Log($"PawnController::DisablePawn pawns null:isGameActive{Game.IsActive()}: "
                + $"applcation opened in 10 sec {ApplicationController.Instance.HasApplicationJustOpened()}");
        foreach (var pawn in PawnsOf(playerIndex) ?? [])
            if (pawn.isActive) pawn.Deactivate();
    }

    private List<Pawn>? PawnsOf(int playerIndex) => Game?.GetPlayerByIndex(playerIndex) is { } player ? GetAllPawnsByPid(player.Pid) : null;

    public void RemoveAllPawns(string pid)
    {
        // An unknown id ends here, so removing a player twice does no harm to the pool.
        if (!pidPawnsMap_.Remove(pid, out var pawns)) return;
        foreach (var pawn in pawns)
        {
            Keep(pawn);
            allPawns.Remove(pawn);
        }
        Count("RP", pid);
    }

    public void RemoveAllPawns()
    {
        // The ids are read for the count before the map is emptied.
        Count("RAP", string.Concat(pidPawnsMap_.Keys.Select(pid => Utils.EndSubstring(pid, 3) + "_")));
        pidPawnsMap_.Clear();
        // A step that waits for a pawn goes on when it's gone, and may bring new ones.
        var pawns = allPawns.ToArray();
        // Both collections are empty before the first Cleanup, so pawns created during the loop
        // aren't wiped by a later Clear, and the loop runs over its own array.
        allPawns.Clear();
        foreach (var pawn in pawns) Keep(pawn);
    }

    private void Keep(Pawn pawn)
    {
        // Cleanup comes before the push, so whatever it sets off can't be given this same pawn by
        // Take.
        pawn.Cleanup();
        pawn.Object.SetActive(false);
        pawnPool_.Push(pawn);
    }

    public void HandlePawnEvent(PawnEvent? pawnEvent, Action onComplete) => pawnEventHandler.HandlePawnEvent(pawnEvent, onComplete);
    public void CancelPawnEvent(PawnEvent? pawnEvent) => pawnEventHandler.CancelPawnEvent(pawnEvent);
}
