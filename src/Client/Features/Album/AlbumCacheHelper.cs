using Vantor;

namespace Duzu;

/// <summary>The progress that a bar showed when the player last looked.</summary>
public sealed class PlayerProgressData
{
    public int CachedPoints;
}

/// <summary>What the player has seen of an album.</summary>
public sealed class AlbumCacheModel
{
    public PlayerProgressData eventProgressData = new();
    /// <summary>How far the player has seen each page's bar.</summary>
    public Dictionary<string, PlayerProgressData> AlbumProgressData = [];
    /// <summary>The number of letters with stickers that the player hasn't looked at.</summary>
    public int InboxMessageCount;
    /// <summary>The stickers that the player has seen, by the place where they were seen: one of <see cref="CardSeenSourceKeys"/>.</summary>
    public Dictionary<string, Dictionary<string, bool>> SeenAlbumCardsBySource = [];
}

/// <summary>Where players see stickers.</summary>
public static class CardSeenSourceKeys
{
    public const string SeenSourceAlbumPopup = "ALBUM_POPUP", CollectPhase = "collectPhase";
    /// <summary>The lobby: the player has come to the album since, but may not have turned to the sticker's page.</summary>
    public const string Lobby = "lobby";
}

/// <summary>Remembers what the player has seen of an album; each season has a file of its own.</summary>
/// <param name="getLiveEventId">The event's id, with the season.</param>
public sealed class AlbumCacheHelper(Func<string> getLiveEventId) : BaseCacheHelper("album", getLiveEventId)
{
    private readonly Func<string> _getLiveEventId = getLiveEventId;
    private AlbumCacheModel _albumCacheModel = new();
    private string loaded_ = "";
    /// <summary>Whether the player had seen a sticker before its page was last opened.</summary>
    private readonly Dictionary<string, bool> StickerSeenPrevState = [];

    private string CacheKey => $"AlbumCache_{VantorSharedData.Instance.Pid}_{_getLiveEventId()}";

    public AlbumCacheModel GetCache()
    {
        if (loaded_ == CacheKey) return _albumCacheModel;
        loaded_ = CacheKey;
        return _albumCacheModel = Records.Read<AlbumCacheModel>(JSONNode.ParseOrNone(CacheHelper.ReadStringFromFile(CacheKey)));
    }

    private void Keep(Action<AlbumCacheModel> change)
    {
        change(GetCache());
        CacheHelper.SaveStringToFile(CacheKey, Records.Write(GetCache()));
    }

    public void UpdateFinalProgressCache(int progress) => Keep(cache => cache.eventProgressData.CachedPoints = progress);
    public void UpdateAlbumSetProgressCache(string albumSetId, int progress) =>
        Keep(cache => cache.AlbumProgressData[albumSetId] = new() { CachedPoints = progress });
    public void UpdateInboxCountCache(int pendingMessageCount) => Keep(cache => cache.InboxMessageCount = pendingMessageCount);

    public bool IsCardSeen(string cardId, string source = CardSeenSourceKeys.SeenSourceAlbumPopup) =>
        GetCache().SeenAlbumCardsBySource.GetValueOrDefault(source)?.ContainsKey(cardId) == true;

    public void MarkCardSeen(string cardId, string source) => MarkCardsSeen([cardId], source);

    public void MarkCardsSeen(IEnumerable<string> cardIds, string source)
    {
        if (cardIds.Where(id => !IsCardSeen(id, source)).ToArray() is not { Length: > 0 } fresh) return;
        Keep(cache =>
        {
            if (!cache.SeenAlbumCardsBySource.TryGetValue(source, out var seen)) cache.SeenAlbumCardsBySource[source] = seen = [];
            foreach (var id in fresh) seen[id] = true;
        });
    }

    /// <summary>Notes that the player sees all the stickers that are glued in on a page.</summary>
    public void MarkPageWiseCardsAsSeen(AlbumPlayerPageData page)
    {
        var owned = page.cardInfo.Where(card => card.Value > 0).Select(card => card.Key).ToArray();
        foreach (var id in owned) StickerSeenPrevState[id] = IsCardSeen(id);
        MarkCardsSeen(owned, CardSeenSourceKeys.SeenSourceAlbumPopup);
    }

    /// <summary>Whether the player had seen a sticker before its page was last opened: a new one stays marked as new while the page is open.</summary>
    public bool IsCardSeenPrevState(string cardId) => StickerSeenPrevState.GetValueOrDefault(cardId);

    // The end of a season

    private static string CooldownKey => $"{VantorSharedData.Instance.Pid}_pendingCooldownPopup";
    private static string EarnedKey => $"album_EarnedStickerCount_{VantorSharedData.Instance.Pid}";

    /// <summary>The album that the player was in, until they have been told of its end.</summary>
    public static string PendingCooldown { get => CacheHelper.GetStringFromCache(CooldownKey); set => CacheHelper.SaveStringToCache(CooldownKey, value); }
    /// <summary>The number of stickers that the player has collected in an album; known after its end, too.</summary>
    public static int EarnedStickerCount => CacheHelper.GetIntFromCache(EarnedKey);
    public static void SyncEarnedCards(AlbumPlayerInfo albumInfo) => CacheHelper.SaveIntToCache(EarnedKey, albumInfo.getCollectedStickerCount());

    /// <summary>Takes over the record in which earlier versions kept what the player has seen of the album.</summary>
    /// <param name="season">The season that is on.</param>
    internal void TakeOver(int season)
    {
        if (DuzuCache.AlbumSeen is not { } before || before.album != $"{season}") return;
        DuzuCache.AlbumSeen = null;
        MarkCardsSeen(before.cards, CardSeenSourceKeys.SeenSourceAlbumPopup);
        Keep(cache =>
        {
            cache.eventProgressData.CachedPoints = before.points;
            foreach (var (page, points) in before.pages) cache.AlbumProgressData[page] = new() { CachedPoints = points };
        });
        if (before.intro) MarkIntroSeen();
    }
}

/// <summary>What the player has seen, as earlier versions kept it.</summary>
public sealed class AlbumSeen
{
    public string album = "";
    public List<string> cards = [];
    public int points;
    public Dictionary<string, int> pages = [];
    public bool intro;
}

public static partial class DuzuCache
{
    internal static AlbumSeen? AlbumSeen { get => albumSeen_.Value; set => albumSeen_.Value = value; }
    private static readonly CacheValue<AlbumSeen?> albumSeen_ = Record<AlbumSeen>(PerPlayer("tw:t:album_seen"));
}
