/*
 * Hands out random rewards in the lobby, each day as many as the content lists finds. The route
 * takes the next find in order, stores the count and grants one of that find's rewards; the
 * extended login tells the client the chances of those that are left. Both read the same
 * InteractablesState, whose count holds only for the day stored beside it.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Interactables;

public sealed class InteractablesState : PlayerState
{
    /// <summary>Since 1970.</summary>
    public long day;
    /// <summary>Of that day.</summary>
    public int found;
}

/// <summary>Now and then something falls out of a lantern that is touched in the lobby.</summary>
public sealed class InteractablesFeature(PlayerStates states, Grants grants, ContentFiles content) : Feature
{
    private const long Day = 86_400;

    private sealed record Find(int Percent, Reward[] Rewards);
    private sealed record Hidden(Find[] Finds);

    private readonly Content<Hidden> hidden_ = content.Open<Hidden>("interactable");

    /// <summary>
    /// Whole days since 1970 by UTC, cut off by the integer division: second 86,399 is still day 0
    /// and second 86,400 is day 1.
    /// </summary>
    private static long Today => ServerTime.Now.ToUnixTimeSeconds() / Day;

    public override void Map(Routes routes) => routes.Change("/user/interactableItems", call =>
    {
        var (finds, state) = (hidden_.Always.Finds, states.Read<InteractablesState>(call.Pid));
        if (state.day != Today) (state.day, state.found) = (Today, 0);
        if (state.found >= finds.Length) throw new ApiException(ReturnCode.Error, "Nothing is left today");
        // Takes the find and moves the count on in one step: with three finds and found at 1, the
        // second is taken and left becomes 1.
        var rewards = finds[state.found++].Rewards;
        states.Save(state);
        grants.Give(call, "lobby find", rewards[Random.Shared.Next(rewards.Length)]);
        return new LobbyFind { left = finds.Length - state.found };
    });

    /// <summary>The chance of each find that is left today.</summary>
    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        // Nothing is saved here; a count from an earlier day is just ignored. Chances of 50, 30
        // and 10 with one found today give 30 and 10.
        var state = states.Read<InteractablesState>(call.Pid);
        answer["interactable"] = JSONNode.Array(hidden_.Always.Finds.Skip(state.day == Today ? state.found : 0).Select(find => (JSONNode)find.Percent));
    }
}
