using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Boosters;

/// <summary>What a booster does. It stays so for whoever has it, whatever becomes of the content.</summary>
public sealed record BoosterEffect
{
    public int minutes, factor, most;
}

public sealed class BoostersState : PlayerState
{
    public sealed class Run
    {
        public BoosterEffect effect = new();
        /// <summary>When the booster ends, in seconds since 1970.</summary>
        public long until;
    }

    /// <summary>The boosters in stock by kind, in the order in which they are used.</summary>
    public Dictionary<int, List<BoosterEffect>> stock = [];
    /// <summary>The boosters that run, by kind, one after the other; the last one stays when it's over.</summary>
    public Dictionary<int, List<Run>> runs = [];
    /// <summary>Boosters as earlier versions kept them, without what they do, by kind: how many are in stock, and until when one runs.</summary>
    public Dictionary<int, int> bought = [];
    public Dictionary<int, long> until = [];
    /// <summary>Coins of lost stakes that have come back, in all.</summary>
    public long coinsBack;

    internal int Count(int type) => stock.GetValueOrDefault(type)?.Count ?? 0;
    internal long Until(int type) => runs.GetValueOrDefault(type)?[^1].until ?? 0;
    /// <summary>The running booster of a kind; null for none.</summary>
    internal BoosterEffect? Running(int type) => runs.GetValueOrDefault(type)?.Find(run => run.until > BoosterStock.Now)?.effect;

    internal void Add(int type, BoosterEffect effect, int count)
    {
        if (!stock.TryGetValue(type, out var all)) all = stock[type] = [];
        all.AddRange(Enumerable.Repeat(effect, count));
    }

    internal void Start(int type, BoosterEffect effect, long ends) =>
        runs[type] = [.. runs.GetValueOrDefault(type, []).Where(run => run.until > BoosterStock.Now), new() { effect = effect, until = ends }];
}

/// <param name="Cash">The price of one booster.</param>
/// <param name="Minutes">The minutes that one booster lasts.</param>
/// <param name="Factor">The factor for experience or for the points of a league, the percentage of a lost stake that comes back, or the free power-ups in a
/// game.</param>
/// <param name="Most">Coins of a stake that come back.</param>
public sealed record BoosterKind(int Cash, int Minutes, int Factor, int Most = 0) : IJsonOnDeserialized
{
    internal BoosterEffect Effect => new() { minutes = Minutes, factor = Factor, most = Most };

    public void OnDeserialized()
    {
        if (Cash <= 0 || Minutes <= 0 || Factor <= 0) throw new JsonException("A booster has a price, a time and an effect");
    }
}

/// <summary>What boosters there are, and what players have of them.</summary>
[Service]
public sealed class BoosterStock(PlayerStates states, ContentFiles content)
{
    public const int MostSold = 5;
    private const int NotForSale = 0, ForCash = 3;

    private readonly Content<Dictionary<int, BoosterKind>> kinds_ = content.Open<Dictionary<int, BoosterKind>>("boosters");

    /// <summary>The boosters that are sold.</summary>
    public IReadOnlyDictionary<int, BoosterKind> Kinds => kinds_.Always;

    /// <summary>Whether players can have boosters of a type: all but that of power play.</summary>
    internal static bool CanHold(BoosterType type) => Enum.IsDefined(type) && type is not (BoosterType.None or BoosterType.FreePowerUpBooster);

    internal static long Now => ServerTime.Now.ToUnixTimeSeconds();

    /// <summary>
    /// The effect of a booster that a player gets now, also of one that was promised and isn't sold any more; null when there is no such booster.
    /// </summary>
    internal BoosterEffect? EffectOf(int type) => (Kinds.GetValueOrDefault(type) ?? kinds_.Shipped?.GetValueOrDefault(type))?.Effect;

    public BoostersState Read(string pid)
    {
        var state = states.Read<BoostersState>(pid);
        Settle(state);
        return state;
    }

    /// <summary>Adds their effect to boosters that earlier versions stored without it.</summary>
    /// <returns>Whether there were such boosters.</returns>
    internal bool Settle(BoostersState state)
    {
        var found = false;
        foreach (var type in state.bought.Keys.Union(state.until.Keys).ToArray())
        {
            if (EffectOf(type) is not { } effect) continue;
            found = true;
            if (state.bought.Remove(type, out var count)) state.Add(type, effect, count);
            if (state.until.Remove(type, out var until) && until > 0) state.Start(type, effect, until);
        }
        return found;
    }

    /// <summary>What the player's running booster does; null when none runs.</summary>
    public BoosterEffect? Effect(string pid, BoosterType type) => Read(pid).Running((int)type);

    /// <summary>The name of a booster on offer, with its price: nobody pays more than they have read.</summary>
    internal string OptionOf(int type) => $"booster_{type}_{Kinds.GetValueOrDefault(type)?.Cash}";
    internal static string Describe(BoosterEffect effect) => $"{effect.minutes} {effect.factor} {effect.most}";

    /// <summary>The kinds that are sold, in stock, or run.</summary>
    internal IEnumerable<int> TypesFor(BoostersState state) =>
        Kinds.Keys.Union(state.stock.Keys.Union(state.runs.Keys).Where(type => state.Count(type) > 0 || state.Running(type) != null)).Order();

    /// <summary>A kind as clients are told of it.</summary>
    internal JSONNode DataOf(BoostersState state, int type)
    {
        var (node, offer, sold, running) = (JSONNode.Object(), JSONNode.Object(), Kinds.GetValueOrDefault(type), state.Running(type));
        // Clients describe the boosters in stock and those on sale in one window. When they differ, new ones are sold once the old ones are used.
        var stock = state.stock.GetValueOrDefault(type, []);
        var next = stock.FirstOrDefault() ?? sold?.Effect ?? running ?? new();
        var isSold = sold != null && stock.TrueForAll(one => one == sold.Effect);
        (node["bought"], node["maxAllowed"], node["showInInventory"], node["activationET"]) = (stock.Count, MostSold, true, state.Until(type));
        // The client says how long, in the player's language.
        (offer["type"], offer["durationInMS"], offer["dString"], offer["cost"], offer["id"], offer["effect"]) =
            (isSold ? ForCash : NotForSale, next.minutes * 60_000L, "", sold?.Cash ?? 0, OptionOf(type), Describe(next));
        (node["purchaseOptions"] = JSONNode.Object())[OptionOf(type)] = offer;
        node["rewardConfig"] = Tell(type, next);
        if (running != null) node["running"] = Tell(type, running);
        return node;
    }

    private static JSONNode Tell(int type, BoosterEffect effect)
    {
        var told = JSONNode.Object();
        (told["factor"], told["most"]) = (effect.factor, effect.most);
        if (type == (int)BoosterType.PowerUpBooster)
        {
            var free = told["cost"] = JSONNode.Object();
            for (var i = 1; i <= effect.factor; i++) (free[$"{i}"] = JSONNode.Object())["cash"] = 0;
        }
        return told;
    }
}
