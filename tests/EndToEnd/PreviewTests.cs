/*
 * Searches the inventory for one die, opens it on its turntable and moves on to the next with the
 * arrow key, all without buying.
 */
namespace Duzu.EndToEnd;

public sealed class PreviewTests() : RealGame("preview-")
{
    [WindowFact]
    public void A_thing_is_seen_in_play_before_it_is_bought()
    {
        using var game = Start(720, 1280);
        game.Tap("LanguageCard", "English");
        game.Tap("FTUEOverlay");
        game.Tap("inventory");
        game.Tap("m_searchInput");
        game.Type("volcano");
        // The list must have narrowed to one cell, or the tap could open another die.
        game.Until(seen => seen.Count(sight => sight.Is("Cell")) == 1, "the one die that is looked for");
        game.Tap("Cell");
        game.Until(seen => seen.Any(sight => sight.Is("LeftArrow")), "the die on its turntable");
        Picture(game, "die", 600);
        game.Press("Right");
        // The label m_itemNameText is left out, so only a "Classic" elsewhere ends the wait.
        game.Until(seen => seen.Any(sight => sight.Text == "Classic" && !sight.Is("m_itemNameText")), "the next one");
        Picture(game, "next", 2200);
        game.Tap("CloseButton");
        Assert.Equal(0, game.Close());
    }
}
