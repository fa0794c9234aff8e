namespace Duzu.Tests;

// What is in a pack of stickers.
public sealed partial class PreviewTests
{
    [Fact]
    public void From_a_pack_of_stickers_the_arrows_lead_on_and_no_chest_has_them_later()
    {
        TokkaraPassReward[] rewards = [new(TokkaraPassReward.RewardType.albumCardPack, "GOLD", 1), new(TokkaraPassReward.RewardType.GOLDPASS_DISCOUNT, "", 20)];
        // Nor after a die that this game doesn't know.
        RewardPreviewHandler.TryShowPreviewSequence([new(TokkaraPassReward.RewardType.dice, "nosuch", 1), .. rewards], 0);
        Assert.Null(RewardPreviewHandler.TakeSequence());
        Assert.True(RewardPreviewHandler.TryShowPreviewSequence(rewards, 0));
        play.Advance(1);
        Assert.Null(RewardPreviewHandler.TakeSequence());
        Tap("Right");
        play.Advance(1);
        Assert.Equal("−20%", play.Text("rewardAmt"));

        // The same popup, from elsewhere and once more from the list.
        foreach (var isFromList in new[] { false, true })
        {
            PopupController.Instance.HideAllActivePopups();
            if (isFromList) RewardPreviewHandler.TryShowPreviewSequence(rewards, 0);
            else AlbumController.SpawnAlbumInfoPopup(1);
            play.Advance(1);
            Assert.Equal(isFromList, play.Find("Right") != null);
        }
    }
}
