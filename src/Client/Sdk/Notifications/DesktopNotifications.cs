using System.ComponentModel;
using System.Diagnostics;
using Duzu;

namespace TW;

/// <summary>Shows messages where the player's desktop shows them, beside or instead of the game's window.</summary>
public interface INotificationService
{
    /// <summary>Calls back, on any thread, when the player presses it.</summary>
    void Show(string title, string message, Action pressed);
}

/// <summary>The desktop's own messages, through the command that its system brings. Where there is none, nothing is shown.</summary>
public sealed class DesktopNotifications : INotificationService
{
    private const string MacScript = "on run argv\ndisplay notification (item 2 of argv) with title (item 1 of argv)\nend run";

    public void Show(string title, string message, Action pressed) => Log.Watch(Task.Run(() => Run(title, message, pressed)));

    private static async Task Run(string title, string message, Action pressed)
    {
        // Texts go as arguments of their own: none of them can become an option or a command.
        var start = OperatingSystem.IsMacOS() ? new ProcessStartInfo("osascript", ["-e", MacScript, title, message])
            : new ProcessStartInfo("notify-send", ["--app-name=Duzu", "--action=default=Duzu", "--", title, message]);
        (start.RedirectStandardOutput, start.RedirectStandardError) = (true, true);
        try
        {
            using var process = Process.Start(start)!;
            var answer = await process.StandardOutput.ReadToEndAsync();
            if (answer.Trim() == "default") pressed();
        }
        catch (Win32Exception) { TWLogger.info("Notification", $"This desktop has no {start.FileName}"); }
    }
}
