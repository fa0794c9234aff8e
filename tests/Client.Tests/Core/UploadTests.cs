/*
 * Uploads 101 files to a loopback server through a routine on the stage, and checks that the dump
 * is marked as done when none of them is missing.
 */
namespace Duzu.Tests;

public sealed class UploadTests : ClientWorld
{
    private sealed class Host : Component;

    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void A_dump_counts_as_done_only_when_all_of_it_arrived(bool oneIsMissing, bool done)
    {
        // The server's handler is asynchronous and may overlap with itself, so the count goes up
        // through Interlocked.
        var received = 0;
        using var server = new LoopbackServer(async context =>
        {
            var body = await new StreamReader(context.Request.InputStream).ReadToEndAsync();
            if (context.Request.Url!.AbsolutePath == "/admin/upload-file" && body.Contains("name=toolName") && body.Contains("content 1"))
                Interlocked.Increment(ref received);
        });
        Directory.CreateDirectory(AppFolder.Path);
        var files = Enumerable.Range(0, 101).Select(i => AppFolder.Inside($"{i}.txt")).ToArray();
        // Skipping one leaves 0.txt unwritten, though its path stays in the list that is uploaded.
        foreach (var file in files.Skip(oneIsMissing ? 1 : 0)) File.WriteAllText(file, "content 1");

        var routine = new SceneObject("host").AddComponent<Host>().StartRoutine(Utils.UploadRequested("dump", files, server.Url.TrimEnd('/')));
        LoopbackServer.Await(stage, () =>
        {
            stage.Step(.1);
            return routine.IsDone;
        });
        // A missing file doesn't stop the other 100, and the two events below are counted in both
        // cases.
        Assert.Equal(oneIsMissing ? 100 : 101, received);
        Assert.Equal(done, DuzuCache.GameDataDump);
        Assert.Equal(["debug/appdump/101/1//", "debug/appdump/101/2//"], counted.Where(c => c.Contains("appdump")));
    }
}
