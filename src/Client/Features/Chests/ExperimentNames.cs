namespace Duzu;

public static partial class ExperimentNames
{
    public const string DUZU_CHESTS_STORE = "duzu_chests_store";
    /// <summary>2: the lucky chest gives only cash.</summary>
    public const string LUCKY_CHEST_COIN_V1 = "duzu_tk_coin_v1";
}
