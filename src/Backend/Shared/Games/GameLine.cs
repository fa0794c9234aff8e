namespace Duzu.Backend.Games;

/// <summary>One client's link to the game server, whatever carries it.</summary>
/// <param name="deliver">Takes the texts for the client. It never waits.</param>
public sealed class GameLine(GameServer server, Action<string> deliver)
{
    private static long opened_;
    private volatile GameTable? table_;

    /// <summary>The line's number: a later one has a higher one.</summary>
    internal long Number { get; } = Interlocked.Increment(ref opened_);

    /// <summary>The player at the other end, once that is proven.</summary>
    public string Pid { get; internal set; } = "";
    internal GameTable? Table { get => table_; set => table_ = value; }
    /// <summary>The doubt whether the player is still there: they are said to be in the lobby, and have said nothing over this line since.</summary>
    internal volatile object? Doubt;
    /// <summary>What the client's features have sent along when it asked for a table, by their keys.</summary>
    internal JSONNode Said { get; private set; } = JSONNode.None;

    public void Send(InGamePacket packet) => deliver(GameInMessagesFactory.Encode(packet));

    internal void SendText(string text) => deliver(text);

    /// <summary>Takes a text from the client. What isn't a message, or not one for this moment, changes nothing.</summary>
    /// <returns>Done when the table has dealt with it, so that nobody can bury a table in messages.</returns>
    public Task Receive(string text)
    {
        Doubt = null;
        var message = JSONNode.ParseOrNone(text);
        if (message["MP"]["GFPD"] is { Exists: true } said && Table == null) Said = JSONNode.ParseOrNone(said.Text);
        switch (message[PacketConstants.HEADER.MESSAGE_ID].Text)
        {
            case HeartbeatClientAckPacket.Id: break;
            case RoomJoinPacket.Id when Table == null: return server.Join(this, Records.Read<RoomJoinPacket>(message).MP);
            case ReconnectPacket.Id when Table == null: return server.Reconnect(this, Records.Read<ReconnectPacket>(message).MP);
            case ClosePacket.Id when Table == null: server.SendBalances(this, new() { gameExitType = message["MP"]["ETG"].Int }); break;
            default: return Table is { } table ? table.Run(() => table.Receive(this, message)) : Task.CompletedTask;
        }
        return Task.CompletedTask;
    }

    public void Close()
    {
        if (Table is { } table) table.Post(() => table.LoseLine(this));
    }
}
