/*
 * Feeds recorded server messages to the client and checks what the dice machine and the lucky
 * charm make of them, with no server behind. Join seats the player with the first message of a
 * recording, and Hear passes on each later one. After each message a test puts the feature's state
 * and the player's cash into one string and compares it with the expected line.
 */
namespace Duzu.Tests;

/// <summary>Side games as other servers tell of them.</summary>
public sealed class SideGameFrameTests : BoardWorld
{
    private static int Cash => (int)Game.GetMyPlayer()!.Cash;

    /// <summary>
    /// Takes the way of a real message, from text through Decode to ProcessMessage. The features
    /// get the parameters of other packets beforehand; an InGameFeatureAckPacket is left to
    /// ProcessMessage alone.
    /// </summary>
    private static void Hear(JSONNode frame)
    {
        var packet = GameInMessagesFactory.Decode(frame.ToString(), out var parameters)!;
        if (packet is not InGameFeatureAckPacket) GameController.Instance.FeatureData.DispatchGameEventServerResponse(parameters!, packet.GetType());
        GameController.Instance.ProcessMessage(packet);
    }

    /// <summary>Sits down at the table of the first message.</summary>
    private void Join(JSONNode frame, IGameFeatureDataHandler feature)
    {
        // The player plays already.
        Start(RuleType.CLASSIC, 2);
        // Has to come before the join message is heard, or the feature would miss the state that
        // it carries.
        GameController.Instance.FeatureData.Register(feature);
        var join = JSONNode.Parse("""
            {"MI":"RA","MP":{"UI":"me","RS":3,"GID":1,"MID":1,"PI":{"me":{"pid":"me","name":"Meera","index":0,"gems":137},"70415601":{"pid":"70415601","name":"Arun","index":1}}}}
            """);
        // The recording wins over the fields above where both have one. The 137 gems are the cash
        // that the expected lines start from.
        foreach (var (key, value) in frame["MP"].Entries) join["MP"][key] = value;
        Hear(join);
    }

    [Fact]
    public void A_dice_machine_tells_of_each_roll_and_the_next()
    {
        var (machine, told) = (InGameDiceJackPotController.Instance, Documents.Read("DiceJackpotInGame/game.json")["from server"].ToArray());
        string State() => machine.InGameDiceJackPotData is { } data ? $"{data.rollCount}: {data.expectedRoll} for {data.clientConfig!.cost}, {Cash} left" : "";
        Join(told[0], machine);
        Assert.Equal("4: 4_2_6 for 3, 137 left", State());
        // Each line shows the price of the next roll, and the following one what it did to the
        // purse: the roll for 3 takes 137 to 134, the one for 5 ends 55 higher at 189, and the one
        // for 0 leaves 189.
        string[] expected = ["4: 4_2_6 for 3, 137 left", "5: 5_5_3 for 5, 134 left", "6: 1_6_2 for 0, 189 left", "7: 3_4_4 for 7, 189 left"];
        Assert.Equal(expected, told[1..].Select(frame =>
        {
            Hear(frame);
            return State();
        }));
        // Without an offer there is no next roll.
        Hear(JSONNode.Parse("""{"MI":"IGFA","MP":{"IGFK":"igdj","GFD":{"data":{"cr":{"rc":8,"pdr":"1_2_3","nrv":"4_4_4","uw":false}},"error":null}}}"""));
        Assert.Equal((8, null), (machine.InGameDiceJackPotData!.rollCount, machine.InGameDiceJackPotData.clientConfig));
    }

    /// <summary>
    /// A refill costs the price shown just before it: 137 - 35 = 102 in the first recording, 137 -
    /// 24 = 113 in the second.
    /// </summary>
    [Theory]
    [InlineData("from server", "3 for 30, 137 left", "2 for 35, 137 left", "5 for 0, 102 left", "5 for 0, 102 left")]
    [InlineData("from server, once per event", "2 for 18, 137 left", "2 for 18, 137 left", "1 for 21, 137 left", "0 for 24, 137 left", "4 for 28, 113 left")]
    public void Charms_are_used_up_and_refilled(string side, params string[] expected)
    {
        var (charms, told) = (LuckyCharmController.Instance, Documents.Read("LuckyCharm/game.json")[side].ToArray());
        string State() => $"{charms.LuckCounter} for {charms.Price}, {Cash} left";
        Join(told[0], charms);
        // The argument of Prepend is worked out before the comparison draws the first frame from
        // Select, so the first line is the state right after joining.
        Assert.Equal(expected, told[1..].Select(frame =>
        {
            Hear(frame);
            return State();
        }).Prepend(State()));
    }
}
