using static Duzu.DuzuFeature;

namespace Duzu.Tests;

public sealed class LobbyNotificationTests : LobbyWorld
{
    private static readonly DuzuFeature[] all_ = [QUEST_EVENT, STORE, CO_OP_EVENT, LADDER_SALE, STREAK_EVENT];
    private static LobbyNotificationController Marks => LobbyNotificationController.Instance;

    /// <param name="asked">"-" before one that has nothing left.</param>
    [Theory]
    // The third borrows the free place of the other colour, and gives it back.
    [InlineData(3, "STORE CO_OP_EVENT QUEST_EVENT", "QUEST_EVENT STORE CO_OP_EVENT")]
    [InlineData(3, "STORE CO_OP_EVENT QUEST_EVENT LADDER_SALE", "QUEST_EVENT STORE LADDER_SALE")]
    // The more important one displaces the other, which comes back.
    [InlineData(2, "STORE CO_OP_EVENT QUEST_EVENT", "QUEST_EVENT STORE")]
    [InlineData(2, "STORE CO_OP_EVENT QUEST_EVENT -STORE", "QUEST_EVENT CO_OP_EVENT")]
    // Who has won a place isn't called up a second time.
    [InlineData(2, "STORE QUEST_EVENT CO_OP_EVENT -STORE -CO_OP_EVENT -QUEST_EVENT", "")]
    [InlineData(0, "STORE", "")]
    public void Only_so_many_call_for_the_player(int most, string asked, string shown)
    {
        Marks.Deserialize(JSONNode.Parse($$"""
            { "maxNotifAtOnce": {{most}}, "maxNotifAtOnce_Green": 2, "maxNotifAtOnce_Red": 1, "priority_green": [5, "NOTHING", 7, "STORE", "38"], "priority_red": ["LADDER_SALE"] }
            """));
        foreach (var name in asked.Split(' ')) Marks.UpdateFeatureSlot(Enum.Parse<DuzuFeature>(name.TrimStart('-')), name[0] != '-');
        Assert.Equal((shown + " STREAK_EVENT").Trim(), string.Join(' ', all_.Where(Marks.IsFeatureActive)));
    }
}
