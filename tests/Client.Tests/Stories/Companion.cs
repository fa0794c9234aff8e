/*
 * Plays the part of another person at the tables, driven by packets and by the clock of the wire.
 * Whatever the line brings goes through Hear to the scripted client and then to React, which may
 * schedule an answer after a random delay. Sit and Call bring the companion to a table, Leave
 * takes them home, and LoseLine swaps the line under a running game. IsHome decides whether
 * scheduled acts still take place.
 */
using Duzu.Backend.Tests;

namespace Duzu.Tests;

/// <summary>Somebody else at the player's tables. They play, answer, ask, begin as host, leave and lose their line by themselves, as people do.</summary>
internal sealed class Companion
{
    private readonly Wire wire_;
    /// <summary>
    /// Seeded, so the same seed and the same order of draws give the same behaviour. An additional
    /// draw anywhere shifts all later ones.
    /// </summary>
    private readonly Random moods_;
    private readonly Action<string> tell_;
    /// <summary>
    /// The client's send callback reads this field at each call, so it uses the new line as soon as
    /// Connect has replaced the old one.
    /// </summary>
    private GameLine line_ = null!;

    public Companion(Wire wire, string pid, string receipt, int seed, Action<string> tell)
    {
        (wire_, moods_, tell_) = (wire, new(seed), what => tell($"     {pid} {what}"));
        Client = new(pid, receipt, text => _ = line_.Receive(text), turn => wire.Time.After(moods_.Next(600, 2500), turn));
        Connect();
    }

    public ScriptedClient Client { get; }
    /// <summary>Whether they have left the tables, and may be called back.</summary>
    public bool IsHome { get; private set; } = true;

    /// <summary>Whether they would come to another table.</summary>
    public bool IsFree => IsHome || Client.Game is not { } table || table.IsGameOver;

    private void Connect() => line_ = new(wire_.Server, Hear);

    private void Hear(string text)
    {
        Client.Hear(text);
        React(Client.Heard[^1]);
        // React looks only at the last entry, so the list is emptied after each packet and doesn't
        // grow through a long story.
        Client.Heard.Clear();
    }

    /// <summary>
    /// IsHome is looked at when the time has come, not when the act is planned: whoever has gone
    /// home meanwhile does and tells nothing. The delay is in milliseconds, and most is exclusive.
    /// </summary>
    private void Later(int least, int most, string what, Action act) => wire_.Time.After(moods_.Next(least, most), () =>
    {
        if (IsHome) return;
        tell_(what);
        act();
    });

    private void React(InGamePacket heard)
    {
        // One draw from 0 to 19 for each packet. After a game, 0 to 8 asks for another (45%), 9 to
        // 11 leaves (15%), and the rest stays silent. The order of the cases matters, as the first
        // match wins.
        var mood = moods_.Next(20);
        switch (heard)
        {
            case RoomJoinAckPacket or RoomUpdatePacket { HackyPacket: JoinTablePacket or UserLeavePacket }: BeginAsHost(); break;
            case BootCollectPacket when mood < 2: Later(3000, 60_000, "leaves", Leave); break;
            case BootCollectPacket when mood < 4: Later(1000, 30_000, "loses their line", LoseLine); break;
            case GameEndPacket when mood < 9: Later(500, 12_000, "asks for another game", () => Client.Say(new RematchRequestPacket(Client.Game?.RoomId ?? "", 0))); break;
            case GameEndPacket when mood < 12: Later(500, 15_000, "leaves", Leave); break;
            case RematchRequestAckPacket when mood < 12: Later(300, 12_000, "says yes", () => Client.Say(new RematchAcceptPacket())); break;
            case RematchRequestAckPacket when mood < 18: Later(300, 12_000, "says no", () => Client.Say(new RematchDeclinePacket())); break;
            case RematchAckPacket when mood < 2: Later(300, 6000, "says no", () => Client.Say(new RematchDeclinePacket())); break;
            case ForceKickPacket: IsHome = Client.Game == null; break;
        }
    }

    private void BeginAsHost()
    {
        if (Client.Game is not { } table || !table.AmIHost()) return;
        wire_.Time.After(moods_.Next(4000, 15_000), () =>
        {
            // Several packets can each plan a start, and the table may change during the wait, so
            // everything is checked again; a start that comes too late does nothing.
            if (IsHome || Client.Game != table || !table.AmIHost() || table.GetSeatedPlayers() < 2 || table.IsActive() || table.IsInCountDown()) return;
            tell_("begins the game");
            Client.Say(new GameStartActionPacket(false, moods_.Next(3)));
        });
    }

    public void Sit(Action<ScriptedClient> join)
    {
        // An earlier table is left first, so that the companion sits at one table at a time.
        if (!IsHome) Leave();
        tell_("comes");
        IsHome = false;
        join(Client);
    }

    /// <summary>Hears at home that somebody wants to play again.</summary>
    public void Call(string room, RuleType rule, long bet)
    {
        // Draws of 1 and 2 out of 0 to 2 lead to an answer, so two calls in three are followed,
        // unless the companion has sat down elsewhere by then.
        if (moods_.Next(3) > 0) wire_.Time.After(moods_.Next(500, 8000), () =>
        {
            if (IsHome) Sit(client => client.Join(rule, GameType.TYPE_1v1, bet, room, flow: RoomJoinFlow.Rematch));
        });
    }

    private void Leave()
    {
        Client.Leave();
        IsHome = true;
    }

    private void LoseLine()
    {
        if (Client.Game is not { } table) return;
        // The new line is there at once, but the table hears of the return only with ComeBack, up
        // to 25 seconds later.
        line_.Close();
        Connect();
        Later(500, 25_000, "comes back", () => Client.ComeBack(table));
    }

    /// <summary>Is at home, with a line to a back end that has just been started.</summary>
    public void BeginAnew()
    {
        IsHome = true;
        Connect();
    }
}
