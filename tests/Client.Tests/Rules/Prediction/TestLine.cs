using Duzu.Backend.Games;
using Duzu.Tests.Rules;

namespace Duzu.Tests;

/// <summary>What lies between a player and the tables: each message takes its time, and nothing gets through while it is cut.</summary>
public sealed class Wire(GameServer server, RoomTime time)
{
    public GameServer Server => server;
    public RoomTime Time => time;
    /// <summary>Milliseconds from one end to the other.</summary>
    public int Delay { get; set; }
    public bool IsCut { get; set; }

    private long heldUntil_;

    /// <summary>Nothing arrives for so many milliseconds, and then all at once.</summary>
    public void Hold(int milliseconds) => heldUntil_ = time.MillisecondsNow + milliseconds;

    public void Carry(Action arrive)
    {
        if (!IsCut) time.After(Math.Max(Delay, heldUntil_ - time.MillisecondsNow), arrive);
    }
}

/// <summary>The client's line to tables in the same process, by the test's own time.</summary>
public sealed class TestLine : Connection
{
    private const long Heartbeat = 5000;

    private Wire wire_ = null!;
    private GameLine line_ = null!;
    private bool isClosed_;

    public static TestLine Create(string address, Wire wire)
    {
        var line = Create<TestLine>(address);
        line.wire_ = wire;
        line.line_ = new(wire.Server, text => wire.Carry(() => line.Queue(() => line.messageListener_(line, text))));
        return line;
    }

    public override void ConnectWs()
    {
        wsConnecting_ = true;
        // There and back.
        wire_.Carry(() => wire_.Carry(() => Queue(() =>
        {
            (wsConnecting_, wsReady_) = (false, true);
            openListener_(this);
            Beat();
        })));
    }

    private void Beat()
    {
        if (isClosed_) return;
        line_.Send("HB");
        wire_.Time.After(Heartbeat, Beat);
    }

    public override void SendMessage(string text) => wire_.Carry(() => line_.Receive(text));
    public override bool IsReadyState() => wsReady_;

    public override void Close()
    {
        if (!isClosed_) wire_.Carry(line_.Close);
        (isClosed_, wsReady_) = (true, false);
        base.Close();
    }
}
