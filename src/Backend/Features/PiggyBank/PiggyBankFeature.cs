using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.PiggyBank;

public sealed class PiggyState : PlayerState
{
    public long coins;
    /// <summary>The last day on which a pig was broken, since 1970; <see cref="breaks"/> counts them.</summary>
    public long day;
    public int breaks;
    /// <summary>Whether the player doesn't want the pig to be fed.</summary>
    public bool isOff;
    /// <summary>Since when the pig is full, and since when there is this pig, in milliseconds since 1970.</summary>
    public long fullAt, bornAt;
    /// <summary>The hours that the pig stays; 0 for ever, and -1 for one of earlier versions.</summary>
    public int hours = -1;
    /// <summary>The last pigs that have ended, the oldest first: they may have been paid for by then.</summary>
    public List<Ended> ended = [];

    public sealed class Ended
    {
        /// <summary>The coins that were in the pig, and when it ended, in milliseconds since 1970.</summary>
        public long coins, until;
    }
}

/// <summary>Feeds a pig a share of every prize. Whoever buys the hammer has what is in it: Content/piggyBank.json.</summary>
public sealed class PiggyBankFeature(PlayerStates states, PlayerStore players, ContentFiles content, Database database) : Feature
{
    private sealed record Pigs(double Share, long HighBet, double HighShare, int BreaksPerDay, PiggyWalletConfig[] Levels, int Hours = 0,
        string[]? MoneyBoxes = null) : IJsonOnDeserialized
    {
        public void OnDeserialized()
        {
            if (Share <= 0 || Levels.Length == 0
                || Levels.Any(pig => pig.defaultVal <= 0 || pig.maxVal <= pig.defaultVal || pig.pkgId.Length == 0 || pig.price.Count < 2))
                throw new JsonException("A pig has a price, and room for more than it begins with");
        }

        public string Version { get; } = DocumentVersion.Of(Levels);

        public PiggyWalletConfig Of(Player player)
        {
            var level = player.Level;
            return Levels.FirstOrDefault(pig => pig.minLevel <= level && level <= pig.maxLevel) ?? Levels[^1];
        }
    }

    private const int MostEnded = 4;

    private readonly ToldContent<Pigs> pigs_ = new(content, database, "piggyBank");

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();
    private static int BreaksOf(PiggyState pig) => pig.day == ServerTime.Today ? pig.breaks : 0;
    private PiggyWalletConfig? FindPig(Order order) => pigs_.Find(order, pigs => Array.Find(pigs.Levels, pig => pig.pkgId == order.Pack));

    public override void Map(Routes routes) => routes.Choose("/user/onPiggySettingsChanged", Switch);

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var pigs = pigs_.Tell(call.Pid);
        var (pig, version) = (Read(call.Player), pigs.Version);
        user.AddPart(new PiggyLogin
        {
            piggy_wallet = pig.coins, piggy_turned_on = !pig.isOff, piggy_break_count = BreaksOf(pig), max_piggy_break_count = pigs.BreaksPerDay,
            piggy_reset_timer = TimeLeft(pig), piggy_time_full = pig.fullAt, piggy_timer_level = call.Player.Level,
            isZuzaredEligible = pigs.MoneyBoxes?.Contains(call.Player.Country) == true,
            piggy_wallet_config_version = version, piggy_wallet_config = call["piggyConfigVersion"] == version ? null : [.. pigs.Levels],
        });
        user["minBetMandateRakeConfig"] = Records.ToNode(Enum.GetValues<RuleType>().ToDictionary(rule => (int)rule, _ => pigs.HighBet));
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer)
    {
        var times = JSONNode.Object();
        (times["normalTkContri"], times["mandateRakeTkContri"]) = (1, pigs_.Always.HighShare / pigs_.Always.Share);
        answer["tkContriPiggyMul"] = times;
    }

    public override void OnReceipt(ApiCall call, JSONNode receipt)
    {
        var pig = Read(call.Player);
        receipt["piggy_wallet"] = pig.coins;
        receipt.AddPart(new PiggyReceipt
        {
            piggy_reset_timer = TimeLeft(pig), piggy_time_full = pig.fullAt, piggy_timer_level = call.Player.Level, piggy_break_count = BreaksOf(pig),
        });
    }

    /// <summary>Tells what has become of the pig after a purchase. The grant tells how much was in it.</summary>
    public override void OnPurchase(ApiCall call, string pack, JSONNode result)
    {
        if (FindPig(new(call.Pid, pack, [], ServerTime.Now)) == null) return;
        var pig = Read(call.Player);
        result.AddPart(new PiggyPurchase
        {
            piggyWallet = pig.coins, piggyBreakCount = BreaksOf(pig), piggy_reset_timer = TimeLeft(pig), piggy_time_full = pig.fullAt,
            piggy_timer_level = call.Player.Level,
        });
    }

    public override void OnGameFinished(GameResult result)
    {
        if (!result.Won || players.Find(result.Pid) is not { } player) return;
        var state = Read(player);
        if (state.isOff) return;
        var pigs = pigs_.For(player.Pid);
        var room = Math.Max(0, pigs.Of(player).maxVal - state.coins);
        var eaten = Math.Min(room, (long)(result.Prize * (result.Bet < pigs.HighBet ? pigs.Share : pigs.HighShare)));
        state.coins += eaten;
        if (state.coins == pigs.Of(player).maxVal && state.fullAt == 0) state.fullAt = Now;
        states.Save(state);
        // What high bets bring on top comes from the game.
        var own = Math.Min(eaten, (long)(result.Prize * pigs.Share));
        (result.Win.PiggyUserContribution, result.Win.PiggyGameContribution, result.Win.PiggyMandatedGameContribution) =
            (own, eaten - own, result.Bet < pigs.HighBet ? 0 : eaten);
    }

    private PiggyState Read(Player player)
    {
        var state = states.Read<PiggyState>(player.Pid);
        var (hours, saved) = (pigs_.Always.Hours, (state.bornAt, state.hours));
        // Nobody loses what is in it because pigs live shorter now.
        if (state.hours != hours) (state.bornAt, state.hours) = (state.hours < 0 && state.bornAt > 0 ? state.bornAt : Now, hours);
        if (hours > 0 && TimeLeft(state) <= 0)
        {
            state.ended = [.. state.ended.Append(new() { coins = state.coins, until = Now + TimeLeft(state) }).TakeLast(MostEnded)];
            Renew(state, 0);
        }
        // Else its time would begin with each question.
        if ((state.bornAt, state.hours) != saved && database.CanWrite) states.Save(state);
        // Its price goes up with the player's level, and what is in it as well.
        state.coins = Math.Max(state.coins, pigs_.For(player.Pid).Of(player).defaultVal);
        return state;
    }

    private void Renew(PiggyState state, long coins) =>
        (state.coins, state.fullAt, state.bornAt, state.hours) = (coins, 0, Now, pigs_.Always.Hours);

    private static long TimeLeft(PiggyState state) => state.hours > 0 ? state.bornAt + ServerTime.Hour * state.hours - Now : 0;

    private PiggySettingChangeResponse Switch(ApiCall call)
    {
        var state = Read(call.Player);
        state.isOff = !call.Read<PiggySetting>().piggyEnabled;
        states.Save(state);
        return new()
        {
            piggy_turned_on = !state.isOff, piggy_wallet = state.coins, piggy_reset_timer = TimeLeft(state), piggy_time_full = state.fullAt,
            piggy_timer_level = call.Player.Level,
        };
    }

    /// <summary>Gives the coins to whoever has paid for the hammer, whatever has become of the pig since.</summary>
    public override IReadOnlyList<Reward>? Sell(Order order)
    {
        if (FindPig(order) is not { } pig || players.Find(order.Pid) is not { } player) return null;
        var state = Read(player);
        (state.day, state.breaks) = (ServerTime.Today, state.day == ServerTime.Today ? state.breaks + 1 : 1);
        long coins;
        if (state.ended.Find(one => order.PaidAt.ToUnixTimeMilliseconds() < one.until) is { } paid)
        {
            coins = Math.Clamp(paid.coins, pig.defaultVal, pig.maxVal);
            state.ended.Remove(paid);
        }
        else
        {
            // The hammer for a small pig costs less, and breaks no large one.
            coins = Math.Min(state.coins, pig.maxVal);
            Renew(state, state.coins - coins);
        }
        states.Save(state);
        return [Reward.Of(coins: coins)];
    }
}
