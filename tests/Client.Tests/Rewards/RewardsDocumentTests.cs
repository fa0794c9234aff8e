namespace Duzu.Tests;

/// <summary>With a server that isn't ours.</summary>
public sealed class RewardsDocumentTests() : DocumentedLobby("Rewards")
{
    [Fact]
    public void What_was_bought_elsewhere_is_shown_one_after_the_other()
    {
        foreach (var (thing, amount) in new[] { ("Goldfish", "25"), ("Icicles", "3") })
        {
            Await(() => PopupController.Instance.IsActive(POPUPS.SEQUENTIAL_GRANT_POPUP));
            play.Advance(1);
            Tap("OverLay");
            Assert.Contains(thing, play.Texts);
            Assert.Contains(amount, play.Texts);
            Tap("CollectButton");
            Await(() => !PopupController.Instance.IsActive(POPUPS.SEQUENTIAL_GRANT_POPUP));
        }
        Assert.Empty(Differences);
    }
}
