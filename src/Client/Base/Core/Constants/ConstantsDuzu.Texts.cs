namespace Duzu;

public static partial class ConstantsDuzu
{
    public const string JOIN_THROUGH_CODE = "join_through_code";
    public const string JOIN_THROUGH_LINK = "join_via_link";

    // Where a chest comes from.
    public const string CHEST_FEATURE_ID_VICTORY = "victoryChest", CHEST_FEATURE_ID_STORE = "storeChest", CHEST_FEATURE_ID_PASS = "tokkaraPass";

    // Money that comes and goes, as analytics call it.
    public const string ANALYTICS_EARN_VIRTUAL_CURRENCY = "earn_virtual_currency", ANALYTICS_SPEND_VIRTUAL_CURRENCY = "spend_virtual_currency";

    /// <summary>Tokens of the ready-made chat messages.</summary>
    public static readonly IReadOnlyList<string> PresetChatText = [.. Enumerable.Range(1, ChatText.Presets).Select(i => $"QUICK_MESSAGE_{i}")];

    /// <summary>Countries that hear the Middle-East music.</summary>
    public static readonly IReadOnlyList<string> ME_REGION_COUNTRIES = ["SA", "AE", "KW", "QA", "OM", "JO"];
}
