/*
 * Talks to a LocalGameServer as people at a device would, in encoded text, and checks what they
 * hear and how many rooms remain. A Person is one connection: Say sends a packet, and the answers
 * are decoded into Heard, from which the tests learn the room, the seat and whose turn it is. The
 * server gets its time from time_, so what it has scheduled waits until a test calls RunNext or
 * Pass.
 */
namespace Duzu.Tests;

public class LocalGameServerTests
{
    private readonly RoomTime time_ = new();
    private readonly LocalGameServer server_;

    /// <summary>
    /// The factory starts each Random from the same seed, which makes the rolls repeatable.
    /// </summary>
    public LocalGameServerTests() => server_ = new(time_, () => new Random(5));

    /// <summary>A person at the device: decodes what it hears as the game does, and plays when it is its turn.</summary>
    private sealed class Person
    {
        private readonly LocalGameServer server_;
        public string Pid { get; }
        public List<InGamePacket> Heard { get; } = [];
        /// <summary>
        /// Throws unless exactly one join acknowledgement has been heard, so it is of use only
        /// after a Join that succeeded, and Leave depends on it.
        /// </summary>
        public string RoomId => Heard.OfType<RoomJoinAckPacket>().Single().RoomId;

        public Person(LocalGameServer server, string pid)
        {
            (server_, Pid) = (server, pid);
            // The Person object itself identifies the connection, not its Pid, so two of them may
            // share a Pid. Text that can't be decoded throws instead of being skipped.
            server.OnConnectionCreated(this, text => Heard.Add(GameInMessagesFactory.Decode(text) ?? throw new InvalidOperationException(text)));
        }

        public void Say(WsGameMessage message) => server_.OnClientMessage(this, message.ToText());

        public void Join(RuleType rule, GameType kind, string roomId = "") =>
            Say(new RoomJoinPacket(Pid, $"{Pid}'s name", "", (int)rule, (int)kind, roomId));

        public void Leave()
        {
            Say(new ClosePacket(Pid, "", RoomId, 1, ""));
            server_.CloseConnection(this);
        }
    }

    [Theory]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_1v1, 1)]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_4p, 3)]
    [InlineData(RuleType.BOLT, GameType.TYPE_4p, 3)]
    [InlineData(RuleType.RUSH, GameType.TYPE_4p, 3)]
    [InlineData(RuleType.DASH_DEATH, GameType.TYPE_1v1, 1)]
    public void A_person_plays_the_computer_to_the_end(RuleType rule, GameType kind, int bots)
    {
        var person = new Person(server_, "me");
        person.Join(rule, kind);
        var joined = Assert.IsType<RoomJoinAckPacket>(Assert.Single(person.Heard));
        Assert.Equal(((int)rule, (int)kind, -1), (joined.GameRuleType, joined.GameType, joined.CurrentIndex));
        Assert.NotNull(joined.RoomInfo);
        var me = joined.PlayerInfoMap!["me"];

        person.Say(new GameStartActionPacket(false, bots));
        Assert.Equal(bots, person.Heard.OfType<RoomJoinUpdatePacket>().Count());
        for (var i = 0; person.Heard[^1] is not GameEndPacket; i++)
        {
            Assert.True(i < 5000, "no end");
            // Takes from the last message who acted, who rolls next and which pawns may move. A
            // negative NextIndex after a roll means that the roller still has to move a pawn;
            // after a move it means that the same player rolls again. With seat 0, a roll with -1
            // leads to a pawn move, and a move with -1 to another roll.
            var (index, next, highlight) = person.Heard[^1] switch
            {
                BootCollectPacket start => (-1, start.CurrentIndex, null),
                DiceRollAckPacket roll => (roll.Index, roll.NextIndex, roll.PawnHighlight),
                PawnMoveAckPacket move => (move.Index, move.NextIndex < 0 ? move.Index : move.NextIndex, null),
                var other => throw new InvalidOperationException(other.GetType().Name),
            };
            if (next == me.index) person.Say(new DiceRollActionPacket(me.index, "0"));
            else if (next < 0 && index == me.index) person.Say(new PawnMoveActionPacket(me.index, highlight!.Single().Value[0].PawnId, 0));
            else Assert.True(time_.RunNext());
        }
        var end = (GameEndPacket)person.Heard[^1];
        Assert.Equal(bots + 1, end.WinMeta.RewardsMeta.Select(result => result.UserId).Distinct().Count());
        if (rule != RuleType.RUSH) Assert.Equal(Enumerable.Range(1, bots + 1), end.WinMeta.RewardsMeta.Select(result => result.Rank));
        person.Leave();
        Assert.Equal(0, server_.RoomCount);
    }

    [Fact]
    public void Several_people_play_at_one_device()
    {
        var people = new[] { "a", "b", "c" }.Select(pid => new Person(server_, pid)).ToArray();
        people[0].Join(RuleType.CLASSIC, GameType.TYPE_4p);
        people[1].Join(RuleType.CLASSIC, GameType.TYPE_4p, people[0].RoomId);
        people[2].Join(RuleType.CLASSIC, GameType.TYPE_4p, people[0].RoomId);
        people[0].Say(new GameStartActionPacket(false, 0));
        Assert.All(people, person => Assert.Single(person.Heard.OfType<BootCollectPacket>()));

        people[0].Say(new PlayerKickPacket("b"));
        var left = people[2].Heard.OfType<RoomUpdatePacket>().Select(update => update.HackyPacket).OfType<UserLeavePacket>().Single();
        Assert.Equal("b", left.Pid);
        // With "b" kicked out already, this leaves "a" alone at the table, which ends the game
        // with "a" in first place.
        people[2].Leave();
        Assert.Equal("a", Assert.IsType<GameEndPacket>(people[0].Heard[^1]).WinMeta.RewardsMeta[0].UserId);
    }

    [Fact]
    public void A_room_without_people_is_removed()
    {
        var person = new Person(server_, "me");
        person.Join(RuleType.CLASSIC, GameType.TYPE_4p);
        person.Say(new GameStartActionPacket(false, 3));
        // The connection drops without a ClosePacket. The three computer players don't keep the
        // room, and nothing of theirs may stay scheduled.
        server_.CloseConnection(person);
        Assert.Equal(0, server_.RoomCount);
        Assert.False(time_.RunNext());
    }

    [Fact]
    public void Leaving_an_old_game_does_not_touch_the_new_one()
    {
        // One player on two connections: were rooms looked up by Pid alone, leaving the old game
        // could end the new one.
        var (old, current) = (new Person(server_, "me"), new Person(server_, "me"));
        old.Join(RuleType.CLASSIC, GameType.TYPE_4p);
        old.Say(new GameStartActionPacket(false, 3));
        time_.Pass(1);
        current.Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        old.Leave();
        current.Say(new GameStartActionPacket(false, 1));
        Assert.Equal(1, server_.RoomCount);
        Assert.All(current.Heard.OfType<BootCollectPacket>(), start => Assert.Equal(current.RoomId, start.RoomId));
        Assert.Single(current.Heard.OfType<BootCollectPacket>());
    }

    public static TheoryData<string> Senseless =>
    [
        "", "no message", """{"MI":"ia"}""", """{"MI":"HB","MP":{}}""", """{"MI":"jr","MP":{"UI":"me","RI":"gone"}}""",
        new SendGiftActionPacket().ToText(), new PawnMoveActionPacket(77, 99, 0).ToText(),
    ];

    [Theory, MemberData(nameof(Senseless))]
    public void Messages_that_make_no_sense_change_nothing(string text)
    {
        var person = new Person(server_, "me");
        server_.OnClientMessage(person, text);
        Assert.Empty(person.Heard);
        person.Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        person.Say(new GameStartActionPacket(false, 1));
        // Counted with no time passing since the start, so only the text below could add a
        // message. The join request is left out there and is tested before the join only.
        var heard = person.Heard.Count;
        if (!text.Contains("jr")) server_.OnClientMessage(person, text);
        Assert.Equal(heard, person.Heard.Count);
    }
}
