namespace Duzu;

/// <summary>A message from the makers, to everybody or to one player, while the game is open.</summary>
[RouterMessage("PN", "MSG")]
public sealed class PushMessage
{
    /// <summary>The message's id: each is told once.</summary>
    public string name = "";
    /// <summary>The names of texts; without them the message is only for the game.</summary>
    public string title = "", text = "";
    /// <summary>What the game does with the message, by the keys of <see cref="PushKeys"/>: the link that it opens, and more.</summary>
    public Dictionary<string, string> data = [];
}

/// <summary>The types of push messages, as their "typenew" or their "type" names them.</summary>
public static class PushNotifType
{
    public const string PUSH_NOTIF_INVITE = "2", PUSH_NOTIF_WIN = "4", PUSH_NOTIF_INSTALL = "5", PUSH_NOTIF_ONLINE = "26", PUSH_NOTIF_TEXT_PROMO = "17",
        PUSH_NOTIF_CHIPS_GIFT = "19", GEMS_GRANT = "PN_GG", EMOJI_REVAMP = "27", PUSH_NOTIF_VCR_ONLINE_ROOM = "31",
        PUSH_NOTIF_VCR_SPEAKING_ROOM = "32", QUEST_PROGRESS = "36";
}

public static class PushKeys
{
    public const string Type = "type", NewType = "typenew", Link = "wzrk_dl", Path = "path", ExtraData = "extraData";
    /// <summary>The key that marks messages of which only the link counts.</summary>
    public const string IsNewForm = "pn_v2";
    /// <summary>The parameters, whose meaning depends on the type.</summary>
    public const string Param1 = "param1", Param2 = "param2", Param3 = "param3", Param4 = "param4", Param5 = "param5", Param9 = "param9";
    public const string QuestTaskId = "questTaskId", QuestTaskProgress = "questTaskProgress";
    /// <summary>The end of "param1" in a message to a player who has been away for long.</summary>
    public const string Lapser = "_lapser";
}
