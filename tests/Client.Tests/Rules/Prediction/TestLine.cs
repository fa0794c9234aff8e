namespace Duzu.Tests;

/// <summary>What lies between a player and the tables: each message takes its time.</summary>
public sealed class Wire(GameServer server, RoomTime time)
{
    /// <summary>When the line is free again: no message overtakes one that is still on its way.</summary>
    private long free_;

    /// <summary>The tables to which lines lead that are opened from now on.</summary>
    public GameServer Server { get; set; } = server;
    public RoomTime Time => time;
    /// <summary>The parts of messages, in either direction, that other clients and servers wouldn't know.</summary>
    public HashSet<string> Unknown { get; } = [];
    /// <summary>The tables' ends of all lines that were opened.</summary>
    public List<GameLine> Ends { get; } = [];
    /// <summary>All messages that the client has sent.</summary>
    public List<string> Said { get; } = [];
    /// <summary>Milliseconds from one end to the other.</summary>
    public int Delay { get; set; }
    /// <summary>Changes each message to the client, for instance to what another server would say.</summary>
    public Func<string, string> Retell { get; set; } = text => text;
    /// <summary>Whether all lines are cut, and none can be opened.</summary>
    public bool IsCut { get; private set; }
    /// <summary>How often lines were cut. A line from before a cut is dead, and nobody is told of its end.</summary>
    public int Cuts { get; private set; }

    public void Cut() => (IsCut, Cuts) = (true, Cuts + 1);
    public void Mend() => IsCut = false;

    /// <summary>Nothing arrives for so many milliseconds, and then all at once.</summary>
    public void Hold(int milliseconds) => free_ = Math.Max(free_, time.MillisecondsNow + milliseconds);

    public void Carry(int line, Action arrive)
    {
        free_ = Math.Max(free_, time.MillisecondsNow + Delay);
        time.After(free_ - time.MillisecondsNow, () => { if (line == Cuts && !IsCut) arrive(); });
    }
}

/// <summary>The client's line to tables in the same process, by the test's own time.</summary>
public sealed class TestLine : Connection
{
    private const long Heartbeat = 5000, LongestConnect = 10_000;

    private Wire wire_ = null!;
    private GameLine line_ = null!;
    private int number_;
    private bool isClosed_;

    public static TestLine Create(string address, Wire wire)
    {
        var line = Create<TestLine>(address);
        (line.wire_, line.number_) = (wire, wire.Cuts);
        line.line_ = new(wire.Server, text =>
        {
            wire.Unknown.UnionWith(KnownFrames.Unknown(text));
            line.Carry(() => line.Queue(() => line.messageListener_(line, wire.Retell(text))));
        });
        wire.Ends.Add(line.line_);
        return line;
    }

    private void Carry(Action arrive) => wire_.Carry(number_, arrive);

    public override void ConnectWs()
    {
        wsConnecting_ = true;
        // There and back.
        Carry(() => Carry(() => Queue(() =>
        {
            (wsConnecting_, wsReady_) = (false, true);
            openListener_(this);
            Beat();
        })));
        wire_.Time.After(LongestConnect, () => Queue(() =>
        {
            if (!wsConnecting_) return;
            wsConnecting_ = false;
            closeListener_(this, "timeout");
        }));
    }

    private void Beat()
    {
        if (isClosed_) return;
        line_.Send(new HeartBeatPacket());
        wire_.Time.After(Heartbeat, Beat);
    }

    public override void SendMessage(string text)
    {
        wire_.Said.Add(text);
        wire_.Unknown.UnionWith(KnownFrames.Unknown(text, toServer: true));
        Carry(() => line_.Receive(text));
    }
    public override bool IsReadyState() => wsReady_;

    public override void Close()
    {
        if (!isClosed_) Carry(line_.Close);
        (isClosed_, wsReady_) = (true, false);
        base.Close();
    }
}
