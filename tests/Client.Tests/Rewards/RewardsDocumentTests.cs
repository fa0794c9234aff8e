namespace Duzu.Tests;

/// <summary>Rewards as a server other than the game's own tells them.</summary>
public sealed class RewardsDocumentTests() : DocumentedLobby("Rewards")
{
    [Fact]
    public void What_was_bought_elsewhere_is_shown_one_after_the_other()
    {
        foreach (var (thing, amount) in new[] { ("Goldfish", "25"), ("Icicles", "3") })
        {
            Await(() =>
            {
                // Each thing of the one before can be put to use first.
                PopupController.Instance.HidePopup(POPUPS.ASSET_PREVIEW_POPUP);
                return PopupController.Instance.IsActive(POPUPS.USER_REWARD_POPUP);
            });
            play.Advance(1);
            Assert.Contains(thing, play.Texts);
            Assert.Contains(amount, play.Texts);
            Tap("CollectButton");
            Await(() => !PopupController.Instance.IsActive(POPUPS.USER_REWARD_POPUP));
        }
        Assert.Empty(Differences);
    }
}
