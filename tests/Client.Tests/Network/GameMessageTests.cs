/*
 * Checks the text that outgoing packets turn into, by building each packet and comparing the whole
 * result of ToText with a literal. Because whole strings are compared, a renamed, missing or
 * reordered field fails the test. A second test looks at the fields a challenge sets before
 * anything is written.
 */
namespace Duzu.Tests;

/// <summary>Servers read exactly these texts: every field, in this order.</summary>
public sealed class GameMessageTests
{
    /// <summary>
    /// Strings left out or given as null are written as "", never as null. Lists of players are
    /// joined with commas, as in "a,b,c". Chat text is cleaned: in the last row the backslash turns
    /// into a space, the line break and angle brackets vanish and the ends are trimmed, which
    /// leaves "a bi".
    /// </summary>
    public static TheoryData<WsGameMessage, string> Messages => new()
    {
        { new HeartbeatClientAckPacket(), """{"MI":"HB","MP":{}}""" },
        {
            new RoomJoinPacket("p1", "Ann", "receipt", 1, 1, skipRoomId: null!, betAmount: 500, flowId: 3),
            """{"MI":"jr","MP":{"UI":"p1","AT":"receipt","FN":"Ann","SP":"","RT":0,"GID":1,"MID":1,"RI":"","BAMT":500,"TPT":0,"CL":0,"LL":0,"VI":"","TE":"","CE":"""
            + """0,"CO":{"room_type":0,"is_challenge":false,"BAMT":0,"GID":0,"CL":0,"MID":0,"CLP":[]},"CP":false,"CSS":"","VC":false,"CAO":0,"PGP":{"RRE":false},"IR":false,"FID":3"""
            + ""","TBI":"","TPI":"","GFPD":"","TMR":false}}"""
        },
        { new ReconnectPacket("p1", "i1", "r1", "key", "-1", ""), """{"MI":"rc","MP":{"UI":"p1","SK":"key","RI":"r1","II":"i1","PT":"-1","GFPD":""}}""" },
        { new ClosePacket("p1", "", "r1", 1, ""), """{"MI":"cl","MP":{"UI":"p1","SK":"","RI":"r1","ETG":1,"GSO":""}}""" },
        { new PawnMoveActionPacket(2, 3, 1), """{"MI":"ia","MP":{"PT":0,"PPI":3,"IN":2,"MCT":1}}""" },
        { new DiceRollActionPacket(2, "0"), """{"MI":"ia","MP":{"PT":1,"IN":2,"PUI":"0"}}""" },
        { new AutoPlayOffPacket(), """{"MI":"ia","MP":{"PT":38,"AP":false}}""" },
        { new InviteSendPacket(["a", "b", "c"], "r", "i", 1), """{"MI":"ia","MP":{"PT":17,"II":"i","RI":"r","UI":"a,b,c","VC":true,"CAO":1}}""" },
        { new SocialMessagePacket(" a\\b\n<i> ", true, "", "r"), """{"MI":"SO","MP":{"PI":"","RI":"r","FM":true,"SMS":["a bi"]}}""" },
    };

    /// <summary>
    /// The rows hold packet objects, which the test runner can't store as plain data, so they are
    /// listed only when the test runs.
    /// </summary>
    [Theory, MemberData(nameof(Messages), DisableDiscoveryEnumeration = true)]
    public void Messages_are_written_as_servers_read_them(WsGameMessage message, string text) => Assert.Equal(text, message.ToText());

    [Fact]
    public void A_challenge_opens_a_private_table_for_the_challenged()
    {
        var join = new RoomJoinPacket("p1", "Ann", "", 1, 4, betAmount: 500, communicationAddOn: 1);
        // Marks the join as a challenge and puts "p2" in the list of the challenged; the
        // constructor alone names no opponent.
        join.InitPrivateOptions(500, 1, 4, "p2");
        Assert.True(join.MP is { CP: true, VC: true, CO.is_challenge: true, CO.CLP: ["p2"] });
    }
}
