namespace Duzu.Tests;

/// <summary>Saves pictures of what tests see, for whoever changes a view. They are kept in the folder that DUZU_PICTURES names.</summary>
public static class KeptPictures
{
    private static readonly string? folder_ = Environment.GetEnvironmentVariable("DUZU_PICTURES");

    /// <summary>Whether anybody wants pictures. Each takes a while.</summary>
    public static bool Any => folder_ != null;

    /// <summary>Saves a picture of the screen as a PNG of this name, if pictures are kept.</summary>
    public static void KeepPicture(this TestStage play, string name)
    {
        if (folder_ != null) play.SavePicture(Path.Combine(Directory.CreateDirectory(folder_).FullName, name + ".png"));
    }
}
