using System.Collections.Concurrent;
using Duzu.Backend.Events;

namespace Duzu.Backend.CollectionEvent;

/// <summary>
/// The tokens at one table. A player whose pawn ends its move on a token has it at once, whatever becomes of the game; computer players take tokens, too. For a
/// player who is away the computer takes none: they stay for those who play.
/// </summary>
/// <param name="events">The events, for all tables.</param>
/// <param name="tables">The table where each player plays.</param>
public sealed class TableCollection(CollectionEvents events, ConcurrentDictionary<string, TableCollection> tables) : TableFeature
{
    /// <summary>The people who see tokens; newcomers play without them.</summary>
    private readonly HashSet<string> here_ = [];
    private readonly Dictionary<string, int> taken_ = [];
    private readonly HashSet<string> finished_ = [];
    private TokenBoard? board_;

    public override void Begin(BaseSimulationRoom room)
    {
        taken_.Clear();
        finished_.Clear();
        board_ = events.IsOpen && here_.Count > 0 ? new(room, events.Rules.Waves, Random.Shared) : null;
    }

    /// <summary>Forgets the last game's tokens: whoever comes meanwhile isn't told of them.</summary>
    public override void PlayAgain(string pid, bool wantsVoices) => board_ = null;

    public override void Complete(string pid, InGamePacket packet)
    {
        if (packet is not GameStatePacket state) return;
        if (packet is not BootCollectPacket && events.TakesPart(pid))
        {
            here_.Add(pid);
            tables[pid] = this;
        }
        state.Collection = board_ != null && here_.Contains(pid) ? Describe(pid, board_) : null;
    }

    private CollectionInitPacketData Describe(string pid, TokenBoard board)
    {
        var modifier = events.ModifierOf(pid);
        return new()
        {
            items = board.Cells, leftToCollect = board.Left, allUserProgress = new(taken_),
            pointModifierType = modifier > 1 ? "multiply" : "", pointModifierQty = modifier > 1 ? modifier : 0,
        };
    }

    public override void Follow(BaseSimulationRoom room, PlayedTurn turn)
    {
        if (board_ == null) return;
        var player = turn.Player;
        if (player.IsABot || here_.Contains(player.Pid) && !player.AutoPlay)
            foreach (var step in turn.Moves.PawnProgressDetails)
                if (board_.Take(step.To)) Take(room, player, room.GetChangePosition(step.To));
        var before = board_.Cells;
        if (turn.IsOver && board_.Lay()) TellAll(room, _ => new() { Cells = new() { added = [.. board_.Cells.Except(before)] } });
    }

    private void Take(BaseSimulationRoom room, LocalGamePlayer player, int cell)
    {
        if (!player.IsABot) events.Add(player.Pid, 1);
        var taken = taken_[player.Pid] = taken_.GetValueOrDefault(player.Pid) + 1;
        TellAll(room, pid => new()
        {
            Cells = new() { removed = [cell] }, collectingPid = player.Pid, collected = taken, collectedCell = cell,
            Points = pid == player.Pid ? 1 : 0,
        });
    }

    private void TellAll(BaseSimulationRoom room, Func<string, CollectionChaalEndPacket> news)
    {
        foreach (var pid in here_)
        {
            var told = news(pid);
            told.maxLeftToBeCollected = board_!.Left;
            Tell(pid, new PostChaalEndPacket { RoomId = room.RoomId, collectionEvent = told });
        }
    }

    /// <summary>
    /// Counts a player's tokens when their game is over, with the factor of the bet; whoever has the most gets some on top. Runs within the change that pays
    /// the prize.
    /// </summary>
    public void Finish(GameResult result)
    {
        var (pid, told) = (result.Pid, result.Win);
        if (board_ == null || taken_.GetValueOrDefault(pid) is not (> 0 and var taken) || !finished_.Add(pid)) return;
        var (modifier, factor) = (events.ModifierOf(pid), events.FactorOf(result));
        var points = (int)Math.Round(taken * modifier * factor, MidpointRounding.AwayFromZero);
        var most = taken_.All(other => other.Key == pid || other.Value < taken) ? events.Rules.MostCollected : 0;
        events.Add(pid, points - taken + most);
        told.Collection = new() { actualProgress = taken, gameWonBonus = taken * (modifier - 1), mostCollectedBonus = most };
        BetFactors.Stamp(CollectionEvents.Name, told, taken * modifier, (double)points / (taken * modifier));
    }

    public override void Leave(string pid)
    {
        here_.Remove(pid);
        tables.TryRemove(new(pid, this));
    }

    public override void Close()
    {
        foreach (var pid in here_.ToArray()) Leave(pid);
    }
}
