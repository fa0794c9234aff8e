using Duzu.Backend.Tests;
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Tests;

/// <summary>
/// A player who taps what can be tapped, at a table of the real back end, on a slow line. Client, line and tables go by one clock,
/// hundreds of times as fast as life.
/// </summary>
public abstract class SlowTable : OnlineLobby
{
    private const double Frame = 1 / 30.0, Reaction = .3;

    private readonly RoomTime time_ = new();
    private readonly long start_;
    private readonly Random habits_ = new(1);
    private GameController? match_;
    /// <summary>The seed of the next table's dice; each later table has the next one.</summary>
    protected int seed_;
    private double? rolledAt_;
    private double restsUntil_, canTakeBackUntil_;

    protected readonly Wire wire;

    protected override bool HasOneClock => true;
    protected static GameController Match => GameController.Instance;
    protected static Game Game => Match.Game!;
    protected static ComponentHolder? Table => ActionController.Instance.componentHolder_;

    /// <summary>Whether the player also rolls with power-ups, and takes rolls back.</summary>
    protected bool UsesPowerUps { get; set; }
    /// <summary>Seconds from each tap on the die until its value was known.</summary>
    protected List<double> Waits { get; } = [];

    protected SlowTable()
    {
        wire = new(backend.Games, time_);
        start_ = time_.MillisecondsNow - (long)(Clock.RealTime * 1000);
        PutLine();
    }

    /// <summary>Whoever signs in again has a match of their own, whose line would be a real one: too slow for the test's clock.</summary>
    protected void PutLine()
    {
        if (match_ == Match) return;
        match_ = Match;
        Match.Processed.Add(Hear);
        stage.Scenes.FindComponents<GameConnectionHandler>(false).Single().Dial = address => TestLine.Create(address, wire);
    }

    protected override void Replace(IServiceCollection services) =>
        services.AddSingleton<Func<ITableThread>>(() => new TestThread(time_)).AddSingleton<Func<Random>>(() => new Random(seed_++));

    private void Hear(InGamePacket packet)
    {
        if (rolledAt_ is { } start && (packet is SelfRollAckPacket || packet is DiceRollAckPacket roll && roll.Index == Match.MyIndex))
        {
            rolledAt_ = null;
            // So it has when somebody finishes.
            if (!Game.HasPlayerWon(Match.MyIndex)) Waits.Add(Clock.RealTime - start);
        }
        if (packet is SelfRollAckPacket) canTakeBackUntil_ = Clock.RealTime + 2;
        else if (packet is TurnAckPacket) canTakeBackUntil_ = 0;
    }

    protected void Join(RuleType rule, GameType type, int seed = 1, long bet = 100)
    {
        seed_ = seed;
        DuzuCache.StreakInfoShown = true;
        PutLine();
        Match.TryRoomJoin(rule, type, bet, ConstantsDuzu.GameColorOrder[0]);
        AwaitGame();
    }

    /// <summary>Somebody else for the player's table, whose line is good.</summary>
    /// <param name="reaction">Milliseconds until they roll or move.</param>
    protected ScriptedClient NewPlayer(int reaction = 1500)
    {
        GameLine line = null!;
        var (player, _) = backend.Players.Create("IN", 0);
        var client = new ScriptedClient(player.Pid, Service<Receipts>().Issue(player.Pid), text => line.Receive(text), turn => wire.Time.After(reaction, turn));
        line = new(wire.Server, client.Hear);
        return client;
    }

    /// <summary>Waits until the game that the player has asked for begins.</summary>
    protected void AwaitGame(Game? before = null) => Pass(() =>
    {
        // No table lets the player in without it, nor waits for it: the clock is faster than calls.
        LoopbackServer.Await(stage, () => !UserController.Instance.IsReceiptFetchInProgress());
        return Match.IsActive() && Game != before;
    });

    /// <summary>Lets time go by for client, line and tables until something happens.</summary>
    protected void Pass(Func<bool> happened, [CallerArgumentExpression(nameof(happened))] string what = "")
    {
        for (var end = Clock.RealTime + 3600; !happened();)
        {
            if (Clock.RealTime > end) Assert.Fail($"It didn't happen within an hour: {what}\nTo be read is: {string.Join('|', play.Texts)}");
            stage.Step(Frame);
            time_.Pass(start_ + (long)(Clock.RealTime * 1000) - time_.MillisecondsNow);
            OnStep();
        }
    }

    /// <summary>Lets so many seconds go by for client, line and tables.</summary>
    protected void Pass(double seconds)
    {
        var end = Clock.RealTime + seconds;
        Pass(() => Clock.RealTime >= end);
    }

    /// <summary>Rolls and moves, each a moment after it's possible, until something is reached.</summary>
    protected void PlayOn(Func<bool> isReached, [CallerArgumentExpression(nameof(isReached))] string what = "") => Pass(() =>
    {
        if (isReached()) return true;
        if (Table is not { boardComponent.IsInitialized: true } table || Match.Game is not { MyIndex: >= 0 } game) return false;
        var pawn = table.PawnManager.GetAllPawns().Find(pawn => pawn.isActive);
        var die = table.PlayerController.GetPlayerComponent(game.MyIndex)!.DiceRef;
        if (pawn == null && !(Match.IsMyTurn() && die is { IsRunning: true, CanTap: true, isRolling_: false } && IsFree(die.Object)))
            restsUntil_ = Clock.RealTime + Reaction;
        if (Clock.RealTime < restsUntil_) return false;
        restsUntil_ = Clock.RealTime + Reaction;
        if (UsesPowerUps && Clock.RealTime < canTakeBackUntil_ && habits_.Next(2) == 0) Match.InputDispatcher.OnDiceReroll(game.MyIndex);
        else if (pawn != null) play.Tap(pawn.Frame.Position);
        else if (UsesPowerUps && game.GetMyPlayer()!.PowerupCount > 0 && habits_.Next(5) == 0)
            Match.InputDispatcher.OnDiceClick(game.MyIndex, $"{habits_.Next(1, 5)}");
        else Roll(die);
        return false;
    }, what);

    private void Roll(Dice die)
    {
        // At the end of a Rush the server has the last word.
        rolledAt_ = Match.IsRush() && Game.GetSecondsRemaining() <= 2 ? null : Clock.RealTime;
        play.Tap(die.Object);
    }

    /// <summary>Whether nothing lies over an item: before a game of teams, the teams are presented on top of the table.</summary>
    protected bool IsFree(SceneObject item) =>
        stage.Pointers.At(item.Frame.ToWorld(item.Frame.Box.Center)).FirstOrDefault()?.Object is { } top && (top.IsWithin(item) || item.IsWithin(top));
}
