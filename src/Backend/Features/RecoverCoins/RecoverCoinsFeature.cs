using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.RecoverCoins;

public sealed class LostStake : PlayerState
{
    /// <summary>The id of the table at which a stake was lost last.</summary>
    [Key("game")] public string tableId = "";
    /// <summary>How many coins of that stake can still be had back.</summary>
    public long coins;
    /// <summary>The id of the game in which the stake was lost.</summary>
    [Key("room")] public string gameId = "";
    /// <summary>The coins that a clip pays for the last game: the prize once more, or the lost stake.</summary>
    public long clip;
}

/// <summary>Gives what a clip pays after a game, once: { "lastGame": true }.</summary>
[RewardKey("lastGame")]
public sealed class LastGameReward(PlayerStates states, Bets bets) : RewardKind<bool>
{
    protected override void Give(Grant grant, bool value)
    {
        var stake = states.Read<LostStake>(grant.Pid);
        if (stake.clip == 0) throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        var coins = stake.clip;
        // What has come back can't be bought back, too.
        (stake.coins, stake.clip) = (0, 0);
        states.Save(stake);
        bets.Forgo(stake.gameId, grant.Pid, coins);
        grant.Give(Reward.Of(coins: coins));
    }
}

/// <summary>
/// Lets whoever loses a stake buy it back, all or a part of it, until the next one is lost. After small games a clip brings it back, or doubles a prize:
/// Content/recoverCoins.json.
/// </summary>
public sealed class RecoverCoinsFeature(PlayerStates states, PlayerStore players, Purses purses, Bets bets, ContentFiles content)
    : Feature
{
    /// <summary>The highest bet and prize that a clip pays.</summary>
    private sealed record ClipLimits(long Bet, long Prize);

    /// <param name="Fewest">The fewest coins that are offered: less isn't worth a question.</param>
    private sealed record Offer(long Fewest, ClipLimits Clips, RecoverCoinConfigData Prices) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Fewest < 1 || Prices.GetCashAmountForCoin(Fewest) < 1 || Prices.GetIntervalFromConfig(Fewest) < 1)
                throw new JsonException("The fewest coins that can be had back have a price and steps");
        }
    }

    private readonly Content<Offer> offer_ = content.Open<Offer>("recoverCoins");

    public override void Map(Routes routes) => routes.Change("/user/recoverCoin", Recover);

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var prices = Records.ToNode(offer_.Always.Prices);
        var version = DocumentVersion.Of(prices);
        answer["recoverCoinConfigVersion"] = version;
        if (call["recoverCoinConfigVersion"] == version) return;
        prices["version"] = version;
        answer["recoverCoinConfig"] = prices.ToString();
    }

    public override void OnStakeLost(string pid, string table, string game, long coins, GameExitData told)
    {
        // An account can be deleted while its game goes on.
        if (players.Find(pid) == null) return;
        var (stake, offer) = (states.Read<LostStake>(pid), offer_.Always);
        // It may have come back by now.
        if (stake.gameId == game) return;
        (stake.tableId, stake.gameId, stake.coins, stake.clip) = (table, game, coins, coins <= offer.Clips.Bet ? coins : 0);
        states.Save(stake);
        if (coins < offer.Fewest) return;
        told.recoverCoinMeta = new() { minAmount = offer.Fewest, maxAmount = coins };
    }

    /// <summary>True, as any game that ends, also one that the player has left, ends the offer of the game before.</summary>
    public override bool HearsOfAllGames => true;

    public override void OnGameFinished(GameResult result)
    {
        // The stake that was lost by leaving can be had back already; any other is told after this.
        if (result is { Prize: 0, HasLeft: true }) return;
        var (stake, limits) = (states.Read<LostStake>(result.Pid), offer_.Always.Clips);
        var isOffered = result is { HasLeft: false, Type: not GameType.TYPE_PRIVATE } && result.Bet <= limits.Bet && result.Prize <= limits.Prize;
        stake.clip = isOffered ? result.Prize : 0;
        states.Save(stake);
    }

    /// <summary>Forgets a stake that has just been given back.</summary>
    public override void OnGameBroken(string pid, string room, long bet)
    {
        var stake = states.Read<LostStake>(pid);
        if (stake.gameId != room) return;
        (stake.coins, stake.clip) = (0, 0);
        states.Save(stake);
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["gameClip"] = states.Read<LostStake>(call.Pid).clip;

    private RecoverCoinClaimResponse Recover(ApiCall call)
    {
        var (stake, wish, offer) = (states.Read<LostStake>(call.Pid), call.Read<RecoverCoin>(), offer_.Always);
        // Clients show a reason that is the name of a text.
        if (stake.tableId != wish.gameId || wish.coinAmount < offer.Fewest || wish.coinAmount > stake.coins || wish.cashAmount < 1)
            throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        call.MustHaveSeen(wish.cashAmount, offer.Prices.GetCashAmountForCoin(wish.coinAmount));
        purses.Spend(call.Pid, "lost coins", cash: wish.cashAmount);
        purses.Add(call.Pid, "lost coins", coins: wish.coinAmount);
        bets.Forgo(stake.gameId, call.Pid, wish.coinAmount);
        (stake.coins, stake.clip) = (0, 0);
        states.Save(stake);
        return new() { coinAmount = (int)wish.coinAmount, cashAmount = (int)wish.cashAmount };
    }
}
