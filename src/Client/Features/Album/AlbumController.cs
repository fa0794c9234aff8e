using Vantor;

namespace Duzu;

/// <param name="Id">"kitchen-1".</param>
/// <param name="Name">A text.</param>
/// <param name="Count">How many the player has.</param>
public sealed record AlbumCard(string Id, string Name, int Stars, int Count)
{
    public bool IsGolden => Stars == AlbumController.GoldenStars;
    /// <summary>"3" and a star, for a text.</summary>
    public static string StarsText(int stars) => $"{stars} <sprite name=\"star\">";
}

/// <summary>The sticker album of the season.</summary>
public sealed partial class AlbumController : BaseEventController
{
    /// <summary>Stars of the rarest stickers.</summary>
    public const int GoldenStars = 5;

    private const string FriendsAlbum = "friend_album_completed", FriendsPage = "friend_album-set_completed";

    private readonly LnHelper reminders_;

    public static AlbumController Instance => VantorController.Instance.GetFeatureHandler<AlbumController>(FEATURE_URI.Album)!;

    public BaseEventUiManager AlbumUiManager { get; }

    public AlbumController()
    {
        reminders_ = new(this, "album", BuildReminder);
        AlbumUiManager = new(new("album", () => GetIdWithSeason()));
        AlbumUiManager.ConfigurePromoPopup(new()
        {
            PopupKey = POPUPS.ALBUM_PROMO_POPUP, EventName = FEATURE_URI.Album, CanShow = () => IsFeatureActive && Assets.AssetBundleLoaded && !Seen.intro, GetRewardJson = () => Album.reward, GetSprite = Assets.GetSprite,
            ThemNameToken = () => Assets.EventNameToken, StartButtonToken = "ALBUM_PROMO_START",
            OnStartButtonClick = () =>
            {
                Count("button", "open", PromoClass);
                Open();
            },
            OnCloseButtonClick = () => Count("button", "close", PromoClass), OnShow = () => Count("popup", "show", PromoClass),
        });
    }

    private string PromoClass => $"promo_{Assets.EventNameToken}";

    /// <summary>As views show it.</summary>
    public AlbumInfo Album { get; private set; } = new();
    public AlbumAssets Assets { get; } = new();
    /// <summary>What is in which pack.</summary>
    public IReadOnlyDictionary<string, GachaPack> Packs => Config.ClientMeta?.DerivedConfig?.Gacha?.Packs ?? [];

    public long LevelToUnlock => Config.Eligibility?.GetValueOrDefault("level")?.TargetValue ?? 0;
    /// <summary>It runs, but the player is new to the game.</summary>
    public bool IsLocked => GetLiveEventId().Length > 0 && !IsAnnounced && SecondsLeft > 0 && !IsFeatureActive;

    /// <summary>Pages whose reward is ready, and the album itself.</summary>
    public int ReadyCount => Album.pages.Count(page => page is { IsCompleted: true, hasCollected: false }) + (Album is { IsCompleted: true, hasCollected: false } ? 1 : 0);

    /// <param name="cardId">As its page names it.</param>
    public AlbumCard GetCard(string cardId)
    {
        var page = PageOf(cardId);
        var index = Array.IndexOf(page.CardIds, cardId);
        return new(cardId, Assets.GetPage(page.id)?.cardTokens.ElementAtOrDefault(index) ?? "", page.rarity.ElementAtOrDefault(index), page.count.ElementAtOrDefault(index));
    }

    public AlbumPage PageOf(string cardId) => Array.Find(Album.pages, page => page.CardIds.Contains(cardId)) ?? new();

    protected override void HandleServiceConnect(JSONNode payload)
    {
        base.HandleServiceConnect(payload);
        VantorController.Instance.RegisterGameLifeCycleEvent(GameEventState.AlbumServiceConnected);
    }

    protected override void RefreshView()
    {
        Album = new(Config, GetCurrentPlayerData(), part => GetSubFeatureResultsInfo(part) is { ClaimedRewardIndices: < 1, RewardsJson.Exists: true });
        OpenSeen();
        // Reminders say its name.
        Assets.Resolve(Config.ClientMeta?.MainBundle, () =>
        {
            reminders_.OnRefreshView();
            base.RefreshView();
        });
        reminders_.OnRefreshView();
        base.RefreshView();
    }

    private EventLNPayload? BuildReminder(string id, EventLocalNotificationRule rule)
    {
        var left = Album.pages.Length - Album.CompletedPages;
        return id switch
        {
            EventReminder.End => new("TIME_RUNNING_TOKEN", "VTR_MAC_LN_EVENT_END_DESC", new() { ["Album"] = LanguageManager.Instance.GetText(Assets.EventNameToken), ["X"] = $"{Math.Max(1, rule.Interval / 3600)}" }),
            // That little is missing.
            EventReminder.Progress when left > 0 && Album.CompletedPages >= 2 => new(Assets.EventNameToken, $"VTR_MAC_LN_EVENT_UPDATE_DESC_{Random.Shared.Next(1, 4)}", new() { ["X"] = $"{left}" }),
            _ => null,
        };
    }

    /// <summary>Packs come with any grant. They are open already: their stickers are in the album.</summary>
    public override VantorRewardData? ProcessRewardResponse(string featureId, JSONNode data)
    {
        if (featureId != GetLiveEventId()) return null;
        var open = Album.pages.Where(page => !page.IsCompleted).Select(page => page.id).ToArray();
        base.ProcessRewardResponse(featureId, data);
        if (Array.Find(Album.pages, page => page.IsCompleted && open.Contains(page.id)) is { } full) TellFriends(full);
        var pack = data["PE"]["DT"][VantorSharedData.Instance.Pid]["DP"]["cardPack"];
        if (!pack.IsObject) return null;
        var opened = Records.Read<OpenedCardPack>(pack);
        return new() { albumRewards = new() { albumCardPackRewardResponse = new() { packId = opened.id, stickers = opened.grants.cards.Where(card => card.Value.Count > 0).ToDictionary(card => card.Key, card => card.Value.Count) } } };
    }

    private void TellFriends(AlbumPage page)
    {
        var words = new Dictionary<string, string> { ["eventName"] = LanguageManager.Instance.GetText(Assets.EventNameToken) };
        if (!Album.IsCompleted)
            (words["completed"], words["setId"], words["setName"]) = ($"{Album.CompletedPages}", page.id, LanguageManager.Instance.GetText(Assets.GetPage(page.id)?.titleTextToken ?? ""));
        SendServerClevertapEventToFriends(Album.IsCompleted ? FriendsAlbum : FriendsPage, words);
    }

    /// <summary>For who collects it, too.</summary>
    public override void OnFriendsEvent(FriendEventNews news)
    {
        var page = Assets.GetPage(news.meta.GetValueOrDefault("setId", ""));
        if (!IsFeatureActive || news.eventName != FriendsAlbum && (news.eventName != FriendsPage || page == null)) return;
        SliderNotificationController.Instance.Show(new FriendNotificationInfo
        {
            Name = "friend_album", Pid = news.pid, Token = page == null ? "FRIEND_ALBUM_DONE" : "FRIEND_ALBUM_PAGE", Args = { ["PAGE"] = LanguageManager.Instance.GetText(page?.titleTextToken ?? "") }, Seconds = 6,
        });
    }
}

// What the player has seen.
public sealed partial class AlbumController
{
    private static AlbumSeen Seen => DuzuCache.AlbumSeen ?? new();

    private static void Keep(Action<AlbumSeen> change)
    {
        var seen = Seen;
        change(seen);
        DuzuCache.AlbumSeen = seen;
    }

    private void OpenSeen()
    {
        if (Album.pages.Length == 0) return;
        if (Seen.album != $"{Info.Season}") DuzuCache.AlbumSeen = new() { album = $"{Info.Season}", foundBefore = Seen.found };
        if (Seen.found != Album.OwnedCards) Keep(seen => seen.found = Album.OwnedCards);
    }

    /// <summary>Stickers in the album before, until its end has been told.</summary>
    public int FoundBefore => Seen.foundBefore;
    public void SeeEnd() => Keep(seen => seen.foundBefore = 0);

    public IEnumerable<string> GetNewCards(AlbumPage page) => page.CardIds.Where((id, i) => page.count[i] > 0 && !Seen.cards.Contains(id));
    public int NewCardCount => Album.pages.Sum(page => GetNewCards(page).Count());
    public bool IsCardSeen(string cardId) => Seen.cards.Contains(cardId);

    public void MarkPageSeen(AlbumPage page)
    {
        if (GetNewCards(page).ToArray() is { Length: > 0 } fresh) Keep(seen => seen.cards.AddRange(fresh));
    }

    /// <summary>Where the bar of a page or, without one, of the album stood when the player last looked. From now on it's there.</summary>
    public int TakeShownPoints(string pageId, int now)
    {
        var before = pageId.Length == 0 ? Seen.points : Seen.pages.GetValueOrDefault(pageId);
        if (before != now) Keep(seen =>
        {
            if (pageId.Length == 0) seen.points = now;
            else seen.pages[pageId] = now;
        });
        return Math.Min(before, now);
    }
}
