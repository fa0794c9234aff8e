using Engine.Testing;

namespace Duzu.EndToEnd;

/// <summary>Two windows are two players, who can do with each other what people do.</summary>
public sealed class FriendsTests() : RealGame("friends-")
{
    private static void See(WindowDriver game, string text) => game.Until(seen => seen.Any(sight => sight.Text == text), $"'{text}'");

    [WindowFact]
    public void Two_people_become_friends_meet_at_one_table_and_see_each_other_go()
    {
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
            var code = ben.Read("Foot/Code");
            ada.Tap("EnterCode");
            ada.Tap("CodeInput");
            ada.Type(code);
            ada.Press("Return");
            ada.Tap("Found/Add");
            ben.Tap("Requests");
            Picture(ben, "request");
            ben.Tap("Accept");
            See(ben, "Nobody is waiting for an answer.");
            ben.Tap("Yours");
            See(ben, "Free to play");

            ada.Tap("Found/Play");
            ada.Tap(text: "Create");
            table = ada.Read("PrivateKey");
            Picture(ben, "invitation");
            ben.Tap("Card/Join");
            Assert.Equal(table, ben.Read("PrivateKey"));
            See(ada, "Start when everybody's here!");
            Picture(ada, "table");
        }
        // The window was closed in the middle of it.
        ada.Tap("InviteButton");
        See(ada, "Away");
        Picture(ada, "gone");
    }
}
