using Engine;

namespace Duzu.Tests;

public sealed class ResultExtrasTests : LobbyWorld
{
    [Theory]
    [InlineData(1670, 939)]
    [InlineData(720, 1280)]
    public void What_a_game_has_brought_keeps_clear_of_the_windows_edge_and_of_the_buttons(int width, int height)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        var result = new WinMeta();
        foreach (var (pid, rank) in new[] { ("me", 1), ("you", 2) })
            result.RewardsMeta.Add(new() { UserId = pid, Name = pid, Rank = rank, Reward = rank == 1 ? 190 : 0 });
        var popup = PopupController.Instance.CreateAndGetPopup(ResultPopup.GetResultPopupName())!;
        popup.GetComponent<ResultPopup>()!.SetResults(result, "me", false, true, false, false, false, false, 20, false, false);
        PopupController.Instance.ShowPopup(popup);
        play.Advance(1);
        var extras = popup.GetComponentInChildren<ResultExtras>()!;
        var card = extras.AddCard("Widgets/ResultPiggy")!;
        extras.StartRoutine(extras.Bring("Art/chest-gold", "Welcome chest"));
        play.Advance(4);
        var name = popup.GetComponentsInChildren<Label>().First(label => label.Text == "Welcome chest").Object.Parent!.Frame.WorldBounds;
        var window = extras.Frame.WorldBounds;
        Assert.True(name.X >= window.X && name.Right <= window.Right, $"{name} in {window}");
        var buttons = play.Find("NextBtn")!.Frame.WorldBounds;
        Assert.True(card.Frame.WorldBounds.Y >= buttons.Top + 12, $"{card.Frame.WorldBounds} above {buttons}");

        // A piggy bank that is switched off gets nothing, and says so.
        extras.StartRoutine(card.GetComponent<ResultPopupPiggyLayer>()!.ShowPiggy(result, 0));
        play.Advance(1.5f);
        Assert.Equal(("PiggyCoinOverflowDisabled", "+0", true),
            (card.GetComponent<Animator>()!.State, play.Text("Note"), card.FindDeep("PiggyBankRegister")!.GetComponent<Picture>()!.Greyscale));
    }

    [Theory, InlineData("Widgets/DailyResultCard"), InlineData("Widgets/CoOpEventResultScreen")]
    public void Below_four_places_there_is_room_for_one_card(string view)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(720, 1280));
        var result = new WinMeta();
        for (var rank = 1; rank <= 4; rank++) result.RewardsMeta.Add(new() { UserId = $"{rank}", Name = $"{rank}", Rank = rank, Reward = rank == 1 ? 380 : 0 });
        var popup = PopupController.Instance.CreateAndGetPopup(ResultPopup.GetResultPopupName())!;
        popup.GetComponent<ResultPopup>()!.SetResults(result, "1", false, true, false, false, false, false, 20, false, false);
        PopupController.Instance.ShowPopup(popup);
        play.Advance(1);
        var card = popup.GetComponentInChildren<ResultExtras>()!.AddCard(view)!;
        play.Advance(3);
        if (Environment.GetEnvironmentVariable("DUZU_PICTURES") is { } folder) play.SavePicture(Path.Combine(folder, $"four-{Path.GetFileName(view)}.png"));
        var (place, last) = (card.Frame.WorldBounds, popup.GetComponentsInChildren<ResultCard>().Min(player => player.Frame.WorldBounds.Y));
        Assert.True(place.Top <= last && place.Y >= play.Find("NextBtn")!.Frame.WorldBounds.Top, $"{place} below {last}");
    }
}
