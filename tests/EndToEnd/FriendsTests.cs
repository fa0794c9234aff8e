/*
 * Lets two players, each in a window of their own, meet through one back end. The first test goes
 * from a friend code over a request to a shared table, and ends with one window closed to see what
 * the other is told. The second begins with a link instead, then sends keys and invitations back
 * and forth, one of them during a running game and after a restart. What one window shows is often
 * the condition for the next tap in the other, so the steps can't be reordered freely.
 */
namespace Duzu.EndToEnd;

/// <summary>Two windows are two players, who can do with each other what people do.</summary>
public sealed class FriendsTests() : RealGame("friends-")
{
    /// <summary>
    /// The whole text must be equal, not just a part of it, and it is also what the failure names.
    /// </summary>
    private static void See(WindowDriver game, string text) => game.Until(seen => seen.Any(sight => sight.Text == text), $"'{text}'");

    [WindowFact]
    public void Two_people_become_friends_meet_at_one_table_and_see_each_other_go()
    {
        // Declared outside ben's block because this window has to outlive his: the last check is
        // what ada sees once he has gone.
        using var ada = Start(player: "ada");
        string table;
        using (var ben = Start(1280, 800, "ben"))
        {
            foreach (var game in new[] { ada, ben })
            {
                game.Tap("LanguageCard", "English");
                game.Tap("FTUEOverlay");
                game.Tap("friends");
            }
            var code = ben.Read("Foot/CodeText");
            ada.Tap("SearchByRefCodeBtn");
            ada.Tap("codeInput");
            ada.Type(code);
            ada.Press("Return");
            ada.Tap("Found/Add");
            ben.Tap("Requests");
            Picture(ben, "request");
            ben.Tap("Accept");
            // The request has left the list, so the answer has arrived before the tab is changed.
            See(ben, "Nobody is waiting for an answer.");
            ben.Tap("Yours");
            See(ben, "Ready to play");

            ada.Tap("Found/Play");
            ada.Tap(text: "Create");
            table = ada.Read("PrivateKey");
            Picture(ben, "invitation");
            ben.Tap("Card/Join");
            // Equal keys prove that both sit at the same table and not at one each.
            Assert.Equal(table, ben.Read("PrivateKey"));
            See(ada, "Start when everybody's here!");
            Picture(ada, "table");
        }
        // The window was closed in the middle of it.
        ada.Tap("InviteButton");
        // Ben's window was disposed at the end of the block above, which is what turns him from
        // ready to away.
        See(ada, "Away");
        Picture(ada, "gone");
    }

    /// <summary>
    /// For players who start for the first time: the language is asked before anything else, and
    /// the guide would take the next tap if it stayed.
    /// </summary>
    private static void Enter(WindowDriver game)
    {
        game.Tap("LanguageCard", "English");
        game.Tap("FTUEOverlay");
    }

    [WindowFact]
    public void A_link_thanks_who_came_by_it_and_invitations_are_taken_in_a_game_and_after_the_program_was_closed()
    {
        using var ada = Start(player: "ada");
        Enter(ada);
        ada.Tap("friends");
        // The code is shown in groups, and the link needs it in one piece: "AB CD" becomes "ABCD".
        var code = ada.Read("Foot/CodeText").Replace(" ", "");
        ada.Tap("CloseButton");
        string table;
        using (var ben = Start(1280, 800, "ben"))
        {
            Enter(ben);
            // The link is followed only when the lobby is there, so it reaches a player who has
            // already signed in.
            ben.Until(seen => seen.Any(sight => sight.Is("friends")), "the lobby");
            Follow("tokkara://open?r=" + code, "ben");
            ben.Tap("CollectButton");
            Picture(ben, "link");
            ben.Tap("Found/Add");
            ben.Tap("CloseButton");
            ada.Tap(text: "Accept");

            // A key for a friend's chest, and one back.
            Open(ada, "lucky_chest", "SendButton");
            ada.Tap("SendButton");
            ada.Tap("Card/Send");
            ben.Tap(text: "Send one back");
            // Ada's own key went out first; this label only appears for her after ben has answered
            // it.
            ada.Until(seen => seen.Any(sight => sight.Is("InvitedLabel")), "the key that comes back");
            Picture(ada, "key");

            // In the middle of a game nobody leaves without wanting to.
            ben.Tap("OnlineButton");
            ben.Until(seen => seen.Any(sight => sight.Is("DiceRef")), "a game");
            Open(ada, "friends", "Foot/CodeText");
            ada.Tap("Card/Invite");
            ada.Tap(text: "Create");
            table = ada.Read("PrivateKey");
            ben.Tap(text: "Join");
            See(ben, "Change tables?");
            Picture(ben, "in-game");
            // Declines the change, so ben keeps his game while the invitation stays open for the
            // restart below.
            ben.Tap("SecondaryButton");
            ben.Until(seen => seen.Any(sight => sight.Is("DiceRef")), "the same game");
        }
        // The table still waits when the program is started again.
        using var again = Start(1280, 800, "ben");
        // The name "ben" brings back the same player, and with him the invitation he hasn't taken.
        again.Tap(text: "Join");
        Picture(again, "after-start");
    }
}
