/*
 * Measures where the extras of a result lie on the screen: things a game has brought, and cards
 * for other features. Both tests size the window, fill the result popup by hand, show it, and only
 * then add the extras, since these hang from the popup's own ResultExtras. After enough time for
 * the motion to end, they compare bounds in world coordinates, in which Y grows upwards.
 */
using Engine;

namespace Duzu.Tests;

public sealed class ResultExtrasTests : LobbyWorld
{
    /// <summary>
    /// One window is broader than high and the other higher than broad, as the layout depends on
    /// the shape.
    /// </summary>
    [Theory]
    [InlineData(1670, 939)]
    [InlineData(720, 1280)]
    public void What_a_game_has_brought_keeps_clear_of_the_windows_edge_and_of_the_buttons(int width, int height)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        var result = new WinMeta();
        // "me" is the winner and gets the whole reward; the order of the list is the order of the
        // places.
        foreach (var (pid, rank) in new[] { ("me", 1), ("you", 2) })
            result.RewardsMeta.Add(new() { UserId = pid, Name = pid, Rank = rank, Reward = rank == 1 ? 190 : 0 });
        var popup = PopupController.Instance.CreateAndGetPopup(ResultPopup.GetResultPopupName())!;
        popup.GetComponent<ResultPopup>()!.SetResults(result, "me", false, true, false, false, false, false, 20, false, false);
        PopupController.Instance.ShowPopup(popup);
        play.Advance(1);
        var extras = popup.GetComponentInChildren<ResultExtras>()!;
        var card = extras.AddCard("Widgets/ResultPiggy")!;
        // Bring is a routine that runs over time, so the window is measured some seconds later.
        extras.StartRoutine(extras.Bring("Art/chest-gold", "Welcome chest"));
        play.Advance(4);
        // The box around the label is measured, not the text alone.
        var name = popup.GetComponentsInChildren<Label>().First(label => label.Text == "Welcome chest").Object.Parent!.Frame.WorldBounds;
        var window = extras.Frame.WorldBounds;
        Assert.True(name.X >= window.X && name.Right <= window.Right, $"{name} in {window}");
        var buttons = play.Find("NextBtn")!.Frame.WorldBounds;
        // Y is the lower edge of the card and Top the upper edge of the buttons; at least 12 units
        // must lie between them.
        Assert.True(card.Frame.WorldBounds.Y >= buttons.Top + 12, $"{card.Frame.WorldBounds} above {buttons}");

        // A piggy bank that is switched off gets nothing, and says so.
        extras.StartRoutine(card.GetComponent<ResultPopupPiggyLayer>()!.ShowPiggy(result, 0));
        play.Advance(1.5f);
        Assert.Equal(("PiggyCoinOverflowDisabled", "+0", true),
            (card.GetComponent<Animator>()!.State, play.Text("Note"), card.FindDeep("PiggyBankRegister")!.GetComponent<Picture>()!.Greyscale));
    }

    /// <param name="places">So many have played.</param>
    /// <param name="isBroad">Of the window.</param>
    /// <param name="views">Cards below the places.</param>
    [Theory]
    [InlineData(4, false, "Widgets/DailyResultCard")]
    [InlineData(4, false, "Widgets/CoOpEventResultScreen")]
    [InlineData(2, false, "Widgets/DailyResultCard", "Widgets/CoOpEventResultScreen")]
    [InlineData(2, true, "Widgets/DailyResultCard", "Widgets/CoOpEventResultScreen")]
    public void Below_four_places_there_is_room_for_one_card_and_below_two_for_two_beside_lost_coins(int places, bool isBroad, params string[] views)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(isBroad ? new(1600, 900) : new(720, 1280));
        // Ranks run from 1 to the number of places, and the first one alone has a reward.
        var result = new WinMeta();
        for (var rank = 1; rank <= places; rank++)
            result.RewardsMeta.Add(new() { UserId = $"{rank}", Name = $"{rank}", Rank = rank, Reward = rank == 1 ? 380 : 0 });
        var popup = PopupController.Instance.CreateAndGetPopup(ResultPopup.GetResultPopupName())!;
        popup.GetComponent<ResultPopup>()!.SetResults(result, "1", false, true, false, false, false, false, 20, false, false);
        PopupController.Instance.ShowPopup(popup);
        // The offer for lost coins takes room as well, so it is switched on with two places and
        // off with four.
        popup.FindDeep("RecoverCoinOuter")!.SetActive(places == 2);
        play.Advance(1);
        var cards = Array.ConvertAll(views, view => popup.GetComponentInChildren<ResultExtras>()!.AddCard(view)!);
        play.Advance(3);
        // Pictures are saved only if a folder is named in the environment; the check doesn't
        // depend on them.
        if (Environment.GetEnvironmentVariable("DUZU_PICTURES") is { } folder)
            play.SavePicture(Path.Combine(folder, $"{places}-{isBroad}-{Path.GetFileName(views[0])}.png"));
        // All cards are taken together as one block, from the highest upper edge to the lowest
        // lower edge.
        var (top, foot) = (cards.Max(card => card.Frame.WorldBounds.Top), cards.Min(card => card.Frame.WorldBounds.Y));
        var last = popup.GetComponentsInChildren<ResultCard>().Min(player => player.Frame.WorldBounds.Y);
        // The block must lie between the lowest place and the buttons: with places down to 500 and
        // buttons up to 200, it may reach from 200 to 500.
        Assert.True(top <= last && foot >= play.Find("NextBtn")!.Frame.WorldBounds.Top, $"{foot} to {top} below {last}");
    }
}
