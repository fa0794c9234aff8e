using System.Collections;
using Duzu.Art;

namespace Duzu;

/// <summary>Knows all chests: those won in games, those that are sold, and the types that other features give.</summary>
public sealed class ChestController : AbstractController<ChestController>
{
    private readonly VictoryChestModule _victoryChestModule = new();
    private readonly StoreChestModule _storeChestModule = new();
    private readonly ChestDefaultModule _eventHubChestModule = new(), _passChestModule = new(), _dailyBonusChestModule = new(),
        _lapserChestModule = new();
    private ChestRewardsIntegrationHandler RewardsIntegrationHandler { get; } = new();
    /// <summary>Chests that the player has got and hasn't opened yet.</summary>
    private readonly Queue<ChestRewardResponse> chestRwardsQueue = [];
    /// <summary>The chest that the player is opening: answers may leave out what kind it was.</summary>
    internal Chest Opened { get; set; } = new();
    /// <summary>Opens the chests of the slots: each has been seen before the next one opens.</summary>
    internal OneAtATime Openings { get; } = new();
    /// <summary>All chests that were in a slot on this visit, so that new ones are noticed.</summary>
    private readonly HashSet<string> seen_ = [];
    private Chest? untold_;
    /// <summary>The types of chests that the store describes. Its description holds for chests of these types from other features, too.</summary>
    private static readonly HashSet<string> soldTypes_ =
        new([CHEST_TYPE.DIAMOND_CHEST, CHEST_TYPE.RUBY_CHEST, CHEST_TYPE.EMERALD_CHEST], StringComparer.OrdinalIgnoreCase);

    /// <summary>The number of places for chests; the last one is a privilege.</summary>
    public const int TOTAL_CHEST_SLOTS = 5;

    public News ChestsChanged { get; } = new();

    public VictoryChestModule getVictoryChestModule() => _victoryChestModule;
    public StoreChestModule getStoreChestModule() => _storeChestModule;

    /// <summary>What is known of a type of chests. When several features have the type, that of games comes first.</summary>
    public ChestInfo? GetChestInfo(string type) => GetChestModuleFromChestType(type).Module?.GetChestInfo(type);
    private (string Feature, IChestFeatureModule? Module) GetChestModuleFromChestType(string type) =>
        Modules.FirstOrDefault(module => module.Module.GetChestInfo(type) != null);
    private IEnumerable<(string Feature, IChestFeatureModule Module)> Modules =>
        [
            (ConstantsDuzu.CHEST_FEATURE_ID_VICTORY, _victoryChestModule), (ConstantsDuzu.CHEST_FEATURE_ID_STORE, _storeChestModule),
            ("progressiveDailyBonusV2", _dailyBonusChestModule), ("eventHub", _eventHubChestModule), (ConstantsDuzu.CHEST_FEATURE_ID_PASS, _passChestModule),
            ("lapserNotifReward", _lapserChestModule),
        ];

    /// <summary>The packs of stickers that may be in a chest.</summary>
    /// <param name="feature">The feature that the chest comes from; empty for the first that has such chests.</param>
    public ExtraRewardProbabilityInfo? TryGetAlbumPackInfo(string feature, string type)
    {
        var sold = soldTypes_.Contains(type) ? ((IChestFeatureModule)_storeChestModule).GetChestInfo(type) : null;
        var (name, module) = feature.Length > 0 ? Modules.FirstOrDefault(module => module.Feature == feature) : GetChestModuleFromChestType(type);
        // Our own back end says the same of all chests of a type.
        return (module?.GetChestInfo(type) ?? sold ?? (GetChestInfo(type) is { perhaps: not null } any ? any : null)) is { } chest
            ? RewardsIntegrationHandler.GetAlbumPackInfo(name ?? "", chest, sold)
            : null;
    }

    /// <summary>Shows which packs there may be in a chest, and with what odds.</summary>
    public void ShowAlbumDropInfoPopup(string feature, string type)
    {
        if (TryGetAlbumPackInfo(feature, type) is not { } info
            || PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_ALBUM_DROP_INFO_POPUP) is not { } popup)
            return;
        SoundManager.Instance.PlayClickSound();
        popup.GetComponent<ChestAlbumDropInfoPopup>()!.Initialize(info);
        PopupController.Instance.ShowPopup(popup);
    }

    public void Take(ChestConfiguration types)
    {
        _victoryChestModule.Take(types.victoryChest);
        _storeChestModule.ParseStoreChestConfig(types.storeChest);
        (_eventHubChestModule.ChestConfig, _passChestModule.ChestConfig) = (types.eventHub.Of(2), types.tokkaraPass.Of(2));
        _dailyBonusChestModule.ChestConfig = types.progressiveDailyBonusV2.Of(2);
        _lapserChestModule.ChestConfig = types.lapserNotifReward.Of(ExperimentController.Variant(ExperimentNames.DUZU_NOTIFICATION_REWARDED_LAPSERS));
        RewardsIntegrationHandler.Take(types);
        Tell();
    }

    internal void OnUserExtended(ChestRewardIntegrationResponse eligible) => RewardsIntegrationHandler.Take(eligible);

    /// <summary>Updates the player's chests from an answer; what the answer leaves out stays as it was.</summary>
    public void Take(ChestsLogin told, bool isLogin = false)
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        if (told.chestSlots != null) user.SetChestData(told.chestSlots);
        user.UpdateChestQueueData(told.unlockChestQueueData);
        user.ChestAdsWatchedCount = told.chestAdsWatchedToday ?? user.ChestAdsWatchedCount;
        if (told.store_chest_meta != null) _storeChestModule.ParseStoreChestMetaConfig(told.store_chest_meta);
        foreach (var chest in user.ChestSlots.Values)
            if (seen_.Add(chest.chestId) && !isLogin) (chest.isFresh, untold_) = (true, IsPlaying ? null : chest);
        Tell();
    }

    /// <summary>Whether the player is in a game: a chest that comes then belongs to the game before.</summary>
    private static bool IsPlaying => GameController.Instance.Game is { } game && game.IsActive() && !game.HasPlayerWon(game.MyIndex);

    internal void Tell()
    {
        _victoryChestModule.PrepareChestUnlockLN();
        _victoryChestModule.PrepareChestWaitingLN();
        ChestsChanged.Tell();
    }

    public bool isChestQueue => chestRwardsQueue.Count > 0;

    /// <summary>Opens chests one after the other.</summary>
    internal IEnumerator SetChestRewards(DuzuRewards granted)
    {
        foreach (var chest in granted.chests?.Where(chest => chest.Content != null) ?? []) chestRwardsQueue.Enqueue(chest);
        for (var seen = granted.Source.Length > 0 ? granted.GetCards().GetRewards().Count : 0; isChestQueue;)
            yield return TriggerChestRewardQueue(granted, seen);
    }

    private IEnumerator TriggerChestRewardQueue(DuzuRewards granted, int seen)
    {
        var reward = chestRwardsQueue.Dequeue();
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_REWARD_POPUP) is not { } popup) yield break;
        var isDone = false;
        TWLogger.LogAnalyticsEvent(ConstantsDuzu.ANALYTICS_EARN_VIRTUAL_CURRENCY, new TWLogger.Parameter("coin", reward.Content!.coins),
            new TWLogger.Parameter("cash", reward.Content.cash));
        var chest = reward.type.Length == 0 || reward.type == Opened.chestType ? Opened : new() { chestType = reward.type };
        popup.GetComponent<ChestRewardPopup>()!.InitializePopup(chest, reward.Content, granted.Arrival, granted.Source, seen, () => isDone = true);
        PopupController.Instance.ShowPopup(popup);
        yield return Wait.Until(() => isDone);
    }

    internal static ChestRewardPopup? Opening => PopupController.Instance.GetPopup(POPUPS.CHEST_REWARD_POPUP, true)?.GetComponent<ChestRewardPopup>();

    /// <summary>Buys the bonus item of the open chest for cash.</summary>
    public async Task BuyBonusItemOnCash(Chest chest, int cost)
    {
        if (Utils.CheckAndShowOfflinePopup()) LetGoOn();
        else OnBonusItemPurchaseResponse(await Server.Call<BonusItemPurchaseResponse>("/user/grantBonusItem", new BuyBonusItem
        {
            chest = chest.Number, cost = cost,
        }));
    }

    private static void OnBonusItemPurchaseResponse(ResponsePayload<BonusItemPurchaseResponse> answer)
    {
        if (answer is { Success: true, Payload.bonusItem: { } pieces })
        {
            Opening?.OnBonusItemPurchaseResponse(pieces);
            return;
        }
        TW.StatsController.CountV2("debug", 1, "chest_debug", "bonus_item", "data_null");
        Claim.Explain(answer);
        LetGoOn();
    }

    private static void LetGoOn()
    {
        Opening?.ResetCashButtonSpinner();
        ActionUpdateTapChestRewardPopup.Create(false, 0).RunAction();
    }

    /// <summary>Adds the chest that the player has won in a game: the table tells of it before any receipt does.</summary>
    internal void OnWon(WinMeta? win)
    {
        if (win is not { ChestSlot: { Length: > 0 } slot, ChestType: { Length: > 0 } type } || win.UserId != DuzuCache.Pid) return;
        var id = $"{DuzuCache.Pid}_{win.ChestCount}";
        if (!seen_.Add(id) || !_victoryChestModule.AddToChestSlot(slot, id, type)) return;
        untold_ = UserController.GetCurrentUser()!.GetChestSlotAt(slot);
        Tell();
    }

    /// <summary>Returns the last chest that no game's result has shown, and forgets it.</summary>
    internal Chest? TakeUntold()
    {
        var chest = untold_;
        untold_ = null;
        return chest;
    }

    internal bool HasUntold => untold_ != null;

    public int ReadyCount => _victoryChestModule.SlotIds.Count(slot => _victoryChestModule.GetStatus(slot) == ChestStatus.OPEN);
    /// <summary>Whether all chest slots are full, so that a win brings no chest.</summary>
    public bool AreSlotsFull => _victoryChestModule.GetChestSlotStatusCode() is { Length: > 0 } code && !code.Contains('0');

    /// <summary>Tells the player before a game when there is no room for another chest.</summary>
    public void TellIfSlotsAreFull()
    {
        if (AreSlotsFull) Toast.Show("CHEST_SLOTS_FULL");
    }

    public static string Token(string type) => $"CHEST_{type}_TEXT_TOKEN";
    public static string Art(string type, bool isOpen = false) => Pictures.Find("chest", type, isOpen ? "open" : "") ?? "Art/chest";
}
