namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Data of the common popup.</summary>
    public static JSONNode CommonPopupData { get; set; } = JSONNode.None;
}
