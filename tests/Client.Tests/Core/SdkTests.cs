/*
 * Covers the SDK's helpers: the queue for the main thread, the reading of pairs and settings, the
 * unpacking of archives, the listener registry and the counting of update messages. Tests that go
 * through TWSDK.Instance call TWSDK.Init first. What the client reports is read back from the
 * inherited list counted. The listener tests work on the shared TWObservable.Instance, each with
 * an event type of its own.
 */
using System.Formats.Tar;
using System.IO.Compression;
using TW;

namespace Duzu.Tests;

public sealed class SdkTests : ClientWorld
{
    [Fact]
    public void Work_of_other_threads_runs_in_order_and_a_bounded_part_each_frame()
    {
        TWSDK.Init();
        stage.Step(0);
        var done = new List<int>();
        var worker = new Thread(() =>
        {
            for (var i = 0; i < 300; i++)
            {
                // Each closure needs its own copy, since the loop variable is shared and would
                // have moved on by the time the actions run.
                var number = i;
                TWSDK.Instance.EnqueueOnMainThread(number == 5 ? () => throw new InvalidOperationException() : () => done.Add(number));
            }
        });
        worker.Start();
        // Waiting for the thread puts all 300 actions in the queue before the first frame, which
        // makes the counts below exact.
        worker.Join();
        var counts = new List<int>();
        for (var frame = 0; frame < 4; frame++)
        {
            stage.Step(0);
            counts.Add(done.Count);
        }
        // A frame runs 101 actions at most. The first takes 0 to 100, of which number 5 throws,
        // leaving 100 done; the second brings 201; the third takes the remaining 98 and reaches
        // 299.
        Assert.Equal([100, 201, 299, 299], counts);
        Assert.Equal(done.Order(), done);
        // One report for each frame that stopped with work left over, here the first two.
        Assert.Equal(2, counted.Count(c => c.Contains("Overflow")));
    }

    [Fact]
    public void Pairs_are_read_and_what_is_none_is_passed_over()
    {
        TWSDK.Init();
        // "b" has no equals sign and "c=2=3" has two, so neither counts as a pair. An empty text
        // gives null, not an empty dictionary.
        Assert.Equal(new Dictionary<string, string> { ["a"] = "1" }, TWSDK.Instance.ParseURIString("a=1&b&c=2=3"));
        Assert.Null(TWSDK.Instance.ParseURIString(""));
        Assert.Equal("a%20%2B%20b", TWSDK.cleanUrlString("a + b"));
        // The message names what is missing: the key if the first argument is known, otherwise the
        // first argument itself.
        Assert.Equal("Key NONE not found", Assert.Throws<TWException>(() => ConfigFile.getInstance().Value("TWSDK", "NONE")).Message);
        Assert.Equal("KeyNONE not found", Assert.Throws<TWException>(() => ConfigFile.getInstance().Value("NONE", "x")).Message);
    }

    /// <summary>
    /// The first folder of a path in the archive is replaced by "pack", and a bare file name is put
    /// under it. The third path climbs out of the target folder, and its null stands for the
    /// expected exception.
    /// </summary>
    [Theory]
    [InlineData("top/inner/a.txt", "pack/inner/a.txt")]
    [InlineData("a.txt", "pack/a.txt")]
    [InlineData("top/../../../evil.txt", null)]
    public void Archives_stay_in_their_folder(string name, string? expected)
    {
        using var archive = new MemoryStream();
        // Both writers must be disposed before the archive is read, as they write their last
        // blocks then. The true keeps the memory stream open so that it can be rewound.
        using (var zip = new GZipStream(archive, CompressionMode.Compress, true))
        using (var tar = new TarWriter(zip, TarEntryFormat.Ustar))
            tar.WriteEntry(new UstarTarEntry(TarEntryType.RegularFile, name) { DataStream = new MemoryStream([65]) });
        archive.Position = 0;
        void Extract() => Utility.ExtractTarGz(archive, AppFolder.Inside("out"), "pack");
        if (expected == null) Assert.Throws<UnauthorizedAccessException>(Extract);
        else
        {
            Extract();
            Assert.Equal("A", File.ReadAllText(AppFolder.Inside("out", expected)));
        }
    }

    [Fact]
    public void A_listener_that_fails_keeps_nobody_from_hearing()
    {
        var heard = 0;
        void Hear(object? data) => heard++;
        TWObservable.Instance.RegisterListener(_ => throw new InvalidOperationException(), TWObservableType.DeepLink);
        TWObservable.Instance.RegisterListener(Hear, TWObservableType.DeepLink);
        // Registering the same listener twice has it told once. The total of 1 also shows that a
        // single removal is enough, since the second round adds nothing.
        TWObservable.Instance.RegisterListener(Hear, TWObservableType.DeepLink);
        TWObservable.Instance.ExecuteListener("x", TWObservableType.DeepLink);
        TWObservable.Instance.UnregisterListener(Hear, TWObservableType.DeepLink);
        TWObservable.Instance.ExecuteListener("x", TWObservableType.DeepLink);
        Assert.Equal(1, heard);
    }

    [Fact]
    public void A_listener_may_leave_while_it_is_told()
    {
        var heard = new List<string>();
        void Once(object? data)
        {
            heard.Add("once");
            // Changes the list in the middle of a round. Next must still be told although the
            // entry before it has gone, and New, added during the round, is told in that same
            // round.
            TWObservable.Instance.UnregisterListener(Once, TWObservableType.WormHole);
            TWObservable.Instance.RegisterListener(New, TWObservableType.WormHole);
        }
        void Next(object? data) => heard.Add("next");
        void New(object? data) => heard.Add("new");
        TWObservable.Instance.RegisterListener(Once, TWObservableType.WormHole);
        TWObservable.Instance.RegisterListener(Next, TWObservableType.WormHole);
        TWObservable.Instance.ExecuteListener(null, TWObservableType.WormHole);
        Assert.Equal(["once", "next", "new"], heard);
    }

    /// <summary>
    /// A failure followed by a space and a reason is counted as soft, the one with "Once" as
    /// generic. The last two messages each lead to two events, separated by a space in the expected
    /// text.
    /// </summary>
    [Theory]
    [InlineData("UpdateFailed no space", "UpdateFailed no space//soft/in_app_update")]
    [InlineData("UpdateFailedOnce", "UpdateFailedOnce//generic/in_app_update")]
    [InlineData("UpdateDownloading", "update//soft/in_app_update UpdateDownloading//soft/in_app_update")]
    [InlineData("UpdateDownloaded", "completed//soft/in_app_update install_start//soft/in_app_update")]
    public void An_update_is_counted_as_it_goes_on(string message, string expected)
    {
        TWSDK.Init();
        DiskCacheHandler.getInstance().UpdateData("TWIAU", "FLEXIBLE", "ustartedpopuphidden");
        // Drops what Init has reported, so that only the events of the status message are
        // compared.
        counted.Clear();
        TWSDK.Instance.UpdateStatus(message);
        // Keeps the second to fifth part of each event; a double slash in the expected text is an
        // empty part between two others.
        Assert.Equal(expected, string.Join(' ', counted.Select(c => string.Join('/', c.Split('/')[1..5]))));
    }
}
