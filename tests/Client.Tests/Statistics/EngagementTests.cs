/*
 * Checks which counted events are noted for engagement, read back from the lines of reports.log.
 * Consent has to be set before InitReporting, and the configuration applied before events are
 * counted. The second class goes through a full reload against a server to see the account's age
 * reported.
 */
namespace Duzu.Tests;

public sealed class EngagementTests : LobbyWorld
{
    /// <summary>
    /// Two events are the limit. Of the four sent, visit/lobby and button/entry/shop fit a pattern
    /// and use it up; button/entry/inventory fits none, and visit/game comes too late.
    /// </summary>
    private const string Record = """
        { "data": { "maxEventsPerSession": 2, "statPatterns": [["visit"], ["button", "", "shop"], []] } }
        """;

    [Theory]
    [InlineData(ConsentGrantStatus.Accepted, "visit/lobby button/entry/shop")]
    [InlineData(ConsentGrantStatus.Declined, "")]
    [InlineData(ConsentGrantStatus.None, "")]
    public void Only_who_has_agreed_is_learned_from(ConsentGrantStatus consent, string noted)
    {
        DuzuCache.CmpConsentAcceptStatusCode = consent;
        TWLogger.InitReporting();
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_UX_CAM, 2);
        EngagementController.Instance.ApplyConfig(JSONNode.Parse(Record));
        TW.StatsController.CountV2("visit", 1, "lobby");
        TW.StatsController.CountV2("button", 1, "entry", "inventory");
        TW.StatsController.CountV2("button", 1, "entry", "shop");
        // The server wants no more of this session.
        TW.StatsController.CountV2("visit", 1, "game");
        Assert.Equal(noted, string.Join(' ',
            ReadLog("reports.log").Split('\n').Where(line => line.Contains("client_stats")).Select(line => line.Trim().Split("stat ")[^1])));
    }
}

public sealed class OnlineEngagementTests : OnlineLobby
{
    [Fact]
    public void Who_has_agreed_is_known_by_the_age_of_the_account()
    {
        DuzuCache.CmpConsentAcceptStatusCode = ConsentGrantStatus.Accepted;
        TWLogger.InitReporting();
        LoginController.Instance.ReloadGame();
        stage.Advance(.5);
        // The age is known from the answers, so the log is read after they are in.
        Await(AllIsAnswered);
        Assert.Contains("DuzuPlayerAge D0-D30", ReadLog("reports.log"));
    }
}
