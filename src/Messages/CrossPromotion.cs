namespace Duzu;

/// <summary>How far a quest is that leads to another game, or to the partner account.</summary>
public enum XPromoQuestState
{
    NONE, STARTED, LINKED, COMPLETED, REWARDED,
    /// <summary>The player's partner account isn't connected yet.</summary>
    UNCONNECTED,
}

/// <summary>What stands out about a quest.</summary>
public enum XPromoSpecialTag { NONE, FEATURED, HOT_DEAL }

/// <summary>What a quest brings.</summary>
public sealed class CPReward
{
    [Key("Cash", "cash")] public long Cash;
    [Key("Coins", "coins")] public long Coins;
    /// <summary>The ids of a die and a frame; empty for none.</summary>
    [Key("Dice", "dice")] public string Dice = "";
    [Key("Frame", "frame")] public string Frame = "";
}

public sealed class XPromoQuest
{
    [Key("questId")] public long QuestId;
    /// <summary>The quest's title and description, by language: "ENGLISH".</summary>
    [Key("title")] public Dictionary<string, string> TitleLoc = [];
    [Key("desc")] public Dictionary<string, string> DescriptionLoc = [];
    /// <summary>The link to the game that the quest is about.</summary>
    [Key("refLink")] public string RefLink = "";
    [Key("thumbnailLink")] public string ThumbnailLink = "";
    [Key("special_tag")] public XPromoSpecialTag SpecialTag;
    [Key("rewards")] public CPReward Rewards = new();
    [Key("state")] public XPromoQuestState QuestState;
    /// <summary>Whether the quest connects the partner account; the others lead to games.</summary>
    [Key("internal")] public bool Internal;
    [Key("shouldShowRedDot")] public bool ShouldShowRedDot;
    /// <summary>Milliseconds after the player's last look until the red dot is back.</summary>
    [Key("redDotRefreshDuration")] public long RedDotRefreshDuration;
}

public sealed class XPromoQuestsResponse
{
    [Key("quests")] public List<XPromoQuest> XPromoQuests = [];
}

public sealed class GetXPromoQuests
{
    public string client_version = "";
}

public sealed class UseXPromoQuest
{
    public string client_version = "";
    public long questId;
}

/// <summary>Says that the player has come here from another game.</summary>
public sealed class LinkXPromoQuest
{
    public string client_version = "", deep_link = "";
}

/// <summary>What has brought the player to the game, as the link says it.</summary>
public sealed class RegisterAttributionData
{
    public string accessToken = "", attributionData = "";
}

public sealed class XPromoQuestStartResponse
{
    /// <summary>The link to the game, which tells it who comes.</summary>
    [Key("link")] public string Link = "";
    [Key("state")] public XPromoQuestState QuestState;
}

[Grants("rewards")]
public sealed class XPromoClaimRewardResponse : GenericReceiptGetResponse
{
    [Key("state")] public XPromoQuestState QuestState;
}

/// <summary>The addresses for signing in to the partner account. The code comes back to the server, never to the game.</summary>
public sealed class PVIDConfig
{
    public string client_id = "", authUrl = "", cbUrl = "";
}

/// <summary>The quests' part of the login.</summary>
public sealed class CrossPromoLogin
{
    public bool xPromoEnabled;
    public PVIDConfig pvid_config = new();
    /// <summary>Proves to the partner that whoever brings the code has asked for it.</summary>
    public string code_verifier = "";
}
