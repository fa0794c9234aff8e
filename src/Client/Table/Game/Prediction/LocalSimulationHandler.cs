namespace Duzu;

/// <summary>A room on the device that stands as the live game does. It plays one turn of the player, with the dice that the server has announced.</summary>
public sealed class LocalSimulationHandler
{
    /// <summary>
    /// The host of a room that lives for one turn, in which no time passes. It counts the player's actions for the match's statistics, but not how the room was
    /// set up.
    /// </summary>
    private sealed class Bystander(long now, Game game) : IRoomHost, IRoomStatistics, IDisposable
    {
        public bool IsSetUp;

        public long MillisecondsNow => now;
        public IRoomStatistics? Statistics => IsSetUp ? this : null;
        public bool CountsHighlights => ExperimentController.Variant(ExperimentNames.DUZU_STATS_FREEZE) == 2;
        public IDisposable After(long milliseconds, Action action) => this;
        public void Dispose() { }

        public void CountV2(string counter, int count, string kingdom, string phylum, string classs, string family, string genus) =>
            TW.StatsController.CountV2(counter, count, counter == "game_end" ? "simulation" : kingdom, phylum, classs, family,
                genus == game.RoomId ? game.InstanceId : genus);
    }

    private readonly BaseSimulationRoom room_;
    private readonly LocalGamePlayer me_;
    /// <summary>Whether the room's messages are dropped, because they say what is known already.</summary>
    private bool blockPacketToClient_ = true;

    /// <param name="answer">Takes what the room tells the player.</param>
    public LocalSimulationHandler(Game game, GamePlayer me, Action<string> answer)
    {
        var messenger = new LocalGameplayMessenger((pid, text) => { if (!blockPacketToClient_ && pid == me.Pid) answer(text); });
        var playing = game.SeatedPlayers.Where(player => player.IsActive()).ToArray();
        // Of equal scores the earlier ranks higher: what is scored now is the latest.
        var host = new Bystander(playing.Max(player => player.ScoreInfo.LastScoreUpdatedTime) + 1, game);
        room_ = BaseSimulationRoom.For(game.RuleType, messenger, host, Random.Shared);
        room_.Initialize(game.RuleType, game.IsTeamGame() ? GameType.TYPE_2v2 : game.GameType, game.RoomId);
        room_.TakesOrderedDice = true;
        room_.RerollConf = game.RerollConf;
        foreach (var player in playing)
        {
            var copy = room_.CreateNewPlayer(player.Pid, player.Name);
            copy.SetIndex(player.Index);
            copy.SetTeamId(player.TeamId);
            room_.AddUser(copy);
        }
        room_.ProcessMessage(me.Pid, new GameStartActionPacket(false, 0));
        foreach (var player in playing)
        {
            var copy = room_.GetPlayerById(player.Pid)!;
            copy.InitPawnPositions([.. player.PawnPos.Select(pawn => room_.ConvertToActualCellIndex(pawn.Value))]);
            copy.IncrementGameScore(player.ScoreInfo.OwnScore);
            copy.LastScoreUpdatedTime = player.ScoreInfo.LastScoreUpdatedTime;
            copy.MarkSelfGameCompleted(player.SelfGameCompleted);
            // By some rules a lane home opens with captures.
            while (player.CanEnterHouse && !room_.CanEnterHouse(player.Index)) copy.IncrementPawnCaptured();
            room_.UpdatePlayerProgressionState(copy);
        }
        me_ = room_.GetPlayerById(me.Pid)!;
        room_.GoOnWith(me_);
        room_.TurnCount = game.CurrentRollIndex;
        host.IsSetUp = true;
        blockPacketToClient_ = false;
    }

    public void Roll(DiceRollActionPacket roll, int value, bool canBeTakenBack)
    {
        me_.DebugDiceValue = value;
        (me_.PowerupCount, me_.RerollEnabled) = (1, canBeTakenBack);
        room_.ProcessMessage(me_.Pid, roll);
    }

    public void RollAgain(int value)
    {
        me_.DebugRerollValue = value;
        room_.ProcessMessage(me_.Pid, new RerollAction());
    }

    /// <summary>Lets the roll stand: it can't be taken back any more.</summary>
    public void KeepRoll() => room_.KeepRoll();

    public void Move(PawnMoveActionPacket move) => room_.ProcessMessage(me_.Pid, move);

    /// <summary>Plays what the server says has been played, silently.</summary>
    public void ProcessSimulationPacket(InGamePacket answer)
    {
        blockPacketToClient_ = true;
        if (answer is SelfRollAckPacket held) ProccessSelfRollAck(held);
        else if (answer is DiceRollAckPacket roll) ProcessDiceRollAck(roll);
        if (answer is TurnAckPacket { PawnProgressArray: [var step, ..] }) Move(new(step.UserIndex, step.PawnId, 0));
        blockPacketToClient_ = false;
    }

    private void ProccessSelfRollAck(SelfRollAckPacket packet) => Roll(new(packet.Index, Powers.NONE.Id()), packet.DiceRoll, canBeTakenBack: true);

    private void ProcessDiceRollAck(DiceRollAckPacket packet)
    {
        if (packet.diceRollType is DiceRollType.REROLL_TIMED_OUT or DiceRollType.ROLL_DURING_PAWN_MOVE) KeepRoll();
        else Roll(new(packet.Index, Powers.NONE.Id()), packet.DiceRoll, canBeTakenBack: false);
    }

    /// <summary>By value, the cells where the player's pawns would land with it.</summary>
    public Dictionary<int, List<CellIdentifier>> Ask(IEnumerable<int> values, IReadOnlyCollection<int>? pawns) =>
        room_.ProcessMoveQueryPacket(me_.Index, values, pawns);

    /// <summary>The best that this value could do for the player.</summary>
    public PowerUpNudge GetGain(int value) => room_.GetGain(me_, value).Gain;
}
