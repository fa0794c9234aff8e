using System.Diagnostics;

namespace Duzu.EndToEnd;

/// <summary>A back end that no window has started: tests can put a bad line before it, or kill it.</summary>
internal sealed class OwnBackend : IDisposable
{
    private readonly HttpClient http_ = new() { Timeout = Timeout.InfiniteTimeSpan };
    private readonly Process process_;

    public OwnBackend(string folder, string address, int speed = 1)
    {
        var start = new ProcessStartInfo("dotnet", [BuiltGame.Path, "--backend"]);
        (start.Environment["DUZU_BACKEND_DATA"], start.Environment["DUZU_SERVER"], start.Environment["DUZU_SPEED"]) = (folder, address, $"{speed}");
        process_ = Process.Start(start)!;
        _ = Hold(new Uri(new Uri(address), "/stay"));
    }

    /// <summary>
    /// Keeps the back end running, as a window does: else it would end with the first game, sometimes before the players hear how that went.
    /// </summary>
    private async Task Hold(Uri stay)
    {
        while (true)
            try
            {
                await using var line = await http_.GetStreamAsync(stay);
                while (await line.ReadAsync(new byte[1]) > 0) { }
                return;
            }
            catch (HttpRequestException) { await Task.Delay(50); }
    }

    /// <summary>Kills the back end.</summary>
    public void Dispose()
    {
        process_.Kill();
        process_.WaitForExit();
        process_.Dispose();
        http_.Dispose();
    }
}
