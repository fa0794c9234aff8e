/*
 * Finds a task's picture in three tries: the fixed table, then art named after the key, then a
 * default, so that a key nobody knows still gets a picture.
 */
namespace Duzu;

/// <summary>The pictures of tasks, by the keys that servers send.</summary>
public static class TaskIconCatalog
{
    private const string defaultSprite = "Art/quest-play";

    private static readonly Dictionary<string, string> spriteByKey_ = new()
    {
        ["coins"] = "Art/coin", ["cash"] = "Art/cash", ["dice"] = "Art/dice", ["video"] = "Art/free-video", ["clip"] = "Art/free-video",
        ["team"] = "Art/quest-play",
    };

    /// <summary>
    /// An empty key stops here, before "Art/quest-" alone is looked up.
    /// </summary>
    private static bool HasSprite(string key) => key.Length > 0 && Engine.Art.Exists($"Art/quest-{key}");
    public static string GetSprite(string key) => spriteByKey_.GetValueOrDefault(key) ?? (HasSprite(key) ? $"Art/quest-{key}" : defaultSprite);
}
