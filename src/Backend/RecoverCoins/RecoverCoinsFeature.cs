using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.RecoverCoins;

public sealed class LostStake : PlayerState
{
    /// <summary>The table at which it was lost last, and what can still be had back of it.</summary>
    public string game = "";
    public long coins;
}

/// <summary>Whoever loses a stake can buy it back, all or a part of it, until the next one is lost: Content/recoverCoins.json.</summary>
public sealed class RecoverCoinsFeature(PlayerStates states, Purses purses, ContentFiles content) : Feature
{
    /// <param name="Fewest">Less isn't worth a question.</param>
    private sealed record Offer(long Fewest, RecoverCoinConfigData Prices) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Fewest < 1 || Prices.GetCashAmountForCoin(Fewest) < 1 || Prices.GetIntervalFromConfig(Fewest) < 1) throw new JsonException("The fewest coins that can be had back have a price and steps");
        }
    }

    private readonly Content<Offer> offer_ = content.Open<Offer>("recoverCoins");

    public override void Map(Routes routes) => routes.Change("/user/recoverCoin", Recover);

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var prices = Records.ToNode(offer_.Always.Prices);
        var version = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(prices.ToString())))[..16];
        answer["recoverCoinConfigVersion"] = version;
        if (call["recoverCoinConfigVersion"] == version) return;
        answer["recoverCoinConfig"] = prices;
        prices["version"] = version;
    }

    public override void OnStakeLost(string pid, string game, long coins, JSONNode told)
    {
        if (coins < offer_.Always.Fewest) return;
        var stake = states.Read<LostStake>(pid);
        (stake.game, stake.coins) = (game, coins);
        states.Save(stake);
        var bounds = told[PacketConstants.FID.RECOVER_COIN_META] = JSONNode.Object();
        (bounds["minAmount"], bounds["maxAmount"]) = (offer_.Always.Fewest, coins);
    }

    private RecoverCoinClaimResponse Recover(ApiCall call)
    {
        var (stake, wish, offer) = (states.Read<LostStake>(call.Pid), call.Read<RecoverCoin>(), offer_.Always);
        // Clients show a reason that is the name of a text.
        if (stake.game != wish.gameId || wish.coinAmount < offer.Fewest || wish.coinAmount > stake.coins || wish.cashAmount < 1 || wish.cashAmount != offer.Prices.GetCashAmountForCoin(wish.coinAmount))
            throw new ApiException(ReturnCode.Error, "OFFER_IS_OVER");
        purses.Spend(call.Pid, "lost coins", cash: wish.cashAmount);
        purses.Add(call.Pid, "lost coins", coins: wish.coinAmount);
        stake.coins = 0;
        states.Save(stake);
        return new() { coinAmount = (int)wish.coinAmount, cashAmount = (int)wish.cashAmount };
    }
}
