using Vantor;

namespace Duzu;

/// <summary>The texts of a race, which came later than this version of the game. Without them it has those of all races.</summary>
public sealed class RaceEventAssetConfig : LocalizeFeatureAsset
{
    public string titleTextToken = "", descTextToken = "";
}

/// <summary>Beside the texts there may be pictures: "land", and "balloon-1" to "balloon-5".</summary>
public sealed class RaceAssets() : EventAssets<RaceEventAssetConfig>("race", _ => ["land"])
{
    public string TitleToken => Config is { titleTextToken: { Length: > 0 } title } ? title : "RACE_EVENT";
    public string InvitationToken => Config is { descTextToken: { Length: > 0 } text } ? text : "RACE_INVITATION";
}
