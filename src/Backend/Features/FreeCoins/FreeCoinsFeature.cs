/*
 * Offers two gifts of coins: one for newcomers in their first days, and one a day for players who
 * can't afford the cheapest table. Each has a check that decides both what login and receipts
 * announce and whether a claim is granted, so offer and claim follow the same rule. Give pays both
 * gifts and notes them in FreeCoinsState, which makes the check fail afterwards.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.FreeCoins;

public sealed class FreeCoinsState : PlayerState
{
    /// <summary>
    /// Nothing here sets it back, so the newcomers' gift comes once per player.
    /// </summary>
    public bool hasNewcomers;
    /// <summary>The last day on which the player was helped, counted from 1970.</summary>
    public long day;
}

/// <summary>Gives coins to newcomers, once, and to whoever can't pay any table: Content/freeCoins.json.</summary>
public sealed class FreeCoinsFeature(PlayerStates states, Grants grants, ContentFiles content) : Feature
{
    /// <summary>
    /// Days is the last age in days at which a newcomer can claim, and age 0 is excluded: with 3, a
    /// player created on day 100 can claim on days 101 to 103.
    /// </summary>
    private sealed record Help(long Newcomer, int Days, long Bust, long Cheapest) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            // Bust must reach Cheapest so that one gift pays for a table even from an empty purse.
            if (Newcomer < 1 || Bust < Cheapest) throw new JsonException("Help is enough for a game");
        }
    }

    private readonly Content<Help> help_ = content.Open<Help>("freeCoins");

    public override void Map(Routes routes)
    {
        // Members are set in the order written, so stillEligible is worked out after Give has
        // saved the claim, and is false by then.
        routes.Change("/user/newPlayerFreeCoin/claimFreeCoins", call => new NewPlayerFreeCoinGrantResponse
        {
            coins = Give(call, IsForNewcomer, state => state.hasNewcomers = true, help_.Always.Newcomer),
            stillEligible = IsForNewcomer(call),
        });
        routes.Change("/user/bustRecovery/claimFreeCoins", call => new BustRecoveryGrantResponse
        {
            coins = Give(call, IsForBust, state => state.day = ServerTime.Today, help_.Always.Bust),
            bustRecoveryDTO = new() { eligibleForFreeCoinGrant = IsForBust(call) },
        });
    }

    /// <summary>
    /// The caller passes the check and the matching note. They must belong together: a note that
    /// doesn't make its check fail would let the gift be claimed again.
    /// </summary>
    private long Give(ApiCall call, Func<ApiCall, bool> isThere, Action<FreeCoinsState> note, long coins)
    {
        if (!isThere(call)) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        var state = states.Read<FreeCoinsState>(call.Pid);
        note(state);
        states.Save(state);
        grants.Give(call, "free coins", Reward.Of(coins: coins));
        return coins;
    }

    /// <summary>Whether the player gets the newcomers' coins: the first day begins with a full purse.</summary>
    private bool IsForNewcomer(ApiCall call) =>
        ServerTime.Today - call.Player.CreatedAt / ServerTime.Day is var age && age >= 1 && age <= help_.Always.Days
            && !states.Read<FreeCoinsState>(call.Pid).hasNewcomers;
    /// <summary>
    /// Owning exactly Cheapest is enough to play, so it doesn't qualify. A player who is poor again
    /// on the same day waits until the day number changes.
    /// </summary>
    private bool IsForBust(ApiCall call) => call.Player.Coins < help_.Always.Cheapest && states.Read<FreeCoinsState>(call.Pid).day != ServerTime.Today;

    public override void OnExtendedLogin(ApiCall call, JSONNode answer) => answer.AddPart(new FreeCoinsLogin
    {
        bustRecoveryDTO = new() { eligibleForFreeCoinGrant = IsForBust(call) },
        newPlayerEarlyRewardGrantConfig = new()
        {
            isFreeCoinGrantAvailable = IsForNewcomer(call),
            config = new()
            {
                version = "1", adsConfigList = [new() { session_frequency = 1, life_time_frequency = 3 }],
                freeCoinsConfigList = [new()
                {
                    // The claim limit of 1 tells the client what hasNewcomers enforces here.
                    session_frequency = 1, life_time_frequency = 3, free_coin_amount = help_.Always.Newcomer, max_free_coin_claim_count = 1,
                }],
            },
        },
    });

    /// <summary>
    /// Receipts repeat both checks because a purse that has changed can open or close the offer
    /// between logins.
    /// </summary>
    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt.AddPart(new FreeCoinsLogin
    {
        bustRecoveryDTO = new() { eligibleForFreeCoinGrant = IsForBust(call) }, earlyPlayerFreeCoinGrant = IsForNewcomer(call),
    });
}
