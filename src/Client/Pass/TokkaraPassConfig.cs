/*
 * Turns the configuration into seasons by event id, each with its variants by number as text.
 * TokkaraPassController.Complete looks up both and assigns the parts to the player's
 * TokkaraPassData. Those are the same objects, not copies, so a change there would reach the
 * configuration, too.
 */
namespace Duzu;

/// <summary>All known seasons of the pass, by event.</summary>
public sealed class TokkaraPassConfig(JSONNode payload)
{
    public IReadOnlyDictionary<string, TokkaraPassEvent> data { get; } = Maps.Of(payload["data"], season => new TokkaraPassEvent(season));
}

public sealed class TokkaraPassEvent
{
    /// <summary>By the player's variant of the experiment.</summary>
    public IReadOnlyDictionary<string, TokkaraPassVariant> variants { get; }
    public Dictionary<int, TokkaraPassReward> Rewards { get; }
    public int unlockLevel { get; }

    public TokkaraPassEvent(JSONNode node)
    {
        variants = Maps.Of(node["variants"], variant => new TokkaraPassVariant(variant));
        // Numbered by position from 1: a tier that names reward 3 means the third in this list.
        Rewards = TokkaraPassData.ReadRewards(node["rewards"]);
        unlockLevel = node["unlock_level"].Int;
    }
}

public sealed class TokkaraPassVariant(JSONNode node)
{
    public int dayProgressLimit { get; } = node["dayProgressLimit"].Int;
    /// <summary>Tiers to look forward to.</summary>
    public int[] milestone { get; } = node["milestone"].Ints();
    public DiamondPassPriceInfo DPriceInfo { get; } = Diamond(node["diamondPrice"]);
    public TokkaraPassTaskData[] tasks { get; } = TokkaraPassTaskData.Read(node["tasks"]);
    public TokkaraPassTierData?[] tiers { get; } = TokkaraPassTierData.Read(node["tiers"]);
    public TokkaraPassThemeData? theme { get; } = TokkaraPassThemeData.From(node["theme"]);
    /// <summary>
    /// With 50 points per drop and 4 drops, MaxProgressPoints is 200.
    /// </summary>
    public LuckyDropConfig luckyDropConfig { get; } = new(node["luckyDrop"]["rewards"].Ints(), node["luckyDrop"]["pointsRequiredPerDrop"].Int, node["luckyDrop"]["dropCount"].Int);

    /// <summary>
    /// DiamondPassPriceInfo is filled by Deserialize, which a property initializer can't call on
    /// its own.
    /// </summary>
    private static DiamondPassPriceInfo Diamond(JSONNode node)
    {
        var prices = new DiamondPassPriceInfo();
        prices.Deserialize(node);
        return prices;
    }
}
