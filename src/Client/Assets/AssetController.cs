namespace Duzu;

/// <summary>
/// What of the items' art is here, and what is fetched next. Features ask whether an item can be shown;
/// <see cref="OnAssetBundleLoaded"/> tells them when more can.
/// </summary>
public sealed partial class AssetController : AbstractController<AssetController>
{
    protected override bool BelongsToDevice => true;

    private const string DiceKind = "dice";

    private static UserModel? User => UserController.GetCurrentUser();
    private static ConfigurationController Configurations => ConfigurationController.Instance;

    /// <summary>After every bundle: its type and name.</summary>
    public event Action<string, string>? OnAssetBundleLoaded;
    public event Action<AssetBundleWrapper>? m_OnAssetDownloaded;

    /// <summary>Ids of a kind that the running quest pays with: they are fetched before the rest. The quest of the week sets it.</summary>
    public Func<string, IReadOnlyCollection<string>> ItemsForQuest { get; set; } = _ => [];

    internal void OnAssetDownloaded(AssetBundleWrapper bundleRef)
    {
        if (AssetBundleType.IsOfItem(bundleRef.Type) && bundleRef.GetAssetBundle() is { } art) Art.Pictures.Add(art);
        Log.Tell(m_OnAssetDownloaded, bundleRef);
        Log.Tell(OnAssetBundleLoaded, call => call(bundleRef.Type, bundleRef.BundleName));
    }

    public Bundle? GetAssetBundle(string bundleName) => AssetBundleManager.getAssetBundle(bundleName);
    public bool AreAssetBundlesPresent(IEnumerable<string> bundleNames) => bundleNames.All(name => GetAssetBundle(name) != null);

    /// <summary>Whether an item can be shown: its picture is loaded, and with a pawn or a trail the thing itself.</summary>
    public bool IsAssetDownloaded(string assetBundleType, string assetId) => BundlesToShow(assetBundleType, assetId) is { Length: > 0 } names && AreAssetBundlesPresent(names);

    private static string[] BundlesToShow(string type, string id) => type switch
    {
        AssetBundleType.EMOJI => [Configurations.EmojiConfiguration.GetAssetBundleName(id)],
        AssetBundleType.DICE => [Configurations.DiceConfiguration.GetDiceInfo(id)?.inventoryImageName ?? ""],
        AssetBundleType.FRAME => [Configurations.FrameConfiguration.GetFrameInfo(id)?.AssetBundleName ?? ""],
        AssetBundleType.EMOJI_PACK or AssetBundleType.EMOJIPACK => [Configurations.EmojiPackConfiguration.GetAssetBundleNameForInventory(id)],
        AssetBundleType.BOARD => [Configurations.BoardConfiguration.GetBoardInfo(id).InventoryImgName],
        AssetBundleType.PAWN => BundlesToShow(ConfigurationController.Pawn.Config, id),
        AssetBundleType.TRAIL => BundlesToShow(ConfigurationController.TileTrail.Config, id),
        _ => [],
    };

    private static string[] BundlesToShow(CollectibleConfiguration? collectibles, string id) =>
        collectibles?.AssetInfo.GetValueOrDefault(id) is { } item ? [item.assetDlc.bundleName, item.invImgDlc.bundleName] : [];
}
