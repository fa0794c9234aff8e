/*
 * Sells boosters for cash, holds a small stock of each kind per player, and turns one from the
 * stock into an end time when it is activated. Buy and Activate change BoostersState and finish in
 * Answer, which saves it and tells the client the new figures. When a game starts, OnGameStarts
 * compares the end times with the clock and writes the effects into the game's perks. When a game
 * ends, OnGameFinished pays part of a lost stake back by the percent that the result carries, so a
 * booster may run out during the game.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Boosters;

public sealed class BoostersState : PlayerState
{
    /// <summary>By kind, how many are in stock.</summary>
    public Dictionary<int, int> bought = [];
    /// <summary>By kind, when its effect ends, in seconds since 1970.</summary>
    public Dictionary<int, long> until = [];
    /// <summary>Coins of lost stakes that have come back, in all.</summary>
    public long coinsBack;
}

/// <summary>Effects that players keep in stock and switch on for a while. They hold for every online game that begins while they run.</summary>
public sealed class BoostersFeature(PlayerStates states, Purses purses, ContentFiles content) : Feature
{
    private const int MostInStock = 5, ForCash = 3;
    /// <summary>
    /// These are keys of the "boosters" content. Stakes must be among them, because OnGameFinished
    /// looks it up for each finished game.
    /// </summary>
    private const int Xp = 0, Stakes = 1, PowerUps = 2;

    /// <param name="Cash">Price of one.</param>
    /// <param name="Minutes">What one lasts.</param>
    /// <param name="Factor">Times the experience, percent of a lost stake, or free power-ups a game.</param>
    /// <param name="Most">Coins of a stake that come back.</param>
    private sealed record Kind(int Cash, int Minutes, int Factor, int Most = 0) : IJsonOnDeserialized
    {
        /// <summary>
        /// Most isn't checked: where it stays 0, the cap in OnGameFinished is 0 and no coins come
        /// back.
        /// </summary>
        public void OnDeserialized()
        {
            if (Cash <= 0 || Minutes <= 0 || Factor <= 0) throw new JsonException("A booster has a price, a time and an effect");
        }
    }

    private readonly Content<Dictionary<int, Kind>> kinds_ = content.Open<Dictionary<int, Kind>>("boosters");

    private static long Now => ServerTime.Now.ToUnixTimeSeconds();

    public override void Map(Routes routes)
    {
        routes.Change("/user/boosters/purchase", Buy);
        routes.Change("/user/boosters/activate", Activate);
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var (state, boosters) = (states.Read<BoostersState>(call.Pid), JSONNode.Object());
        foreach (var type in kinds_.Always.Keys) boosters[$"{type}"] = Tell(state, type);
        (answer["boosters"], answer["coinsBack"]) = (boosters, state.coinsBack);
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["coinsBack"] = states.Read<BoostersState>(call.Pid).coinsBack;

    private JSONNode Tell(BoostersState state, int type)
    {
        var (kind, node, offer, effect) = (kinds_.Always[type], JSONNode.Object(), JSONNode.Object(), JSONNode.Object());
        (node["bought"], node["maxAllowed"], node["secondsLeft"]) = (state.bought.GetValueOrDefault(type), MostInStock, Math.Max(0, state.until.GetValueOrDefault(type) - Now));
        (offer["type"], offer["durationInMS"], offer["cost"], offer["id"]) = (ForCash, kind.Minutes * 60_000L, kind.Cash, $"booster_{type}");
        (node["purchaseOptions"] = JSONNode.Object())["1"] = offer;
        (effect["factor"], effect["most"]) = (kind.Factor, kind.Most);
        if (type == PowerUps)
        {
            var free = effect["cost"] = JSONNode.Object();
            // A factor of 2 gives the entries "1" and "2", each at 0 cash.
            for (var i = 1; i <= kind.Factor; i++) (free[$"{i}"] = JSONNode.Object())["cash"] = 0;
        }
        node["rewardConfig"] = effect;
        return node;
    }

    private JSONNode Answer(BoostersState state, int type)
    {
        states.Save(state);
        var answer = JSONNode.Object();
        (answer["booster"] = JSONNode.Object())[$"{type}"] = Tell(state, type);
        return answer;
    }

    /// <summary>
    /// Only kinds in the content get through, so callers can index kinds_ with the result.
    /// </summary>
    private int TypeIn(ApiCall call) =>
        int.TryParse(call["btype"], out var type) && kinds_.Always.ContainsKey(type) ? type : throw new ApiException(ReturnCode.BadParams, "There is no such booster");

    private JSONNode Buy(ApiCall call)
    {
        var (state, type) = (states.Read<BoostersState>(call.Pid), TypeIn(call));
        var price = kinds_.Always[type].Cash;
        // Nobody pays more than they have read.
        if (call["cost"] != $"{price}") throw new ApiException(ReturnCode.Error, "BOOSTER_PRICE_CHANGED");
        // Only unused ones count: one that is running has already left the stock.
        if (state.bought.GetValueOrDefault(type) >= MostInStock) throw new ApiException(ReturnCode.Error, "BOOSTER_ENOUGH");
        // Paying comes before the count goes up, so an exception here leaves the stock as it was.
        purses.Spend(call.Pid, $"booster {type}", cash: price);
        state.bought[type] = state.bought.GetValueOrDefault(type) + 1;
        return Answer(state, type);
    }

    /// <summary>While one runs, another adds its time.</summary>
    private JSONNode Activate(ApiCall call)
    {
        var (state, type) = (states.Read<BoostersState>(call.Pid), TypeIn(call));
        if (state.bought.GetValueOrDefault(type) == 0) throw new ApiException(ReturnCode.Error, "BOOSTER_NONE");
        state.bought[type]--;
        // Time is added to whichever is later, now or the present end. With 10 minutes at second
        // 1000, an end of 1600 becomes 2200, while one that passed at 400 becomes 1600.
        state.until[type] = Math.Max(Now, state.until.GetValueOrDefault(type)) + kinds_.Always[type].Minutes * 60;
        return Answer(state, type);
    }

    public override void OnGameStarts(string pid, Perks perks)
    {
        var state = states.Read<BoostersState>(pid);
        // 0 stands for no effect: never switched on, run out, or no longer in the content.
        int Effect(int type) => state.until.GetValueOrDefault(type) > Now && kinds_.Always.TryGetValue(type, out var kind) ? kind.Factor : 0;
        // At least 1, since a factor of 0 would wipe out the experience of players without a
        // booster.
        perks.XpFactor = Math.Max(1, Effect(Xp));
        perks.StakeBack = Effect(Stakes);
        // Free ones go in front: a factor of 2 turns prices of 5, 10 into 0, 0, 5, 10.
        perks.PowerUpPrices = [.. new int[Effect(PowerUps)], .. perks.PowerUpPrices];
    }

    public override void OnGameFinished(GameResult result)
    {
        // Whole coins, rounded down: 10 percent of a bet of 255 is 25, and never more than Most.
        var coins = Math.Min(result.Bet * result.StakeBack / 100, kinds_.Always[Stakes].Most);
        if (result.Prize > 0 || coins == 0) return;
        purses.Add(result.Pid, "booster 1", coins: coins);
        var state = states.Read<BoostersState>(result.Pid);
        state.coinsBack += coins;
        states.Save(state);
    }
}
