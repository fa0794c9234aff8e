using System.Diagnostics;
using System.IO.Pipes;
using System.Text;
using Microsoft.Win32;

namespace Engine;

/// <summary>
/// Links of a program's own kind, such as "tokkara://open". The system starts the program anew for each; when it runs already,
/// the new one hands the link over and ends.
/// </summary>
public static class Links
{
    /// <summary>What a second start of the program hands over when it has no link to open: the window then comes to the front.</summary>
    public const string Show = "show";

    private const int MostBytes = 8192, Patience = 300;

    // One for each player's folder, and only for this user of the machine.
    private static string Pipe => $"link-{Checksum.Crc32(Encoding.UTF8.GetBytes(AppFolder.Path)):x8}";

    /// <summary>The link among a program's arguments, or empty.</summary>
    public static string In(IEnumerable<string> arguments) => arguments.FirstOrDefault(static a => a.Contains("://")) ?? "";

    /// <summary>Hands a link to the program that runs with the same folder; false when there is none.</summary>
    public static bool HandOver(string link)
    {
        try
        {
            using var pipe = new NamedPipeClientStream(".", Pipe, PipeDirection.Out, PipeOptions.CurrentUserOnly);
            pipe.Connect(Patience);
            pipe.Write(Encoding.UTF8.GetBytes(link));
            return true;
        }
        catch (Exception exception) when (exception is IOException or TimeoutException or UnauthorizedAccessException) { return false; }
    }

    /// <summary>Receives the links that later starts of the program hand over, until cancelled. They come on any thread.</summary>
    public static Task Listen(Action<string> take, CancellationToken end) => Task.Run(() => Serve(take, end), CancellationToken.None);

    private static async Task Serve(Action<string> take, CancellationToken end)
    {
        static NamedPipeServerStream Open() =>
            new(Pipe, PipeDirection.In, NamedPipeServerStream.MaxAllowedServerInstances, PipeTransmissionMode.Byte,
                PipeOptions.CurrentUserOnly | PipeOptions.Asynchronous);
        var pipe = Open();
        try
        {
            while (true)
            {
                await pipe.WaitForConnectionAsync(end);
                // The next one waits at the door before this one leaves, or a link in between would be lost.
                using var open = pipe;
                pipe = Open();
                var bytes = new byte[MostBytes];
                var length = await open.ReadAtLeastAsync(bytes, MostBytes, false, end);
                if (length > 0) take(Encoding.UTF8.GetString(bytes, 0, length));
            }
        }
        finally { pipe.Dispose(); }
    }

    /// <summary>Has the system open links of that kind with this program. A Mac reads it from the program's package instead.</summary>
    public static void Register(string scheme, string title)
    {
        var program = Environment.ProcessPath ?? "";
        // "dotnet Duzu.dll" is started by its parts.
        var command = Path.GetFileNameWithoutExtension(program) == "dotnet" ? $"\"{program}\" \"{Environment.GetCommandLineArgs()[0]}\"" : $"\"{program}\"";
        if (OperatingSystem.IsWindows())
        {
            using var key = Registry.CurrentUser.CreateSubKey($@"Software\Classes\{scheme}");
            key.SetValue("", $"URL:{title}");
            key.SetValue("URL Protocol", "");
            using var open = key.CreateSubKey(@"shell\open\command");
            open.SetValue("", $"{command} \"%1\"");
        }
        else if (OperatingSystem.IsLinux()) RegisterOnDesktop(scheme, title, command);
    }

    private static void RegisterOnDesktop(string scheme, string title, string command)
    {
        var name = $"{title.ToLowerInvariant()}-link.desktop";
        var file = Path.Combine(AppFolder.OfUser("applications"), name);
        var entry = $"[Desktop Entry]\nType=Application\nName={title}\nExec={command} %u\nNoDisplay=true\nMimeType=x-scheme-handler/{scheme};\n";
        if (File.Exists(file) && File.ReadAllText(file) == entry) return;
        SafeFile.WriteAllText(file, entry);
        try { Process.Start(new ProcessStartInfo("xdg-mime", ["default", name, $"x-scheme-handler/{scheme}"]) { RedirectStandardError = true })?.Dispose(); }
        // Not every desktop has that tool; most find the entry by themselves.
        catch (System.ComponentModel.Win32Exception) { }
    }
}
