/*
 * Runs recorded server messages through the decoder and the game. The first test looks for keys
 * that get lost in decoding, for chat, gifts and results; the second plays the chat record at a
 * table with two players and compares the lines that the game keeps.
 */
namespace Duzu.Tests;

/// <summary>What a server says of chat, gifts and results at Meera's table.</summary>
public sealed class TableDocumentTests : BoardWorld
{
    /// <summary>Keys that records needn't keep: they only say which record it is, are read by nobody, or are words for a number.</summary>
    private static readonly string[] aside_ = ["SO.PT", "RU.PT", "RMA.SIA", "GE.DRT"];

    [Theory, InlineData("Chat"), InlineData("Gifts"), InlineData("Result")]
    public void Nothing_that_a_table_says_is_lost(string feature)
    {
        // Takes each frame listed under a key that begins with "from server" and compares its MP
        // with the decoded packet. A RoomUpdatePacket that carries another packet is compared by
        // that inner one. A lost key is reported with its message, as in "SO.PT".
        var lost = from side in Documents.Read($"{feature}/game.json").Entries
                   where side.Key.StartsWith("from server", StringComparison.Ordinal)
                   from frame in side.Value
                   from key in Documents.Forgotten(frame["MP"],
                       GameInMessagesFactory.Decode(frame.ToString()) is RoomUpdatePacket { HackyPacket: { } inner }
                           ? inner
                           : GameInMessagesFactory.Decode(frame.ToString())!)
                   select $"{frame["MI"].Text}.{key}";
        // Only lost keys that aren't set aside fail the test. One in aside_ that is no longer lost
        // goes unnoticed.
        Assert.Equal([], lost.Distinct().Except(aside_));
    }

    [Fact]
    public void One_line_of_a_stranger_silences_nobody_else()
    {
        // Both players need a seat first: the lines below are told apart by the indices given
        // here, 0 for Meera and 1 for Arun.
        GameController.Instance.ProcessMessage(GameInMessagesFactory.Decode("""
            {"MI":"RA","MP":{"RI":"r-58120","II":"i-90417","UI":"70415523","RS":3,"GID":1,"MID":1,"PI":{"70415523":{"pid":"70415523","name":"Meera","index":0},
            "70415601":{"pid":"70415601","name":"Arun","index":1}}}}
            """)!);
        foreach (var frame in Documents.Read("Chat/game.json")["from server"])
            GameController.Instance.ProcessMessage(GameInMessagesFactory.Decode(frame.ToString())!);
        // The index comes before the words, so "1 2" is Arun saying "2". His later line shows that
        // he is still heard after Meera's second.
        Assert.Equal(["0 good game", "1 QUICK_MESSAGE_3", "1 2", "0 Arun is back", "1 not shown as written"],
            Game.Said.Select(line => $"{line.Index} {line.Msg}"));
    }
}
