namespace Duzu;

public static partial class ConstantsDuzu
{
    public const string JOIN_THROUGH_CODE = "join_through_code";
    public const string JOIN_THROUGH_LINK = "join_via_link";

    /// <summary>Tokens of the ready-made chat messages.</summary>
    public static readonly IReadOnlyList<string> PresetChatText = [.. Enumerable.Range(1, ChatText.Presets).Select(i => $"QUICK_MESSAGE_{i}")];

    /// <summary>Countries that hear the Middle-East music.</summary>
    public static readonly IReadOnlyList<string> ME_REGION_COUNTRIES = ["SA", "AE", "KW", "QA", "OM", "JO"];
}
