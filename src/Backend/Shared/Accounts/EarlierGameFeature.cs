/*
 * Lets a player claim, once, the reward that the content lists for an id from the earlier game.
 * OnLogin shows the attempts left while a claim is open, and Port checks the id, records it in
 * earlierPlayers and gives the reward. Both work on the player's PortState.
 */
namespace Duzu.Backend.Accounts;

/// <summary>Gives those who played the earlier version of the game what they had there: once, by the id they had.</summary>
public sealed class EarlierGameFeature(PlayerStates states, Grants grants, Database database, ContentFiles content) : Feature
{
    public sealed class PortState : PlayerState
    {
        public int tries;
        public bool isDone;
    }

    private sealed record Settings(int Attempts, Dictionary<string, Reward> Players);

    private readonly Content<Settings> settings_ = content.Open<Settings>("earlierGame");

    public override void Map(Routes routes) => routes.Change("/user/portSnapUser", Port);

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var (state, settings) = (states.Read<PortState>(call.Pid), settings_.Always);
        if (state.isDone || settings.Players.Count == 0) return;
        user["snapPortData"] = JSONNode.Object();
        user["snapPortData"]["attemptsLeft"] = settings.Attempts - state.tries;
    }

    private SnapPortResponse Port(ApiCall call)
    {
        // Trimmed and upper-cased before lookup and insert, so " ab1 " and "AB1" count as one id.
        var (state, settings, id) = (states.Read<PortState>(call.Pid), settings_.Always, call.Read<PortSnapUser>().snapId.Trim().ToUpperInvariant());
        if (state.isDone || state.tries >= settings.Attempts) throw new ApiException(ReturnCode.Error, "EARLIER_GAME_NO_TRIES");
        // Unknown ids stop at the lookup and never reach the table. The insert both tests and
        // claims: zero changed rows mean that the id was there already.
        var status = !settings.Players.TryGetValue(id, out var things) ? SnapPortStatus.INVALID_SNAP_ID
            : database.Execute("INSERT OR IGNORE INTO earlierPlayers (id) VALUES ($id)", ("$id", id)) == 0 ? SnapPortStatus.ALREADY_CLAIMED
            : SnapPortStatus.SUCCESS;
        // An id that somebody has used counts, too: guessing must not be free.
        if (status != SnapPortStatus.SUCCESS) state.tries++;
        else
        {
            state.isDone = true;
            grants.Give(call, "earlier game", things!);
        }
        // With 3 attempts and 2 tries, another miss saves 3 and answers 0 left; the next call
        // throws.
        states.Save(state);
        return new() { returnCode = status, attemptsLeft = settings.Attempts - state.tries };
    }
}
