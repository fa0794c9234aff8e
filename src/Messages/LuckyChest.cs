namespace Duzu;

/// <summary>The limits of the lucky chest.</summary>
public sealed class LuckyUserMeta
{
    /// <summary>How often the lucky chest can be opened on a day; -1 for no limit.</summary>
    public int maxOpenPerDay = -1;
    public int dayOpenProgress;
    /// <summary>Whether guests are told after the next opening that they'd find more friends with a linked account.</summary>
    public bool showFbLoginPopup;

    public int OpensLeft => maxOpenPerDay < 0 ? int.MaxValue : Math.Max(0, maxOpenPerDay - dayOpenProgress);
}

/// <summary>The lucky chest's part of a login, and of our own receipts. The keys themselves are the player's "inbox_virals".</summary>
public sealed class LuckyChestLogin
{
    /// <summary>For each lock, 1 once it's open.</summary>
    public int[]? luckyCards;
    public LuckyUserMeta? luckyUserMeta;
    public GuestParityConfig? guestParityConfig;
}

/// <summary>What guests can do like players with a linked account.</summary>
public sealed class GuestParityConfig
{
    public bool enableGuestLuckyKeys;
}

/// <summary>The characters of the game who send the keys that come from no friend.</summary>
public static class LuckyHouse
{
    private static readonly (string Id, int Avatar)[] senders_ =
        [("1234", 4), ("2345", 9), ("3456", 10), ("4567", 8), ("5678", 3), ("1231", 7), ("1232", 6), ("1233", 1)];

    /// <summary>The senders' pictures, by their ids.</summary>
    public static IReadOnlyDictionary<string, int> Avatars { get; } = senders_.ToDictionary();

    /// <summary>The id of whoever sends a key, by the key's number.</summary>
    public static string SenderOf(long key) => senders_[key % senders_.Length].Id;
}

/// <summary>Sends a key to each of some friends.</summary>
public sealed class CreateViral
{
    /// <summary>The kind, "_", and a digest of who sends it when.</summary>
    [OfMoment] public string vid = "";
    /// <summary>The player's id in the social network; empty for guests.</summary>
    public string snuid = "";
    /// <summary>When the key is sent, in seconds since 1970.</summary>
    [OfMoment] public string ts = "";
    /// <summary>The friends, with commas between them: ids in the social network, or "pid_" and the player's id.</summary>
    public string toList = "";
    public string senderPid = "", luckyRefCode = "";
}

public sealed class ViralCreateResponse : ReceiptGetResponse;

/// <summary>Uses keys. Their ids, locks and senders are lists in the same order, with commas between.</summary>
public sealed class ProcessViral
{
    public string vid = "";
    /// <summary>The player's id on the social network; null for who isn't there.</summary>
    public string? snuid;
    /// <summary>The locks that the keys are to open, from 1.</summary>
    public string card_offset = "";
    public string value = "", senderPid = "", luckyRefCode = "";
}

[Grants("", Form = typeof(LuckyGrant))]
public sealed class ProcessViralResponse : ReceiptGetResponse
{
    /// <summary>The keys that have opened a lock; null when none has, and the player keeps them.</summary>
    public string? vid;
    /// <summary>The coins and the cash that were in the chest, once its last lock is open.</summary>
    public long chipsToGrant, gemsToGrant;
    public int[] luckyCards = [];
    /// <summary>The chest to which the next keys belong.</summary>
    public string chestName = "";
    public int keysUsed;
    public LuckyUserMeta? luckyUserMeta;
}

/// <summary>The lucky chest's grant: coins and cash, by names of their own.</summary>
public sealed class LuckyGrant : IGrantForm
{
    private static readonly (string Here, string Usual)[] names_ = [("chipsToGrant", "coins"), ("gemsToGrant", "cash")];

    public void Write(JSONNode place, JSONNode granted)
    {
        foreach (var (here, usual) in names_) place[here] = granted[usual].Long;
    }

    public IEnumerable<JSONNode> Read(JSONNode place)
    {
        var grant = JSONNode.Object();
        foreach (var (here, usual) in names_)
            if (place[here].Long > 0) grant[usual] = place[here].Long;
        yield return grant;
    }
}

/// <summary>Says that a friend has sent a key.</summary>
[RouterMessage("LK", "NEW")]
public sealed class LuckyKeyNews
{
    public string pid = "", name = "";
    public int avatar;
}
