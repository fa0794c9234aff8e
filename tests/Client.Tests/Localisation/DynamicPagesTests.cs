/*
 * Follows numbered text pages from a local content server through download, damage, repair and the
 * next start. Counted events tell when a page has arrived, and the server's list of requests tells
 * what was asked for. The steps build on one another: what an earlier check has kept decides what
 * a later one fetches.
 */
using System.Text;

namespace Duzu.Tests;

public sealed class DynamicPagesTests : ClientWorld
{
    private readonly ContentServer server_ = new();

    public override void Dispose()
    {
        // The controller is a shared instance, so its address is put back before the local server
        // goes.
        DynamicLqController.Instance.Server = ConstantsDuzu.RemoteBaseAddress;
        server_.Dispose();
        base.Dispose();
    }

    private void Page(int number, string text) => server_.Files[$"dynamicLqPages/{number}.json"] = Encoding.UTF8.GetBytes(text);
    private int Counted(string what) => counted.Count(c => c.StartsWith("debug/dynamic_lq/" + what, StringComparison.Ordinal));

    [Fact]
    public void Pages_are_fetched_once_kept_and_read_at_the_next_start()
    {
        var pages = DynamicLqController.Instance;
        pages.Server = server_.Url.TrimEnd('/');
        _ = TWLanguageManager.Instance;
        var config = JSONNode.Parse("""{"version": 3, "s3PageIndex": 2, "localization": {"Localized_ENGLISH": {"PAGE_A": "inline"}}}""");
        Page(1, """{"localization": {"Localized_ENGLISH": {"PAGE_B": "one"}}}""");
        // It arrives like any file and counts as a download success; only reading it fails. Hence
        // two successes below, and one error for page 2.
        Page(2, "not a page");
        pages.checkAndDownloadLqPages(Records.Read<DynamicLqPageConfig>(config));
        server_.Await(stage, () => Counted("download/success") == 2);
        Assert.Equal(("inline", "one", 1), (Text("PAGE_A"), Text("PAGE_B"), Counted("locLoad/error/2")));

        // The damaged one is fetched again, the other is not.
        Page(2, """{"localization": {"Localized_ENGLISH": {"PAGE_B": "two"}}}""");
        pages.checkAndDownloadLqPages(Records.Read<DynamicLqPageConfig>(config));
        server_.Await(stage, () => Counted("download/success") == 3);
        Assert.Equal("two", Text("PAGE_B"));

        ConfigurationController.Instance.SaveConfigurationFile("", "3", config, "DynamicLocalisationConfiguration", _ => DuzuCache.GlobalLqConfigVersion = 3);
        server_.Await(stage, () => DuzuCache.GlobalLqConfigVersion == 3);
        // Overwrites the text in memory, so that "two" can only come back through Init.
        LanguageManager.AddDynamicText(Languages.ENGLISH, "PAGE_B", "forgotten");
        pages.Init();
        Assert.Equal("two", Text("PAGE_B"));
        pages.checkAndDownloadLqPages(Records.Read<DynamicLqPageConfig>(config));
        stage.Advance(.1);
        // Pages 1 and 2, then page 2 again: the last check asked for nothing.
        Assert.Equal(3, server_.Asked.Count);
    }

    private static string Text(string token) => TWLanguageManager.Instance.GetText(token, Languages.ENGLISH);
}
