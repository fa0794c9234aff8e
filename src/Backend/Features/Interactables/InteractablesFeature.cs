/*
 * Gives a player a limited number of random finds a day, one for each step in the content. The
 * route picks the step by the number of finds so far, draws one of its choices by weight and
 * grants the reward that the choice points to. The login tells the client the same counter, which
 * starts again when the day changes.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Interactables;

public sealed class InteractablesState : PlayerState
{
    /// <summary>The day of the last find, counted from 1970.</summary>
    public long day;
    /// <summary>How many things were found on <see cref="day"/>.</summary>
    public int found;
}

/// <summary>Lets something fall now and then out of a lantern that is touched in the lobby.</summary>
public sealed class InteractablesFeature(PlayerStates states, Grants grants, ContentFiles content) : Feature
{
    private sealed record Hidden(string Version, Dictionary<string, InteractableThemeConfig.RewardModule> Data, Reward[] Rewards, int Interval = 0)
        : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            // Draw needs a positive sum of weights, or no choice would bring its lot below zero.
            // The route subtracts 1 from the id to index Rewards, hence the range from 1 to its
            // length.
            if (Data.Values.Any(step => step.rewards.Sum(choice => choice.probability) <= 0
                || step.rewards.Any(choice => !int.TryParse(choice.rewardId, CultureInfo.InvariantCulture, out var id) || id < 1 || id > Rewards.Length)))
                throw new JsonException("What can be found is one of the rewards, by its number from 1");
        }
    }

    private readonly Content<Hidden> hidden_ = content.Open<Hidden>("interactable");

    public override void Map(Routes routes) => routes.Change("/user/interactableItems", call =>
    {
        var (steps, state) = (hidden_.Always.Data, states.Read<InteractablesState>(call.Pid));
        if (state.day != ServerTime.Today) (state.day, state.found) = (ServerTime.Today, 0);
        if (state.found >= steps.Count) throw new ApiException(ReturnCode.Error, "Nothing is left today");
        // The old value of found is the index: after two finds this takes the third step, and 3 is
        // what gets saved.
        var choice = Draw(steps.ElementAt(state.found++).Value.rewards);
        states.Save(state);
        grants.Give(call, "lobby find", hidden_.Always.Rewards[int.Parse(choice.rewardId, CultureInfo.InvariantCulture) - 1]);
        return new LobbyInteractableRewardResponse();
    });

    private static InteractableThemeConfig.LbInteractibleRewardsMeta Draw(InteractableThemeConfig.LbInteractibleRewardsMeta[] choices)
    {
        // With weights 70 and 30 the lot is 0 to 99. A lot of 69 falls to -1 at the first choice;
        // 75 falls to 5, then to -25 at the second.
        var lot = Random.Shared.Next(choices.Sum(choice => choice.probability));
        return choices.First(choice => (lot -= choice.probability) < 0);
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var state = states.Read<InteractablesState>(call.Pid);
        answer["interactable"] = Records.ToNode(new InteractableLogin
        {
            config = call["interTheme_version"] == hidden_.Always.Version ? null : Records.Read<InteractableThemeConfig>(hidden_.Told),
            counter = state.day == ServerTime.Today ? state.found : 0,
        });
    }
}
