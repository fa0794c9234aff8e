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
        Assert.Equal(9, settings.GetInt("t", 9));
        settings.Delete("i");
        settings.Flush();
        Assert.False(new StoredSettings(File_).Has("i"));
    }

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
    public void A_file_that_another_program_keeps_neither_stops_the_start_nor_loses_its_values()
    {
        var settings = new StoredSettings(File_);
        settings.SetInt("a", 1);
        settings.Flush();
        using (new FileStream(File_, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            settings = new StoredSettings(File_);
            Assert.Equal(1, settings.GetInt("a"));
            File.Delete(File_ + ".copy");
            settings = new StoredSettings(File_);
            Assert.False(settings.Has("a"));
        }
        settings.SetInt("b", 2);
        settings.Flush();
        Assert.Contains("\"a\":1", File.ReadAllText(File_ + ".damaged"));
    }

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
        Directory.Delete(AppFolder.Path);
        using var player = AppFolder.Claim();
        Assert.NotNull(player);
    }

    [Theory]
    [InlineData("../x")]
    [InlineData("/etc/passwd")]
    [InlineData("a/../../x")]
    public void Names_never_lead_out_of_the_folder(string name) =>
        Assert.Throws<UnauthorizedAccessException>(() => AppFolder.Inside(folder_, [name]));
}
