/*
 * Routes calls and router messages to the live features and services, and pushes news to players
 * who are present. Map sets up the calls for rewards and for news to friends, and starts Watch
 * once the application has started. Answer handles what clients send: Connect gathers all features
 * in one message, while other requests go to one service or feature. Watch compares stamps beat by
 * beat and tells everybody present when one differs.
 */
using static Duzu.PacketConstants;

namespace Duzu.Backend.Vantor;

/// <summary>The router's service "VTR": tells players what live events there are, and what has changed.</summary>
public sealed class VantorFeature : Feature
{
    /// <summary>
    /// Limits for the news to friends: longer values are dropped first, then the rest is cut. Of
    /// ten values with one of 81 characters, nine pass and eight go out.
    /// </summary>
    private const int LongestWord = 80, MostWords = 8;
    private static readonly TimeSpan beat_ = TimeSpan.FromSeconds(2);

    private readonly IHostApplicationLifetime life_;
    private readonly Routers routers_;
    private readonly LiveOps ops_;
    private readonly Friendships friends_;
    private readonly ILiveFeature[] features_;
    private readonly ILiveService[] services_;
    /// <summary>
    /// The last stamp by address, for features and services alike: two with the same address would
    /// overwrite each other's stamp and be told at each beat.
    /// </summary>
    private readonly Dictionary<string, string> stamps_ = [];

    public VantorFeature(IHostApplicationLifetime life, Routers routers, LiveOps ops, Friendships friends, IEnumerable<ILiveFeature> features,
        IEnumerable<ILiveService> services)
    {
        (life_, routers_, ops_, friends_, features_, services_) = (life, routers, ops, friends, [.. features.OrderBy(feature => feature.Uri,
            StringComparer.Ordinal)], [.. services]);
        routers.Listen(FEATURE_URI.Vantor, Answer);
    }

    public override void Map(Routes routes)
    {
        routes.Change(FeatureApiRoutes.CollectReward, call =>
        {
            var asked = call.Read<CollectReward>();
            // Services are matched by name and come first; they collect and answer in one step. A
            // feature collects first, so that its answer shows what is left.
            if (Array.Find(services_, one => one.Name == asked.fname) is { } service) return service.Collect(call);
            var feature = Find(asked.featureUri) ?? Find(asked.fname) ?? throw new ApiException(ReturnCode.BadParams, "No such feature: " + asked.featureUri);
            feature.Collect(call, asked.fid);
            return feature.Answer(call, asked);
        });
        routes.Change(SendClevertapEvent.Path, call =>
        {
            var asked = call.Read<SendClevertapEvent>();
            var news = new FriendEventNews
            {
                pid = call.Pid, eventName = asked.eventName,
                meta = asked.meta.Where(word => word.Value.Length <= LongestWord).Take(MostWords).ToDictionary(),
            };
            // Nobody hears of strangers.
            foreach (var friend in asked.triggerPids.Split(',')
                .Intersect(friends_.FriendsOf(call.Pid).Concat(services_.SelectMany(service => service.CompanyOf(call.Pid)))))
                routers_.Tell(friend, news);
            foreach (var feature in features_) feature.Hear(call.Pid, asked);
            foreach (var service in services_) service.Hear(call.Pid, asked);
            return new VantorActionResponse { Success = true };
        });
        life_.ApplicationStarted.Register(() => Log.Watch(Watch()));
    }

    /// <summary>Finds a feature by its address or its name.</summary>
    private ILiveFeature? Find(string feature) => Array.Find(features_, one => one.Uri == feature || one.Name == feature);

    /// <summary>
    /// A service gets whatever is addressed to it, and unknown addresses are ignored. For features
    /// the request decides between the common payload and the fuller one.
    /// </summary>
    private void Answer(string pid, string uri, JSONNode message)
    {
        var (feature, asked) = (message["FUR"].Text, message[HEADER.PAYLOAD]);
        if (uri is ROUTER_URI.SERVICE_CONNECT && feature == FEATURE_URI.Vantor) Connect(pid, asked);
        else if (Array.Find(services_, one => one.Uri == feature) is { } service) service.Hear(pid, uri, asked);
        else if (Find(feature) is not { } one) return;
        else
        {
            // Joining comes before the answer is built, so that it shows the player as taking
            // part.
            if (uri == ROUTER_URI.URI_FEATURE_GET) ops_.Database.Change(() => one.Join(pid));
            if (uri == ROUTER_URI.SERVICE_CONNECT) ops_.Tell(pid, one, Versions(asked["EI"]));
            else ops_.TellMore(pid, one, Versions(asked["EI"]));
        }
    }

    /// <summary>
    /// Versions by event id. When a client names version 3 and the configuration still has 3,
    /// LiveEvent leaves the configuration out of its payload.
    /// </summary>
    private static Dictionary<string, int> Versions(JSONNode known) => known.Entries.ToDictionary(row => row.Key, row => row.Value["VI"].Int);

    private void Connect(string pid, JSONNode asked) => ops_.Send(pid, () =>
    {
        var told = new VANTORServiceConnectAckPacketParams { Now = ServerTime.Now.ToUnixTimeSeconds() };
        // One whose files are missing or damaged takes nothing from the others.
        foreach (var feature in features_) Log.Guard(() => ops_.Database.Part(() =>
        {
            // Only these features put their payload into the common message; of the others it has
            // the address and what AddTo gives.
            if (ZeroPacketAggregatedServiceConnect.Features.Contains(feature.Uri))
                told.FURD[feature.Uri] = Records.ToNode(feature.PayloadFor(pid, Versions(asked["FURD"][feature.Uri]["EI"])));
            feature.AddTo(told.CI, pid);
            // Added last, so that a feature that throws on the way isn't listed.
            told.FURS.Add(feature.Uri);
        }));
        return new VantorWsRouterMessage<VANTORServiceConnectAckPacketParams>(FEATURE_URI.Vantor, ROUTER_URI.SERVICE_CONNECT_ACK, told);
    });

    private async Task Watch()
    {
        // A higher pace shortens the beat: at 4 it is half a second.
        using var timer = new PeriodicTimer(beat_ / Clock.Pace);
        while (!life_.ApplicationStopping.IsCancellationRequested)
        {
            foreach (var feature in features_) Log.Guard(() => TellWhenNew(feature.Uri, feature.Stamp, pid => ops_.Tell(pid, feature)));
            foreach (var service in services_) Log.Guard(() => TellWhenNew(service.Uri, service.Stamp, service.Tell));
            await timer.WaitForNextTickAsync();
        }
    }

    /// <summary>Tells everybody when an event has begun, ended, or was changed or added in the content.</summary>
    private void TellWhenNew(string uri, string stamp, Action<string> tell)
    {
        // The first stamp is only noted, so a start of the server tells nobody.
        if (stamps_.TryGetValue(uri, out var before) && before != stamp)
            foreach (var pid in routers_.Present) tell(pid);
        // Noted after the telling: if that throws, the old stamp stays and the next beat tries
        // again.
        stamps_[uri] = stamp;
    }

    /// <summary>
    /// Each table gets its own, since a LiveTable keeps the state of its players.
    /// </summary>
    public override TableFeature? JoinTable(TableKind kind) => new LiveTable(features_);
}
