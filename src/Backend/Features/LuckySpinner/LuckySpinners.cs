using System.Collections.Concurrent;

namespace Duzu.Backend.LuckySpinner;

public sealed class LuckySpinnerState : PlayerState
{
    /// <summary>The moment from which there is a free turn, in milliseconds since 1970.</summary>
    public long freeFrom;
    /// <summary>Online games since the last free turn.</summary>
    public int games;
    /// <summary>All turns so far.</summary>
    public int turned;
    /// <summary>The turns that the player has, by the name of the wheel.</summary>
    public Dictionary<SpinnerType, int> turns = [];
    /// <summary>What was drawn on each wheel, until it's collected.</summary>
    public Dictionary<SpinnerType, JSONNode> won = [];
    /// <summary>The percentage of the free wheel's coins that the player gets, by their level when they last saw the wheel.</summary>
    public int worth = 100;
    /// <summary>The week whose prizes the player saw last.</summary>
    public long week;
}

/// <summary>The wheels. They draw before they turn, and the prize waits until its player collects it.</summary>
[Service]
public sealed class LuckySpinners(PlayerStates states, PlayerStore players, Orders orders, ContentFiles content, Database database)
{
    private const string GamesTask = "PLAY_ONLINE_GAMES";
    private const int Rupees = 80;

    private readonly ToldContent<LuckySpinnerRules> rules_ = new(content, database, "luckySpinner");
    private LuckySpinnerRules Rules => rules_.Always;

    private static long Now => ServerTime.Now.ToUnixTimeMilliseconds();

    /// <summary>The prize of a field. Turns of the golden wheel have their price, so its prizes are the same for all.</summary>
    private static Reward PrizeOf(WheelField field, SpinnerType type, int worth, long week) =>
        field.Rewards[week % field.Rewards.Length] is var prize && type == SpinnerType.normalSpinner ? prize.Worth(worth) : prize;

    private int LevelOf(string pid) => players.Find(pid) is { } player ? player.Level : 0;

    private LuckySpinnerState Read(string pid)
    {
        var state = states.Read<LuckySpinnerState>(pid);
        state.freeFrom = Clock.Until(state.freeFrom, Pause, Now);
        return state;
    }

    private long Pause => (long)TimeSpan.FromHours(Rules.Hours).TotalMilliseconds;

    /// <returns>The field on which the wheel stops.</returns>
    public int Spin(string pid, SpinnerType type)
    {
        var (state, level) = (Read(pid), LevelOf(pid));
        if (state.won.ContainsKey(type) || level < Rules.UnlockLevel) throw new ApiException(ReturnCode.Error, "SPINNER_NOT_NOW");
        if (type == SpinnerType.normalSpinner && state.freeFrom <= Now)
            (state.freeFrom, state.games) = (Now + Pause, 0);
        else if (state.turns.GetValueOrDefault(type) > 0) state.turns[type]--;
        else throw new ApiException(ReturnCode.Error, "SPINNER_NOT_NOW");
        state.turned++;
        var wheel = rules_.For(pid).Find(type, level);
        var field = wheel.Draw(Random.Shared.NextDouble());
        state.won[type] = PrizeOf(wheel.Fields[field], type, state.worth, state.week).ToNode();
        states.Save(state);
        return field;
    }

    /// <summary>Takes a prize off the wheel: the caller gives it.</summary>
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

    public Reward? FindPack(Order order) =>
        rules_.Find(order, rules => rules.Gold.Id == order.Pack ? Reward.Parse("""{ "goldSpinner": 1 }""") : null);

    /// <summary>Counts an online game; the last one that is needed brings a turn.</summary>
    public void CountGame(string pid)
    {
        var state = Read(pid);
        if (state.freeFrom <= Now || state.games >= Rules.Games) return;
        if (++state.games == Rules.Games) state.turns[SpinnerType.normalSpinner] = state.turns.GetValueOrDefault(SpinnerType.normalSpinner) + 1;
        states.Save(state);
    }

    private static JSONNode Plain(SpinnerType type, Reward reward)
    {
        var plain = Records.ToNode(reward.ToMap());
        plain["spinnerType"] = $"{type}";
        return plain;
    }

    public LuckySpinnerUserData TurnsOf(string pid)
    {
        var state = Read(pid);
        var bought = orders.Of(pid)[Rules.Gold.Id].Where(at => Clock.Until(at + ServerTime.Day, ServerTime.Day, Now) > Now).Order().ToArray();
        (JSONNode, JSONNode) Won(SpinnerType type)
        {
            var resolved = JSONNode.Object();
            if (!state.won.TryGetValue(type, out var won)) return (resolved, JSONNode.None);
            resolved["reward"] = won;
            return (Plain(type, Reward.Parse(won.ToString())), resolved);
        }
        var ((normal, normalResolved), (gold, goldResolved)) = (Won(SpinnerType.normalSpinner), Won(SpinnerType.goldSpinner));
        return new()
        {
            spinnerTimer = Math.Max(0, state.freeFrom - Now),
            tasks = new()
            {
                taskID = GamesTask, taskProgress = state.games,
                istaskCompleted = state.games >= Rules.Games && state.turns.GetValueOrDefault(SpinnerType.normalSpinner) > 0,
            },
            spinnerRewardNormal = normal, spinnerRewardNormalResolved = normalResolved, spinnerRewardGold = gold, spinnerRewardGoldResolved = goldResolved,
            freeSpinner = state.turns.GetValueOrDefault(SpinnerType.normalSpinner) + (state.freeFrom <= Now ? 1 : 0),
            goldSpinner = state.turns.GetValueOrDefault(SpinnerType.goldSpinner),
            goldSpinnerPurchaseLeft = Math.Max(0, Rules.Gold.PerDay - bought.Length),
            spinnerTimerLeftForGold = bought.Length > 0 ? bought[0] + ServerTime.Day - Now : 0, turned = state.turned,
        };
    }

    private sealed record Document(JSONNode Config, string Version);
    private readonly ConcurrentDictionary<int, (LuckySpinnerRules Of, long Week, Document Document)> documents_ = [];

    /// <summary>The week, as some fields have another prize in each.</summary>
    internal static long Week => ServerTime.Today / 7;

    /// <summary>Describes all wheels of this week, as the player finds them until the next login.</summary>
    /// <param name="pid">The player.</param>
    /// <param name="known">The version that the client has.</param>
    public LuckySpinnerLogin.Document WheelsFor(string pid, string known)
    {
        var (state, now, rules) = (states.Read<LuckySpinnerState>(pid), (Reward.WorthFor(players.Find(pid)), Week), rules_.Tell(pid));
        if ((state.worth, state.week) != now && database.CanWrite)
        {
            (state.worth, state.week) = now;
            states.Save(state);
        }
        if (!documents_.TryGetValue(state.worth, out var told) || told.Of != rules || told.Week != state.week)
            documents_[state.worth] = told = (rules, state.week, DocumentOf(rules, state.worth, state.week));
        return new() { version = told.Document.Version, config = told.Document.Version == known ? JSONNode.None : told.Document.Config };
    }

    private static Document DocumentOf(LuckySpinnerRules rules, int worth, long week)
    {
        var config = JSONNode.Object();
        foreach (var type in new[] { SpinnerType.normalSpinner, SpinnerType.goldSpinner })
        {
            var (wheels, isGold) = (type == SpinnerType.goldSpinner ? rules.GoldSpinner : rules.NormalSpinner, type == SpinnerType.goldSpinner);
            config[$"{type}"] = Records.ToNode(new Duzu.LuckySpinner
            {
                name = $"{type}", purchaseType = isGold ? "iap" : "free", taskId = isGold ? "" : GamesTask, taskCount = isGold ? 0 : rules.Games,
                wheelConfigs = [.. wheels.Select((wheel, i) => new WheelConfig
                {
                    minLevel = i == 0 ? rules.UnlockLevel : wheels[i - 1].MaxLevel + 1, maxLevel = wheel.MaxLevel, pkgId = isGold ? rules.Gold.Id : "",
                    amount = isGold ? [Math.Round(Rupees * rules.Gold.Price), rules.Gold.Price] : [],
                    wheelReward = [.. from field in wheel.Fields let prize = PrizeOf(field, type, worth, week)
                        select new WheelReward { reward = Plain(type, prize), resolvedReward = prize.ToNode(), chance = field.Chance }],
                })],
            });
        }
        return new(config.Fix(), DocumentVersion.Of(config));
    }
}
