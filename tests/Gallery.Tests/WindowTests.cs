namespace Gallery;

public sealed class WindowTests
{
    /// <summary>From upright to broad and back, and from a broad one that is low to a higher one.</summary>
    [Fact]
    public void What_is_open_while_the_window_gets_another_shape_stands_as_if_it_had_been_opened_there()
    {
        EachView.Prepare(OwnFolder.Path);
        var faults = ChangedWindow.Faults("Popups", upright: new(720, 1280), low: new(1920, 700), broad: new(1920, 1010)).ToArray();
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }
}
