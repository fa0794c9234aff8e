using Engine;

namespace Duzu.Tests;

/// <summary>Examples of what is said: a folder a feature, below this one.</summary>
public static class Documents
{
    /// <param name="path">"DailyChallenge/login.json".</param>
    public static JSONNode Read(string path) => JSONNode.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Documents", path)));
}
