/*
 * Connects the tournaments to the server: the constructor gives the game server its match lookup
 * and has arriving players told anew, and Map registers the calls of the page. Entering and
 * checking in both run their step first and then answer with the page as it stands afterwards.
 * Once the application has started, a loop looks at the cups until shutdown, so they move on even
 * when no player calls.
 */
namespace Duzu.Backend.Tournaments;

/// <summary>Tournaments of the stand-in platform, with the calls of its page.</summary>
public sealed class TournamentsFeature : Feature
{
    private readonly Tournaments tournaments_;
    private readonly IHostApplicationLifetime life_;

    private readonly PlayerStore players_;

    public TournamentsFeature(Tournaments tournaments, GameServer games, PlayerStore players, Routers routers, IHostApplicationLifetime life)
    {
        (tournaments_, players_, life_) = (tournaments, players, life);
        games.FindMatch = tournaments.FindMatch;
        routers.Arrived += tournaments.TellAnew;
    }

    public override void Map(Routes routes)
    {
        routes.Change("/user/zederu/claim", call => tournaments_.Collect(call, call.Read<ClaimTournamentReward>().eventId));
        routes.Change("/user/zederu/liveMatchReject", call =>
        {
            tournaments_.Reject(call.Pid, call.Read<RejectLiveMatch>().bracketId);
            return new DummyPayload();
        });
        routes.Read("/zederu/page", call => tournaments_.PageOf(call.Pid));
        routes.Change("/zederu/enter", call => PageAfter(call, (pid, cup) => tournaments_.Enter(pid, cup, (price, prize) =>
        {
            // Enter runs this after it has chosen the cup and before it spends, so an exception
            // here leaves the purse as it was.
            var seen = call.Read<TournamentEntry>();
            call.MustHaveSeen(seen.price, price);
            call.MustHaveSeen(seen.prize, prize);
        })));
        routes.Change("/zederu/checkIn", call => PageAfter(call, tournaments_.CheckIn));
        // As the platform answers games: who may enter a cup.
        routes.Endpoints.MapGet("/rosters/1.0/rosters/registration-eligibility/{cup}/{pid}", (string pid) =>
        {
            var answer = new ZederuEligibilityResponse { data = new() { eligible = players_.Find(pid) != null, reason = "open" } };
            return Results.Text(Records.Write(answer), "application/json");
        });
        life_.ApplicationStarted.Register(() => Log.Watch(Watch()));
    }

    private TournamentPage PageAfter(ApiCall call, Action<string, string> step)
    {
        step(call.Pid, call.Read<TournamentEntry>().eventId);
        return tournaments_.PageOf(call.Pid);
    }

    private async Task Watch()
    {
        // The pace divides the second: at 2, the timer would tick every half second.
        using var timer = new PeriodicTimer(TimeSpan.FromSeconds(1) / Clock.Pace);
        while (!life_.ApplicationStopping.IsCancellationRequested)
        {
            // Looks don't overlap, as the next tick is awaited only after this one returns. Ticks
            // missed during a long look merge into one.
            Log.Guard(tournaments_.Look);
            await timer.WaitForNextTickAsync();
        }
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer) =>
        (answer["tournamentData"] = JSONNode.Object())["zederu"] = Records.ToNode(tournaments_.EventsOf(call.Pid, call.Int("st_version")));

    /// <summary>
    /// A kind that FindMatch made carries its match and gets a tournament table; without one, this
    /// feature adds nothing to the table.
    /// </summary>
    public override TableFeature? JoinTable(TableKind kind) => kind.Match is { } match ? new TournamentTable(tournaments_, match) : null;
    public override void OnAccountDeleted(string pid) => tournaments_.Forget(pid);
}
