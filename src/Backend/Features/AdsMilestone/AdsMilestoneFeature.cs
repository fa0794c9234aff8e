using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.AdsMilestone;

public sealed class AdsMilestoneState : PlayerState
{
    /// <summary>The number of the clip ladder that this state belongs to, counted from 1970.</summary>
    public long ladder;
    public int watched;
    public bool hasFree, hasChest;
}

/// <summary>A ladder of clips, each of which brings the next reward: Content/adsMilestone.json.</summary>
public sealed class AdsMilestoneFeature(PlayerStates states, Grants grants, Routers routers, ContentFiles content, Database database) : Feature
{
    /// <param name="StartsNextClip">Whether the next clip starts by itself, once the player has begun.</param>
    private sealed record Ladder(int Hours, Reward Free, Reward[] Steps, int[] Golden, bool StartsNextClip = false) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Hours < 1 || Steps is not { Length: > 0 }) throw new JsonException("A ladder has steps, and some hours for them");
        }

        public Schedule Schedule => new(DateTimeOffset.UnixEpoch, Hours, Hours / 24d, [""]);
        /// <summary>A number that changes with the rewards, so that clients ask for them.</summary>
        public int Version => string.Concat(Steps.Append(Free).Select(reward => reward.ToNode().ToString()))
            .Aggregate(17, (sum, letter) => (sum * 31 + letter) % 1_000_003) + 1;
    }

    private readonly ToldContent<Ladder> ladder_ = new(content, database, "adsMilestone");
    private readonly Turns turns_ = new(database, "clip ladder");

    private Turn<string> Now => turns_.Last(ladder_.Always.Schedule, ServerTime.Now);

    public override void Map(Routes routes)
    {
        // Clients ask at the end of each ladder.
        routes.Change("/user/adsMilestone/getConfig", call =>
        {
            Read(call.Pid);
            return Config(call.Pid);
        });
        routes.Change("/user/adsMilestone/collectrewards", call =>
        {
            var state = Read(call.Pid);
            if (state.hasFree) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
            state.hasFree = true;
            states.Save(state);
            grants.Give(call, "clip ladder", ladder_.For(call.Pid).Free);
            return StateOf(state);
        });
        routes.Change("/user/adsMilestone/collectChest", call =>
        {
            var (state, steps) = (Read(call.Pid), ladder_.For(call.Pid).Steps);
            if (state.hasChest || state.watched < steps.Length) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
            state.hasChest = true;
            states.Save(state);
            grants.Give(call, "clip ladder", steps[^1]);
            return new AdsMileStoneRewardResponse();
        });
    }

    /// <summary>Sends players the chest that they have earned on the last ladder and haven't opened.</summary>
    public override void OnLogin(ApiCall call, JSONNode user) => Read(call.Pid);

    public override void OnExtendedLogin(ApiCall call, JSONNode answer) => answer.AddPart(new AdsMilestoneLogin
    {
        adsMilestoneConfig = Config(call.Pid), adsMilestoneInfo = StateOf(Read(call.Pid)),
    });

    /// <summary>Counts a clip, and gives its reward at once; only that of the last step waits in a chest, which the player opens.</summary>
    public override bool OnClip(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters)
    {
        if (placement != AdsMilestoneConfig.Placement) return false;
        var (state, steps) = (Read(call.Pid), ladder_.For(call.Pid).Steps);
        if (state.watched >= steps.Length) throw new ApiException(ReturnCode.Error, "VIDEO_OVER_TEXT");
        state.watched++;
        states.Save(state);
        if (state.watched < steps.Length) grants.Give(call, "clip ladder", steps[state.watched - 1]);
        routers.Tell(call.Pid, new AdsMilestoneNews { param9 = StateOf(state) });
        return true;
    }

    /// <summary>How the player stands on the present ladder. The chest of the last one is sent to whoever has earned it and hasn't opened it.</summary>
    private AdsMilestoneState Read(string pid)
    {
        var (state, now, steps) = (states.Read<AdsMilestoneState>(pid), Now.Number - 1, ladder_.For(pid).Steps);
        if (state.ladder == now) return state;
        var isOwed = state.watched >= steps.Length && !state.hasChest;
        (state.ladder, state.watched, state.hasFree, state.hasChest) = (now, 0, false, false);
        if (!isOwed) return state;
        states.Save(state);
        grants.Send(pid, "clip ladder", "ADS_MILESTONE_TITLE", steps[^1]);
        return state;
    }

    private AdsMilestoneRewardInfoDto StateOf(AdsMilestoneState state) => new()
    {
        numberOfAdsWatched = state.watched, isFreeRewardCollected = state.hasFree, isChestRewardCollected = state.hasChest,
        configVersionNumber = ladder_.Always.Version,
        timeRemainingForNextFreeReward = (long)(Now.Until - ServerTime.Now).TotalMilliseconds,
    };

    private AdsMilestoneConfig Config(string pid)
    {
        var (ladder, now) = (ladder_.Tell(pid), Now);
        return new()
        {
            configVersionNumber = ladder.Version, freeReward = ladder.Free.ToNode(),
            milestones = ladder.Steps.Select((step, i) => (Step: step, Number: $"{i + 1}")).ToDictionary(step => step.Number, step => step.Step.ToNode()),
            goldenMilestone = [.. ladder.Golden], enableFeatureTime = now.From.ToUnixTimeMilliseconds(),
            durationOfSeason = (long)(now.Until - now.From).TotalMilliseconds, popupFrequency = 1,
            freeToolTipFrequency = 1, canShowFreeToolTip = true, canShowPopup = true, startsNextClip = ladder.StartsNextClip,
        };
    }
}
