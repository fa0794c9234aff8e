/*
 * Starts the tests of tables by name, and runs the back end that they work against.
 * ServerProcess.Start launches this same program with "tables serve", and the two talk over
 * standard streams: the first line out is the address, and after that each line in is answered
 * with the number of tables. Closing the input lets the back end shut down in order, while Kill
 * ends it at once.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Duzu.Backend;

/// <summary>Games over real sockets against a back end in a process of its own.</summary>
public static class Tables
{
    public static async Task<int> Run(string[] args)
    {
        switch (args)
        {
            case ["serve", var folder]:
                await using (var host = await BackendHost.Start(new(folder, Ports.Take(), ContentAge: 1000)))
                {
                    Console.WriteLine(host.Address);
                    // Until whoever started it closes the line.
                    while (await Console.In.ReadLineAsync() != null) Console.WriteLine(host.Games.TableCount);
                }
                return 0;
            case ["fuzz", .. var rest]: return await TablesFuzz.Run(Number(rest, 0, 60), Number(rest, 1, Environment.TickCount));
            case ["signins", .. var rest]: return await TablesSignIns.Run(Number(rest, 0, 10));
            // Without a name the words themselves are the numbers: "tables 200 30" passes 200, 30,
            // 0 and 0.
            default: return await TablesLoad.Run(Number(args, 0, 500), Number(args, 1, 60), Number(args, 2, 0), Number(args, 3, 0));
        }
    }

    private static int Number(string[] args, int place, int otherwise) => args.Length > place ? int.Parse(args[place]) : otherwise;
}

/// <summary>A back end that can be killed.</summary>
public sealed class ServerProcess : IAsyncDisposable
{
    private readonly Process process_;

    private ServerProcess(Process process, string address) => (process_, Address) = (process, address);

    public string Address { get; }
    /// <summary>What all back ends together have printed as errors.</summary>
    public static ConcurrentQueue<string> Complaints { get; } = [];
    /// <summary>
    /// Process keeps the values it has read once, so without Refresh a later reading would repeat
    /// the earlier one.
    /// </summary>
    public TimeSpan ProcessorTime { get { process_.Refresh(); return process_.TotalProcessorTime; } }
    public long Memory { get { process_.Refresh(); return process_.WorkingSet64; } }
    public bool HasEnded => process_.HasExited;

    /// <param name="pace">How much faster than life its clock goes.</param>
    public static async Task<ServerProcess> Start(string folder, int pace = 1)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!) { RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment["DUZU_SPEED"] = $"{pace}";
        // As a back end of its own should run: see docs/tables.md.
        start.Environment.TryAdd("DOTNET_gcServer", "1");
        // Under the dotnet host the process path is dotnet itself, which needs the program's
        // assembly as its first argument.
        if (Path.GetFileNameWithoutExtension(start.FileName) == "dotnet") start.ArgumentList.Add(Environment.GetCommandLineArgs()[0]);
        foreach (var argument in new[] { "tables", "serve", folder }) start.ArgumentList.Add(argument);
        var process = Process.Start(start)!;
        process.ErrorDataReceived += (_, line) => { if (line.Data != null) Complaints.Enqueue(line.Data); };
        // Errors are read all the time, because a redirected pipe that nobody empties fills up and
        // blocks the process that writes to it.
        process.BeginErrorReadLine();
        // The address is printed only after the host has started, so whoever gets this object can
        // connect at once. A null line means that the process closed its output before that.
        return new(process, await process.StandardOutput.ReadLineAsync() ?? throw new InvalidOperationException("The back end doesn't start"));
    }

    public async Task<int> CountTables()
    {
        // Question and answer are matched by their order alone, so only one call may be under way
        // at a time.
        await process_.StandardInput.WriteLineAsync();
        return int.Parse((await process_.StandardOutput.ReadLineAsync())!);
    }

    public async Task Kill()
    {
        process_.Kill();
        // Returns only when the process is gone, so that the next one can take over its folder.
        await process_.WaitForExitAsync();
    }

    public async ValueTask DisposeAsync()
    {
        // The end of the input ends the loop in "serve", which then disposes of its host. After
        // Kill there is nothing left to close.
        if (!process_.HasExited) process_.StandardInput.Close();
        await process_.WaitForExitAsync();
        process_.Dispose();
    }
}
