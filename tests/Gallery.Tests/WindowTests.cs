/*
 * Changes the window's shape while views are open and expects ChangedWindow to find no faults, in
 * the popups as in the gallery's further views. The first test goes through lists of sizes, the
 * second changes from upright to broad after a press. Both gather the faults of both folders
 * before they assert, so a failure in one doesn't hide the other.
 */
using System.Numerics;

namespace Gallery;

public sealed class WindowTests
{
    private static readonly Vector2 upright_ = new(720, 1280), low_ = new(1920, 700), broad_ = new(1920, 1010), small_ = new(1280, 800);

    /// <summary>From upright to broad and back, and from a broad one that is low to a higher one.</summary>
    [Fact]
    public void What_is_open_while_the_window_gets_another_shape_stands_as_if_it_had_been_opened_there()
    {
        EachView.Prepare(OwnFolder.Path);
        string[] faults =
        [
            .. ChangedWindow.Faults("Popups", [upright_, low_, broad_], [broad_, upright_, small_], [small_, upright_]),
            .. ChangedWindow.Faults("Gallery/More", [upright_, broad_], [broad_, upright_, small_], [small_, upright_]),
        ];
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    [Fact]
    public void What_a_press_has_set_off_ends_in_its_place_although_the_window_changes_meanwhile()
    {
        EachView.Prepare(OwnFolder.Path);
        string[] faults = [.. new[] { "Popups", "Gallery/More" }.SelectMany(views => ChangedWindow.FaultsAfterPress(views, upright_, broad_))];
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }
}
