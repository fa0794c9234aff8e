namespace Duzu;

/// <summary>The look that the server wants the lobby to have.</summary>
public sealed class ThemeData
{
    public bool Enabled;
    /// <summary>The name of the theme's bundle, without an underscore.</summary>
    public string ThemeBundleName = "";
    public uint ThemeVersion;
}

public enum ThemeAssetType { Sprite, Color, CanvasObject, WorldObject, BGAudio }

/// <summary>The places of the lobby that a theme can give another look.</summary>
public enum ThemeAssetId
{
    StoreHeader, LoadingCenterIcon, StoreBgTile, LobbyBgTile, LoadingBgColor, LobbyGameButtonAnim1, LobbyGameButtonAnim2, LobbyBgAnim, StoreSubHeader,
    LobbyInteractibleAnim, BGAudio, LadderSaleHeaderTop, LadderRewardsBG, LadderSaleHeaderBottom,
}

/// <summary>One themed thing, as it lies in the theme's bundle. Pictures, views and sounds are named and lie beside it.</summary>
public sealed class ThemeAsset
{
    public ThemeAssetType AssetType;
    public ThemeAssetId AssetId;
    public string AssetSprite = "", AssetCanvasObject = "", audioName = "";
    /// <summary>A colour: "#RRGGBB".</summary>
    public string AssetColor = "";
}
