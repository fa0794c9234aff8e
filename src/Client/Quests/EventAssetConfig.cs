namespace Duzu;

/// <summary>The look of one quest event: names of views and pictures in its bundle, in a record with the bundle's own name.</summary>
public sealed class EventAssetConfig
{
    public string EventPrizeNode = "", LobbyButton = "";
    public string LogoName = "", BgCenter = "", BgTop = "", SimpleDice2d = "", GlowDice2d = "", LockBg = "", UnlockBgBorder = "", BannerImage = "";
}
