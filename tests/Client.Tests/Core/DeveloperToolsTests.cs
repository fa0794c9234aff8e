/*
 * Works the developers' panel as a tester would: the constructor creates it in the lobby, presses
 * F12 and lets 1.1 seconds pass before a test touches its fields and buttons.
 */
namespace Duzu.Tests;

public sealed class DeveloperToolsTests : LobbyWorld
{
    private readonly SceneObject tools_;

    public DeveloperToolsTests()
    {
        tools_ = Views.Create("Developer/HelperTools");
        play.Press(Key.F12);
        stage.Advance(1.1);
    }

    /// <summary>
    /// An address gets the scheme put before it. A name is trimmed, put in lower case and made part
    /// of a host name. Empty input clears the stored address, and the panel then shows the default
    /// server.
    /// </summary>
    [Theory]
    [InlineData("192.168.0.7:5190", true, "http://192.168.0.7:5190")]
    [InlineData(" Maple ", false, "http://maple.tokkara.example")]
    [InlineData("", true, "")]
    public void Developers_lead_the_game_to_another_server(string typed, bool isAddress, string server)
    {
        DuzuCache.DevServerAddress = "http://before";
        play.Find<TextField>("urlInputField").SetSilently(typed);
        play.Find<Toggle>("useIP").SetSilently(isAddress);
        tools_.GetComponentsInChildren<Button>().Single(button => button.Tap == "SaveOverridenDevAddress").Click();
        Assert.Equal(server, DuzuCache.DevServerAddress);
        Assert.Equal(server.Length > 0 ? server : ConstantsDuzu.serverAddress, play.Text("displayURL"));
    }

    [Fact]
    public void What_the_game_has_cost_at_most_is_told_once()
    {
        var report = tools_.GetComponentsInChildren<Button>().Single(button => button.Tap == "OnReportClicked");
        int Told() => counted.Count(line => line.StartsWith("debug/performance/", StringComparison.Ordinal));
        report.Click();
        Assert.Equal(1, Told());
        // With no time passed since the last report a second click adds nothing; after 1.1 seconds
        // the next one does.
        report.Click();
        Assert.Equal(1, Told());
        stage.Advance(1.1);
        report.Click();
        Assert.Equal(2, Told());
    }
}
