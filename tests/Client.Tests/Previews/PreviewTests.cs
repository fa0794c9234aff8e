using Engine;

namespace Duzu.Tests;

public sealed class PreviewTests : LobbyWorld
{
    [Theory]
    [InlineData(InventoryCardType.DICE, "22", "Royal")]
    [InlineData(InventoryCardType.PAWN, "12", "Knight")]
    [InlineData(InventoryCardType.BOARD, "8", "Big top")]
    public void A_thing_plays_over_and_over_and_the_arrow_key_leads_to_the_next(InventoryCardType type, string id, string name)
    {
        ActionShowAssetPreviewPopup.Create(type, id).RunAction();
        play.Advance(9);
        Assert.Equal(name, play.Text("assetsName"));
        play.Press(Key.Right);
        play.Advance(2);
        Assert.NotEqual(name, play.Text("assetsName"));
        Tap("CloseButton");
        play.Advance(1);
        Assert.False(IsShown(POPUPS.ASSET_PREVIEW_POPUP));
    }

    [Fact]
    public void What_a_skin_does_is_gone_when_it_has_been_seen()
    {
        var table = new SceneObject("Table");
        Assert.True(SkinEffect.Play("die-volcano", table));
        Assert.False(SkinEffect.Play("die-log", table));
        play.Advance(2);
        Assert.Empty(table.Children);
    }
}
