using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.PowerPlay;

public sealed class PowerPlayState : PlayerState
{
    /// <summary>The day on which power play was last switched on, counted from 1970; 0 for never.</summary>
    public long day;
    /// <summary>When power play ends, in seconds since 1970, and how many minutes it lasts in all.</summary>
    public long until;
    public int minutes;
    /// <summary>The cash that this power play has cost.</summary>
    public int paid;
}

/// <summary>
/// Lets players have all power-ups free for a while, once a day. The first time costs nothing, and begins by itself: so it waits until they have played some
/// games.
/// </summary>
public sealed class PowerPlayFeature(PlayerStates states, PlayerStore players, Purses purses, GameServer games, ContentFiles content)
    : Feature
{
    private const int BoosterType = (int)Duzu.BoosterType.FreePowerUpBooster;

    /// <param name="FromGames">Games that a player has played before.</param>
    /// <param name="Told">What clients are told of power play.</param>
    private sealed record Offer(int FromGames, int Minutes, int Cash, string Version, FreePowerUpConfigData Told) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Minutes <= 0 || Cash < 0 || Version.Length == 0) throw new JsonException("Power play has a time, a price and a version");
            Told.rewards = JSONNode.Parse($$"""{ "boosters": { "reward": { "{{BoosterType}}": { "quantity": 1, "key": "{{Key}}" } } } }""");
        }

        /// <summary>The id of power play as a booster.</summary>
        public string Key => $"free_powerup_booster_{Minutes}m";
        /// <summary>The version that clients are told: they keep what they know until it has another one.</summary>
        public string ToldVersion => $"{Version} {Key}";
    }

    private readonly Content<Offer> offer_ = content.Open<Offer>("powerPlay");

    private static long Now => ServerTime.Now.ToUnixTimeSeconds();

    public override void Map(Routes routes) => routes.Change("/user/powerPlay/activate", Activate);

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        answer.AddPart(PowerPlayOf(call));
        // Clients read among the boosters how long power play lasts.
        if (!answer.Has("boosters")) answer["boosters"] = JSONNode.Object();
        answer["boosters"][$"{BoosterType}"] = Booster;
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt.AddPart(PowerPlayOf(call));

    private JSONNode Booster
    {
        get
        {
            var (offer, booster, option) = (offer_.Always, JSONNode.Object(), JSONNode.Object());
            (option["id"], option["durationInMS"]) = (offer.Key, offer.Minutes * 60_000L);
            (booster["purchaseOptions"] = JSONNode.Object())[offer.Key] = option;
            return booster;
        }
    }

    private PowerPlayState Read(string pid)
    {
        var state = states.Read<PowerPlayState>(pid);
        state.until = Clock.Until(state.until, 60 * (state.minutes > 0 ? state.minutes : offer_.Always.Minutes), Now);
        return state;
    }

    private PowerPlayLogin PowerPlayOf(ApiCall call)
    {
        var (offer, state) = (offer_.Always, Read(call.Pid));
        var config = call["freePowerup_version"] == offer.ToldVersion ? null : offer.Told;
        return new()
        {
            powerPlayData = new() { freePowerUp = new() { version = offer.ToldVersion, featureData = Describe(call.Pid, state), config = config } },
        };
    }

    private int PriceFor(PowerPlayState state) => state.day == 0 ? 0 : offer_.Always.Cash;

    private FreePowerUpData? Describe(string pid, PowerPlayState state)
    {
        var runs = state.until > Now;
        if (!runs && (state.day == ServerTime.Today || players.Find(pid)!.GamesPlayed < offer_.Always.FromGames)) return null;
        return new()
        {
            timer = runs ? (state.until - Now) * 1000 : ServerTime.LeftToday, isRewardCollected = runs, cost = runs ? state.paid : PriceFor(state),
            featureGrantTime = (runs ? state.day : ServerTime.Today) * ServerTime.Day,
        };
    }

    private PowerPlayClaimData Activate(ApiCall call)
    {
        var state = Read(call.Pid);
        if (Describe(call.Pid, state) is not { isRewardCollected: false } offered) throw new ApiException(ReturnCode.Error, "POWER_PLAY_TOMORROW");
        var (seen, minutes) = (call.Read<ActivatePowerPlay>(), offer_.Always.Minutes);
        call.MustHaveSeen(seen.cost, offered.cost);
        call.MustHaveSeen(seen.lasts, minutes * 60);
        purses.Spend(call.Pid, "power play", cash: offered.cost);
        (state.day, state.until, state.minutes, state.paid) = (ServerTime.Today, Now + minutes * 60, minutes, offered.cost);
        states.Save(state);
        var hours = JsonSerializer.Serialize(minutes / 60.0);
        return new()
        {
            freePowerUp = new()
            {
                timer = minutes * 60_000L, isRewardCollected = true, cost = offered.cost,
                gameDataHash = games.FindTableOf(call.Pid) is { State: RoomState.ACTIVE } table ? table.Instance : "",
                rewardResponse = JSONNode.Parse(
                    $$"""{ "boosters": { "grantedBoosters": { "{{BoosterType}}": { "durationInHours": {{hours}}, "count": 1 } } } }"""),
            },
        };
    }

    public override bool HasFreePowerUps(string pid) => Read(pid).until > Now;
}
