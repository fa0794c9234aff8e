namespace Duzu.Backend.Boosters;

/// <summary>Effects that players keep in stock and switch on for a while. They hold for every online game that begins while they run.</summary>
public sealed class BoostersFeature(PlayerStates states, Purses purses, BoosterStock stock) : Feature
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
        // Power play has a part in them.
        var (state, boosters) = (states.Read<BoostersState>(pid), answer.Has("boosters") ? answer["boosters"] : JSONNode.Object());
        foreach (var type in stock.Kinds.Keys) boosters[$"{type}"] = stock.DataOf(state, type);
        (answer["boosters"], answer["coinsBack"]) = (boosters, state.coinsBack);
    }

    public override int XpFactorFor(string pid) => Math.Max(1, stock.Effect(pid, BoosterType.XpBooster));

    private BoosterBuyResponse Answer(BoostersState state, int type)
    {
        states.Save(state);
        var booster = JSONNode.Object();
        booster[$"{type}"] = stock.DataOf(state, type);
        return new() { booster = booster };
    }

    private int Known(int type) => stock.Kinds.ContainsKey(type) ? type : throw new ApiException(ReturnCode.BadParams, "There is no such booster");

    private BoosterBuyResponse Buy(ApiCall call)
    {
        var (state, asked) = (states.Read<BoostersState>(call.Pid), call.Read<BuyBooster>());
        var type = Known(asked.btype);
        call.MustHaveSeen(asked.id, stock.OptionOf(type));
        Compare(call, state, asked);
        if (state.bought.GetValueOrDefault(type) >= BoosterStock.MostSold) throw new ApiException(ReturnCode.Error, "BOOSTER_ENOUGH");
        purses.Spend(call.Pid, $"booster {type}", cash: stock.Kinds[type].Cash);
        state.bought[type] = state.bought.GetValueOrDefault(type) + 1;
        return Answer(state, type);
    }

    private static void Compare(ApiCall call, BoostersState state, BoosterWish asked)
    {
        call.MustHaveSeen(asked.had, state.bought.GetValueOrDefault(asked.btype), "SOMETHING_WENT_WRONG");
        call.MustHaveSeen(asked.until, state.until.GetValueOrDefault(asked.btype), "SOMETHING_WENT_WRONG");
    }

    /// <summary>While one runs, another adds its time.</summary>
    private BoosterBuyResponse Activate(ApiCall call)
    {
        var (state, asked) = (states.Read<BoostersState>(call.Pid), call.Read<ActivateBooster>());
        var type = Known(asked.btype);
        Compare(call, state, asked);
        if (state.bought.GetValueOrDefault(type) == 0) throw new ApiException(ReturnCode.Error, "BOOSTER_NONE");
        state.bought[type]--;
        state.until[type] = Math.Max(BoosterStock.Now, state.until.GetValueOrDefault(type)) + stock.Kinds[type].Minutes * 60;
        return Answer(state, type);
    }

    public override void OnGameStarts(string pid, Perks perks)
    {
        perks.Boosters = [.. stock.Kinds.Keys.Where(type => stock.Effect(pid, (BoosterType)type) > 0)];
        perks.BoosterXpFactor = XpFactorFor(pid);
        perks.LeagueFactor = Math.Max(1, stock.Effect(pid, BoosterType.LeagueBooster));
        perks.StakeBack = stock.Effect(pid, BoosterType.RecoverCoinBooster);
        perks.PowerUpPrices = [.. new int[stock.Effect(pid, BoosterType.PowerUpBooster)], .. perks.PowerUpPrices];
    }

    public override void OnGameFinished(GameResult result)
    {
        // It may have been taken out of the content since the game began.
        var coins = Math.Min(result.Bet * result.StakeBack / 100, stock.Kinds.GetValueOrDefault((int)BoosterType.RecoverCoinBooster)?.Most ?? 0);
        // Among friends coins only move.
        if (result.Prize > 0 || result.Type == GameType.TYPE_PRIVATE || coins == 0) return;
        purses.Add(result.Pid, "booster 1", coins: coins);
        result.Line.RecoverCoin = coins;
        var state = states.Read<BoostersState>(result.Pid);
        state.coinsBack += coins;
        states.Save(state);
    }
}
