/*
 * Checks that using the two dice or completing three showings ends their offer, and that the
 * popup's button leads on to starting an online game.
 */
namespace Duzu.Tests;

public sealed class MultirollPromotionTests : LobbyWorld
{
    [Fact]
    public void Two_dice_are_told_of_three_times_until_the_player_has_rolled_them()
    {
        var offer = new MultirollPowerPromotionAutoShow();
        MultiRollController.SetMultirollEnabled(true);
        DuzuCache.IsMultiRollFeatureNew = true;
        Assert.True(offer.CanShow());
        DuzuCache.IsMultiRollUsed = true;
        Assert.False(offer.CanShow());
        // With the flag cleared, only the count of completed showings can end the offer, on the
        // fourth CanShow.
        DuzuCache.IsMultiRollUsed = false;
        for (var i = 0; i < 3; i++)
        {
            Assert.True(offer.CanShow());
            offer.OnShowComplete(true);
        }
        Assert.False(offer.CanShow());

        PopupController.Instance.ShowPopup(POPUPS.MULTIROLL_PROMO_POPUP);
        play.Advance(1);
        Tap("goBtn");
        Assert.Equal((false, true), (IsShown(POPUPS.MULTIROLL_PROMO_POPUP), OnlineGameStartPopupResolver.IsActive()));
    }
}
