using System.ComponentModel;
using System.Diagnostics;
using Duzu;

namespace TW;

/// <summary>Shows messages where the player's desktop shows them, beside or instead of the game's window.</summary>
public interface INotificationService
{
    /// <summary>Shows a message, and calls back, on any thread, when the player presses it.</summary>
    void Show(string title, string message, Action pressed);
}

/// <summary>The desktop's own messages, through the command that its system brings. Where there is none, nothing is shown.</summary>
public sealed class DesktopNotifications : INotificationService
{
    // From the end: whether the mark before them counts as an argument is up to the system.
    private const string MacScript = "on run argv\ndisplay notification (item -1 of argv) with title (item -2 of argv)\nend run";
    private const string Pressed = "default";
    private const string WindowsScript = """
        $kind = [Windows.UI.Notifications.ToastNotificationManager, Windows.UI.Notifications, ContentType = WindowsRuntime]
        $toast = $kind::GetTemplateContent([Windows.UI.Notifications.ToastTemplateType]::ToastText02)
        $texts = $toast.GetElementsByTagName('text')
        [void]$texts.Item(0).AppendChild($toast.CreateTextNode($env:DUZU_TITLE)); [void]$texts.Item(1).AppendChild($toast.CreateTextNode($env:DUZU_TEXT))
        $shell = '{1AC14E77-02E7-4E5D-B744-2EB1AE5198B7}\WindowsPowerShell\v1.0\powershell.exe'
        $kind::CreateToastNotifier($shell).Show([Windows.UI.Notifications.ToastNotification]::new($toast))
        """;

    public void Show(string title, string message, Action pressed) => Log.Watch(Task.Run(() => Run(title, message, pressed)));

    /// <summary>
    /// Runs the system's command. Texts are arguments of their own behind the mark that ends the options: none of them can become an option or a command.
    /// </summary>
    private static async Task Run(string title, string message, Action pressed)
    {
        if (OperatingSystem.IsMacOS())
        {
            await Call("osascript", null, "-e", MacScript, "--", title, message);
            return;
        }
        if (OperatingSystem.IsWindows())
        {
            // Texts that lie beside the script can't become a part of it.
            await Call("powershell", new() { ["DUZU_TITLE"] = title, ["DUZU_TEXT"] = message }, "-NoProfile", "-NonInteractive", "-WindowStyle", "Hidden",
                "-Command", WindowsScript);
            return;
        }
        string[] texts = ["--", title, Plain(message)];
        // Older versions of the command know no actions, and then show nothing.
        if (await Call("notify-send", null, ["--app-name=Duzu", $"--action={Pressed}=Duzu", .. texts]) is not { } answer)
            await Call("notify-send", null, ["--app-name=Duzu", .. texts]);
        else if (answer.Trim() == Pressed) pressed();
    }

    /// <summary>Escapes a text for the body of a message, which can have links and pictures: names of players mustn't bring any.</summary>
    private static string Plain(string text) => text.Replace("&", "&amp;").Replace("<", "&lt;").Replace(">", "&gt;").Replace("\\", "\\\\");

    /// <param name="command">A program of the system's.</param>
    /// <param name="texts">What lies in its environment.</param>
    /// <param name="arguments">Each for itself.</param>
    /// <returns>What it wrote; null when it failed.</returns>
    private static async Task<string?> Call(string command, Dictionary<string, string>? texts, params string[] arguments)
    {
        try
        {
            var start = new ProcessStartInfo(command, arguments) { RedirectStandardOutput = true, CreateNoWindow = true };
            foreach (var (name, text) in texts ?? []) start.Environment[name] = text;
            using var process = Process.Start(start)!;
            var answer = await process.StandardOutput.ReadToEndAsync();
            await process.WaitForExitAsync();
            return process.ExitCode == 0 ? answer : null;
        }
        catch (Win32Exception)
        {
            TWLogger.info("Notification", $"This desktop has no {command}");
            return null;
        }
    }
}
