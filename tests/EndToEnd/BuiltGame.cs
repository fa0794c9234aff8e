
namespace Duzu.EndToEnd;

public static class BuiltGame
{
    /// <summary>The program as players start it. What lies beside the tests isn't compiled ahead.</summary>
    public static string Path { get; } = Find();

    private static string Find([CallerFilePath] string file = "")
    {
        var output = AppContext.BaseDirectory[AppContext.BaseDirectory.LastIndexOf(System.IO.Path.DirectorySeparatorChar + "bin", StringComparison.Ordinal)..];
        return System.IO.Path.GetFullPath(System.IO.Path.Combine(file, "../../../src/Game" + output, "Duzu.dll"));
    }
}
