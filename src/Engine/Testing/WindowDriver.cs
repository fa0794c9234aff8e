using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Engine.Testing;

/// <summary>
/// Plays the real program from outside: starts it on a virtual screen of its own, and uses mouse, keys and eyes like a person.
/// Needs Xvfb, xdotool and ImageMagick's import.
/// </summary>
public sealed class WindowDriver : IDisposable
{
    /// <summary>Seconds that a program may take for a step. Most take one; a machine that is busy, or halts for a moment, isn't its fault.</summary>
    public const double Patience = 60;
    private static readonly string[] tools_ = ["Xvfb", "xdotool", "import"];

    private readonly Process screen_, program_;
    private readonly string display_, title_;
    private readonly Vector2 canvas_;
    private readonly float scale_;
    private readonly int width_, height_;

    /// <summary>What this machine lacks to play a program in this way; null when it lacks nothing.</summary>
    public static string? Missing => !OperatingSystem.IsLinux() ? "a virtual screen"
        : tools_.FirstOrDefault(t => !(Environment.GetEnvironmentVariable("PATH") ?? "").Split(':').Any(f => File.Exists(Path.Combine(f, t))));

    /// <param name="program">The path of its DLL or executable.</param>
    /// <param name="title">The title of its window.</param>
    /// <param name="fills">The window is as large as the screen; otherwise the program decides.</param>
    public WindowDriver(string program, string title, IReadOnlyDictionary<string, string>? environment = null, int width = 640, int height = 1138,
        bool fills = true, params string[] arguments)
    {
        (width_, height_) = (width, height);
        canvas_ = new(Stage.CanvasWidth, Math.Max(2276, Stage.CanvasWidth * height / width));
        scale_ = Math.Min(width / canvas_.X, height / canvas_.Y);

        screen_ = Start("Xvfb", ["-displayfd", "1", "-screen", "0", $"{width}x{height}x24", "-nolisten", "tcp"], null, true);
        display_ = ":" + screen_.StandardOutput.ReadLine();
        var own = new Dictionary<string, string>(environment ?? new Dictionary<string, string>()) { ["DISPLAY"] = display_ };
        string[] size = fills ? ["--size", $"{width}x{height}"] : [];
        string[] all = [.. arguments, .. size, Sight.Argument];
        title_ = title;
        string[] command = program.EndsWith(".dll", StringComparison.Ordinal) ? ["dotnet", program] : [program];
        // What a script starts in the background is deaf to Ctrl+C, and so are its children.
        program_ = Start("env", ["--default-signal=INT", .. command, .. all], own, true, true);
        try
        {
            // To find the window takes longer than to fill it.
            program_.StandardInput.WriteLine($"{Sight.When} ");
            Tool("xdotool", "windowmove", Window, "0", "0");
            FirstPicture = ReadTimes();
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    private static Process Start(string name, IEnumerable<string> arguments, IReadOnlyDictionary<string, string>? environment,
        bool reads = false, bool writes = false)
    {
        var start = new ProcessStartInfo(name, arguments) { RedirectStandardOutput = reads, RedirectStandardInput = writes, UseShellExecute = false };
        foreach (var (key, value) in environment ?? new Dictionary<string, string>()) start.Environment[key] = value;
        return Process.Start(start)!;
    }

    private byte[] Run(string name, params string[] arguments)
    {
        using var process = Start(name, arguments, new Dictionary<string, string> { ["DISPLAY"] = display_ }, true);
        using var output = new MemoryStream();
        var reading = process.StandardOutput.BaseStream.CopyToAsync(output);
        if (!process.WaitForExit(TimeSpan.FromSeconds(Patience)))
        {
            process.Kill();
            throw new TimeoutException($"{name} {string.Join(' ', arguments)} doesn't end" + (program_.HasExited
                ? $"; the program ended with {program_.ExitCode}"
                : ""));
        }
        reading.Wait();
        return output.ToArray();
    }

    private string Tool(string name, params string[] arguments) => System.Text.Encoding.UTF8.GetString(Run(name, arguments)).Trim();

    /// <summary>The window's number; the program may put another window in its place.</summary>
    private string Window => Tool("xdotool", "search", "--sync", "--onlyvisible", "--name", $"^{title_}$").Split('\n')[0];

    private string[] Pixels(Vector2 world) =>
    [
        MathF.Round(width_ / 2f + world.X * scale_).ToString(CultureInfo.InvariantCulture),
        MathF.Round(height_ / 2f - world.Y * scale_).ToString(CultureInfo.InvariantCulture),
    ];

    /// <param name="world">In canvas units from the middle of the screen, y upwards.</param>
    public void Tap(Vector2 world) => Tool("xdotool", ["mousemove", .. Pixels(world), "mousedown", "1", "sleep", "0.02", "mouseup", "1"]);

    /// <summary>Waits until something of these ids takes taps and stands still, and taps it. See <see cref="Sight.Is"/>.</summary>
    /// <param name="text">The beginning of its text.</param>
    public void Tap(string ids = "", string text = "", double seconds = Patience)
    {
        Sight? before = null;
        Until(seen =>
        {
            var now = seen.LastOrDefault(s => s.TakesTaps && (ids.Length == 0 || s.Is(ids)) && s.Text.StartsWith(text, StringComparison.Ordinal));
            var rests = now != null && now.Place == before?.Place;
            before = now;
            return rests;
        }, $"'{ids}' '{text}' that takes taps", seconds);
        Tap(before!.Place);
    }

    /// <summary>All that the window shows.</summary>
    public IReadOnlyList<Sight> Look() => Records.ReadTyped<Sight[]>(Ask("", "["))!;

    /// <summary>In megabytes: what objects take, and all that the system counts.</summary>
    public (double Objects, double Process) Memory()
    {
        var objects = long.Parse(Ask(Sight.Memory, Sight.Memory)[Sight.Memory.Length..], CultureInfo.InvariantCulture);
        return (objects / 1e6, Size);
    }

    /// <summary>Processor time that the program has taken.</summary>
    public TimeSpan Work
    {
        get
        {
            program_.Refresh();
            return program_.TotalProcessorTime;
        }
    }

    /// <summary>All the memory that the system counts for the program, in megabytes; nothing is collected before.</summary>
    public double Size
    {
        get
        {
            program_.Refresh();
            return program_.WorkingSet64 / 1e6;
        }
    }

    /// <summary>How long the program had been running when its window showed anything at all, and the processor time it had taken.</summary>
    public (TimeSpan Age, TimeSpan Processor) FirstPicture { get; }

    /// <summary>
    /// How long the program had been running when it showed something for the first time, and the processor time it had taken. The program looks at each frame
    /// by itself.
    /// </summary>
    public (TimeSpan Age, TimeSpan Processor) When(string ids, bool takesTaps = false)
    {
        program_.StandardInput.WriteLine($"{Sight.When} {ids}{(takesTaps ? " taps" : "")}");
        return ReadTimes();
    }

    private (TimeSpan Age, TimeSpan Processor) ReadTimes()
    {
        var times = ReadAnswer(Sight.When).Split(' ');
        TimeSpan Time(int i) => TimeSpan.FromSeconds(double.Parse(times[i], CultureInfo.InvariantCulture));
        return (Time(1), Time(2));
    }

    /// <summary>How long the program has been running.</summary>
    public TimeSpan Age => Sight.AgeOf(program_);

    private string Ask(string question, string answerBegins)
    {
        program_.StandardInput.WriteLine(question);
        return ReadAnswer(answerBegins);
    }

    private string ReadAnswer(string answerBegins)
    {
        while (true)
        {
            var answer = program_.StandardOutput.ReadLineAsync();
            if (!answer.Wait(TimeSpan.FromSeconds(Patience))) throw new TimeoutException("The program hangs");
            if (answer.Result is not { } line) throw new InvalidOperationException("The program has ended");
            if (line.StartsWith(answerBegins, StringComparison.Ordinal)) return line;
        }
    }

    /// <summary>Waits for a text, and returns it.</summary>
    public string Read(string ids, double seconds = Patience)
    {
        var text = "";
        Until(seen => (text = seen.LastOrDefault(s => s.Text.Length > 0 && s.Is(ids))?.Text ?? "").Length > 0, $"a text '{ids}'", seconds);
        return text;
    }

    /// <summary>Looks until the window shows what it should.</summary>
    public void Until(Func<IReadOnlyList<Sight>, bool> sees, string what, double seconds = Patience)
    {
        for (var clock = Stopwatch.StartNew(); !sees(Look()); Thread.Sleep(10))
            if (clock.Elapsed.TotalSeconds > seconds)
            {
                var texts = Look().Where(s => s is { TakesTaps: false, Text.Length: > 0 }).Select(s => s.Text);
                throw new TimeoutException($"The window doesn't show {what}, but {string.Join(" | ", texts)}");
            }
    }

    public void Drag(Vector2 from, Vector2 by) =>
        Tool("xdotool",
        [
            "mousemove", .. Pixels(from), "mousedown", "1", "sleep", "0.05", "mousemove", .. Pixels(from + by / 2), "sleep", "0.05",
            "mousemove", .. Pixels(from + by), "sleep", "0.05", "mouseup", "1",
        ]);

    public void Type(string text) => Tool("xdotool", "type", "--delay", "20", text);

    /// <param name="key">As X names it: "Escape", "Return", "ctrl+a".</param>
    public void Press(string key) => Tool("xdotool", "key", key);

    public SKBitmap Picture() =>
        SKBitmap.Decode(Run("import", "-window", "root", "png:-")) ?? throw new InvalidOperationException("The window can't be pictured");

    public void SavePicture(string file) => File.WriteAllBytes(file, Run("import", "-window", "root", "png:-"));

    /// <summary>Looks at the window until it shows what it should.</summary>
    public void UntilPicture(Func<SKBitmap, bool> sees, string what, double seconds = Patience)
    {
        var clock = Stopwatch.StartNew();
        while (true)
        {
            using (var picture = Picture())
                if (sees(picture)) return;
            if (program_.HasExited) throw new InvalidOperationException($"The program ended with {program_.ExitCode} before it showed {what}");
            if (clock.Elapsed.TotalSeconds > seconds) throw new TimeoutException($"The window doesn't show {what}");
        }
    }

    /// <summary>The colour at a place of a picture of the window.</summary>
    public SKColor At(SKBitmap picture, Vector2 world) =>
        Pixels(world) is [var x, var y] ? picture.GetPixel(int.Parse(x, CultureInfo.InvariantCulture), int.Parse(y, CultureInfo.InvariantCulture)) : default;

    /// <summary>Drags the window's corner. Places are still those of the first size.</summary>
    public void Resize(int width, int height) => Tool("xdotool", "windowsize", "--sync", Window, $"{width}", $"{height}");

    /// <summary>The window's size, as "900x600".</summary>
    public string WindowSize => Tool("xdotool", "getwindowgeometry", Window).Split("Geometry: ")[1];

    /// <summary>Closes the window as its user would, and returns the program's exit code.</summary>
    public int Close()
    {
        CloseMessage.Send(display_, Window);
        return End();
    }

    /// <summary>Ends the program by Ctrl+C in the terminal that it was started from, and returns its exit code.</summary>
    public int Interrupt()
    {
        Tool("kill", "-INT", $"{program_.Id}");
        return End();
    }

    private int End()
    {
        if (!program_.WaitForExit(TimeSpan.FromSeconds(Patience))) throw new TimeoutException("The program goes on after its window was closed");
        return program_.ExitCode;
    }

    public void Dispose()
    {
        foreach (var process in new[] { program_, screen_ })
        {
            if (process is { HasExited: false }) process.Kill(true);
            process?.Dispose();
        }
    }
}
