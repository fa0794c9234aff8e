using System.Text.Json;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Boosters;

public sealed class BoostersState : PlayerState
{
    /// <summary>By kind, how many are in stock.</summary>
    public Dictionary<int, int> bought = [];
    /// <summary>By kind, when its effect ends, in seconds since 1970.</summary>
    public Dictionary<int, long> until = [];
    /// <summary>Coins of lost stakes that have come back, in all.</summary>
    public long coinsBack;
}

/// <param name="Cash">Price of one.</param>
/// <param name="Minutes">What one lasts.</param>
/// <param name="Factor">Times the experience or the points of a league, percent of a lost stake, or free power-ups a game.</param>
/// <param name="Most">Coins of a stake that come back.</param>
public sealed record BoosterKind(int Cash, int Minutes, int Factor, int Most = 0) : IJsonOnDeserialized
{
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
    private const int ForCash = 3;

    private readonly Content<Dictionary<int, BoosterKind>> kinds_ = content.Open<Dictionary<int, BoosterKind>>("boosters");

    public IReadOnlyDictionary<int, BoosterKind> Kinds => kinds_.Always;

    /// <summary>That of power play is no player's.</summary>
    internal static bool CanHold(BoosterType type) => Enum.IsDefined(type) && type is not (BoosterType.None or BoosterType.FreePowerUpBooster);

    internal static long Now => ServerTime.Now.ToUnixTimeSeconds();

    /// <summary>0 when it doesn't run.</summary>
    public int Effect(string pid, BoosterType type) =>
        states.Read<BoostersState>(pid).until.GetValueOrDefault((int)type) > Now && Kinds.TryGetValue((int)type, out var kind) ? kind.Factor : 0;

    /// <summary>With its price: nobody pays more than they have read.</summary>
    internal string OptionOf(int type) => $"booster_{type}_{Kinds[type].Cash}";

    /// <summary>For the client.</summary>
    internal JSONNode DataOf(BoostersState state, int type)
    {
        var (kind, node, offer, effect) = (Kinds[type], JSONNode.Object(), JSONNode.Object(), JSONNode.Object());
        (node["bought"], node["maxAllowed"], node["showInInventory"], node["activationET"]) =
            (state.bought.GetValueOrDefault(type), MostSold, true, state.until.GetValueOrDefault(type));
        // The client says how long, in the player's language.
        (offer["type"], offer["durationInMS"], offer["dString"], offer["cost"], offer["id"]) = (ForCash, kind.Minutes * 60_000L, "", kind.Cash, OptionOf(type));
        (node["purchaseOptions"] = JSONNode.Object())[OptionOf(type)] = offer;
        (effect["factor"], effect["most"]) = (kind.Factor, kind.Most);
        if (type == (int)BoosterType.PowerUpBooster)
        {
            var free = effect["cost"] = JSONNode.Object();
            for (var i = 1; i <= kind.Factor; i++) (free[$"{i}"] = JSONNode.Object())["cash"] = 0;
        }
        node["rewardConfig"] = effect;
        return node;
    }
}
