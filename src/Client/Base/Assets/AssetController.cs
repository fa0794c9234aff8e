namespace Duzu;

/// <summary>
/// What of the items' art is here, and what is fetched next; <see cref="m_OnAssetDownloaded"/> tells when more can be shown.
/// </summary>
public sealed partial class AssetController : AbstractController<AssetController>
{
    protected override bool BelongsToDevice => true;

    private const string DiceKind = "dice";

    private static UserModel? User => UserController.GetCurrentUser();
    private static ConfigurationController Configurations => ConfigurationController.Instance;

    /// <summary>After every bundle.</summary>
    public event Action<AssetBundleWrapper>? m_OnAssetDownloaded;

    /// <summary>Ids of a kind that the running quest pays with: they are fetched before the rest. The quest of the week sets it.</summary>
    public Func<string, IReadOnlyCollection<string>> ItemsForQuest { get; set; } = _ => [];

    internal void OnAssetDownloaded(AssetBundleWrapper bundleRef)
    {
        if (AssetBundleType.IsOfItem(bundleRef.Type) && bundleRef.GetAssetBundle() is { } art) Art.Pictures.Add(art);
        Log.Tell(m_OnAssetDownloaded, bundleRef);
    }

    public Bundle? GetAssetBundle(string bundleName) => AssetBundleManager.getAssetBundle(bundleName);
}
