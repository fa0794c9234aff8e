/*
 * Fills the result popups with as much as a game can bring and measures where the parts end up.
 * The layout test picks the popup for single players or for teams, lays things and notes on its
 * ResultStall, lets time run, then compares the world bounds of the active parts with the window
 * and with one another. A second test checks the piggy bank's look by itself.
 */
namespace Duzu.Tests;

public sealed class ResultStallTests : LobbyWorld
{
    /// <summary>
    /// The test takes the first so many of these, so the list must be at least as long as
    /// ResultStall.Most, or the range throws.
    /// </summary>
    private static readonly string[] pictures_ = ["level", "collection-moonflower", "chest-gold", "league-silver", "season-pass", "torch", "piggy-bank", "booster-coins"];

    /// <summary>Somebody with everything there is: each part of the screen has a place of its own.</summary>
    /// <param name="size">The window's size.</param>
    /// <param name="places">How many have played; 0 is two teams.</param>
    /// <param name="hasLostCoins">Whether lost coins can be had back.</param>
    /// <param name="things">How many things the game has brought.</param>
    [Theory]
    [InlineData("1280x800", 2, false), InlineData("1280x800", 4, true), InlineData("1280x800", 0, false)]
    [InlineData("1920x1010", 2, true), InlineData("1920x1010", 4, false), InlineData("1920x1010", 0, true)]
    [InlineData("576x1288", 2, false), InlineData("576x1288", 4, true), InlineData("720x1280", 0, false)]
    [InlineData("1280x800", 4, false, 0), InlineData("576x1288", 2, true, 0)]
    public void Nothing_that_a_game_brings_lies_on_anything_else(string size, int places, bool hasLostCoins, int things = ResultStall.Most)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(int.Parse(size.Split('x')[0]), int.Parse(size.Split('x')[1])));
        var result = new WinMeta();
        // With places 0 four players are made and ranked in pairs: (rank + 1) / 2 turns 1, 2, 3, 4
        // into 1, 1, 2, 2. Otherwise each has a rank of their own.
        for (var rank = 1; rank <= (places > 0 ? places : 4); rank++)
            result.RewardsMeta.Add(new() { UserId = rank == 1 ? "me" : $"{rank}", Name = "Bartholomew C.", Rank = places > 0 ? rank : (rank + 1) / 2, Reward = rank == 1 ? 3800 : 0 });
        var popup = PopupController.Instance.CreateAndGetPopup(places > 0 ? POPUPS.GAME_RESULT_POPUP_V2 : POPUPS.RESULT_POPUP_2V2)!;
        // Either popup is filled through its own component; the null-conditional calls pass over
        // the one it doesn't have.
        popup.GetComponent<ResultPopup>()?.SetResults(result, "me", false, true, false, false, false, true, 20, false, true);
        popup.GetComponent<ResultPopupTwoVTwo>()?.SetResults(result, false, true, true, 20);
        PopupController.Instance.ShowPopup(popup);
        var stall = popup.GetComponentInChildren<ResultStall>()!;
        ResultSteps.Run(new(result, 1));
        stall.Lay([.. pictures_[..things].Select(picture => new ResultThing(0, "Art/" + picture, "+1,204", "Willkommenstruhe") { Stamps = [("x1.5", true)] })],
            [new(0, "Widgets/ChestFullLayer"), new(0, "Widgets/CoOpEventResultScreen")]);
        stall.StartRoutine(stall.Arrive());
        // The offer of lost coins and the clip are switched by hand, one on and the other off, so
        // they are never measured together.
        popup.FindDeep("RecoverCoinOuter")!.SetActive(hasLostCoins);
        popup.FindDeep("Clip")!.SetActive(!hasLostCoins);
        // Arrive runs as a routine, so time has to pass before the boxes are measured.
        play.Advance(9);
        play.KeepPicture($"{size}-{places}-{things}");
        string[] parts = ["CameraBtn", "LevelLayer", "CoinsLayer", "Content", "RecoverCoinOuter", "LobbyBtn", "Clip"];
        // Inactive parts drop out here, as they take up no place. LobbyBtn is already among the
        // named parts and is therefore left out of the children of Choice.
        var shown = parts.Select(name => popup.FindDeep(name)!).Append(stall.NotesFrame.Object).Concat(stall.PlankObjects).Where(part => part.IsActive)
            .Concat(popup.FindDeep("Choice")!.Children.Where(way => way.ActiveSelf && way.Name != "LobbyBtn"))
            .Select(part => (part.Name, Box: part.Frame.WorldBounds)).ToArray();
        var window = popup.Frame.WorldBounds;
        foreach (var (name, box) in shown)
        {
            Assert.True(box.X >= window.X && box.Right <= window.Right && box.Y >= window.Y && box.Top <= window.Top, $"{name} {box} in {window}");
            // Each pair is compared both ways; the unequal boxes keep a part from being held
            // against itself.
            foreach (var (other, place) in shown)
                Assert.False(box != place && box.Overlaps(place), $"{name} {box} lies on {other} {place}");
        }
        // With 0 things there must be no active cell, and the first plank must be hidden too.
        Assert.Equal((things, things > 0), (popup.GetComponentsInChildren<ResultCell>(false).Count(), stall.PlankObjects[0].IsActive));
    }

    [Fact]
    public void A_piggy_bank_that_is_switched_off_shows_that_it_gets_nothing()
    {
        var pig = Views.Create<ResultPopupPiggyLayer>("Widgets/ResultPiggy", PopupController.Instance.Object);
        pig.StartRoutine(pig.ShowPiggy(new(), 0));
        play.Advance(1.5f);
        Assert.Equal(("PiggyCoinOverflowDisabled", true), (pig.GetComponent<Animator>()!.State, pig.Object.FindDeep("PiggyBankRegister")!.GetComponent<Picture>()!.Greyscale));
    }
}
