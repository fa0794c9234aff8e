/*
 * Feeds frames to GameInMessagesFactory.Decode and compares the packets with expected values
 * written as JSON. AssertHolds walks the expected JSON and looks up each named part in the packet
 * through Part, so a row lists only what it cares about. Further tests cover two dice, frames that
 * must be refused, live event changes carried by other messages, and writing a record back to the
 * text it came from.
 */
using System.Collections;

namespace Duzu.Tests;

/// <summary>Recorded frames, and what must be read from them: the named fields of the packet, others don't matter.</summary>
public sealed class GamePacketTests
{
    /// <summary>
    /// Frames may use short or long names; when both are there the short one wins, so "RI":"r1"
    /// beats "RoomId":"other". Values of the wrong type fall back to the default: "AR":"7" gives
    /// -1. An unknown DRT gives 0. Keys that aren't numbers are dropped from HLUS, but in RWI "x":7
    /// is kept under 0. A TI of 15999 in an "RU" frame becomes 15. Balances missing from "CK" are
    /// -1, which keeps them apart from a real 0.
    /// </summary>
    [Theory]
    // Turns: a wrong seat here gives the turn to the wrong player.
    [InlineData("""{"MI":"DRA","MP":{"RI":"r1","UI":"p7","IN":1,"NI":-1,"DR":[5],"PM":{"PRM":[{"userIdx":1,"pawnId":2,"finalPos":9,"movementArray":[8,9]}]},"PH":{"5":[{"userIndex":1,"pawnId":2}]}"""
        + ""","TI":9000}}""",
        """{"RoomId":"r1","Pid":"p7","Index":1,"NextIndex":-1,"DiceRoll":5,"PowerupCount":-1,"PowerupPrice":-1,"CaptureInfoArray":[]"""
            + ""","PawnProgressArray":[{"PawnId":2,"UserIndex":1,"FinalPos":9,"MovementArray":[8,9]}],"PawnHighlight":{"5":[{"UserIndex":1,"PawnId":2}]},"MoveIndexMap":{},"Timer":9000}""")]
    [InlineData("""{"MI":"DRA","MP":{"RoomId":"r1","Pid":"p7","Index":3,"NextIndex":2,"DiceRoll":6,"DRT":2,"HasPlayerWinInfo":true"""
        + ""","WinMeta":{"UserId":"p7","Index":3,"Rank":1,"RewardsMeta":[{"UserId":"p7","Reward":900,"Index":3}]}"""
        + ""","PawnProgressArray":[{"UserIndex":3,"PawnId":0,"FinalPos":57,"MovementArray":[57],"MoveIndex":0}],"CaptureInfoArray":[]}}""",
        """{"Index":3,"NextIndex":2,"DiceRoll":6,"diceRollType":2,"WinMeta":{"Index":3,"Rank":1,"RewardsMeta":[{"UserId":"p7","Reward":900,"Index":3}]}"""
            + ""","PawnProgressArray":[{"UserIndex":3,"FinalPos":57}]}""")]
    [InlineData("""{"MI":"DRA","MP":{"DR":4,"DRT":"REROLL_USED","PW":false,"PWM":{"IN":2},"GM":0,"NDM":{"0":["x"],"4":["0","p3"]},"HLUS":{"1":true,"x":true}}}""",
        """{"DiceRoll":4,"diceRollType":3,"PlayerCurrency":0,"WinMeta":{"Index":-1},"PowerupDiceMeta":{"0":4,"p3":4},"HouseUnlockStats":{"1":true}}""")]
    [InlineData("""{"MI":"DRA","MP":{"RI":"r1","RoomId":"other","DR":2,"DRT":"A_KIND_OF_TOMORROW"}}""", """{"RoomId":"r1","DiceRoll":2,"diceRollType":0}""")]
    [InlineData("""{"MI":"PPA","MP":{"RI":"r1","UI":"p1","IN":0,"NI":1,"PRM":[{"userIdx":0,"pawnId":1,"finalPos":12,"movementArray":[12],"moveIndex":1}]"""
        + ""","CM":[{"userIdx":2,"pawnId":3,"finalPos":-1}],"PH":{"6":[{"userIndex":0,"pawnId":1,"moveIndex":0},{"userIndex":0,"pawnId":2,"moveIndex":1}]},"PC":4}}""",
        """{"Index":0,"NextIndex":1,"Counter":4,"PawnProgressArray":[{"FinalPos":12,"MoveIndex":1}],"CaptureInfoArray":[{"UserIndex":2,"PawnId":3,"FinalPos":-1}],"MoveIndexMap":{"6":1}}""")]
    [InlineData("""{"MI":"PPA","MP":{"RoomId":"r1","NextIndex":2,"HasPlayerWinInfo":true,"WinMeta":{"Index":0,"Rank":2},"PawnProgressArray":[{"UserIndex":0,"FinalPos":57}],"CaptureInfoArray":[]}}""",
        """{"NextIndex":2,"PawnProgressArray":[{"FinalPos":57}],"WinMeta":{"Rank":2}}""")]
    [InlineData("""{"MI":"SRA","MP":{"RoomId":"r1","Pid":"p1","Index":2,"DiceRoll":3,"ServerMsg":true}}""", """{"Index":2,"DiceRoll":3,"ServerMsg":true}""")]
    [InlineData("""{"MI":"AP","MP":{"IN":1,"AP":true,"DRC":{"DRS":[{"MoveCount":6,"Priority":2,"Available":true}],"SRT":1,"QT":2}}}""",
        """{"Index":1,"Autoplay":true,"DiceRollCheckPoint":{"SixRollCount":1,"QueuedTurnCount":2,"TurnDiceRollArr":[{"MoveCount":6,"Priority":2,"Available":true}]}}""")]
    [InlineData("""{"MI":"RU","MP":{"PT":9,"UI":"p2"}}""", """{"HackyPacket":{"Pid":"p2","NextIndex":0}}""")]
    [InlineData("""{"MI":"RU","MP":{"PT":15,"UI":"p2","IN":3,"STR":"5"}}""", """{"HackyPacket":{"Index":3,"NextIndex":-1,"StandupReason":"5"}}""")]
    [InlineData("""{"MI":"RU","MP":{"PT":8,"TI":15999,"UPP":{"0":3,"a":1}}}""", """{"HackyPacket":{"Timer":15,"PawnIndexes":{"0":3}}}""")]
    [InlineData("""{"MI":"RU","MP":{"PT":7}}""", """{"HackyPacket":null}""")]
    // Rooms.
    [InlineData("""{"MI":"RA","MP":{}}""", """{"CurrentIndex":-1,"State":5,"GameRuleType":1,"GameType":1,"RoomInfo":null,"PlayerInfoMap":null,"PlayerCurrency":null,"RerollConf":{"Variant":-1}}""")]
    [InlineData("""{"MI":"RA","MP":{"RI":"r9","IN":2,"MID":0,"GID":3,"RWI":{"1":500,"x":7},"RF":{"wa":900,"wx":[5,3]},"HBD":{"HBI":7000,"SHBT":3,"OHBT":4},"RRC":{"CT":5000,"RV":2}"""
        + ""","TIN":[{"teamId":"a","teamMembers":["p1","p3"]},{"teamId":"a","teamMembers":["p2"]}]"""
        + ""","PI":{"2":{"pid":"p1","index":2,"cashInHand":100,"inHand":40,"state":1,"gameScore":8,"pawns":{"0":5},"bActive":{"0":true,"?":true}},"3":{"pid":"p2","index":-1,"state":3}}}}""",
        """{"CurrentIndex":2,"GameRuleType":1,"GameType":3,"Rewards":{"1":500,"0":7},"RoomInfo":{"WinAmount":900,"WinXp":[5,3]},"heartBeatInterval":7000,"selfMissedHeartBeat":3"""
            + ""","opponentMissedHeartBeat":4,"RerollConf":{"RerollTimer":5000,"Variant":2},"TeamMap":{"a":{}}"""
            + ""","PlayerInfoMap":{"2":{"cashInHand":40,"state":4,"ownScore":8,"ctr":"GLO","pawnIndexes":{"0":5},"Boosters":{"0":true}},"3":{"index":-1,"state":3}}}""")]
    [InlineData("""{"MI":"RK","MP":{"RL":true,"RI":"r9","SK":"k","RS":3}}""", """{"Success":true,"RoomId":"r9","SessionKey":"k","State":3}""")]
    [InlineData("""{"MI":"RE","MP":{"UI":"p2","LE":12,"CI":300}}""", """{"Pid":"p2","Level":12,"League":0,"Coins":300,"BetAmount":-1}""")]
    [InlineData("""{"MI":"BC","MP":{"RoomId":"r1","CurrentIndex":1,"RInfo":{"WinAmount":900},"PUTC":0}}""", """{"CurrentIndex":1,"RInfo":{"WinAmount":900},"PowerupTileCell":0"""
        + ""","SafeTileIntroCell":-1,"uxCamProperties":null}""")]
    [InlineData("""{"MI":"RIA","MP":{"RI":"r1","RWB":{"prevPid":"p1","newId":"b7"},"RRC":"{\"RV\":2}"}}""", """{"CurrentIndex":-1,"State":5,"ReplaceInfo":{"PrevPid":"p1","NewPid":"b7"}"""
        + ""","RerollConf":{"Variant":2}}""")]
    // Coins: what a message doesn't say must not become a balance.
    [InlineData("""{"MI":"CK","MP":{"ETG":1}}""", """{"Coins":-1,"Cash":-1,"gameExitType":1}""")]
    [InlineData("""{"MI":"CK","MP":{"CI":0,"GM":12}}""", """{"Coins":0,"Cash":12}""")]
    [InlineData("""{"MI":"GE","MP":{"RI":"r1","DR":[4],"DRT":"?","PWM":{"UI":"p1","IN":0,"RW":1800,"RWM":{"2":{"p":"p3","r":2},"0":{"p":"p1","r":1,"rw":1800}}}"""
        + ""","PawnProgressArray":[{"FinalPos":1}],"PM":{"PRM":[{"finalPos":57}]}}}""",
        """{"DiceRoll":4,"diceRollType":0,"WinMeta":{"Rewards":1800,"RewardsMeta":[{"Index":2,"UserId":"p3"},{"Index":0,"Reward":1800}]}"""
        + ""","PawnProgressArray":[{"FinalPos":57}],"CaptureInfoArray":[]}""")]
    [InlineData("""{"MI":"PA","MP":{"GM":5}}""", """{"Gems":0}""")]
    [InlineData("""{"MI":"PA","MP":{"UI":"p1","AM":70,"GM":5}}""", """{"AmountInHand":70,"Gems":5}""")]
    [InlineData("""{"MI":"PG","MP":{"UI":"p1","RD":"rose","CG":90,"GM":4}}""", """{"Pid":"p1","FromUserId":"p1","ToUserId":"","CashInGame":90,"Gems":4}""")]
    [InlineData("""{"MI":"FK","MP":{"KD":"true","IB":true}}""", """{"Disconnect":false,"InvalidBet":true,"Reason":0}""")]
    // Others.
    [InlineData("""{"MI":"SO","MP":{"SMS":["a_b c","SYSTEM_x|y"]}}""", """{"messages":["a_b c","SYSTEM_x|y"],"areFastMsgs":[false,false]}""")]
    [InlineData("""{"MI":"RMI","MP":{"AR":"7","FN":"Ann","TI":30}}""", """{"Avatar":-1,"Name":"Ann","Timer":30}""")]
    [InlineData("""{"MI":"IGI","MP":{"UI":"","RI":"r","BAMT":5}}""", """{"RoomId":"","BetAmount":0}""")]
    [InlineData("""{"MI":"QN","MP":{"QTI":5,"TaskId":"t","QTP":"3"}}""", """{"TaskId":"t","TaskProgress":0}""")]
    [InlineData("""{"MI":"TPN","MP":{"GTP":{"miniEvents":{"a":2,"b":3},"dailyChallenge":{"3":1,"x":4}}}}""", """{"miniEventsProgress":5,"tokkaraPassProgress":null"""
        + ""","Progress":{"dailyChallengeProgress":{"3":1}}}""")]
    [InlineData("""{"MI":"TPN","MP":{"GTP":{"miniEvents":[2,3],"tokkaraPass":[4]}}}""", """{"miniEventsProgress":5,"tokkaraPassProgress":4}""")]
    [InlineData("""{"MI":"WMED","MP":{"EM":{"FD":{"pm":{"MLT":1.5},"se":{}}}}}""", """{"FeatureMultipliers":{"pm":1.5,"se":0}}""")]
    [InlineData("""{"MI":"HB"}""", """{"RoomId":""}""")]
    public void Frames_are_read_into_their_packets(string frame, string expected)
    {
        // The message id in MI decides which packet class comes back.
        var packet = GameInMessagesFactory.Decode(frame);
        Assert.NotNull(packet);
        // The class name starts the path used in failure messages, which then read like
        // "DiceRollAckPacket.WinMeta.Index is 2, not 3".
        AssertHolds(JSONNode.Parse(expected), packet, packet.GetType().Name);
    }

    /// <summary>
    /// An array of one value is a single die, as the rows above show with "DR":[5]. Two values go
    /// to DoubleDiceRoll instead, and DiceRoll stays 0.
    /// </summary>
    [Fact]
    public void Two_dice_are_read_as_two()
    {
        var roll = (DiceRollAckPacket)GameInMessagesFactory.Decode(
            """{"MI":"DRA","MP":{"DR":[3,4],"PM":{"SCM":[{"pawnId":1}]},"NDM":{"0":[2,"5"]},"PH":{"3":[{"pawnId":1,"moveIndex":1}]}}}""")!;
        Assert.Equal([3, 4], roll.DoubleDiceRoll);
        Assert.Equal(0, roll.DiceRoll);
        Assert.Single(roll.SelfCaptureInfoArray);
        // Numbers written as strings are accepted in this list, so 2 and "5" both come out as
        // integers.
        Assert.Equal([2, 5], roll.NextDiceMeta["0"]);
        // The key is the dice value 3 and the result is the moveIndex of its highlighted pawn.
        Assert.Equal(1, roll.MoveIndexMap[3]);

        // A pair of debug dice needs two values; a list with only 4 in it is ignored and both stay
        // -1.
        var player = Records.Read<PlayerInfo>("""{"doubleDebugDiceVal":[4],"move":[{"MoveCount":12,"Available":true},{"MoveCount":3}]}""");
        Assert.Equal([-1, -1], player.DoubleDebugDiceVal);
        // The one "move" list is split in two: the entry of 12 goes to extraMoves and the entry of
        // 3 to AvailableValues.
        Assert.Equal(12, Assert.Single(player.extraMoves).MoveCount);
        Assert.Equal(3, Assert.Single(player.AvailableValues).MoveCount);
    }

    /// <summary>
    /// In turn: an id nobody knows, a key in the wrong case, an array in place of an object, a
    /// frame cut off in the middle, and no text at all. Each must give null and not throw.
    /// </summary>
    [Theory]
    [InlineData("""{"MI":"??","MP":{}}""")]
    [InlineData("""{"mi":"HB"}""")]
    [InlineData("""[1,2]""")]
    [InlineData("""{"MI":"DRA",""")]
    [InlineData("")]
    public void Ignores_what_is_no_message(string frame)
    {
        Assert.Null(GameInMessagesFactory.Decode(frame, out var parameters));
        // The parameters are refused along with the packet, so a caller can't act on half a
        // message.
        Assert.Null(parameters);
    }

    /// <summary>
    /// VTR is picked up from a plain heartbeat, so it doesn't depend on the packet class. The end
    /// of a game brings its own changes under VTRAR, and they land in VantorActionResult.
    /// </summary>
    [Fact]
    public void Any_message_can_bring_changes_of_live_events()
    {
        Assert.Equal("""{"streak":{"w":1}}""", GameInMessagesFactory.Decode("""{"MI":"HB","MP":{"VTR":{"streak":{"w":1}}}}""")!.actionResult!.ToString());
        Assert.Equal("""{"puzzle":{}}""",
            ((GameEndPacket)GameInMessagesFactory.Decode("""{"MI":"GE","MP":{"VTRAR":{"puzzle":{}}}}""")!).VantorActionResult!.ToString());
    }

    /// <summary>
    /// Compares text with text, so the names and the order of the fields must survive as well as
    /// the values. When a field is added to the record, this literal has to follow the order in
    /// which it is written.
    /// </summary>
    [Fact]
    public void A_move_survives_the_way_to_the_wire_and_back()
    {
        const string move = """{"userIdx":1,"pawnId":2,"finalPos":9,"xp":4,"moveNo":7,"movementArray":[8,9],"moveIndex":1}""";
        Assert.Equal(move, Records.Write(Records.Read<PawnProgressInfo>(move)));
    }

    /// <summary>
    /// Compares only what expected names and goes down into objects and arrays by calling itself.
    /// The path in at grows with each step, so a failure deep in a packet says where it is.
    /// </summary>
    private static void AssertHolds(JSONNode expected, object? actual, string at)
    {
        if (expected.IsObject)
        {
            // An empty object names no entries to compare, so for a collection it is taken to mean
            // that the collection is empty, as in "MoveIndexMap":{}.
            if (expected.Count == 0 && actual is ICollection all) Assert.True(all.Count == 0, $"{at} isn't empty");
            foreach (var (key, value) in expected.Entries) AssertHolds(value, Part(actual!, key), at + "." + key);
        }
        else if (expected.IsArray)
        {
            // Arrays are stricter than objects: the length must match and items are compared by
            // position. An item may still name only some of its fields, as in [{"FinalPos":57}].
            var items = ((IEnumerable)actual!).Cast<object>().ToArray();
            Assert.True(expected.Count == items.Length, $"{at} has {items.Length}");
            for (var i = 0; i < expected.Count; i++) AssertHolds(expected[i], items[i], $"{at}[{i}]");
        }
        else Assert.True(expected.ToString() == Records.ToNode(actual).ToString(), $"{at} is {Records.ToNode(actual)}, not {expected}");
    }

    /// <summary>
    /// Finds the part of a packet that a key of the expected JSON names, whether it is an entry of
    /// a map, a field or a property.
    /// </summary>
    private static object? Part(object whole, string name)
    {
        // JSON keys are always text while maps may have number keys, so keys are compared as text:
        // "5" finds the entry under 5. A missing key gives null, which then fails against any
        // expected value.
        if (whole is IDictionary map) return map.Keys.Cast<object>().Where(key => $"{key}" == name).Select(key => map[key]).SingleOrDefault();
        var type = whole.GetType();
        // Only public members are found, and fields are tried before properties. A name that is
        // neither throws, so a misspelt name in a row can't pass unnoticed.
        return type.GetField(name) is { } field ? field.GetValue(whole) : type.GetProperty(name)!.GetValue(whole);
    }
}
