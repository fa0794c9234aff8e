namespace Duzu.Backend.Games;

// What features tell the players, each their own.
public sealed partial class TableMessenger
{
    /// <summary>What players are told after the message that is about to go out; null when there is none to wait for.</summary>
    private List<(string Pid, InGamePacket Packet)>? later_;
    /// <summary>What a game that has just ended for players has brought them, by player.</summary>
    private readonly Dictionary<string, GameResult> settled_ = [];
    private int rolls_, moves_;

    public void Tell(string pid, InGamePacket packet)
    {
        if (later_ != null) later_.Add((pid, packet));
        else if (table.People.FirstOrDefault(player => player.Pid == pid) is { } player) Send(Room, player, packet);
    }

    private void TellLater()
    {
        var news = later_;
        later_ = null;
        foreach (var (pid, packet) in news ?? []) Tell(pid, packet);
    }

    public override void BroadcastBootCollect(BaseSimulationRoom room)
    {
        (rolls_, moves_) = (0, 0);
        later_ = [];
        Ask(feature =>
        {
            feature.Begin(room);
            foreach (var player in table.People) feature.Start(player.Pid);
        });
        base.BroadcastBootCollect(room);
        TellLater();
    }

    public override void BroadcastDiceRollUpdate(BaseSimulationRoom room, in TurnReport turn)
    {
        rolls_++;
        var played = new PlayedTurn(turn.Player, turn.DiceRoll, turn.Turn, IsOver(turn));
        Follow(room, played);
        base.BroadcastDiceRollUpdate(room, turn);
        Finish(room, played);
    }

    public override void BroadcastPawnMoveAck(BaseSimulationRoom room, in TurnReport turn)
    {
        moves_++;
        var played = new PlayedTurn(turn.Player, 0, turn.Turn, IsOver(turn));
        Follow(room, played);
        base.BroadcastPawnMoveAck(room, turn);
        Finish(room, played);
    }

    public override void BroadcastGameEndPacket(BaseSimulationRoom room, GameEndMetaData end, Dictionary<string, PlayerScoreInfo> scores)
    {
        if (room.GetPlayerById(end.UserId) is { } player) Follow(room, new(player, end.IsInDiceRoll ? end.RollValue : 0, end.LastTurnMeta, true));
        // This news goes before the result, which shows how far everything is.
        TellLater();
        base.BroadcastGameEndPacket(room, end, scores);
        settled_.Clear();
    }

    private static bool IsOver(in TurnReport turn) => turn.NextIndex >= 0 && turn.NextIndex != turn.Index;

    private void Follow(BaseSimulationRoom room, PlayedTurn turn)
    {
        later_ = [];
        // What several count is written in one change, for which others wait only once.
        if (turn.IsDeed(room)) Guard("The store", () => table.Database.Change(() => Ask(feature => table.Database.Part(() => feature.Follow(room, turn)))));
        else Ask(feature => feature.Follow(room, turn));
    }

    private void Finish(BaseSimulationRoom room, PlayedTurn turn)
    {
        TellLater();
        settled_.Clear();
        SuggestEmojis(room, turn);
    }

    /// <summary>
    /// Settles with the players who have a rank by now. Features hear of it in the same change, so that a tournament always knows who has won its
    /// match.
    /// </summary>
    protected override void OnRanked(BaseSimulationRoom room) => table.Database.Change(() =>
    {
        foreach (var result in table.SettleRanks())
        {
            settled_[result.Pid] = result;
            Ask(feature => table.Database.Part(() => feature.Settle(result)));
        }
    });

    /// <summary>A player's finish as all hear of it, with what the game has brought to this player.</summary>
    private WinMeta WinFor(LocalGamePlayer player, WinMeta win)
    {
        var own = settled_.GetValueOrDefault(player.Pid)?.Win ?? new();
        (own.UserId, own.Index, own.Rank, own.Rewards, own.RewardsMeta) = (win.UserId, win.Index, win.Rank, win.Rewards, win.RewardsMeta);
        return own;
    }

    public void Answer(string pid, string key, JSONNode asked)
    {
        var answer = JSONNode.Object();
        answer["error"] = "nobody knows that";
        try
        {
            if (table.Features.Select(feature => feature.Answer(pid, key, asked)).FirstOrDefault(told => told != null) is { } data)
                (answer["data"], answer["error"]) = (data, JSONNode.Null());
        }
        catch (ApiException refusal) { answer["error"] = refusal.Message; }
        catch (Exception exception)
        {
            table.Log.LogError(exception, "{Key} had no answer at a table", key);
            answer["error"] = "failed";
        }
        Tell(pid, new InGameFeatureAckPacket { FeatureKey = key, FeatureData = answer, Purse = table.Purses.BalancesOf(pid) });
    }

    private void Ask(Action<TableFeature> question)
    {
        foreach (var feature in table.Features) Guard(feature.GetType().Name, () => question(feature));
    }

    /// <summary>Runs a feature's work. When it fails, the game goes on without it.</summary>
    private void Guard(string what, Action work)
    {
        try { work(); }
        catch (Exception exception) { table.Log.LogError(exception, "{What} failed at a table", what); }
    }

    public void Hear(string pid, JSONNode said) => Ask(feature => feature.Hear(pid, (PlayerAction)said["PT"].Int, said));
    public void PlayAgain(string pid, bool wantsVoices) => Ask(feature => feature.PlayAgain(pid, wantsVoices));

    public void AddFeatures(string pid, InGamePacket packet)
    {
        if (packet is InGameFeatureAckPacket) return;
        // All get the same message, one after the other.
        packet.FeatureData = null;
        Ask(feature => feature.Complete(pid, packet));
    }
}
