/*
 * Writes the given XML into a temporary folder, puts that folder first in the static
 * Resources.Folders and has everything read anew; Dispose takes it back in the same manner, so use
 * it with "using".
 */
namespace Engine.Tests;

/// <summary>Views and styles in a folder of their own, for one test.</summary>
public sealed class ViewFiles : IDisposable
{
    private readonly string folder_ = Directory.CreateTempSubdirectory("views").FullName;

    public ViewFiles(params (string Path, string Xml)[] files)
    {
        foreach (var (path, xml) in files)
        {
            // The path comes without its ending and may include subfolders, which are made as
            // needed.
            var file = Path.Combine(folder_, path + ".xml");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, xml);
        }
        Resources.Folders.Insert(0, folder_);
        Forget();
    }

    private static void Forget()
    {
        Resources.Rescan();
        Engine.Views.Forget();
    }

    public void Dispose()
    {
        Resources.Folders.Remove(folder_);
        Directory.Delete(folder_, true);
        Forget();
    }
}
