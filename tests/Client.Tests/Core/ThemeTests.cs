/*
 * Follows a theme from the server's announcement through its download to the screen, and then its
 * removal. A local content server offers one bundle, built in memory by Bundle, and TellTheme
 * passes the announcement to the theme controller as part of a user answer. An announcement only
 * changes what is stored; PreloadCurrentTheme, called here in place of a new start, brings it into
 * force.
 */
using System.IO.Compression;

namespace Duzu.Tests;

public sealed class ThemeTests : ClientWorld
{
    private const string Music = "bell G5";
    private readonly ContentServer server_ = new();

    public ThemeTests()
    {
        // The bundle manager's state is static and outlives a test, so it is cleared here and
        // again in Dispose.
        AssetBundleManager.Forget();
        // The very first start fetches nothing while it loads.
        DuzuCache.IsAppFirstLaunchAfterInstall = false;
        // Name and version in the path must match those passed to TellTheme. The two ThemeAsset
        // entries refer to the picture and the text by name, "blossom" and "tune".
        server_.Files["/themeBundle/3/spring"] = Bundle(
            ("spring_Sprite_LoadingCenterIcon", "ThemeAsset", """{"AssetSprite": "blossom"}"""),
            ("spring_BGAudio_BGAudio", "ThemeAsset", """{"audioName": "tune"}"""),
            ("blossom", "picture", """<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"><rect width="4" height="4"/></svg>"""),
            ("tune", "text", Music));
    }

    public override void Dispose()
    {
        server_.Dispose();
        AssetBundleManager.Forget();
        base.Dispose();
    }

    /// <summary>
    /// Files are named by their position, here 0, 1, 2.svg and 3. The manifest and the entries work
    /// out the name separately, so a change to one needs the same change in the other.
    /// </summary>
    private static byte[] Bundle(params (string Name, string Type, string Text)[] assets)
    {
        var zip = new MemoryStream();
        // The archive writes its directory when it is disposed, so the bytes may be taken only
        // after this block; the true keeps the stream usable until then.
        using (var archive = new ZipArchive(zip, ZipArchiveMode.Create, true))
        {
            void Write(string file, string content)
            {
                // Closed before the next entry is made, because an archive in create mode allows
                // only one open entry at a time.
                using var writer = new StreamWriter(archive.CreateEntry(file).Open());
                writer.Write(content);
            }
            Write("manifest.json", $$"""{"assets":[{{string.Join(',', assets.Select((a, i) =>
                $$"""{"name":"{{a.Name}}","type":"{{a.Type}}","file":"{{i}}{{(a.Type == "picture" ? ".svg" : "")}}"}"""))}}]}""");
            foreach (var (i, asset) in assets.Index()) Write($"{i}{(asset.Type == "picture" ? ".svg" : "")}", asset.Text);
        }
        return zip.ToArray();
    }

    private static Picture Emblem => Stage.Current.Scenes.FindComponents<ThemeImage>(true).Single().GetComponent<Picture>()!;

    /// <summary>
    /// The text is put into the answer as it stands and so must be a JSON value of its own.
    /// </summary>
    private static void TellTheme(string json)
    {
        var answer = new UserGetExtendedResponse();
        answer.Deserialize(JSONNode.Parse($$"""{"themeData": {{json}}}"""));
        ThemeController.Instance.OnExtendedDataReceived(answer);
    }

    [Fact]
    public void A_theme_that_the_server_names_shows_from_the_next_start_on()
    {
        stage.Scenes.LoadAsync(SceneController.LOADING_SCENE_NAME);
        stage.Step(0);
        TellTheme("""{"Enabled": true, "ThemeBundleName": "spring", "ThemeVersion": 3}""");
        // Waits until the bundle is on disk and no download is left. The theme is then stored as
        // "spring_3", but nothing shows it yet.
        server_.Await(stage, () => AssetBundleManager.IsBundleOnDisk("spring", 3) && DownloadManager.Instance.InProgressDownloadsCount == 0);
        Assert.Equal("spring_3", DuzuCache.CurrentTheme);
        Assert.False(ThemeController.Instance.ThemeEnabled || Emblem.Enabled);

        ThemeController.Instance.PreloadCurrentTheme();
        server_.Await(stage, () => ThemeController.Instance.ThemeEnabled);
        // Until a language is chosen there is no room for it.
        Emblem.Object.Parent!.SetActive(true);
        Assert.True(Emblem is { Enabled: true, NativeSize: { X: 4, Y: 4 } });
        Assert.Equal(Music, ThemeController.Instance.GetAudioBG());

        // Switching off works in the same two steps: the stored name goes at once, while the
        // emblem stays until the next preload.
        TellTheme("""{"Enabled": false}""");
        Assert.Equal("", DuzuCache.CurrentTheme);
        Assert.True(Emblem.Enabled);
        ThemeController.Instance.PreloadCurrentTheme();
        Assert.False(ThemeController.Instance.ThemeEnabled || Emblem.Enabled);
        Assert.Null(ThemeController.Instance.GetAudioBG());
    }
}
