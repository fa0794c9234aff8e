using System.Diagnostics;
using System.Net.Sockets;
using System.Text;

/// <summary>Somebody in the lobby: linked to the router, and now and then asking for what a lobby asks for.</summary>
public sealed class TablesVisitor
{
    private const int Rest = 10_000;
    /// <summary>What a visitor asks for, in turn. What pays comes first; it does so once a day.</summary>
    private static readonly string[] visits_ =
    [
        "/user/claimDailyStoreRewards", "/user/grantDailyBonus", "/user/eventHubChest", "/receipt/get", "/user/getUserExtendedInfo",
        "/user/tokkarapass/data",
    ];

    private readonly string address_, pid_, token_;
    private readonly TcpClient link_ = new();

    private TablesVisitor(string address, string pid, string token) => (address_, pid_, token_) = (address, pid, token);

    /// <summary>Milliseconds that each answer took.</summary>
    public List<double> Answers { get; } = [];
    /// <summary>The router still speaks to the player.</summary>
    public bool IsLinked { get; private set; }

    public static async Task<TablesVisitor> Enter(string address)
    {
        var user = JSONNode.Parse((await TablesPlayer.Ask(address, "/user/new_v2"))["payload"].Text)["user"];
        var visitor = new TablesVisitor(address, user["pid"].Text, user["access_token"].Text);
        var place = new Uri(address);
        await visitor.link_.ConnectAsync(place.Host, place.Port);
        await visitor.Say(RouterText.Of(new WsRouterMessage<JoinRouterPacketParams>(PacketConstants.ROUTER_SERVICE.ROUTER, PacketConstants.ROUTER_URI.JOIN, 0,
            visitor.pid_, new()) { AT = user["rcpt"].Text }));
        _ = visitor.Listen();
        _ = visitor.LookAround();
        return visitor;
    }

    private async Task Say(string text) => await link_.GetStream().WriteAsync(Encoding.ASCII.GetBytes(text + RouterText.EndMessageCode));

    private async Task Listen()
    {
        var buffer = new byte[4096];
        try
        {
            while (await link_.GetStream().ReadAsync(buffer) > 0)
            {
                IsLinked = true;
                await Say(RouterText.HEART_BEAT);
            }
        }
        catch (IOException) { }
        IsLinked = false;
    }

    private async Task LookAround()
    {
        // They don't all come at the same moment.
        await Task.Delay(Random.Shared.Next(Rest));
        try
        {
            for (var visit = 0; ; visit++, await Task.Delay(Rest))
            {
                var clock = Stopwatch.StartNew();
                await TablesPlayer.Wait(address_, visits_[visit % visits_.Length], ("pid", pid_), ("access_token", token_),
                    ("request_id", $"{Guid.NewGuid():N}"), ("assetType", "coins"));
                Answers.Add(clock.Elapsed.TotalMilliseconds);
            }
        }
        // The back end was killed.
        catch (Exception exception) when (exception is HttpRequestException or IOException) { }
    }
}
