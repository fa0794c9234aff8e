namespace Duzu.Tests;

/// <summary>What tests see, for whoever changes a view: DUZU_PICTURES names the folder that keeps it.</summary>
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
