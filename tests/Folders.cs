namespace Duzu;

/// <summary>Where a test's programs have written.</summary>
public static class Folders
{
    /// <summary>One of their threads may still write its last line there.</summary>
    public static void Remove(string folder)
    {
        try { Directory.Delete(folder, true); }
        catch (IOException) { }
    }
}
