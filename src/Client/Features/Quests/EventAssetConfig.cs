namespace Duzu;

/// <summary>
/// The look of a quest, which is fetched when it's known. Until then, and for quests without a look of their own, all is empty, and views stay as they are.
/// </summary>
public sealed class EventAssetConfig
{
    private const string Top = "scene", Center = "center", Logo = "logo", Lobby = "lobbyButton";

    private string bundle_ = "";
    private NonInventoryAB? resolver_;

    public string BgTop { get; private set; } = "";
    public string BgCenter { get; private set; } = "";
    public string LogoName { get; private set; } = "";
    /// <summary>The picture on the quest's card in the lobby; without it, the card shows the quest's last reward.</summary>
    public string LobbyButton { get; private set; } = "";

    public void Load(DuzuEventConfig quest, Action ready)
    {
        var name = quest.UseStaticAsset || quest.Assets.ZipName == "notAvailable" ? "" : $"{quest.Assets.ZipName} {quest.Assets.Version}";
        if (name == bundle_ && BgTop.Length > 0) return;
        (bundle_, BgTop, BgCenter, LogoName, LobbyButton) = (name, "", "", "", "");
        // Another quest may have begun meanwhile.
        resolver_?.Cleanup();
        if (name.Length == 0) return;
        resolver_ = new(AssetBundleType.EVENT, quest.Assets.ZipName, quest.Assets.Version, quest.Assets.Crc);
        resolver_.Resolve(bundle =>
        {
            string Find(string art) => bundle.ArtPath(art) ?? "";
            (BgTop, BgCenter, LogoName, LobbyButton) = (Find(Top), Find(Center), Find(Logo), Find(Lobby));
            AssetController.Instance.DeletePreviousQuests(quest.Assets.ZipName);
            ready();
        });
    }
}

/// <summary>A popup in the look of the quest. What the quest doesn't bring stays as the view has it.</summary>
public abstract class PopupWithQuestAsset : PopupBase
{
    [Bound(Optional = true)] protected Picture? TopSprite = null, CenterSprite = null, LogoSprite = null;
    private string defaultTopSprite_ = "", defaultCenterSprite_ = "", defaultLogoSprite_ = "";
    private bool defaultSpritesCaptured_;

    protected void checkAndInitializeAssets()
    {
        if (!defaultSpritesCaptured_)
            (defaultTopSprite_, defaultCenterSprite_, defaultLogoSprite_, defaultSpritesCaptured_) =
                (TopSprite?.Art ?? "", CenterSprite?.Art ?? "", LogoSprite?.Art
                    ?? "", true);
        var assets = QuestController.Instance.Assets;
        Dress(TopSprite, assets.BgTop, defaultTopSprite_);
        Dress(CenterSprite, assets.BgCenter, defaultCenterSprite_);
        Dress(LogoSprite, assets.LogoName, defaultLogoSprite_);
    }

    private static void Dress(Picture? picture, string own, string usual)
    {
        if (picture != null) picture.Art = own.Length > 0 ? own : usual;
    }
}
