namespace Duzu.Tests;

public sealed class HouseAdTests : OnlineLobby
{
    [Fact]
    public void A_clip_that_was_seen_to_its_end_pays_and_one_that_was_closed_does_not()
    {
        Assert.Equal(50, Player.Cash);
        Tap("reward_hub");
        Tap("cash_on_ads");
        stage.Advance(2);
        Assert.Null(play.Find("CollectButton"));
        PopupController.Instance.HidePopup(POPUPS.HOUSE_AD_POPUP);
        stage.Advance(8);

        Tap("cash_on_ads");
        stage.Advance(5);
        var button = play.Find("CollectButton")!.Frame.Position;
        play.Tap(button);
        play.Tap(button);
        Await(() => !IsShown(POPUPS.HOUSE_AD_POPUP));
        FetchReceipt();
        Assert.Equal((52, 4), (Player.Cash, AdsController.Instance.GetAdsCountLeft("cash_on_ads")));
    }

    [Fact]
    public void A_clip_brings_a_piece_of_a_common_thing()
    {
        ActionShowAssetPreviewPopup.Create(InventoryCardType.DICE, "6").RunAction();
        Await(() => play.Find("Watch") != null);
        stage.Advance(1);
        Tap("Watch");
        stage.Advance(6);
        Tap("CollectButton");
        Await(() => InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.DICE, "6")!.Fragments == 1);
        Assert.Equal(2, InventoryController.Instance.ClipsLeft);
    }
}
