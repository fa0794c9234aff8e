using Vantor;

namespace Duzu;

/// <summary>The texts of a race that is newer than this version of the game. What its bundle doesn't name is as in all races.</summary>
public sealed class RaceEventAssetConfig : LocalizeFeatureAsset
{
    public string titleTextToken = "", descTextToken = "", taskTextToken = "";
}

/// <summary>
/// Beside the texts there may be pictures: "mainPopupBg" is the land below, "promoPopupThemeImage" the whole scene of the invitation, "finishLineImage" the
/// finish, "borderLine" stands between the lanes, "rightLeftFillImage" where their row ends and "trackCenterTemplate" in the middle of each,
/// "lobbyButtonTemplate-1" to "-5" is what the racers fly, "raceEventLobbyButton" the lobby's picture, and "homeInfoTemplate",
/// "collectibleTemplate" and "finalTrophyInfoTemplate" stand beside the rules.
/// </summary>
public sealed class RaceAssets() : EventAssets<RaceEventAssetConfig>(_ => ["mainPopupBg"])
{
    private static readonly string[] trophies_ = ["firstRankTrophy", "secondRankTrophy", "thirdRankTrophy"];

    /// <summary>The cup of a place; null for the usual one.</summary>
    public SkiaSharp.SKImage? GetTrophy(int rank) => trophies_.ElementAtOrDefault(rank - 1) is { } name ? GetSprite(name) : null;

    public string TaskToken => Config is { taskTextToken: { Length: > 0 } text } ? text : "RACE_TASK";
    public string TitleToken => Config is { titleTextToken: { Length: > 0 } title } ? title : "RACE_EVENT";
    public string InvitationToken => Config is { descTextToken: { Length: > 0 } text } ? text : "RACE_INVITATION";
}
