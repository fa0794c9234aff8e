/*
 * Puts an object on either side of the advice at a table for four in an upright window, then looks
 * at what opens there: the gifts with their prices, and the line for writing. Begin has to come
 * first in a test, since it fits the window and waits for the board that the rest relies on.
 */
namespace Duzu.Tests;

/// <summary>What opens where an upright window says what to do, between the buttons of two side games.</summary>
public sealed class OnAdviceTests : SlowTable
{
    private void Fit(int width, int height)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        Pass(.5);
    }

    private void Begin()
    {
        Fit(640, 1138);
        Join(RuleType.CLASSIC, GameType.TYPE_4p);
        Pass(() => Table is { boardComponent.IsInitialized: true });
        foreach (var side in new[] { -1, 1 }) Table!.InGameHudComponent.Layout.PlaceBesideAdvice(new SceneObject("game").Frame, side);
    }

    [Fact]
    public void The_prices_of_gifts_for_everybody_can_be_read()
    {
        Begin();
        Pass(() => !PopupController.Instance.IsAnyPopupActive());
        // The next seat, counted round the table: from index 3 it is (3 + 1) % 4 = 0, so it can't
        // be the player's own.
        Table!.PlayerController.GetPlayerComponent((Match.MyIndex + 1) % 4)!.Object.GetComponentInChildren<SeatGift>(true)!.ShowGiftPopup();
        Pass(.5);
        play.Tap("SendToAll");
        Pass(.5);
        play.KeepPicture("gifts-between-games");
        var coins = play.All<Picture>("CoinIco");
        // Without a single coin the check below would pass and prove nothing.
        Assert.NotEmpty(coins);
        // A price is held against all the coins, not just its own, and by the ink of its letters
        // rather than by its frame.
        Assert.DoesNotContain(play.All<Label>("Price"), price => coins.Any(coin => coin.Frame.WorldBounds.Overlaps(price.Ink)));
    }

    [Fact]
    public void The_advice_is_hidden_behind_the_line_for_writing_and_stays_where_a_broad_window_has_both()
    {
        Begin();
        PlayOn(() => !Match.IsMyTurn());
        Assert.NotNull(play.Find("Hint"));
        play.Tap("ChatButton");
        Pass(.5);
        Assert.NotNull(play.Find("Writing"));
        Assert.Null(play.Find("Hint"));
        // Only the window changes here, nothing is tapped, so the advice has to come back through
        // the new layout alone.
        Fit(1440, 900);
        Assert.NotNull(play.Find("Writing"));
        Assert.NotNull(play.Find("Hint"));
    }
}
