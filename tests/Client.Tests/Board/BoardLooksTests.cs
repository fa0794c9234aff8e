namespace Duzu.Tests;

public sealed class BoardLooksTests : ClientWorld
{
    /// <summary>Every look has all its pieces, and none of them is the ordinary one.</summary>
    [Fact]
    public void Each_collected_board_has_its_own_pieces()
    {
        foreach (var look in Duzu.Art.Pictures.Looks["board"].Skip(1))
            foreach (var piece in new[] { "tray", "cell-plain", "cell-safe" })
            {
                var art = Duzu.Art.Pictures.Find("board", look, piece);
                Assert.EndsWith(look, art);
                Assert.True(Engine.Art.Exists(art!));
            }
    }
}
