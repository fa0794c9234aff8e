/*
 * Checks in a broad and in an upright window that Escape closes the gifts, the ready-made texts
 * and the line for writing before it opens the burger menu. Open taps a button and makes sure its
 * window is there; Press then hits the key and compares the menu's state.
 */
namespace Duzu.Tests;

public sealed class EscapeAtTableTests : SlowTable
{
    [Theory]
    [InlineData(1280, 720)]
    [InlineData(640, 1138)]
    public void It_closes_what_is_open_for_chat_and_only_then_opens_the_menu(int width, int height)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        NewPlayer(reaction: 60_000).Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        // The presses begin in the other player's turn, which the reaction of 60_000 draws out.
        PlayOn(() => Table is { boardComponent.IsInitialized: true } && !Match.IsMyTurn());
        Pass(1);
        // 1280 by 720 counts as broad; 640 by 1138 doesn't, and so goes through EmojiButton and
        // the extra steps with ChatButton.
        var (menu, isBroad) = (Table!.InGameHudComponent.BurgerMenu, width > height);
        void Press(bool opensMenu)
        {
            play.Press(Key.Escape);
            Pass(.5);
            Assert.Equal(opensMenu, menu.IsBurgerMenuOpen);
        }
        void Open(string button, string opens)
        {
            play.Tap(button);
            Pass(.5);
            Assert.NotNull(play.Find(opens));
        }

        Open("GiftTapArea", "GiftPopup");
        Press(opensMenu: false);
        Assert.Null(play.Find("GiftPopup"));
        Open(isBroad ? "QuickButton" : "EmojiButton", "Texts");
        Press(opensMenu: false);
        Assert.Null(play.Find("Texts"));
        if (!isBroad)
        {
            Open("ChatButton", "Writing");
            // The first press ends the typing.
            Press(opensMenu: false);
            Press(opensMenu: false);
            Assert.Null(play.Find("Writing"));
        }
        Press(opensMenu: true);
        // With nothing else open, the same key also closes the menu again.
        Press(opensMenu: false);
    }
}
