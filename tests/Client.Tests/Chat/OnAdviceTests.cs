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
        Table!.PlayerController.GetPlayerComponent((Match.MyIndex + 1) % 4)!.Object.GetComponentInChildren<SeatGift>(true)!.ShowGiftPopup();
        Pass(.5);
        play.Tap("SendToAll");
        Pass(.5);
        play.KeepPicture("gifts-between-games");
        var coins = play.All<Picture>("CoinIco");
        Assert.NotEmpty(coins);
        Assert.DoesNotContain(play.All<Label>("Price"), price => coins.Any(coin => coin.Frame.WorldBounds.Overlaps(price.Ink)));
    }
}
