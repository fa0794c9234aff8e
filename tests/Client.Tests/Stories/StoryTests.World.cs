using System.Collections.Concurrent;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Logging;
using Microsoft.Extensions.Logging.Abstractions;

namespace Duzu.Tests;

// What lies between the player and the back end. All of it goes by the test's clock, so that a story is the same each time.
public sealed partial class StoryTests
{
    /// <summary>Milliseconds between two looks at what the lobby and the tables tell each other.</summary>
    private const long Beat = 500;
    /// <summary>Milliseconds between two reports that the player is in the lobby.</summary>
    private const long Report = 15_000;
    /// <summary>Milliseconds after which a table takes a silent line for lost.</summary>
    private const long LongestSilence = 30_000;

    private readonly Complaints complaints_ = new();
    private long reported_ = -Report, news_;

    /// <summary>What the back end has logged.</summary>
    private sealed class Complaints : ILoggerProvider, ILogger
    {
        public ConcurrentQueue<string> All { get; } = [];

        /// <summary>The web server complains of a busy machine, which is no fault of the back end.</summary>
        public ILogger CreateLogger(string category) => category == "Microsoft.AspNetCore.Server.Kestrel" ? NullLogger.Instance : this;
        public IDisposable? BeginScope<T>(T state) where T : notnull => null;
        public bool IsEnabled(LogLevel level) => level >= LogLevel.Warning;
        public void Log<T>(LogLevel level, EventId id, T state, Exception? failure, Func<T, Exception?, string> format) =>
            All.Enqueue($"{format(state, failure)} {failure}");
        public void Dispose() { }
    }

    protected override void Replace(IServiceCollection services)
    {
        base.Replace(services);
        services.AddSingleton<ILoggerProvider>(complaints_);
    }

    /// <summary>The router's own line would be a real one, too slow for the test's clock.</summary>
    protected override string? Deliver(string path, string answer) => answer.Replace("newDefaultRouter", "noRouter", StringComparison.Ordinal);

    /// <summary>Calls take no time: the test's clock stands until they are answered.</summary>
    protected override void OnStep()
    {
        if (NetworkController.Instance.OpenCalls > 0) LoopbackServer.Await(stage, () => NetworkController.Instance.OpenCalls == 0);
    }

    /// <summary>Cuts the line for a moment, or for longer than a table waits.</summary>
    /// <returns>The seconds until it's mended.</returns>
    private double CutFor(int number)
    {
        foreach (var end in wire.Ends) wire.Time.After(LongestSilence, end.Close);
        wire.Ends.Clear();
        wire.Cut();
        var (cut, seconds) = (wire.Cuts, (number % 10) switch { < 4 => .3 + number % 7 * .4, < 9 => 4 + number % 13, _ => 40 });
        wire.Time.After((long)(1000 * seconds), () => { if (wire.Cuts == cut) wire.Mend(); });
        return seconds;
    }

    private static readonly Dictionary<RuleType, GameRule> rules_ = (Dictionary<RuleType, GameRule>)GameRulesConfiguration.Packed.Rules;
    private readonly GameRule rush_ = rules_[RuleType.RUSH];

    /// <summary>In a story a Rush takes twenty seconds.</summary>
    private void ShortenRush()
    {
        var brief = rush_;
        brief.GameTimer = 20_000;
        rules_[RuleType.RUSH] = brief;
    }

    public override void Dispose()
    {
        rules_[RuleType.RUSH] = rush_;
        base.Dispose();
    }

    private bool hasRestarted_;

    private void Restart()
    {
        hasRestarted_ = true;
        wire.Cut();
        RestartBackend();
        wire.Server = backend.Games;
        wire.Mend();
        Answer();
        foreach (var companion in companions_) companion.BeginAnew();
    }

    /// <summary>Plays the router's part: the tables hear who is in the lobby, and the lobby who wants to play again, and what games cost and bring.</summary>
    private void Answer()
    {
        backend.Games.CanBeCalled = pid => pid == Player.Pid ? !wire.IsCut && InLobby : companions_.Exists(other => other.Client.Pid == pid && other.IsHome);
        backend.Games.Call = (pid, call, lasts) =>
        {
            call.ExpireTimeMS = UserController.Instance.ServerNow + lasts;
            if (pid == Player.Pid) wire.Carry(wire.Cuts, () => Match.RematchPlugin.OnRematchStatus(call));
            else companions_.Find(other => other.Client.Pid == pid)!.Call(call.roomId, rule_, Bet);
        };
    }

    private void Follow()
    {
        wire.Time.After(Beat, Follow);
        CheckBets();
        if (!SceneController.Instance.IsInLobby()) (reported_, goneAt_) = (-Report, null);
        else if (!wire.IsCut && wire.Time.MillisecondsNow - reported_ >= Report)
        {
            reported_ = wire.Time.MillisecondsNow;
            wire.Carry(wire.Cuts, () =>
            {
                if (SceneController.Instance.IsInLobby() && !Match.IsJoiningRoom()) goneAt_ ??= wire.Time.MillisecondsNow;
                backend.Games.OnInLobby(Player.Pid);
            });
        }
        var news = Count("reason LIKE 'bet %' OR (reason LIKE 'game %' OR reason LIKE 'level %') AND coins > 0");
        if (news > news_ && InLobby) UserController.Instance.FetchPlayerReceipt(false);
        news_ = news;
    }

    private long Count(string what) =>
        backend.Database.Query($"SELECT count(*) FROM ledger WHERE pid = $pid AND ({what})", row => row.GetInt64(0), ("$pid", Player.Pid))[0];
}
