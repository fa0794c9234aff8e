/*
 * Tests how settings and files survive restarts, damage, other programs and folders that can't be
 * written. Each test works on real files in a temporary folder of its own, which Dispose deletes
 * with its contents. A second StoredSettings on the same path stands for the next start of the
 * program, since it knows just what Flush has written. Obstacles are real as well: a file opened
 * without sharing, or a folder standing where the file should go.
 */
namespace Engine.Tests;

public sealed class StorageTests : IDisposable
{
    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    private string File_ => Path.Combine(folder_, "settings.json");
    public void Dispose() => Directory.Delete(folder_, true);

    [Fact]
    public void Settings_come_back_as_they_were_stored()
    {
        var settings = new StoredSettings(File_);
        settings.SetText("t", "12");
        settings.SetInt("i", -5);
        settings.SetFloat("f", 3);
        settings.Flush();
        settings = new StoredSettings(File_);
        Assert.Equal(("12", -5, 3f), (settings.GetText("t"), settings.GetInt("i"), settings.GetFloat("f")));
        // "12" was stored as text, so asking for a number gives the fallback 9 and doesn't parse
        // it.
        Assert.Equal(9, settings.GetInt("t", 9));
        settings.Delete("i");
        settings.Flush();
        Assert.False(new StoredSettings(File_).Has("i"));
    }

    /// <summary>
    /// The closing brace is missing, so reading fails. That is reported once, the settings begin
    /// empty, and the old text stays beside them under ".damaged".
    /// </summary>
    [Fact]
    public void A_damaged_file_is_kept_aside()
    {
        File.WriteAllText(File_, "{\"a\":1");
        var seen = new List<Exception>();
        void Note(Exception e) => seen.Add(e);
        Log.Failure += Note;
        Assert.False(new StoredSettings(File_).Has("a"));
        Log.Failure -= Note;
        Assert.Single(seen);
        Assert.Equal("{\"a\":1", File.ReadAllText(File_ + ".damaged"));
    }

    [Fact]
    public async Task Nobody_begins_anew_because_another_program_keeps_the_files()
    {
        var settings = new StoredSettings(File_);
        settings.SetInt("a", 1);
        settings.Flush();
        Task<StoredSettings> start;
        using (new FileStream(File_, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            // The file itself can't be opened now, so the 1 comes from the ".copy" beside it. With
            // that deleted, a short wait has to end in an exception rather than in empty settings.
            Assert.Equal(1, new StoredSettings(File_).GetInt("a"));
            File.Delete(File_ + ".copy");
            SafeFile.LongestWait = .2;
            Assert.Throws<FileHeldException>(() => new StoredSettings(File_));
            SafeFile.LongestWait = 10;
            // Ten seconds outlast the half second for which the file stays held, so this start
            // finds the stored value as soon as the stream is closed.
            start = Task.Run(() => new StoredSettings(File_));
            await Task.Delay(500);
        }
        Assert.Equal(1, (await start).GetInt("a"));
        // A file under ".damaged" would mean that a held file had been mistaken for a broken one.
        Assert.Equal([File_], Directory.GetFiles(folder_));
    }

    /// <summary>On some systems a file can't be replaced while somebody reads it; here a folder is in its place.</summary>
    [Fact]
    public async Task What_cannot_be_replaced_now_is_replaced_in_a_moment()
    {
        Directory.CreateDirectory(Path.Combine(File_, "in the way"));
        var writing = Task.Run(() => SafeFile.WriteAllText(File_, "new"));
        await Task.Delay(300);
        Directory.Delete(File_, true);
        await writing;
        Assert.Equal("new", File.ReadAllText(File_));
    }

    /// <summary>
    /// A failed Flush must keep the change as unsaved: nothing is set between the two calls, yet
    /// the second has to write the 1.
    /// </summary>
    [Fact]
    public void What_the_disk_refuses_is_written_the_next_time()
    {
        var settings = new StoredSettings(File_);
        settings.SetInt("a", 1);
        Directory.CreateDirectory(Path.Combine(File_, "in the way"));
        Assert.False(settings.Flush());
        Directory.Delete(File_, true);
        Assert.True(settings.Flush());
        Assert.Equal(1, new StoredSettings(File_).GetInt("a"));
    }

    [Fact]
    public void A_folder_that_takes_no_files_isnt_taken_for_one_in_use()
    {
        AppFolder.Path = Path.Combine(folder_, "player");
        // The folder must exist for this call to succeed. Once it is gone, Claim notes it in
        // ReadOnly and still leaves a place where files can be written, which disposing the claim
        // deletes again.
        Directory.Delete(AppFolder.Path);
        var player = AppFolder.Claim();
        Assert.Equal(Path.Combine(folder_, "player"), AppFolder.ReadOnly);
        // What the game would remember goes with it.
        File.WriteAllText(AppFolder.Inside("a"), "");
        player!.Dispose();
        Assert.False(Directory.Exists(AppFolder.Path));
    }

    /// <summary>
    /// The names climb out directly, begin at the root, or hide the climb behind a harmless part:
    /// "a/../../x" enters a, leaves it and then leaves the folder. The check must look at the
    /// resolved path.
    /// </summary>
    [Theory]
    [InlineData("../x")]
    [InlineData("/etc/passwd")]
    [InlineData("a/../../x")]
    public void Names_never_lead_out_of_the_folder(string name) =>
        Assert.Throws<UnauthorizedAccessException>(() => AppFolder.Inside(folder_, [name]));
}
