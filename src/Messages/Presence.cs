using System.Globalization;
using static Duzu.PacketConstants.DELIMITERS;

namespace Duzu;

public enum PlayerStatus { STATUS_OFFLINE = 0, STAUS_LOBBY = 1, STATUS_GAME = 2 }

/// <summary>Tells the server what the player is doing.</summary>
public sealed class StatusSendPayload
{
    public int status;
    public string param1 = "";
}

/// <summary>What a friend is doing, and at which table.</summary>
public sealed record FriendStatus(PlayerStatus status, string roomId = "", int emptySeats = 0, string serverAddress = "", long bootAmount = 0,
    long chipAmount = 0, int roomType = 0, string NameLook = "")
{
    private const string GoldName = "|GP", DiamondName = "|DP";

    public static readonly FriendStatus Offline = new(PlayerStatus.STATUS_OFFLINE);

    /// <summary>Reads a status. One without its separator, or with letters for a number, is that of somebody offline.</summary>
    public static FriendStatus Parse(string text)
    {
        if (text.Split(USER_STATUS_LEG_DELIM, 2) is not [var status, var rest]) return Offline;
        var fields = new Fields(rest);
        return new((PlayerStatus)Fields.Number(status), fields.Next(), (int)fields.NextNumber(), fields.Next(), fields.NextNumber(), fields.NextNumber(),
            (int)fields.NextNumber(), LookOf(text));
    }

    public override string ToString() =>
        $"{(int)status}{USER_STATUS_LEG_DELIM}{Fields.Join(roomId, emptySeats, serverAddress, bootAmount, chipAmount, roomType)}"
            + $"{(NameLook.Length == 0 ? "" : NameLook == NameLooks.Diamond ? DiamondName : GoldName)}";

    private static string LookOf(string text)
    {
        var mark = text.Split('|') is [_, var found, ..] ? found.ToUpperInvariant() : "";
        return mark.Contains("DP", StringComparison.Ordinal) ? NameLooks.Diamond : mark.Contains("GP", StringComparison.Ordinal) ? NameLooks.Gold : "";
    }
}

/// <summary>Says that a friend asks the player to their table.</summary>
public sealed class InviteStatus
{
    internal const string Tag = "NRI";

    public string friendPid = "", roomId = "", serverAddr = "", sslAddr = "";
    public int gameType, rule_type, communicationAddOn;
    public long timeInMs, betAmount;
    public bool showUpdate_ = true, isPrivateTable, isRematch, canLowerPrivateBet;
    public string senderName = "", senderSnuid = "", senderPicture = "";
    public int senderAvatar;
    /// <summary>When the invitation ends, in milliseconds since 1970; below 1 when it always holds.</summary>
    public long ExpireTimeMS = -1;

    /// <summary>Whether the invitation is shown with the last game's result. One back to a private table is an invitation like any other.</summary>
    public bool IsPublicRematch => isRematch && !isPrivateTable && gameType != (int)GameType.TYPE_PRIVATE;

    internal static InviteStatus Parse(Fields fields)
    {
        var invite = new InviteStatus
        {
            friendPid = fields.Next(), roomId = fields.Next(), gameType = (int)fields.NextNumber(), serverAddr = fields.Next(),
            sslAddr = fields.Next(),
        };
        (invite.timeInMs, invite.betAmount, _, invite.rule_type, _) =
            (fields.NextNumber(), fields.NextNumber(), fields.Next(), (int)fields.NextNumber(), fields.Next());
        (invite.showUpdate_, invite.communicationAddOn, invite.isPrivateTable, invite.isRematch) =
            (fields.NextFlag(), (int)fields.NextNumber(), fields.NextFlag(), fields.Next() == "1");
        (invite.senderName, invite.senderAvatar, invite.senderSnuid, invite.senderPicture) =
            (fields.Next(), (int)fields.NextNumber(), fields.Next(), fields.Next());
        if (fields.HasNext) invite.ExpireTimeMS = fields.NextNumber();
        invite.canLowerPrivateBet = fields.NextFlag();
        return invite;
    }

    public override string ToString() => Fields.Join(Tag, friendPid, roomId, gameType, serverAddr, sslAddr, timeInMs, betAmount, "", rule_type, "",
        showUpdate_, communicationAddOn,
        isPrivateTable, isRematch ? 1 : 0, senderName, senderAvatar, senderSnuid, senderPicture, ExpireTimeMS, canLowerPrivateBet);
}

/// <summary>Coins or cash that the player has been given without asking for them.</summary>
/// <param name="Type">The number of the reason.</param>
/// <param name="TransactionId">The gift's id: it may be told more than once.</param>
public abstract record GrantUpdateInfo(string Type, string TransactionId, string SenderId)
{
    internal const string CoinsTag = "chips_update", CashTag = "gems_update";

    private static bool isValidUpdateType(string type) => int.TryParse(type, CultureInfo.InvariantCulture, out var number) && number is >= 0 and <= 4 or 12;

    /// <summary>Reads a gift; null for what this version of the game doesn't know.</summary>
    internal static GrantUpdateInfo? Parse(string tag, Fields fields)
    {
        var (type, transaction, amount, sender) = (fields.Next(), fields.Next(), fields.NextNumber(), fields.Next());
        return !isValidUpdateType(type) ? null
            : tag == CoinsTag ? new CoinsUpdateInfo(type, amount, transaction, sender)
            : new CashUpdateInfo(type, amount, transaction, sender);
    }
}

public sealed record CoinsUpdateInfo(string Type, long Coins, string TransactionId, string SenderId) : GrantUpdateInfo(Type, TransactionId, SenderId);
public sealed record CashUpdateInfo(string Type, long Cash, string TransactionId, string SenderId) : GrantUpdateInfo(Type, TransactionId, SenderId);

/// <summary>What has changed: the friends' statuses, and invitations and gifts for the player.</summary>
[RouterMessage(PacketConstants.ROUTER_SERVICE.STATUS, PacketConstants.ROUTER_URI.STATUS_UPDATE)]
public sealed class StatusUpdatePacket : ISerializationCallbacks
{
    private const string Own = "self_updates";

    /// <summary>The form on the line: friends by player id, and one text with all that is for the player.</summary>
    public Dictionary<string, string> list = [];

    [NonSerialized] public Dictionary<string, FriendStatus> FriendStatusCache = [];
    [NonSerialized] public List<InviteStatus> InviteStatuses = [];
    [NonSerialized] public List<GrantUpdateInfo> GrantUpdate = [];
    /// <summary>Messages from an outside tournament, each as one text.</summary>
    [NonSerialized] public List<string> TournamentUpdates = [];

    void ISerializationCallbacks.OnBeforeSerialize()
    {
        list = FriendStatusCache.ToDictionary(friend => friend.Key, friend => friend.Value.ToString());
        if (InviteStatuses.Count + TournamentUpdates.Count > 0)
            list[Own] = string.Concat(InviteStatuses.Select(invite => $"{invite}").Concat(TournamentUpdates).Select(entry => entry + ","));
    }

    void ISerializationCallbacks.OnAfterDeserialize()
    {
        foreach (var (key, value) in list)
            if (!key.StartsWith(Own, StringComparison.Ordinal)) FriendStatusCache[key] = FriendStatus.Parse(value);
            else foreach (var entry in Entries(value)) Take(entry);
    }

    /// <summary>The entries of a text. Each ends at a comma that no brace encloses.</summary>
    private static IEnumerable<string> Entries(string text)
    {
        for (int i = 0, start = 0, level = 0; i < text.Length; i++)
        {
            if (text[i] == '{') level++;
            else if (text[i] == '}') level--;
            else if (text[i] == ',' && level == 0)
            {
                yield return text[start..i];
                start = i + 1;
            }
        }
    }

    private void Take(string entry)
    {
        var fields = new Fields(entry);
        var kind = fields.Next();
        if (kind.Contains(InviteStatus.Tag, StringComparison.Ordinal)) InviteStatuses.Add(InviteStatus.Parse(fields));
        else if (kind.Contains(ZederuUpdatePacket.Tag, StringComparison.Ordinal)) TournamentUpdates.Add(entry);
        else if (kind is GrantUpdateInfo.CoinsTag or GrantUpdateInfo.CashTag && GrantUpdateInfo.Parse(kind, fields) is { } grant) GrantUpdate.Add(grant);
    }
}

/// <summary>Says that the purse has changed without a request of the player's: a look at it is worth it.</summary>
[RouterMessage(PacketConstants.ROUTER_SERVICE.STATUS, "GR")]
public sealed class GrantNews;

/// <summary>Reads values that each end with a semicolon. A missing value is read as empty text, and a text that is no number as 0.</summary>
internal sealed class Fields(string text)
{
    private string rest_ = text;

    public string Rest => rest_;
    public bool HasNext => rest_.Contains(STATUS_DEL, StringComparison.Ordinal);

    public string Next()
    {
        if (rest_.Split(STATUS_DEL, 2) is not [var field, var rest]) return "";
        rest_ = rest;
        return field;
    }

    public long NextNumber() => Number(Next());
    public bool NextFlag() => bool.TryParse(Next(), out var flag) && flag;

    public static long Number(string text) => long.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : 0;

    /// <summary>Joins values to an entry. Separators within a value are replaced, so that it ends neither its own field nor the entry.</summary>
    public static string Join(params object[] values) =>
        string.Concat(values.Select(value => (value is bool flag ? flag ? "true" : "false" : Convert.ToString(value, CultureInfo.InvariantCulture)!)
            .Replace(STATUS_DEL, " ").Replace(',', ' ').Replace('{', '(').Replace('}', ')') + STATUS_DEL));
}
