/*
 * Checks that a link handed over by a second start reaches the listener of the running program, in
 * a fresh folder of its own.
 */
namespace Engine.Tests;

public sealed class LinkTests
{
    [Fact]
    public async Task A_link_reaches_the_program_that_runs_already()
    {
        AppFolder.Path = Directory.CreateTempSubdirectory("duzu").FullName;
        // Nobody listens yet, so the caller is told that the link wasn't taken.
        Assert.False(Links.HandOver("tokkara://open"));
        using var end = new CancellationTokenSource();
        var links = System.Threading.Channels.Channel.CreateUnbounded<string>();
        var listening = Links.Listen(link => links.Writer.TryWrite(link), end.Token);
        foreach (var link in new[] { "tokkara://open?r=AB12", "tokkara://open?ft=coins" })
        {
            // In picks the link out from among other arguments.
            Assert.True(Links.HandOver(Links.In(["--size", "720x1280", link])));
            Assert.Equal(link, await links.Reader.ReadAsync());
        }
        end.Cancel();
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => listening);
    }
}
