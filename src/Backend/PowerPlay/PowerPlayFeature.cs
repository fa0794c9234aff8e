using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.PowerPlay;

public sealed class PowerPlayState : PlayerState
{
    /// <summary>The day on which it was last switched on, in days since 1970; 0 for never.</summary>
    public long day;
    /// <summary>When that ends, in seconds since 1970.</summary>
    public long until;
}

/// <summary>Once a day players can have all power-ups free for a while. The first time costs nothing.</summary>
public sealed class PowerPlayFeature(PlayerStates states, Purses purses, ContentFiles content) : Feature
{
    private const int SecondsOfDay = 86_400;

    /// <param name="Nudges">In a game, on a day: how often players hear of it at the table.</param>
    /// <param name="After">Throws and power-ups in that game.</param>
    private sealed record Offer(int Minutes, int Cash, int[] Nudges, int[] After) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Minutes <= 0 || Cash < 0 || Nudges.Length != 2 || After.Length != 2) throw new JsonException("Power play has a time and a price");
        }
    }

    private readonly Content<Offer> offer_ = content.Open<Offer>("powerPlay");

    private static long Now => ServerTime.Now.ToUnixTimeSeconds();

    public override void Map(Routes routes) => routes.Change("/user/powerPlay/activate", Activate);
    public override void OnExtendedLogin(ApiCall call, JSONNode answer) => Add(answer, call.Pid);
    public override void OnReceipt(ApiCall call, JSONNode receipt) => Add(receipt, call.Pid);

    private void Add(JSONNode answer, string pid) => (answer["powerPlayData"] = JSONNode.Object())["freePowerUp"] = Tell(states.Read<PowerPlayState>(pid));

    private int PriceFor(PowerPlayState state) => state.day == 0 ? 0 : offer_.Always.Cash;

    private JSONNode Tell(PowerPlayState state)
    {
        var (now, runs) = (Now, state.until > Now);
        var ends = runs ? state.until : state.day < now / SecondsOfDay ? (now / SecondsOfDay + 1) * SecondsOfDay : now;
        return Records.ToNode(new FreePowerUpData
        {
            timer = (ends - now) * 1000, isRewardCollected = runs, cost = PriceFor(state), minutes = offer_.Always.Minutes,
            inGameNudgeCount = offer_.Always.Nudges[0], inDayNudgeCount = offer_.Always.Nudges[1], diceRollCount = offer_.Always.After[0], powerUpCount = offer_.Always.After[1],
        });
    }

    private JSONNode Activate(ApiCall call)
    {
        var state = states.Read<PowerPlayState>(call.Pid);
        if (state.day >= Now / SecondsOfDay) throw new ApiException(ReturnCode.Error, "POWER_PLAY_TOMORROW");
        // Nobody pays more than they have read.
        if (call["cost"] != $"{PriceFor(state)}") throw new ApiException(ReturnCode.Error, "BOOSTER_PRICE_CHANGED");
        purses.Spend(call.Pid, "power play", cash: PriceFor(state));
        (state.day, state.until) = (Now / SecondsOfDay, Now + offer_.Always.Minutes * 60);
        states.Save(state);
        return Tell(state);
    }

    public override void OnGameStarts(string pid, Perks perks)
    {
        if (states.Read<PowerPlayState>(pid).until > Now) perks.ArePowerUpsFree = true;
    }
}
