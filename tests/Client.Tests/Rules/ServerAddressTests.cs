/*
 * Checks the round of addresses that a join works through: the plain host on two ports and the
 * domain, in an order set by the experiment's variant and the count of failed domains. The round,
 * the address that worked and its index are kept in the UserModel, which the constructor makes the
 * current user before a test asks for an address.
 */
namespace Duzu.Tests;

/// <summary>Which address a join goes to, and where the next attempts go.</summary>
public sealed class ServerAddressTests : ClientWorld
{
    private readonly UserModel user_ = new() { GlobalAddress = "h:443", GlobalSslAddress = "wss://d" };
    private static BaseConfiguration Configuration => ConfigurationController.Instance.BaseConfiguration;

    public ServerAddressTests()
    {
        DuzuCache.Init();
        UserController.Instance.SetCurrentUser(user_);
    }

    /// <summary>
    /// With a limit of 3, two errors still leave the domains first for variants 3 and 4, while the
    /// third error puts the plain host ahead. Variant 2 begins with the host even without errors.
    /// </summary>
    [Theory]
    [InlineData(2, 0, "h:443 h:80 wss://d")]
    [InlineData(3, 2, "wss://d ws://d h:443 h:80")]
    [InlineData(4, 2, "ws://d h:443 h:80 wss://d")]
    [InlineData(3, 3, "h:443 h:80 wss://d")]
    [InlineData(4, 3, "h:443 h:80 wss://d")]
    public void Domains_are_tried_first_until_they_have_failed_as_often_as_configured(int variant, int errors, string round)
    {
        Configuration.MaxWssError = 3;
        DuzuCache.DomainErrorCount = errors;
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_ENABLE_WSS, variant);
        GameController.Instance.Servers.GetLiveServerAddress();
        Assert.Equal(round, string.Join(' ', user_.CurrentLiveServerAddresses));
    }

    [Fact]
    public void A_disabled_port_is_left_out_for_as_long_as_configured()
    {
        (Configuration.DisableSocket443, Configuration.Socket443DisableDuration) = (true, 60_000);
        Assert.Equal("h:443", GameController.Instance.Servers.GetLiveServerAddress());
        DuzuCache.IsSocketOver443Disabled = true;
        Assert.Equal("h:80", GameController.Instance.Servers.GetLiveServerAddress());
        // The duration is in milliseconds and Advance counts seconds, so 61 is just past the
        // 60,000 for which the port stays out.
        stage.Advance(61);
        Assert.Equal("h:443", GameController.Instance.Servers.GetLiveServerAddress());
    }

    [Theory]
    [InlineData(1, "wss://t", "t:443 t:443")]
    [InlineData(2, "", "t:443 t:443")]
    [InlineData(2, "wss://t", "t:443 t:80 wss://t t:443")]
    public void A_tournament_is_played_on_its_own_server(int variant, string domain, string tried)
    {
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_ENABLE_WSS, variant);
        var match = GameController.Instance;
        // Without a receipt the start waits, and connects to nothing.
        match.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, default, tournamentGameMetaInfo: new()
        {
            TournamentProvider = "p", BracketId = "b", GameServerMapping = new() { host = "t:443", sslHost = domain },
        });
        var first = match.Servers.GetLiveServerAddressForGame(0);
        // The spaces in the expected text give the number of further attempts: three in the last
        // case, where the third wraps round to t:443.
        Assert.Equal(tried, string.Join(' ', Enumerable.Range(1, tried.Count(c => c == ' ')).Select(match.Servers.GetCurrentLiveServerAddressForGame).Prepend(first)));
    }

    /// <summary>
    /// The address that worked, h:443, isn't in the first round, so the index becomes -1 and
    /// attempt 0 gets the last entry. Without a round the index stays 1 and h:443 itself is used
    /// again.
    /// </summary>
    [Theory]
    [InlineData("a b", -1, "b")] // let in by none of them: the last one is next
    [InlineData("", 1, "h:443")] // there was no round to remember
    public void The_next_attempt_goes_by_the_address_that_worked(string round, int remembered, string next)
    {
        user_.CurrentLiveServerAddress = "h:443";
        user_.CurrentLiveServerAddresses = [.. round.Split(' ', StringSplitOptions.RemoveEmptyEntries)];
        user_.LastServerConnectedIndex = 1;
        var match = GameController.Instance;
        match.ProcessMessage(GameInMessagesFactory.Decode("""{"MI":"RA","MP":{"RI":"r","II":"i","MID":1,"GID":1,"RS":3,"IN":0,"PI":{"0":{"pid":"","index":0}}}}""")!);
        Assert.Equal((remembered, next), (user_.LastServerConnectedIndex, match.Servers.GetCurrentLiveServerAddressForGame(0)));
    }
}
