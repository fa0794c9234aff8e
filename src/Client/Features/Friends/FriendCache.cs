using System.Text.Json;

namespace Duzu;

/// <summary>Whom the player knew when the server last told it: they are there at once, and without a server.</summary>
internal static class FriendCache
{
    private sealed class Remembered
    {
        public string pid = "";
        public FriendList people = new();
    }

    private static string Path => AppFolder.Inside("inappfriends.json");

    public static FriendList? Read(string pid)
    {
        try { return File.Exists(Path) && Records.ReadTyped<Remembered>(File.ReadAllText(Path)) is { } remembered && remembered.pid == pid ? remembered.people : null; }
        catch (Exception exception) when (exception is IOException or JsonException or UnauthorizedAccessException)
        {
            TWLogger.LogException(exception);
            return null;
        }
    }

    public static void Write(string pid, FriendList people)
    {
        // Tables don't wait that long.
        var text = Records.WriteTyped(new Remembered { pid = pid, people = new() { friends = [.. people.friends], requests = people.requests, blocked = people.blocked, known = people.known, sent = people.sent, limit = people.limit } });
        Log.Watch(Task.Run(() => SafeFile.Write(Path, file => file.Write(System.Text.Encoding.UTF8.GetBytes(text)))));
    }

    /// <summary>The next player on this device needn't know them.</summary>
    public static void Delete() => Log.Guard(() => File.Delete(Path));
}
