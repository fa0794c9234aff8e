namespace Duzu;

/// <summary>The folders in which a test's programs have written.</summary>
public static class Folders
{
    /// <summary>Removes a folder, as far as that is possible: a thread may still write its last line there.</summary>
    public static void Remove(string folder)
    {
        try { Directory.Delete(folder, true); }
        catch (IOException) { }
    }
}
