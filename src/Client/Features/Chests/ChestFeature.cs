/*
 * Connects chests to the rest of the client. Logins, receipts, purchases and game results go to
 * ChestController and its victory and store modules, which hold the state, while granted perks are
 * written straight to the current user. The rows declare the lobby entry, the store section and
 * the reward preview; the last two lead to ChestPopup. After a game, Show decides whether a chest
 * may be due, and HandleChest waits for it, takes it from the controller and brings it to the
 * result.
 */
using System.Collections;

namespace Duzu;

public sealed class ChestFeature : Feature
{
    private static ChestController Chests => ChestController.Instance;

    /// <summary>
    /// The list is built anew at each read, but chestsSection_ is one shared object. The lambdas
    /// ask the controller when they are called, so they see the chests as they are then.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        chestsSection_,
        new ServerDocument("ChestConfiguration", "chestConfigVersion", "tw:t:ChestConfigVersion")
            { Document = "chest_config", Version = "chest_config_version", Take = types => Chests.Take(ChestConfiguration.Read(types)) },
        // Surprises come mostly from chests. What one is shows only when it comes.
        new CountedReward("surprise", "Art/gift", "EXCITING_SURPRISE") { IsThing = true },
        new ChestAmounts(type => Chests.GetChestInfo(type) is { } chest ? ChestPopup.AmountsOf(chest) : []),
        new AtTable<TurnAckPacket>(turn => Chests.OnWon(turn.Win)), new AtTable<GameEndPacket>(end => Chests.OnWon(end.WinMeta)),
        // A chest that came too late for the last result is seen only in the lobby.
        new AtTable<BootCollectPacket>(_ => Chests.TakeUntold()),
        new LobbyEntry
        {
            Name = "chests", Place = LobbyPlace.Row, View = "Widgets/ChestSlots", FeatureSprite = "Art/chest-gold", TitleText = "STORE_TAB_CHESTS",
            IsThere = () => Chests.getVictoryChestModule().SlotIds.Count > 0, Badge = () => Chests.ReadyCount, OnCardClick = static () => { },
        },
        // Whoever pays for a bundle with a chest in it can see the odds, too.
        new RewardPreview(TokkaraPassReward.RewardType.chest, reward => ChestPopup.Show(reward.chestName, feature: reward.chestFeature))
        {
            CanShow = reward => Chests.GetChestInfo(reward.chestName) != null,
            Offer = (reward, getIt, from) => ChestPopup.Show(reward.chestName, getIt, from, reward.chestFeature),
        },
    ];

    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) Chests.Take(answer.user.Part<ChestsLogin>(), isLogin: true);
        var untilMore = answer.user.Node["time_remaining_in_next_collect"].Long;
        // The answer holds the seconds still to wait, but TimeToNextAd is a point in time, from
        // which ChestPopup subtracts the present second. A wait of 90 at second 1,000 is kept as
        // 1,090; zero or less is kept as 0, which the popup shows as no wait.
        Chests.getVictoryChestModule().TimeToNextAd = untilMore > 0 ? Utils.SecondsNow() + untilMore : 0;
    }

    public override string ChestSlotStatus => Chests.getVictoryChestModule().GetChestSlotStatusCode();

    public override void OnExtendedLogin(UserGetExtendedResponse answer) => Chests.OnUserExtended(answer.Part<ChestRewardIntegrationResponse>());
    /// <summary>
    /// ChestPopup fetches a receipt when a request is refused or fails, so slots that another
    /// device has changed are put right here.
    /// </summary>
    public override void OnReceipt(ReceiptGetResponse receipt) => Chests.Take(receipt.Part<ChestsLogin>());
    public override void OnPurchase(PurchaseResult result) => Chests.Take(result.Part<ChestsLogin>());

    /// <summary>Applies the perks that give a fifth chest slot, or a longer queue of chests to unlock.</summary>
    public override void OnGranted(DuzuRewards rewards)
    {
        if (UserController.GetCurrentUser() is not { } user) return;
        if (rewards.perks.Find(perk => perk.type == TokkaraPassReward.RewardType.FIFTH_CHEST_SLOT) is { } place)
        {
            // The duration is in hours, and one of zero or less never ends.
            var until = place.duration > 0 ? Clock.UtcNow.AddHours(place.duration) : DateTime.MaxValue;
            // Grants don't add up; the later end wins. With 48 hours left, a grant of 24 changes
            // nothing, and one of 72 leaves 72.
            if (until > user.FifthChestSlotUntil) user.FifthChestSlotUntil = until;
        }
        if (rewards.chestQueueData is not { } queue) return;
        user.ChestQueue.enabled = queue.enabled;
        user.ChestQueue.Take(queue.maxLength, queue.lentLeft);
    }

    public override void OnLobby(LobbyComponent lobby)
    {
        var variant = ExperimentController.Variant(ExperimentNames.DUZU_CHEST_FRAGMENT_GRANT);
        TW.StatsController.CountV2("debug", variant, "chest_slot", variant > 1 ? "enabled" : "disabled");
        if (Store.shouldShowChestOnStoreToolTip) TW.StatsController.CountV2("debug", 1, "store_reddot", "store_chest_reddot");
    }

    public override void OnGameStart() => Chests.TellIfSlotsAreFull();

    private static StoreChestModule Store => ChestController.Instance.getStoreChestModule();

    /// <summary>
    /// A chest without a price can only be won, so the cards and the counting in Opened use the
    /// same filter. Change both together, or chests would be counted that nobody sees.
    /// </summary>
    private static readonly StoreSection chestsSection_ = new()
    {
        Name = "chests", Tab = StoreSectionType.Chests, Token = "STORE_TAB_CHESTS", News = "STORE_CHESTS_NEWS",
        HasNews = () => Store.shouldShowChestOnStoreToolTip,
        NewsAction = new ChestOnStoreButtonAction(() => Store.shouldShowChestOnStoreToolTip = false), CardView = "Widgets/StoreChestCard",
        GetCardsData = () => Store.ChestConfig.Where(chest => Store.GetPurchaseAmount(chest) > 0).Select(Sell),
        Opened = () =>
        {
            foreach (var chest in Store.ChestConfig.Where(chest => Store.GetPurchaseAmount(chest) > 0))
            {
                TW.StatsController.CountV2("debug", 1, "store_chest_visible", chest.chestName);
                if (Store.GetStoreChestBuyCount(chest.chestName) == 0) StoreChestModule.CountVisibility(chest.chestName, 0);
            }
        },
    };

    private static StoreFeatureCardData Sell(ChestInfo chest) => new()
    {
        title = LanguageManager.Instance.GetText(ChestController.Token(chest.chestType)), Picture = ChestController.Art(chest.chestType),
        Currency = "Art/cash", price = Utils.GetLocaleNumber(Store.GetPurchaseAmount(chest)), OfferLeft = () => Store.GetTimeUntilSold(chest.chestName) / 1000,
        // Nobody buys one without having seen the odds.
        OnCardClicked = _ => OnPreviewClick(chest), Show = () => OnPreviewClick(chest),
    };

    /// <summary>
    /// Gives the popup the store's feature id, by which it looks up the chest's album packs, but no
    /// getIt, so that it keeps its own button to buy with cash.
    /// </summary>
    private static void OnPreviewClick(ChestInfo chest)
    {
        var price = Store.GetPurchaseAmount(chest);
        TW.StatsController.CountV2("button", 1, "slot", $"{Store.GetStoreChestBuyCount(chest.chestName)}", $"{price}", chest.chestName);
        TW.StatsController.CountV2("popup", price, "store_cards_preview", "open", chest.chestName);
        ChestPopup.Show(chest, feature: ConstantsDuzu.CHEST_FEATURE_ID_STORE);
    }

    // The first game brings a chest, also to players who lose it.
    public override IEnumerator? Show(FinishedGame game) =>
        VictoryChestModule.IsChestFeaturePresent()
            && (game.MyRank == 1 || ChestController.Instance.HasUntold || UserController.GetCurrentUser()?.userData_.games_played <= 1)
            ? HandleChest(game) : null;

    private static IEnumerator HandleChest(FinishedGame game)
    {
        const int onStall = 20;
        // Has and Bring use the same number. If the game already has something there, this stops
        // before a chest is taken, and the chest stays untold.
        if (game.Has(onStall)) yield break;
        var chests = ChestController.Instance;
        // The chest may come later than the result. The wait may also end without one, hence the
        // check for null that follows.
        yield return game.Until(() => chests.HasUntold);
        if (chests.TakeUntold() is not { } won)
        {
            // A winner whose slots are full is offered the layer that says so. Offline, or without
            // a win, the missing chest is passed over in silence.
            if (game.MyRank == 1 && chests.AreSlotsFull && !GameController.Instance.IsOffline())
                game.Offer(new(0, "Widgets/ChestFullLayer"));
            yield break;
        }
        TW.StatsController.CountV2("chest", 1, "chest_reward", $"{won.Number}", won.chestType, won.chestId);
        if (chests.AreSlotsFull) TW.StatsController.CountV2("chest", 1, "chest_reward", "", "slot_full", "", GameController.Instance.Game?.RoomId ?? "");
        // The time to unlock is in milliseconds, and the card rounds it up to whole seconds: 1,500
        // gives 2,499 / 1,000 = 2. A type that nobody has described gives 0, so the card shows
        // neither a time nor a clock.
        var (name, opens) = (ChestController.Token(won.chestType), chests.GetChestInfo(won.chestType)?.timeToUnlock ?? 0);
        game.Bring(new(onStall, ChestController.Art(won.chestType), opens > 0 ? LobbyCard.TimeText((opens + 999) / 1000) : "", name)
        {
            Sign = opens > 0 ? "Art/clock" : "", Missed = () => Toast.Show("CHEST_WON", ("CHEST", LanguageManager.Instance.GetText(name))),
            Arrived = _ =>
            {
                TW.StatsController.CountV2("debug", 1, "chest_fragment ", won.chestType);
                SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_GLOW_RESULT_SCREEN, SOUNDPOOL.COMMON);
                return null;
            },
        });
    }

    public override IEnumerator? Show(DuzuRewards rewards) => Chests.SetChestRewards(rewards);
    public override int GrantOrder => -1;
}
