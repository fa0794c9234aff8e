namespace Duzu.Tests;

/// <summary>The pack without ads on a server that sells it for cash, and only says that it was bought.</summary>
public sealed class NoAdsForCashTests : OnlineLobby
{
    protected override string? Deliver(string path, string answer) => path == "/inventory/purchase"
        ? """{ "returnCode": 0, "h": "1", "payload": "{ \"packId\": \"week\", \"cash\": 5 }" }"""
        : answer;

    [Fact]
    public void The_player_is_thanked_and_the_card_takes_no_second_order()
    {
        var noAds = NoAdsController.Instance;
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_NO_ADS, 3);
        noAds.LoadNoAdsConfiguration(Records.Read<NoAdsConfiguration>(JSONNode.Parse("""{ "experiments": { "3": { "week": { "buyAbleAgain": true }, "month": {} } },"""
            // Its key is its name; what has no price isn't sold.
            + """ "packs": { "week": { "duration": 604800000, "price": [5], "purchaseType": "cash" }, "month": { "duration": 2592000000 } } }""")));
        ActionShowStore.Create("no_ads", source: "test").RunAction();
        stage.Advance(2);
        noAds.Goods.Single().OnCardClicked(Views.Read("<button/>").GetComponent<Button>()!);
        stage.Advance(1);
        Tap("PrimaryButton");
        Await(() => IsShown(POPUPS.NEW_STORE_REWARD_POPUP));
        Assert.Contains(LanguageManager.Instance.GetText("NO_ADS_ACTIVATED"), play.Texts);
        Assert.Equal((true, true), (noAds.Goods.Single().IsOwned, noAds.IsOn));
    }
}
