/*
 * Turns a task's key into a picture's path: the table comes first, then art named after the key if
 * it exists, then the default.
 */
namespace Duzu;

/// <summary>The pictures of tasks, by the keys that servers send.</summary>
public static class TaskIconCatalog
{
    private const string Default = "Art/quest-play";

    private static readonly Dictionary<string, string> entries_ = new()
    {
        ["coins"] = "Art/coin", ["cash"] = "Art/cash", ["dice"] = "Art/dice", ["video"] = "Art/free-video", ["clip"] = "Art/free-video", ["team"] = "Art/quest-play",
    };

    /// <summary>
    /// An empty key skips the art check.
    /// </summary>
    public static string GetSprite(string key) => entries_.GetValueOrDefault(key) ?? (key.Length > 0 && Engine.Art.Exists($"Art/quest-{key}") ? $"Art/quest-{key}" : Default);
}
