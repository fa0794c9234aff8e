using Duzu.Backend;

namespace Duzu.Tests;

public sealed class SleepTests : OnlineLobby
{
    [Fact]
    public void A_game_that_only_this_device_knows_outlives_a_night_and_the_session_begins_anew_behind_it()
    {
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        Await(() => SceneController.Instance.IsInGame() && GameController.Instance.IsActive());
        var (game, sessions) = (GameController.Instance.Game, ApplicationController.Instance.ReloadCount);
        stage.WakeUp(8 * 3600);
        stage.Advance(5);
        Assert.Same(game, GameController.Instance.Game);
        Assert.Equal(sessions, ApplicationController.Instance.ReloadCount);
        GameController.Instance.ManualUserLeaveGame();
        Await(() => ApplicationController.Instance.ReloadCount > sessions);
        Await(() => InLobby);
    }

    [Fact]
    public void A_loan_that_ends_meanwhile_goes_back_and_nobody_reads_that_it_is_theirs()
    {
        RentItemController.Instance.UpdateRentInventory(new() { ["dice"] = new() { ["16"] = 600_000 } });
        InventoryController.Instance.RearrangeOrders();
        bool IsLent() => InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.DICE, "16")!.state == InventoryCardState.RENTED;
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.RENT_ITEM_CONGO_POPUP)!;
        popup.GetComponent<RentItemCongoPopup>()!.Init("dice", "16", isFreeItem: false);
        PopupController.Instance.ShowPopup(popup);
        stage.WakeUp(300);
        stage.Advance(2);
        Assert.True(IsLent() && IsShown(POPUPS.RENT_ITEM_CONGO_POPUP));
        stage.WakeUp(300);
        stage.Advance(2);
        Assert.False(IsLent() || IsShown(POPUPS.RENT_ITEM_CONGO_POPUP));
    }

    [Fact]
    public void What_begins_while_the_lobby_stays_open_is_seen_then()
    {
        var sessions = ApplicationController.Instance.ReloadCount;

        void Wait(double hours)
        {
            // An answer that is on its way would tell the time left by the other side's old clock.
            stage.Advance(6);
            Await(AllIsAnswered);
            ServerTime.Ahead += TimeSpan.FromHours(hours);
            stage.Step(hours * 3600);
        }
        // Cash is on sale on Wednesdays; the first pack is more on any day.
        bool IsSale() => StoreController.GetHighestOfferPackResponse(StoreController.Instance.Cash) is { salePercent: > 50 };
        Wait(7.5);
        Assert.False(IsSale());
        Wait(5);
        Await(IsSale);
        // The next week's bundle, of which nobody was told when the player came.
        Wait(50);
        Await(() => BundleController.Instance.At(BundleShelf.Place).Any(pack => pack.BundleId == "bundle_seaside"));
        Assert.Equal(sessions, ApplicationController.Instance.ReloadCount);
    }
}
