using Vantor;

namespace Duzu;

/// <summary>What all team events share. Pictures are given by their names in the event's bundle.</summary>
public sealed class EventBaseAsset : LocalizeFeatureAsset
{
    public string CurrencyIcon = "", LobbyIcon = "", ActionIcon = "";
    /// <summary>The token of the text for what brings the currency.</summary>
    public string ActionNameToken = "";
    /// <summary>The token of a newer text for what brings the currency, with <see cref="ActionNameParams"/>. It's preferred to the older text.</summary>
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
    /// <summary>Tokens of the texts with which players tell friends of the event; each has a place for a link.</summary>
    public string ShareToken_BeforeStart = "", ShareToken_AfterStart = "", ShareToken_AfterEnd = "";
    /// <summary>What the team has built, by the number of milestones reached.</summary>
    public EventStageTemplate[] EventStageTemplates = [];
}

/// <summary>What the team has built after a number of milestones: a picture and its animations.</summary>
public sealed class EventStageTemplate
{
    /// <summary>The name of the picture.</summary>
    public string Template = "";
    public AnimationClipInfo? EntryAnimation, ExitAnimation;
    /// <summary>Motions that come one after the other while nothing else happens.</summary>
    public AnimationClipInfo[] CreativeAnimations = [];
}

public sealed class AnimationClipInfo
{
    /// <summary>The name of a clip of the stage's view.</summary>
    public string Name = "";
    /// <summary>The sound to the clip: "Sounds/home"; empty for none.</summary>
    public string Audio = "";
    /// <summary>The weight of the clip when the next one is chosen by chance.</summary>
    public float Probability = 1;
    /// <summary>Whether the clip can be the answer to a touch.</summary>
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
