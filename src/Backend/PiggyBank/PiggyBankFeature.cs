/*
 * Keeps a store of coins for each player that grows with games won and is paid out for cash.
 * Finished games feed it through OnGameFinished, Break empties it into the player's purse, and the
 * login and receipt hooks tell clients what it holds. All of them get the state through Read,
 * which fills in a starting amount, and the limits and price come from the level's entry in the
 * "piggyBank" content.
 */
using System.Text.Json;
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.PiggyBank;

public sealed class PiggyState : PlayerState
{
    /// <summary>
    /// Zero stands for a pig that hasn't begun; Read turns it into the level's defaultVal, which is
    /// above zero.
    /// </summary>
    public long coins;
    /// <summary>The last day on which one was broken, in days since 1970, and how many.</summary>
    public long day;
    public int breaks;
    /// <summary>The player doesn't want it fed.</summary>
    public bool isOff;
}

/// <summary>A pig that eats a share of every prize. What is in it belongs to whoever pays for the hammer.</summary>
public sealed class PiggyBankFeature(PlayerStates states, PlayerStore players, Purses purses, ContentFiles content) : Feature
{
    private sealed record Pigs(double Share, long HighBet, double HighShare, int BreaksPerDay, PiggyWalletConfig[] Levels) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Share <= 0 || Levels.Length == 0 || Levels.Any(pig => pig.defaultVal <= 0 || pig.maxVal <= pig.defaultVal || pig.cash <= 0)) throw new JsonException("A pig has a price, and room for more than it begins with");
        }

        /// <summary>
        /// The first range that holds the level wins, and a level outside them all gets the last
        /// entry, so the order of Levels matters.
        /// </summary>
        public PiggyWalletConfig Of(Player player)
        {
            var level = PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp);
            return Levels.FirstOrDefault(pig => pig.minLevel <= level && level <= pig.maxLevel) ?? Levels[^1];
        }
    }

    private readonly Content<Pigs> pigs_ = content.Open<Pigs>("piggyBank");

    private static long Today => ServerTime.Now.ToUnixTimeSeconds() / 86_400;

    public override void Map(Routes routes)
    {
        routes.Change("/piggy/break", Break);
        routes.Change("/user/onPiggySettingsChanged", Switch);
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var pig = Read(call.Player);
        (user["piggy_wallet"], user["piggy_turned_on"]) = (pig.coins, !pig.isOff);
        user["piggy_wallet_config"] = Records.ToNode(pigs_.Always.Levels);
        user["minBetMandateRakeConfig"] = Records.ToNode(Enum.GetValues<RuleType>().ToDictionary(rule => (int)rule, _ => pigs_.Always.HighBet));
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        // Clients get the high share as a multiple of the normal one: shares of 0.05 and 0.1 give
        // 2. Share must be above zero for this division.
        var times = JSONNode.Object();
        (times["normalTkContri"], times["mandateRakeTkContri"]) = (1, pigs_.Always.HighShare / pigs_.Always.Share);
        answer["tkContriPiggyMul"] = times;
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt["piggy_wallet"] = Read(call.Player).coins;

    public override void OnGameFinished(GameResult result)
    {
        if (!result.Won || players.Find(result.Pid) is not { } player) return;
        var state = Read(player);
        if (state.isOff) return;
        // A change of level or content can leave more coins than maxVal; without the floor of
        // zero, a win would then take coins away.
        var (pigs, room) = (pigs_.Always, Math.Max(0, pigs_.Always.Of(player).maxVal - state.coins));
        // A bet equal to HighBet already counts as high. A prize of 1,000 at a share of 0.1 feeds
        // 100, or 30 if only 30 still fit.
        var eaten = Math.Min(room, (long)(result.Prize * (result.Bet < pigs.HighBet ? pigs.Share : pigs.HighShare)));
        state.coins += eaten;
        states.Save(state);
        result.Win.PiggyUserContribution = eaten;
    }

    private PiggyState Read(Player player)
    {
        var state = states.Read<PiggyState>(player.Pid);
        if (state.coins == 0) state.coins = pigs_.Always.Of(player).defaultVal;
        return state;
    }

    private PiggySettingChangeResponse Switch(ApiCall call)
    {
        var state = Read(call.Player);
        state.isOff = !call.Read<PiggySetting>().piggyEnabled;
        states.Save(state);
        return new() { piggy_turned_on = !state.isOff };
    }

    private BrokenPiggy Break(ApiCall call)
    {
        // Refused if the player was shown more coins or a lower price than now holds; a fuller or
        // cheaper pig passes, at the current price.
        var (state, pig, seen) = (Read(call.Player), pigs_.Always.Of(call.Player), call.Read<BreakPiggy>());
        // Clients show a reason that is the name of a text.
        if (state.coins < seen.coins || pig.cash > seen.cash) throw new ApiException(ReturnCode.Error, "PIGGY_IS_ANOTHER");
        if (state.day != Today) (state.day, state.breaks) = (Today, 0);
        // Counts this break first: with BreaksPerDay at 2, the third throws before any cash is
        // spent.
        if (++state.breaks > pigs_.Always.BreaksPerDay) throw new ApiException(ReturnCode.Error, "PIGGY_ENOUGH_TODAY");

        var coins = state.coins;
        purses.Spend(call.Pid, "piggy bank", cash: pig.cash);
        purses.Add(call.Pid, "piggy bank", coins: coins);
        state.coins = pig.defaultVal;
        states.Save(state);
        return new() { coins = coins, wallet = state.coins };
    }
}
