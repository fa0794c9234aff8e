namespace Duzu;

/// <summary>The look of one mini event: names of views and pictures in its theme's bundle, in a record with the bundle's own name.</summary>
public sealed class MiniEventAssetConfig
{
    public string LobbyButton = "", MainPopupBg = "", MainPopupAnimatedBG = "", BannerImage = "";
    public string MiniEventRulesTxt = "", MiniEventKeyIconTxt = "", EventTitleSpriteTxt = "";
}
