using Engine;

namespace Duzu;

/// <summary>How far a quest is that leads to somewhere else.</summary>
public enum XPromoQuestState
{
    NONE, STARTED, LINKED, COMPLETED, REWARDED,
    /// <summary>The player's partner account isn't connected yet.</summary>
    UNCONNECTED,
}

/// <summary>What a quest brings.</summary>
public sealed class CPReward
{
    [Key("Cash", "cash")] public long Cash;
    [Key("Coins", "coins")] public long Coins;
    /// <summary>Their ids; empty for none.</summary>
    [Key("Dice", "dice")] public string Dice = "";
    [Key("Frame", "frame")] public string Frame = "";
}

public sealed class XPromoQuest
{
    [Key("questId")] public long QuestId;
    /// <summary>By language: "ENGLISH".</summary>
    [Key("title")] public Dictionary<string, string> TitleLoc = [];
    [Key("desc")] public Dictionary<string, string> DescriptionLoc = [];
    [Key("rewards")] public CPReward Rewards = new();
    [Key("state")] public XPromoQuestState QuestState;
    /// <summary>It connects the partner account; the others lead to games.</summary>
    [Key("internal")] public bool Internal;
    [Key("shouldShowRedDot")] public bool ShouldShowRedDot;
    /// <summary>Milliseconds after which a look at it is forgotten.</summary>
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

[Grants("rewards", AddsUp = true)]
public sealed class XPromoClaimRewardResponse : GenericReceiptGetResponse
{
    [Key("state")] public XPromoQuestState QuestState;
}

/// <summary>Where the partner account is signed in to; the code comes back to the server, never to the game.</summary>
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
