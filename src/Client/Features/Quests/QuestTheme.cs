namespace Duzu;

/// <summary>What a quest looks like: fetched when it's known, and until then, as for quests without a look of their own, what ships.</summary>
public sealed class QuestTheme
{
    private const string Kind = "quest", BuiltIn = "Art/quest-scene", Asset = "scene";

    private string bundle_ = "";

    public string Scene { get; private set; } = BuiltIn;

    public void Load(DuzuEventConfig quest, Action ready)
    {
        var name = quest.useStaticAsset || quest.assets.ZipName == "notAvailable" ? "" : $"{quest.assets.ZipName} {quest.assets.Version}";
        if (name == bundle_) return;
        (bundle_, Scene) = (name, BuiltIn);
        if (quest.assets.ZipName.Length == 0 || name.Length == 0) return;
        // Whoever asks first says what it must be like.
        AssetBundleManager.getAssetBundle(quest.assets.ZipName, Kind, quest.assets.Version, quest.assets.Crc, DownloadPriority.OWNED);
        AssetBundleRequestController.Instance.RequestAsset<SkiaSharp.SKImage>(new() { name = quest.assets.ZipName, type = Kind, version = (int)quest.assets.Version }, Asset, null, _ =>
        {
            // Another quest may have begun meanwhile.
            if (name != bundle_ || AssetBundleManager.getAssetBundle(quest.assets.ZipName)?.ArtPath(Asset) is not { } scene) return;
            Scene = scene;
            AssetController.Instance.DeletePreviousQuests(quest.assets.ZipName);
            ready();
        });
    }
}
