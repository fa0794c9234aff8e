/*
 * Sells boosters for cash, starts them and puts their effects into games. Buy and Activate share
 * one path: read the state, compare it with what the client says it saw, change it in memory, and
 * let Answer save it and describe the kind. When a game starts, the effects then running are
 * written into its perks; when it ends, part of a lost stake may be paid back. Logins and receipts
 * carry the player's boosters.
 */
namespace Duzu.Backend.Boosters;

/// <summary>Effects that players keep in stock and switch on for a while. They hold for every online game that begins while they run.</summary>
public sealed class BoostersFeature(PlayerStates states, Purses purses, BoosterStock stock, Database database) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Change("/user/boosters/purchase", Buy);
        routes.Change("/user/boosters/activate", Activate);
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer) => AddBoosters(call.Pid, answer);
    public override void OnReceipt(ApiCall call, JSONNode receipt) => AddBoosters(call.Pid, receipt);

    private void AddBoosters(string pid, JSONNode answer)
    {
        var state = states.Read<BoostersState>(pid);
        // Settling changes the state in memory, so the answer shows converted boosters even when
        // the database can't be written and nothing is saved.
        if (stock.Settle(state) && database.CanWrite) states.Save(state);
        // Power play has a part in them.
        var boosters = answer.Has("boosters") ? answer["boosters"] : JSONNode.Object();
        foreach (var type in stock.TypesFor(state)) boosters[$"{type}"] = stock.DataOf(state, type);
        (answer["boosters"], answer["coinsBack"]) = (boosters, state.coinsBack);
    }

    /// <summary>
    /// 0 when none runs. Multipliers raise that to 1 so that they change nothing, while the number
    /// of free power-ups uses 0 as it is.
    /// </summary>
    private int Factor(string pid, BoosterType type) => stock.Effect(pid, type)?.factor ?? 0;

    public override int XpFactorFor(string pid) => Math.Max(1, Factor(pid, BoosterType.XpBooster));

    private BoosterBuyResponse Answer(BoostersState state, int type)
    {
        states.Save(state);
        var booster = JSONNode.Object();
        booster[$"{type}"] = stock.DataOf(state, type);
        return new() { booster = booster };
    }

    private BoosterBuyResponse Buy(ApiCall call)
    {
        var (state, asked) = (stock.Read(call.Pid), call.Read<BuyBooster>());
        var type = asked.btype;
        var kind = stock.Kinds.GetValueOrDefault(type) ?? throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        call.MustHaveSeen(asked.id, stock.OptionOf(type));
        call.MustHaveSeen(asked.effect, BoosterStock.Describe(kind.Effect), "OFFER_IS_OVER");
        Compare(call, state, asked);
        // Only boosters in stock count, not those that run: with 4 in stock a fifth can be bought,
        // with 5 none.
        if (state.Count(type) >= BoosterStock.MostSold) throw new ApiException(ReturnCode.Error, "BOOSTER_ENOUGH");
        purses.Spend(call.Pid, $"booster {type}", cash: kind.Cash);
        state.Add(type, kind.Effect, 1);
        return Answer(state, type);
    }

    /// <summary>
    /// Must run before the state changes. A repeated request still names the count from before the
    /// first one, which no longer matches.
    /// </summary>
    private static void Compare(ApiCall call, BoostersState state, BoosterWish asked)
    {
        call.MustHaveSeen(asked.had, state.Count(asked.btype), "SOMETHING_WENT_WRONG");
        call.MustHaveSeen(asked.until, state.Until(asked.btype), "SOMETHING_WENT_WRONG");
    }

    /// <summary>Switches a booster on. While one runs, another adds its time.</summary>
    private BoosterBuyResponse Activate(ApiCall call)
    {
        var (state, asked) = (stock.Read(call.Pid), call.Read<ActivateBooster>());
        Compare(call, state, asked);
        if (state.Count(asked.btype) == 0) throw new ApiException(ReturnCode.Error, "BOOSTER_NONE");
        var next = state.stock[asked.btype][0];
        state.stock[asked.btype].RemoveAt(0);
        // Time is added to the last run's end, or to now if that has passed. With 30 minutes at
        // 1000, an end of 1600 gives 3400, and one of 900 gives 2800.
        state.Start(asked.btype, next, Math.Max(BoosterStock.Now, state.Until(asked.btype)) + next.minutes * 60);
        return Answer(state, asked.btype);
    }

    public override void OnGameStarts(string pid, Perks perks)
    {
        var state = stock.Read(pid);
        perks.Boosters = [.. state.runs.Keys.Where(type => state.Running(type) != null).Order()];
        perks.BoosterXpFactor = XpFactorFor(pid);
        perks.LeagueFactor = Math.Max(1, Factor(pid, BoosterType.LeagueBooster));
        if (stock.Effect(pid, BoosterType.RecoverCoinBooster) is { } back) (perks.StakeBack, perks.MostBack) = (back.factor, back.most);
        // Free power-ups are zeros put before the usual prices: a factor of 2 turns 5, 10 into 0,
        // 0, 5, 10.
        perks.PowerUpPrices = [.. new int[Factor(pid, BoosterType.PowerUpBooster)], .. perks.PowerUpPrices];
    }

    public override void OnGameFinished(GameResult result)
    {
        // A bet of 1000 at 20 percent gives 200, or 150 if that is the most. Fractions of a coin
        // are dropped.
        var coins = Math.Min(result.Bet * result.StakeBack / 100, result.MostBack);
        // Among friends coins only move.
        if (result.Prize > 0 || result.Type == GameType.TYPE_PRIVATE || coins == 0) return;
        purses.Add(result.Pid, "booster 1", coins: coins);
        result.Line.RecoverCoin = coins;
        var state = stock.Read(result.Pid);
        state.coinsBack += coins;
        states.Save(state);
    }
}
