namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_CHESTS_STORE = "duzu_chests_store";
    /// <summary>Above 1: games bring chests.</summary>
    public const string DUZU_CHEST_FRAGMENT_GRANT = "duzu_chest_fragment_grant_v1";
    /// <summary>Above 1: clips shorten the time of chests.</summary>
    public const string DUZU_CHEST_FRAGMENT_ADS = "duzu_chest_fragment_ads";
    /// <summary>Above 1: with few chests, clips shorten the time only of those that take long.</summary>
    public const string DUZU_CHEST_ADS_LAST_HOUR = "duzu_chest_fragment_ads_last_hour";
    /// <summary>2: the lucky chest gives only cash.</summary>
    public const string LUCKY_CHEST_COIN_V1 = "duzu_tk_coin_v1";
}
