namespace Duzu;

/// <summary>The lucky chest, and the keys to it.</summary>
public sealed partial class UserModel
{
    private int[] luckyCards_ = [];

    public LuckyUserMeta LuckyMetaData { get; private set; } = new();
    public string GetLuckyChestName => userData_.chest_name;
    public string GetLuckyRefCode => userData_.lucky_code;
    /// <summary>The state of a lock of the lucky chest, by its index from 0; 1 when it's open.</summary>
    public int GetLuckyCardsAt(int index) => luckyCards_.ElementAtOrDefault(index);

    internal void TakeLuckyChest(LuckyChestLogin told) => (luckyCards_, LuckyMetaData) = (told.luckyCards ?? [], told.luckyUserMeta ?? new());

    internal void TakeLuckyChest(ProcessViralResponse told)
    {
        (luckyCards_, LuckyMetaData) = (told.luckyCards, told.luckyUserMeta ?? LuckyMetaData);
        if (told.chestName.Length > 0) userData_.chest_name = told.chestName;
    }

    public void UpdateInboxVirals(List<string> virals) => userData_.inbox_virals = virals;

    /// <summary>The requests in the inbox, without those of blocked players.</summary>
    public List<string> GetInboxVirals() => MyFriends.GetBlockedFriendsForDisplay().Count == 0
        ? userData_.inbox_virals
        : [.. userData_.inbox_virals.Where(viral => !IsFromBlockedSender(viral))];

    public bool IsFromBlockedSender(string viral)
    {
        var request = new InboxViralData(viral);
        return MyFriends.IsBlocked(request.Pid.Length > 0 ? request.Pid : MyFriends.GetBlockedPidForSnuid(request.Snuid));
    }

    public void RemoveInboxUsingVId(string vID)
    {
        var found = userData_.inbox_virals.FindIndex(viral => viral.Split('|') is [_, var id, ..] && id == vID);
        if (found >= 0) userData_.inbox_virals.RemoveAt(found);
        DuzuCache.LuckyCardSeenCount = userData_.inbox_virals.Count;
    }
}
