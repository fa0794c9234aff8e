using Vantor;

namespace Duzu;

/// <summary>The sticker album of the season. Its stickers come in packs, which other features grant.</summary>
public sealed partial class AlbumController : ParentChildEventController<AlbumPage>
{
    /// <summary>How many stars the rarest stickers have.</summary>
    private const int GoldenStars = 5;

    private const string FriendsAlbum = "friend_album_completed", FriendsPage = "friend_album-set_completed";

    private readonly AlbumLnHelper _lnHelper;
    private AlbumPlayerInfo? albumData_;
    private bool isConnected_;

    public static AlbumController Instance => VantorController.Instance.GetFeatureHandler<AlbumController>(FEATURE_URI.Album)!;

    public AlbumAssetDataWrapper albumAssetData { get; } = new();
    public AlbumCacheHelper CacheHelper { get; }
    public BaseEventUiManager AlbumUiManager { get; }

    public AlbumController()
    {
        _lnHelper = new(this);
        CacheHelper = new(() => GetIdWithSeason());
        AlbumUiManager = new(CacheHelper);
        AlbumUiManager.ConfigurePromoPopup(new()
        {
            PopupKey = POPUPS.ALBUM_PROMO_POPUP, EventName = FEATURE_URI.Album,
            CanShow = () => IsFeatureActiveAndEligible() && albumAssetData.AssetBundleLoaded, GetRewardJson = _ => Config.GetFinalRewardJSON(),
            GetSprite = _ => albumAssetData.GetSprite("mainEventPromoThemeBg"),
            ThemNameToken = () => albumAssetData.EventNameToken, StartButtonToken = "ALBUM_PROMO_START",
            OnStartButtonClick = () =>
            {
                Count("button", "open", PromoClass);
                Count("popup", "hide", PromoClass);
                ShowAlbumPopup();
            },
            OnCloseButtonClick = () =>
            {
                Count("button", "close", PromoClass);
                Count("popup", "hide", PromoClass);
            },
            OnShow = () => Count("popup", "show", PromoClass),
        });
    }

    private string PromoClass => $"promo_{albumAssetData.EventNameToken}";

    protected override AlbumPage CreateChildFeature(string childFeatureId, EventConfig childConfig) => new(childFeatureId, childConfig);

    /// <summary>The pages' ids in their order.</summary>
    public IReadOnlyList<string> sortedPageId => [.. ChildFeatures.Keys.Order(StringComparer.Ordinal)];

    /// <summary>What the player has of the album.</summary>
    public AlbumPlayerInfo getAlbumData()
    {
        if (albumData_ != null) return albumData_;
        var pages = sortedPageId.ToDictionary(id => id,
            id => ChildFeatures[id].CreateAlbumPlayerPageData(GetCurrentPlayerData().GetPage(id), ClaimedIndexOf(id)));
        return albumData_ = new(
            new(pages.Values.Sum(page => page.progress.currentPoints), pages.Values.Sum(page => page.progress.totalPoints), ClaimedIndexOf("")), pages);
    }

    /// <summary>The state of a page's reward, or of the album's (""), as in <see cref="TrackProgressData"/>: -1 while it waits, otherwise -2.</summary>
    private int ClaimedIndexOf(string pageId) => GetSubFeatureResultsInfo(pageId) is { RewardsJson.Exists: true } result ? result.ClaimedRewardIndices - 1 : -2;

    /// <summary>The contents of each kind of pack, by the pack's id.</summary>
    public IReadOnlyDictionary<string, GachaPack> GetRewardsInfoData() => Config.ClientMeta?.DerivedConfig?.Gacha?.Packs ?? [];

    /// <summary>The rewards of the album and its pages that the player hasn't collected.</summary>
    public IEnumerable<JSONNode> GetLiveEventsRewardJson() => !IsFeatureActiveAndEligible() || getAlbumData().progress.isRewardClaimed ? []
        : getAlbumData().pageProgress.Where(page => !page.Value.progress.isRewardClaimed).Select(page => ChildFeatures[page.Key].Reward)
            .Prepend(Config.GetFinalRewardJSON());

    public long LevelToUnlock => Config.Eligibility?.GetValueOrDefault("level")?.targetVal ?? 0;
    public bool IsFeatureActiveAndEligible() => base.IsFeatureActive && IsFeatureElgibile;
    /// <summary>Whether the player has an album at present; without one, packs have nothing to go into.</summary>
    public override bool IsFeatureActive => IsFeatureActiveAndEligible();
    public override bool IsFull => IsFeatureActiveAndEligible() && getAlbumData().progress.isCompleted();
    /// <summary>Whether the album is still closed to a player who is new to the game.</summary>
    public bool IsLocked => GetLiveEventId().Length > 0 && !IsAnnounced && SecondsLeft > 0 && !IsFeatureActiveAndEligible();

    /// <summary>Whether the album that the player was in is over, and they haven't been told.</summary>
    public bool CanShowCooldownPopup => isConnected_ && !IsFeatureActiveAndEligible() && AlbumCacheHelper.PendingCooldown.Length > 0;

    /// <summary>The first full page whose reward waits; null without any.</summary>
    public string? GetPendingAlbumSetRewardId() => getAlbumData().pageProgress.FirstOrDefault(page => page.Value.progress.hasUnclaimedReward).Key;
    public bool CheckFinalReward() => getAlbumData().progress.hasUnclaimedReward;
    /// <summary>Rewards that wait, of pages and of the album itself.</summary>
    public int PendingRewardCount => getAlbumData().pageProgress.Values.Count(page => page.progress.hasUnclaimedReward) + (CheckFinalReward() ? 1 : 0);
    public bool CheckAnyPendingRewards() => PendingRewardCount > 0;
    /// <summary>Whether the lobby tells of new stickers: only while no reward waits, and the album isn't full.</summary>
    public bool CanShowLiveTooltip() => HasAnyNewCardsInAlbumSets() && !CheckAnyPendingRewards() && !getAlbumData().progress.isCompleted();

    public int NewCardCount() => getAlbumData().OwnedCards.Count(card => !CacheHelper.IsCardSeen(card));
    public bool HasAnyNewCardsInAlbumSets() => NewCardCount() > 0;
    /// <summary>Whether stickers have come since the player last opened the album.</summary>
    public bool HasNewsForLobby =>
        getAlbumData().OwnedCards.Any(card => !CacheHelper.IsCardSeen(card) && !CacheHelper.IsCardSeen(card, CardSeenSourceKeys.Lobby));
    public int GetNewCardCount(string pageId) =>
        getAlbumData().pageProgress[pageId].cardInfo.Count(card => card.Value > 0 && !CacheHelper.IsCardSeen(card.Key));

    public static bool IsGolden(int starCount) => starCount == GoldenStars;
    public static string PageIdOf(string cardId) => cardId.Split('-')[0];
    public int GetStarFromCardId(string id) => ChildFeatures.GetValueOrDefault(PageIdOf(id))?.GetCardRarity(id) ?? 1;
    private SkiaSharp.SKColor ColourOf(string cardId) => albumAssetData.GetPage(PageIdOf(cardId))?.Colour ?? default;
    private int CardCount(string cardId) => getAlbumData().pageProgress.GetValueOrDefault(PageIdOf(cardId))?.cardInfo.GetValueOrDefault(cardId) ?? 0;

    /// <summary>What a card shows of a sticker in the album: the sticker, or its empty place.</summary>
    public StickerCard.InitParams BuildStickerCardInitParams(string cardId, bool isCardSeen, Action? onStickerClickAction = null)
    {
        var count = CardCount(cardId);
        return new(cardId, count > 0, GetStarFromCardId(cardId))
        {
            IsNew = count > 0 && !isCardSeen, StickerCount = count, StickerName = albumAssetData.GetCardNameToken(cardId),
            ColorCode = ColourOf(cardId), OnStickerClickAction = onStickerClickAction,
        };
    }

    /// <summary>All stickers of a page, in their order. A tap shows them large.</summary>
    public IReadOnlyList<StickerCard.InitParams> BuildStickerCards(string albumSetId) =>
        [.. ChildFeatures[albumSetId].SortedCollectionItemIds.Select(id => BuildStickerCardInitParams(id, CacheHelper.IsCardSeen(id), () =>
        {
            SoundManager.Instance.PlayClickSound();
            OpenStickerPreviewPopup(id, StickerOpenSource.ALBUM_SET_POPUP);
        }))];

    /// <summary>
    /// Shows one copy of a sticker outside the album. It's marked as new when the player has seen it neither at this place nor in the album.
    /// </summary>
    public void RenderStickerCard(StickerCard stickerCard, string cardId, string source)
    {
        var isNew = !CacheHelper.IsCardSeen(cardId) && !CacheHelper.IsCardSeen(cardId, source);
        CacheHelper.MarkCardSeen(cardId, source);
        stickerCard.InitialiseStickerCard(Name(new(cardId, true, GetStarFromCardId(cardId)) { IsNew = isNew, StickerCount = 1 }));
    }

    /// <summary>The sticker with its name and colour from the album, which may have loaded only now.</summary>
    internal StickerCard.InitParams Name(StickerCard.InitParams card) =>
        card with { StickerName = albumAssetData.GetCardNameToken(card.CardId), ColorCode = ColourOf(card.CardId) };

    /// <summary>Shows the back of a sticker, which is golden for the rarest.</summary>
    public void RenderStickerCardBack(StickerCardBack previewSlot, string stickerId) => previewSlot.SetBackSprite(IsGolden(GetStarFromCardId(stickerId)));

    public override SkiaSharp.SKImage? GetSprite(string name) => albumAssetData.GetSprite(name);

    protected override void HandleServiceConnect(JSONNode payload)
    {
        base.HandleServiceConnect(payload);
        isConnected_ = true;
        if (IsFeatureActiveAndEligible()) AlbumCacheHelper.PendingCooldown = GetLiveEventId();
        VantorController.Instance.RegisterGameLifeCycleEvent(GameEventState.AlbumServiceConnected);
    }

    protected override void RefreshView()
    {
        albumData_ = null;
        if (IsFeatureActiveAndEligible())
        {
            CacheHelper.TakeOver(Info.Season);
            AlbumCacheHelper.SyncEarnedCards(getAlbumData());
        }
        // Reminders say the album's name, which comes with its bundle.
        albumAssetData.Resolve(Config.ClientMeta?.MainBundle, () =>
        {
            _lnHelper.OnRefreshView();
            base.RefreshView();
        });
        _lnHelper.OnRefreshView();
        base.RefreshView();
    }

    /// <summary>Takes a pack that was granted. The server has opened it already: its stickers are in the album.</summary>
    public override VantorRewardData? ProcessRewardResponse(string featureId, JSONNode data)
    {
        if (featureId != GetLiveEventId()) return null;
        var before = getAlbumData().getCompletedSetIds().ToArray();
        ApplyRewardData(data);
        if (getAlbumData().getCompletedSetIds().Except(before).FirstOrDefault() is { } full) SendClevertapEventToFriends(full);
        var pack = data["PE"]["DT"][VantorSharedData.Instance.Pid]["DP"]["cardPack"];
        if (!pack.IsObject) return null;
        var opened = Records.Read<OpenedCardPack>(pack);
        return new()
        {
            albumRewards = new()
            {
                albumCardPackRewardResponse = new()
                {
                    packId = opened.id,
                    stickers = opened.grants.cards.Where(card => card.Value.Count > 0).ToDictionary(card => card.Key, card => card.Value.Count),
                }
            }
        };
    }

    private void SendClevertapEventToFriends(string fullPage)
    {
        var (words, isAll) = (new Dictionary<string, string> { ["eventName"] = albumAssetData.GetLocalizedEventNameToken() },
            getAlbumData().progress.isCompleted());
        if (!isAll)
            (words["completed"], words["setId"], words["setName"]) =
                ($"{getAlbumData().getCompletedSetCount()}", fullPage, albumAssetData.GetLocalizedSetNameToken(fullPage));
        SendServerClevertapEventToFriends(isAll ? FriendsAlbum : FriendsPage, words);
    }

    /// <summary>Tells that a friend has filled a page or the album, if the player collects it, too.</summary>
    public override void OnFriendsEvent(FriendEventNews news)
    {
        var page = albumAssetData.GetLocalizedSetNameToken(news.meta.GetValueOrDefault("setId", ""));
        if (!IsFeatureActiveAndEligible() || news.eventName != FriendsAlbum && (news.eventName != FriendsPage || page.Length == 0)) return;
        SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
        {
            popupName = "friend_album", pid = news.pid, Token = page.Length == 0 ? "FRIEND_ALBUM_DONE" : "FRIEND_ALBUM_PAGE",
            Args = { ["PAGE"] = page }, Seconds = 6,
        });
    }
}
