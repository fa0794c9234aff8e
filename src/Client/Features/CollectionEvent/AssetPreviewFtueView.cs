namespace Duzu;

/// <summary>Points at a trail among the prizes, and shows it in play. Each trail is shown once a day.</summary>
public sealed class AssetPreviewFtueView : Component
{
    private const float Delay = 3, animationDuration = 9.25f, Gap = 44;
    private const long intervalInMs = TIME_IN_SECONDS.DAY * 1000L;

    [Bound] private ItemPreviewComponent Preview = null!;
    [Bound] private Frame Tail = null!;
    /// <summary>The pictures of the trail in the list of prizes: the pointer points at one that is still visible.</summary>
    private readonly HashSet<SceneObject> anchors_ = [];
    private string key_ = "";

    private static long Now => new DateTimeOffset(Engine.Clock.UtcNow).ToUnixTimeMilliseconds();

    /// <param name="anchor">The picture of the prize; the pointer lies over its popup.</param>
    /// <param name="assetId">The id of the trail.</param>
    public static void InitView(SceneObject anchor, string assetId)
    {
        var root = anchor.GetComponentInParent<PopupComponent>()!.Object;
        var key = $"{DuzuCache.AssetPreviewFtueView}_{nameof(InventoryCardType.TRAIL)}_{assetId}_CELeaderBoard";
        if (Now - DuzuCacheReaderWriter.Instance.GetLong(key) < intervalInMs
            || InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.TRAIL, assetId) is not { } card)
            return;
        var view = (root.Find(nameof(AssetPreviewFtueView)) ?? Views.Create("Widgets/AssetPreviewFtue", root)).GetComponent<AssetPreviewFtueView>()!;
        view.anchors_.Add(anchor);
        if (view.key_ == key) return;
        (view.key_, view.Object.Name) = (key, nameof(AssetPreviewFtueView));
        view.Object.SetActive(true);
        view.Frame.Scale = default;
        view.CancelAll();
        view.Schedule(() => view.Point(card), Delay);
        view.Schedule(view.ResetView, animationDuration);
    }

    protected override void OnEnabled() => Follow(Stage.Reshaped, Stand);

    private SceneObject? Anchor => anchors_.FirstOrDefault(known => known.Exists() && known.IsActive);

    private void Point(InventoryCardInfo card)
    {
        if (Anchor == null)
        {
            ResetView();
            return;
        }
        Stand();
        Frame.Scale(1, .2f).Ease(Ease.OutBack);
        Preview.Play(new(card.Kind, card.assetId));
        DuzuCacheReaderWriter.Instance.SaveLong(key_, Now);
    }

    private void Stand()
    {
        if (Anchor is not { } anchor) return;
        var (room, target) = (Frame.Parent!, anchor.Frame.WorldBounds);
        var isLeft = room.ToLocal(target.Center).X > room.Box.Center.X;
        // Pivot and anchors are mirrored with the layout, places aren't.
        var side = isLeft != Frame.IsMirrored ? 1 : 0;
        Frame.Pivot = new(side, .5f);
        Frame.Position = new(isLeft ? target.X - Gap : target.Right + Gap, target.Center.Y);
        Tail.AnchorMin = Tail.AnchorMax = new(side, .5f);
    }

    /// <summary>Hides the pointer with its popup.</summary>
    /// <param name="popup">The popup that is being closed.</param>
    public static void Hide(SceneObject popup) =>
        popup.GetComponentInParent<PopupComponent>()!.Object.GetComponentInChildren<AssetPreviewFtueView>(true)?.ResetView();

    private void ResetView()
    {
        key_ = "";
        Object.SetActive(false);
    }

    protected override void OnDisabled()
    {
        CancelAll();
        key_ = "";
    }
}

public static partial class DuzuCache
{
    internal static string AssetPreviewFtueView => getPidBasedKey(CacheKeys.ASSET_PREVIEW_FTUE_VIEW);
}
