using System.Diagnostics;
using Duzu.Backend;
using Engine;

namespace Duzu;

/// <summary>
/// Starts the local back end as a process of its own, unless one runs already, and keeps it for as long as the game runs.
/// A second window of the game finds the same one.
/// </summary>
public static class LocalBackend
{
    public const string Argument = "--backend";
    private static readonly TimeSpan moment_ = TimeSpan.FromSeconds(1), longestPause_ = TimeSpan.FromSeconds(30);
    /// <summary>
    /// The client for calls to the back end. Another program may take a call and never answer it; an open line lasts as long as the game runs.
    /// </summary>
    private static readonly HttpClient http_ = new() { Timeout = TimeSpan.FromSeconds(5) };

    /// <summary>The back end's folder, which all players of this machine share.</summary>
    private static string Folder => AppFolder.Named("DUZU_BACKEND_DATA") ?? AppFolder.OfUser("DuzuBackend");

    /// <summary>The server that the game was told to use; this machine's own by default.</summary>
    private static readonly Uri server_ = new(ConstantsDuzu.serverAddress);

    /// <summary>The process that a first window starts.</summary>
    public static async Task<int> Serve() => (int)await BackendHost.Run(Folder, server_.Port);

    /// <summary>Keeps a back end running. Returns at once: the game can be played offline until the back end answers.</summary>
    public static void Keep()
    {
        // Another machine's server looks after itself.
        if (Environment.GetEnvironmentVariable("DUZU_NO_BACKEND") == "1" || !server_.IsLoopback) return;
        new Thread(() => Log.Guard(() =>
        {
            Hold().GetAwaiter().GetResult();
            MachineFault.Server = Explain(BackendEnd.NoPort);
            Log.Print($"No back end is started: another program answers at {server_}");
        })) { IsBackground = true, Name = "Local back end" }.Start();
    }

    /// <summary>Starts the back end whenever none answers. Ends only when another program serves at its address, which looks after itself.</summary>
    private static async Task Hold()
    {
        Process? started = null;
        var pause = TimeSpan.Zero;
        while (true)
        {
            try
            {
                await using var open = await http_.GetStreamAsync(new Uri(server_, "/stay"));
                (pause, MachineFault.Server) = (TimeSpan.Zero, null);
                // The back end says nothing here.
                if (await open.ReadAsync(new byte[1]) > 0) return;
            }
            catch (HttpRequestException exception) when (exception.StatusCode == System.Net.HttpStatusCode.NotFound) { return; }
            catch (Exception exception) when (exception is HttpRequestException or IOException or TaskCanceledException)
            {
                // It may take a moment to answer. One that died is started again, as is one that came before the last had quite ended;
                // with longer and longer pauses, for something else may have its port for good.
                if (started is not { HasExited: false })
                {
                    await Task.Delay(pause);
                    pause = pause == TimeSpan.Zero ? TimeSpan.FromSeconds(.25) : pause * 2 < longestPause_ ? pause * 2 : longestPause_;
                    // Until its last words have been passed on.
                    started?.WaitForExit();
                    // Another program may keep its files for a moment.
                    if (started != null && ((BackendEnd)started.ExitCode != BackendEnd.NoFolder || MachineFault.Memory != null || pause > moment_))
                        TellPlayer(Explain((BackendEnd)started.ExitCode));
                    // Where it passes, another window was just faster.
                    if (started is { ExitCode: (int)BackendEnd.Taken } && pause > 5 * moment_) Say($"Another back end already serves the players in {Folder}.");
                    started?.Dispose();
                    started = Start();
                }
            }
            await Task.Delay(100);
        }
    }

    /// <summary>Why the back end has ended, for the window. Null for what passes: one that is just ending makes room for the next.</summary>
    private static MachineFault? Explain(BackendEnd end) => end switch
    {
        BackendEnd.NoPort => new("SERVER_HAS_NO_PORT", $"{server_.Port}"),
        BackendEnd.NoFolder => MachineFault.Memory ?? new("SERVER_HAS_NO_FOLDER", Folder),
        BackendEnd.Damaged => new("SERVER_IS_DAMAGED", Path.Combine(Folder, BackendHost.DatabaseFile)),
        BackendEnd.Newer => new("SERVER_IS_NEWER", Path.Combine(Folder, BackendHost.DatabaseFile)),
        BackendEnd.Failed => new("SERVER_HAS_FAILED", Path.Combine(Folder, BackendHost.LogFile)),
        _ => null,
    };

    /// <summary>Tells the player of a fault, once, however often the same thing is tried again.</summary>
    private static void TellPlayer(MachineFault? fault)
    {
        if (fault != null && fault.Text != MachineFault.Server?.Text) MachineFault.Server = fault;
    }

    private static Process Start()
    {
        var program = Environment.ProcessPath!;
        var start = new ProcessStartInfo(program)
        {
            UseShellExecute = false, RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true,
        };
        if (Path.GetFileNameWithoutExtension(program) == "dotnet") start.ArgumentList.Add(Environment.GetCommandLineArgs()[0]);
        start.ArgumentList.Add(Argument);
        var process = Process.Start(start)!;
        // It would halt for good once nobody reads what it writes.
        process.OutputDataReceived += PassOn;
        process.ErrorDataReceived += PassOn;
        process.BeginOutputReadLine();
        process.BeginErrorReadLine();
        return process;
    }

    private static string lastWord_ = "";

    /// <summary>Passes a line on to the game's own terminal. A back end that can't run says why each time that it's tried again.</summary>
    private static void PassOn(object sender, DataReceivedEventArgs line)
    {
        Say(line.Data);
        if (line.Data == BackendHost.Preparing) TellPlayer(new("SERVER_IS_PREPARING", ""));
    }

    private static void Say(string? word)
    {
        if (word is { Length: > 0 } && word != lastWord_) Log.Print(lastWord_ = word);
    }
}
