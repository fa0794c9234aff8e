using Engine;

namespace Duzu.Tests.BoardViews;

/// <summary>What a server says of chat, gifts and results at Meera's table.</summary>
public sealed class TableDocumentTests : BoardWorld
{
    [Theory, InlineData("Chat"), InlineData("Gifts"), InlineData("Result")]
    public void Nothing_that_a_table_says_is_lost(string feature)
    {
        var lost = from side in Documents.Read($"{feature}/game.json").Entries
                   where side.Key.StartsWith("from server", StringComparison.Ordinal)
                   from frame in side.Value
                   from key in Documents.Lost(frame["MP"], GameInMessagesFactory.Decode(frame.ToString()) is RoomUpdatePacket { HackyPacket: { } inner } ? inner : GameInMessagesFactory.Decode(frame.ToString())!)
                   select $"{frame["MI"].Text}.{key}";
        Assert.Equal([], lost.Distinct().Order());
    }
}
