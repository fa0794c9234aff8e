namespace Duzu;

/// <summary>A room on the device that stands as the live game does. It plays one turn of the player, with the die that the server has announced.</summary>
public sealed class LocalSimulationHandler
{
    /// <summary>It lives for one turn: no time runs, and nothing is counted.</summary>
    private sealed class Bystander : IRoomHost, IDisposable
    {
        public long MillisecondsNow => Utils.MillisecondsNow();
        public IDisposable After(long milliseconds, Action action) => this;
        public void Dispose() { }
    }

    private readonly BaseSimulationRoom room_;
    private readonly LocalGamePlayer me_;

    /// <param name="answer">Takes what the room tells the player.</param>
    public LocalSimulationHandler(Game game, GamePlayer me, Action<string> answer)
    {
        var isSetUp = false;
        var messenger = new LocalGameplayMessenger((pid, text) => { if (isSetUp && pid == me.Pid) answer(text); });
        room_ = BaseSimulationRoom.For(game.RuleType, messenger, new Bystander(), Random.Shared);
        room_.Initialize(game.RuleType, game.IsTeamGame() ? GameType.TYPE_2v2 : game.GameType, game.RoomId);
        room_.TakesOrderedDice = true;
        room_.RerollConf = game.RerollConf;
        var playing = game.SeatedPlayers.Where(player => player.IsActive()).ToArray();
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
            copy.IncrementGameScore(player.Score);
            copy.MarkSelfGameCompleted(player.SelfGameCompleted);
            // By some rules a lane home opens with captures.
            while (player.CanEnterHouse && !room_.CanEnterHouse(player.Index)) copy.IncrementPawnCaptured();
            room_.UpdatePlayerProgressionState(copy);
        }
        me_ = room_.GetPlayerById(me.Pid)!;
        (me_.PowerupCount, me_.RerollEnabled) = (me.PowerupCount, RerollToggleController.Instance.GetsRerolls(me));
        room_.GoOnWith(me_);
        isSetUp = true;
    }

    public void Roll(DiceRollActionPacket roll, int value)
    {
        me_.DebugDiceValue = value;
        room_.ProcessMessage(me_.Pid, roll);
    }

    public void Move(PawnMoveActionPacket move) => room_.ProcessMessage(me_.Pid, move);

    /// <summary>Where the player's pawns would land with each of these values.</summary>
    public Dictionary<int, List<CellIdentifier>> Ask(IEnumerable<int> values) => room_.ProcessMoveQueryPacket(me_.Index, values);

    /// <summary>The best that this value could do for the player.</summary>
    public PowerUpNudge GetGain(int value) => room_.GetGain(me_, value).Gain;
}
