using System.Text.Json;
using Duzu.Backend.Rewards;
using Engine;

namespace Duzu.Tests;

/// <summary>What a player is given, from the back end to the purse and the collection.</summary>
public sealed class GrantsTests : OnlineLobby
{
    private const string Things = """{ "coins": 70, "assets": { "reward": { "dice": { "id": ["7"] } } }, "fragments": { "reward": { "skuByRarityNumber": { "RARE": 2 }, "grantedFragmentsByRarity": { "RARE": 4 } } } }""";

    private static (long Coins, int Dice, int Fragments) Owned => (Player.Coins, InventoryController.Instance.Inventory["dice"].Count,
        InventoryController.Instance.FragmentProgress.Values.Sum(kind => kind.Values.Sum()));

    /// <summary>The player opens what today brings.</summary>
    private void OpenBonus(string reward)
    {
        Await(() => DailyBonusController.Instance.IsInitialized());
        SetContent("dailyBonus", $$"""{ "days": [{ "rewards": [{{reward}}] }] }""");
        // Who came today has had a present already.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET created = 0"));
        DailyBonusController.Instance.OnUserGetResponse(null, true);
        Await(() => DailyBonusController.Instance.IseligibleForBonus);
        DailyBonusController.Instance.ShowDailyBonusPopup();
        stage.Advance(1);
    }

    /// <summary>A present is taken, and another comes by itself.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_bundle_is_shown_once_and_its_money_lands_when_it_is_collected(bool isClaimed)
    {
        OpenBonus(isClaimed ? Things : """{ "coins": 500 }""");
        Assert.Equal(5000, Player.Coins);
        if (isClaimed) play.Tap("CollectBtn");
        else
        {
            PopupController.Instance.HidePopup(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP);
            Await(() => Player.Coins == 5500);
            Service<Grants>().Send(Player.Pid, "test", "PRESENT_TITLE", JsonSerializer.Deserialize<Reward>(Things, JsonSerializerOptions.Web)!);
            FetchReceipt();
        }
        var before = isClaimed ? 5000 : 5500;
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Assert.Equal((before, 2, 4), Owned);

        // One tap shows everything.
        stage.Advance(1);
        play.Tap("OverLay");
        Assert.Superset(new HashSet<string> { isClaimed ? "Congratulations!" : "A present for you", "70", "Cat in a box" }, play.Texts.ToHashSet());
        Assert.Equal(2, play.Texts.Count(text => text == "+2"));
        Assert.Equal(before, Player.Coins);

        play.Tap("CollectButton");
        Await(() => !IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Assert.Equal((before + 70, 2, 4), Owned);
        FetchReceipt();
        stage.Advance(2);
        Assert.False(IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Assert.Equal((before + 70, 2, 4), Owned);
    }

    [Fact]
    public void Who_leaves_half_way_has_everything()
    {
        OpenBonus(Things);
        play.Tap("CollectBtn");
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        PopupController.Instance.HideAllActivePopups();
        stage.Advance(1);
        Assert.Equal((5070, 2, 4), Owned);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_daily_bonus_doubles_for_a_clip(bool isCollectedBefore)
    {
        OpenBonus("""{ "coins": 500 }""");
        if (isCollectedBefore)
        {
            play.Tap("CollectBtn");
            Await(() => Player.Coins == 5500);
            stage.Advance(1);
        }
        play.Tap("DailyBonusBtn");
        stage.Advance(6);
        play.Tap(PopupController.Instance.GetPopup(POPUPS.HOUSE_AD_POPUP, true)!.FindDeep("CollectButton")!);
        Await(() => Player.Coins == 6000 && !IsShown(POPUPS.DAILY_BONUS_PROGRESSIVE_POPUP));
        FetchReceipt();
        Assert.Equal((6000, 0), (Player.Coins, AdsController.Instance.GetAdsCountLeft(AdsController.RewardedPlacements.DAILY_BONUS)));
    }

    /// <summary>What belonged to the player in an earlier game comes in one popup.</summary>
    [Theory]
    [InlineData("CollectButton")]
    [InlineData("CloseButton")]
    public void What_is_shown_at_once_comes_once_however_its_popup_ends(string button)
    {
        SetContent("earlierGame", $$"""{ "attempts": 5, "players": { "A-1": {{Things}} } }""");
        ActionShowPopup.Create(POPUPS.SNAP_PORT_DETAILS_POPUP).RunAction();
        stage.Advance(1);
        play.Find<TextField>("IdInput").Text = "a-1";
        play.Tap("TakeButton");
        Await(() => IsShown(POPUPS.GRANT_ITEM_POPUP));
        Assert.Equal((5000, 2, 4), Owned);
        Assert.Superset(new HashSet<string> { "70", "Cat in a box" }, play.Texts.ToHashSet());
        stage.Advance(1);
        play.Tap(button);
        // Only now it's known to what the pieces belong.
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        stage.Advance(1);
        play.Tap("OverLay");
        Assert.Equal(2, play.Texts.Count(text => text == "+2"));
        Assert.DoesNotContain("Cat in a box", play.Texts);
        play.Tap("CollectButton");
        Await(() => !IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        Await(() => Owned == (5070, 2, 4));
        FetchReceipt();
        Assert.Equal((5070, 2, 4), Owned);
    }
}
