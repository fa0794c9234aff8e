using Vantor;

namespace Duzu;

/// <summary>What all team events share, as their bundle says it: pictures are named as they are called there.</summary>
public sealed class EventBaseAsset : LocalizeFeatureAsset
{
    public string CurrencyIcon = "", LobbyIcon = "", ActionIcon = "";
    /// <summary>The token of the text for what brings the currency.</summary>
    public string ActionNameToken = "";
    /// <summary>The token of that text with what stands in it; it goes before.</summary>
    public string ActionNameTokenV2 = "";
    public Dictionary<string, string> ActionNameParams = [];
    public string InsufficientCurrencyTextTopNew = "", InsufficientCurrencyTextBottomNew = "";
}

/// <summary>How one event looks.</summary>
public sealed class EventAsset : LocalizeFeatureAsset
{
    public string Background = "", introPopupBackground = "";
    /// <summary>The music while the event is open; empty for the lobby's.</summary>
    public string BackgroundMusic = "";
    public string TitleToken = "", DescriptionToken = "";
    /// <summary>Tokens of texts for friends, with a place for URL.</summary>
    public string ShareToken_BeforeStart = "", ShareToken_AfterStart = "", ShareToken_AfterEnd = "";
    /// <summary>What has been built, by how many milestones are reached.</summary>
    public EventStageTemplate[] EventStageTemplates = [];
}

/// <summary>What the team has built by then.</summary>
public sealed class EventStageTemplate
{
    /// <summary>Its picture.</summary>
    public string Template = "";
    public AnimationClipInfo? EntryAnimation, ExitAnimation;
    /// <summary>Motions that come one after the other while nothing else happens.</summary>
    public AnimationClipInfo[] CreativeAnimations = [];
}

public sealed class AnimationClipInfo
{
    /// <summary>The name of a clip of the stage's view.</summary>
    public string Name = "";
    /// <summary>The sound to it: "Sounds/home"; empty for none.</summary>
    public string Audio = "";
    /// <summary>How often it comes, beside the others.</summary>
    public float Probability = 1;
    /// <summary>Whether the picture answers a touch.</summary>
    public bool Interactive;
}

public sealed class CoOpBaseAssets() : EventAssets<EventBaseAsset>(_ => [])
{
    public EventBaseAsset Asset => Config ?? none_;
    private static readonly EventBaseAsset none_ = new();

    public string CurrencyArt => ArtOf(Asset.CurrencyIcon) ?? "Art/star";
    public string LobbyArt => ArtOf(Asset.LobbyIcon) ?? "Art/team";
    public string ActionArt => ArtOf(Asset.ActionIcon) ?? "Art/trophy";
}

public sealed class CoOpThemeAssets() : EventAssets<EventAsset>(_ => [])
{
    public EventAsset? Asset => Config;
    public string TitleToken => Config is { TitleToken.Length: > 0 } asset ? asset.TitleToken : "EVENTHUB_COOP";
}
