/*
 * Keeps each player's turns and undelivered prizes for the normal and the gold wheel. Spin uses up
 * a turn, draws a field and stores its prize in won; Collect removes that prize and returns it.
 * Turns come from a timer, from counted games and from AddTurns. Tell describes all of it for the
 * client and changes nothing.
 */
using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.LuckySpinner;

public sealed class LuckySpinnerState : PlayerState
{
    /// <summary>From then on there is a free turn; in milliseconds since 1970.</summary>
    public long freeFrom;
    /// <summary>Online games since the last free turn.</summary>
    public int games;
    /// <summary>By the name of the wheel.</summary>
    public Dictionary<SpinnerType, int> turns = [];
    /// <summary>What was drawn, until it's collected.</summary>
    public Dictionary<SpinnerType, JSONNode> won = [];
}

/// <summary>Draws before the wheel turns. The prize waits until its player collects it.</summary>
[Service]
public sealed class LuckySpinners(PlayerStates states, PlayerStore players, Orders orders, ContentFiles content, Database database)
{
    private const long Day = 86_400_000;

    private readonly Content<LuckySpinnerRules> rules_ = content.Open<LuckySpinnerRules>("luckySpinner");

    public LuckySpinnerRules Rules => rules_.Always;

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    /// <summary>
    /// A field changes its reward every 7 days, counted from 1970, and needs at least one. On day
    /// 20,000 it's week 2857, which with 3 rewards gives 2857 % 3 = 1, the second.
    /// </summary>
    private static Reward PrizeOf(WheelField field) => field.Rewards[Now / Day / 7 % field.Rewards.Length];

    /// <summary>
    /// An unknown player has level 0.
    /// </summary>
    private int LevelOf(string pid) => players.Find(pid) is { } player ? PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp) : 0;

    /// <returns>The field on which the wheel stops.</returns>
    public int Spin(string pid, SpinnerType type)
    {
        var (state, level) = (states.Read<LuckySpinnerState>(pid), LevelOf(pid));
        // One prize per wheel can wait at a time; another spin would overwrite it.
        if (state.won.ContainsKey(type) || level < Rules.UnlockLevel) throw new ApiException(ReturnCode.Error, "SPINNER_NOT_NOW");
        // The free turn goes before saved ones and exists only on the normal wheel. Using it
        // restarts both the timer and the count of games.
        if (type == SpinnerType.normalSpinner && state.freeFrom <= Now) (state.freeFrom, state.games) = (Now + (long)TimeSpan.FromHours(Rules.Hours).TotalMilliseconds, 0);
        else if (state.turns.GetValueOrDefault(type) > 0) state.turns[type]--;
        else throw new ApiException(ReturnCode.Error, "SPINNER_NOT_NOW");
        var wheel = Rules.Find(type, level);
        var field = wheel.Draw(Random.Shared.NextDouble());
        // Stored as the reward itself and not as a field number, so a change of week before
        // collecting doesn't alter the prize.
        state.won[type] = PrizeOf(wheel.Fields[field]).ToNode();
        states.Save(state);
        return field;
    }

    /// <summary>Takes it out: the caller gives it.</summary>
    public Reward Collect(string pid, SpinnerType type)
    {
        var state = states.Read<LuckySpinnerState>(pid);
        if (!state.won.Remove(type, out var won)) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        states.Save(state);
        return Reward.Parse(won.ToString());
    }

    public void AddTurns(string pid, SpinnerType type, int turns) => database.Change(() =>
    {
        var state = states.Read<LuckySpinnerState>(pid);
        state.turns[type] = state.turns.GetValueOrDefault(type) + turns;
        states.Save(state);
    });

    /// <summary>The last one that is needed brings a turn.</summary>
    public void CountGame(string pid)
    {
        var state = states.Read<LuckySpinnerState>(pid);
        // Games count only while the player waits for a free turn, and only up to the limit. With
        // Games at 3 the third brings a turn, and a fourth does nothing until the next free turn
        // sets the count to 0.
        if (state.freeFrom <= Now || state.games >= Rules.Games) return;
        if (++state.games == Rules.Games) state.turns[SpinnerType.normalSpinner] = state.turns.GetValueOrDefault(SpinnerType.normalSpinner) + 1;
        states.Save(state);
    }

    public LuckySpinnerUserData Tell(string pid)
    {
        var (state, level) = (states.Read<LuckySpinnerState>(pid), LevelOf(pid));
        // Purchases of the last 24 hours, oldest first. With 2 allowed and purchases 20 and 5
        // hours ago, none is left and the timer shows the 4 hours until the older one drops out.
        var bought = orders.Of(pid)[Rules.Gold.Id].Where(at => at > Now - Day).Order().ToArray();
        Duzu.LuckySpinner Describe(SpinnerType type) => new()
        {
            fields = [.. Rules.Find(type, level).Fields.Select(field => new WheelReward { reward = PrizeOf(field).ToNode(), chance = field.Chance })],
            turns = state.turns.GetValueOrDefault(type), won = state.won.GetValueOrDefault(type, JSONNode.None),
        };
        return new()
        {
            levelToUnlock = Rules.UnlockLevel, normalSpinner = Describe(SpinnerType.normalSpinner), goldSpinner = Describe(SpinnerType.goldSpinner),
            spinnerTimer = Math.Max(0, state.freeFrom - Now), taskCount = Rules.Games, taskProgress = state.games,
            pkgId = Rules.Gold.Id, price = Rules.Gold.Price, goldSpinnerPurchaseLeft = Math.Max(0, Rules.Gold.PerDay - bought.Length), spinnerTimerLeftForGold = bought.Length > 0 ? bought[0] + Day - Now : 0,
        };
    }
}
