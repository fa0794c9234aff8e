/*
 * Checks suggested emojis, the emoji row and chat lines at a table for two that is driven by
 * server messages. SitDown begins a game on the device, drops it and lets an RA message seat "me"
 * at index 0 and "you" at index 2 in room "r". The tests then send further messages for that room,
 * or use the table's parts directly, and read what the screen shows.
 */
namespace Duzu.Tests;

public sealed class QuickSuggestionTests : LobbyWorld
{
    private void SitDown()
    {
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        // The device's game has to be active before it is reset, or it could still begin after the
        // server's table has come.
        play.Until(() => GameController.Instance.IsActive(), 20);
        // A table of a server takes the place of the device's.
        GameController.Instance.ResetOldGame();
        GameController.Instance.ProcessMessage(GameInMessagesFactory.Decode("""
            {"MI":"RA","MP":{"RI":"r","II":"i","MID":1,"GID":1,"RS":3,"IN":2,"PI":{"0":{"pid":"me","name":"Marmalade","index":0,"state":3},"2":{"pid":"you","name":"Clover","index":2,"state":3}}}}
            """)!);
    }

    [Fact]
    public void Emojis_are_offered_while_somebody_else_plays_and_go_by_themselves()
    {
        SitDown();
        play.Advance(1);
        // Two of the three entries begin with "em:", and two cards are expected below: "hello"
        // gets none.
        QuickSuggestionController.Instance.OnExtendedLogin(JSONNode.Parse("""{"msgs": ["em:3", "hello", "em:11"], "durationInSec": 4}"""));
        void Suggest() => GameController.Instance.ProcessMessage(GameInMessagesFactory.Decode("""{"MI":"SO","MP":{"RI":"r","SMS":[],"SQS":{"cl":"captured"}}}""")!);
        // A container that isn't there counts as 0, so it makes no difference whether the cards
        // are hidden or gone.
        int Shown() => play.Find("cardContainer")?.Children.Count(card => card.IsActive) ?? 0;

        var table = ActionController.Instance.componentHolder_!;
        var offer = table.InGameBuyToolTip.Object.Find("Bubble")!;
        // The bubble at the player's own seat is switched on by hand, to see it shrink to 0 under
        // the cards and return to 1 after them.
        offer.SetActive(true);
        table.InGameHudComponent.Layout.PlaceAtOwnSeat(offer.Frame);

        Suggest();
        play.Advance(2);
        play.KeepPicture("suggestions");
        Assert.Equal((2, 0f), (Shown(), offer.Frame.Scale.X));
        // This is 2 + 4.5 = 6.5 seconds after the suggestion, well past the 4 it lasts.
        play.Advance(4.5);
        Assert.Equal((0, 1f), (Shown(), offer.Frame.Scale.X));

        // Nothing covers what the player has to read.
        play.Advance(3);
        Suggest();
        play.Advance(2);
        Assert.Equal(2, Shown());
        // Only 2 of the 4 seconds are over, so it must be this message, not the time, that takes
        // the cards away.
        GameController.Instance.ProcessMessage(GameInMessagesFactory.Decode("""{"MI":"DRA","MP":{"RI":"r","UI":"you","IN":2,"NI":0,"DR":3}}""")!);
        play.Advance(.1);
        Assert.Equal(0, Shown());
    }

    [Fact]
    public void After_an_emoji_of_a_newer_version_the_next_words_are_seen()
    {
        SitDown();
        play.Advance(1);
        var bubble = ActionController.Instance.componentHolder_!.PlayerController.GetPlayerComponent(2)!.Bubble!;
        // No emoji is expected under this id. The words that follow at once must not be held up by
        // it.
        bubble.showEmoji("123456");
        bubble.showMsg("Good game", false);
        play.Advance(1);
        Assert.Contains("Good game", play.Texts);
    }

    [Fact]
    public void Who_chooses_no_emojis_for_games_has_all_of_them_there()
    {
        SitDown();
        play.Advance(1);
        Tap("EmojiButton");
        play.Advance(1);
        play.KeepPicture("emojis");
        Assert.Equal(ConfigurationController.Instance.EmojiConfiguration.OrderList["order_1"].Length, play.Find("EmojiLayer")!.Children.Count);

        // A side game's button takes some of the row.
        ActionController.Instance.componentHolder_!.InGameHudComponent.Layout.PlaceBesideAdvice(new SceneObject("Side game").Frame, 1);
        play.Advance(1);
        var row = play.Find("bgRect")!.Frame.WorldBounds;
        // Only the left and right edges are compared, for it is the width that the side game takes
        // from the row.
        Assert.All(play.Find("EmojiLayer")!.Children, emoji => Assert.True(emoji.Frame.WorldBounds is var face && face.X >= row.X && face.Right <= row.Right));
    }

    [Fact]
    public void What_is_said_while_the_table_is_being_laid_stands_there_afterwards()
    {
        SitDown();
        // No time has passed since SitDown, so the line comes before the table is laid. It has to
        // be kept and shown without "you_Clover:", which names the speaker.
        GameController.Instance.ProcessMessage(GameInMessagesFactory.Decode("""{"MI":"SO","MP":{"RI":"r","SMS":["you_Clover:Am I early?"]}}""")!);
        play.Advance(1);
        Tap("ChatButton");
        Assert.Contains("Am I early?", play.Texts);
    }
}
