namespace Gallery;

/// <summary>The folder of these tests, which is empty when they begin: much looks different to whoever has seen it before.</summary>
internal static class OwnFolder
{
    public static string Path { get; } = Directory.CreateTempSubdirectory("test-of-gallery-").FullName;

    static OwnFolder() => AppDomain.CurrentDomain.ProcessExit += (_, _) => Duzu.Folders.Remove(Path);
}
