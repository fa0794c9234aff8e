namespace Duzu;

public enum AssetTypeShortingOrder { Pawn, Gift, Dice }

/// <summary>How far downloaded looks are lifted above the board.</summary>
public static class ShortingOrderConstants
{
    public const int PawnSortingOrder = 60, GiftSortingOrder = 250, DiceSortingOrder = 300;
}

/// <summary>Draws the looks of pawns, gifts and dice above what they stand on.</summary>
public static class ApplyShortingOrderBasedOnType
{
    /// <summary>Once for each object: it adds to the order that they have.</summary>
    public static void ApplySortingOrderOnce(AssetTypeShortingOrder type, bool shouldApplyOffset, params SceneObject?[] objects)
    {
        if (!shouldApplyOffset) return;
        var offset = type switch
        {
            AssetTypeShortingOrder.Pawn => ShortingOrderConstants.PawnSortingOrder,
            AssetTypeShortingOrder.Gift => ShortingOrderConstants.GiftSortingOrder,
            _ => ShortingOrderConstants.DiceSortingOrder,
        };
        foreach (var item in objects)
            if (item != null) ApplyOffsetToRenderers<Canvas>(item, canvas => canvas.Order += offset);
    }

    public static void ApplyOffsetToRendererIfExists<T>(SceneObject obj, Action<T> applyAction) where T : Component
    {
        if (obj.GetComponent<T>() is { } renderer) applyAction(renderer);
    }

    /// <summary>Those of the object and of all below it.</summary>
    public static void ApplyOffsetToRenderers<T>(SceneObject obj, Action<T> applyAction) where T : Component
    {
        foreach (var renderer in obj.GetComponentsInChildren<T>(true)) applyAction(renderer);
    }
}
