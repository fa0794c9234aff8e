using System.Collections;

namespace Duzu;

/// <summary>What can be in a chest, with its odds, and the ways to open it.</summary>
public sealed class ChestPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label HeaderText = null!, StatusText = null!, PriceText = null!;
    [Bound] private Picture ChestContainer = null!;
    [Bound] private ChestContent Item = null!;
    [Bound] private SceneObject Always = null!, Perhaps = null!, PerhapsLayer = null!, OpenNowPrice = null!;
    [Bound] private Button UnlockButton = null!, OpenNowButton = null!, ClipButton = null!, GetItButton = null!;
    private const string Clips = AdsController.RewardedPlacements.CHEST_TIMER;

    private int slot_;
    private WonChest chest_ = new();
    private Action? getIt_;

    /// <summary>Which one it is, and the buttons that lead on: newcomers are shown them.</summary>
    internal (int Number, Button Unlock, Button OpenNow) Ways => (chest_.number, UnlockButton, OpenNowButton);

    public void InitializePopup(int slot) => InitializePopup(slot, ChestController.Instance.Chests.slots[slot]);

    /// <summary>One that the store sells.</summary>
    /// <param name="getIt">Leads to what brings it, where that has to be bought.</param>
    /// <param name="from">What that is: a text.</param>
    public void InitializePopup(KnownChest sold, Action? getIt = null, string from = "")
    {
        InitializePopup(-1, new WonChest { type = sold.type });
        getIt_ = getIt;
        GetItButton.Object.SetActive(getIt != null);
        if (getIt != null) GetItButton.Label!.UpdateTokenAndRefresh(from);
    }

    private bool IsForSale => slot_ < 0;

    private void InitializePopup(int slot, WonChest chest)
    {
        (slot_, chest_, getIt_) = (slot, chest, null);
        GetItButton.Object.SetActive(false);
        ChestContainer.Art = ChestController.Art(chest_.type);
        HeaderText.UpdateTokenAndRefresh(ChestController.Token(chest_.type));
        foreach (var old in Always.Children.Concat(Perhaps.Children).Where(child => child.GetComponent<ChestContent>() != null && child != Item.Object).ToArray()) old.Destroy();
        if (ChestController.Instance.GetChestInfo(chest_.type) is not { } kind) return;
        static string Short(int number) => Utils.GetLocaleNumber(number, compressToK: number >= 3_000, spaceForCompression: false);
        static string Range(int[] range) => range[0] == range[1] ? Short(range[0]) : $"{Short(range[0])}–{Short(range[1])}";
        Views.Copy(Item, Always).Show("Art/coins-medium", Range(kind.coins));
        Views.Copy(Item, Always).Show("Art/cash", Range(kind.cash));
        if (kind.pieces is [_, > 0]) Views.Copy(Item, Always).Show(Duzu.Art.Pictures.Find("fragment", "COMMON")!, Range(kind.pieces));
        foreach (var (art, text) in ChestContent.Describe(kind.always)) Views.Copy(Item, Always).Show(art, text);
        foreach (var chance in kind.perhaps)
            foreach (var (art, text) in ChestContent.Describe(chance.reward)) Views.Copy(Item, Perhaps).Show(art, text, $"{chance.percent:0.##}%");
        PerhapsLayer.SetActive(kind.perhaps.Length > 0);
    }

    public void OnPopupEnable()
    {
        Schedule(Refresh, 0, .5f);
        ChestController.Instance.ChestsChanged += Renew;
    }

    public void OnPopupDisable()
    {
        CancelAll();
        ChestController.Instance.ChestsChanged -= Renew;
    }

    /// <summary>The same chest may have begun to unlock; another one in its place is none of this popup's.</summary>
    private void Renew()
    {
        if (IsForSale) return;
        if (ChestController.Instance.Chests.slots.ElementAtOrDefault(slot_) is { } chest && chest.number == chest_.number) chest_ = chest;
        else Hide();
        Refresh();
    }

    private int Price => IsForSale ? ChestController.Instance.GetChestInfo(chest_.type)?.price ?? 0 : ChestController.Instance.GetCashToOpen(chest_);

    private void Refresh()
    {
        var sold = IsForSale && Price > 0 ? ChestController.Instance.GetChestInfo(chest_.type) : null;
        StatusText.Object.SetActive(!IsForSale || sold?.buyCountRemaining >= 0);
        // Some are only won, and can be looked at where they are promised.
        OpenNowButton.Object.SetActive(getIt_ == null && (!IsForSale || sold != null && ChestController.Instance.GetTimeUntilSold(sold) == 0));
        PriceText.Text = Utils.GetLocaleNumber(Price);
        ClipButton.Object.SetActive(!IsForSale && ChestController.Instance.GetStatus(chest_) == ChestStatus.UNLOCKING && AdsController.Instance.IsVideoAvailable(Clips));
        ClipButton.Label!.UpdateTextAndRefresh("−" + Utils.FormatOneTime(60 * AdsController.Instance.GetPlacement(Clips).minutes));
        if (IsForSale)
        {
            UnlockButton.Object.SetActive(false);
            if (sold != null) StatusText.UpdateTokenAndRefresh(sold.buyCountRemaining == 0 ? "CHEST_MORE_IN" : "CHEST_LEFT_TODAY",
                new Dictionary<string, string> { ["NUM"] = $"{sold.buyCountRemaining}", ["TIME"] = LobbyCard.TimeText((ChestController.Instance.GetTimeUntilSold(sold) + 999) / 1000) });
            return;
        }
        var status = ChestController.Instance.GetStatus(chest_);
        var time = LobbyCard.TimeText((ChestController.Instance.GetTimeLeft(chest_) + 999) / 1000);
        StatusText.UpdateTokenAndRefresh(status switch
        {
            ChestStatus.OPEN => "CHEST_IS_READY", ChestStatus.UNLOCKING => "CHEST_OPENS_IN", ChestStatus.QUEUED => "CHEST_IS_NEXT", ChestStatus.QUABLE => "CHEST_CAN_QUEUE",
            _ => ChestController.Instance.IsUnlockQueueFull ? "CHEST_QUEUE_FULL" : "CHEST_NEEDS_TIME",
        }, new Dictionary<string, string> { ["TIME"] = time });
        UnlockButton.Object.SetActive(status == ChestStatus.QUABLE || status == ChestStatus.LOCKED && !ChestController.Instance.IsUnlockQueueFull);
        UnlockButton.Label!.UpdateTokenAndRefresh(status == ChestStatus.QUABLE ? "CHEST_QUEUE" : "CHEST_UNLOCK");
        OpenNowPrice.SetActive(status != ChestStatus.OPEN);
    }

    private void ShowChestHelpPopup()
    {
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.CHEST_RULES_POPUP).RunAction();
    }

    /// <summary>A clip shortens the time.</summary>
    private void OnClickClipButton() => StartRoutine(WatchClip(slot_));

    private static IEnumerator WatchClip(int slot)
    {
        AdsController.Instance.ShowRewardedVideo(Clips, customParams: new() { ["slotIndex"] = ChestController.SlotId(slot) });
        yield return Wait.Until(() => !PopupController.Instance.IsActive(POPUPS.HOUSE_AD_POPUP));
        Log.Watch(ChestController.Instance.Refresh());
    }

    private async Task OnClickStartUnlockButton()
    {
        if (Utils.CheckAndShowOfflinePopup()) return;
        SoundManager.Instance.PlayClickSound();
        Utils.ShowSpinner(UnlockButton.Object);
        var isUnlocked = await (ChestController.Instance.GetStatus(chest_) == ChestStatus.QUABLE ? Queue() : Unlock());
        Utils.HideSpinner(UnlockButton.Object, changeDisableState: true);
        // The popup stays: now it can be hurried.
        if (!isUnlocked) await ChestController.Instance.Refresh();
    }

    private async Task<bool> Unlock()
    {
        var answer = await Server.Call<ChestUnlockResponse>("/user/unlockChest", new UnlockChest { slot_id = ChestController.SlotId(slot_), chest_type = chest_.type });
        if (answer.Success) ChestController.Instance.Change(books => books.Unlock(answer.Payload!.slotId, answer.Payload.timeToUnlock));
        return answer.Success;
    }

    private async Task<bool> Queue()
    {
        var answer = await Server.Call<UnlockQueueResponse>("/user/addToChestUnlockQueue", new QueueChest { slotId = ChestController.SlotId(slot_), chestType = chest_.type });
        if (answer.Payload?.queuedItem is not { } waiting) return false;
        ChestController.Instance.Change(books => books.Add(waiting));
        return true;
    }

    private async Task OnClickOpenNowButton()
    {
        if (IsForSale) await Buy(OpenNowButton, ChestController.Instance.GetChestInfo(chest_.type)!);
        else if (Price is var price && (price == 0 || await Agree(price, "chest"))) await Open(OpenNowButton, slot_, ChestContainer.Frame, price);
    }

    private void OnClickGetItButton()
    {
        SoundManager.Instance.PlayClickSound();
        var getIt = getIt_;
        Hide();
        getIt?.Invoke();
    }

    /// <summary>Asks first: a tap on a price is quickly done. Who has too little is told where there is more.</summary>
    internal static async Task<bool> Agree(int cash, string from)
    {
        if (UserController.Instance.IsInsufficientCurrency("cash", cash))
        {
            ActionShowInsufficientFundsPopup.Create("cash", cash, false, from).RunAction();
            return false;
        }
        return await PurchaseConfirmation.Ask(ItemTypes.Cash, cash);
    }

    private async Task Buy(Button button, KnownChest chest)
    {
        if (!await Agree(chest.price, "store_chest_purchase")) return;
        TW.StatsController.CountV2("button", chest.price, "purchase_Card_store", "purchase_card_store", "purchase_Card_store", chest.type, "cash");
        ChestRewardPopup.LastType = chest.type;
        var request = new PurchaseWithGameCurrency { purchaseItem = PurchaseItems.CHEST_ON_STORE, chestType = chest.type, featureName = "storeChest", purchaseWith = "cash", purchase_amount = $"{chest.price}" };
        if (await Claim.Take<ChestOpenResponse>(button, "/payment/purchaseWithGameCurrencyNew", request, ChestContainer.Frame) is { } opened) ChestController.Instance.Change(books => books.Buy(chest.type, opened.chestSlots));
    }

    /// <param name="cash">What the player agrees to pay for it.</param>
    internal static async Task Open(Button button, int slot, Frame from, int cash = 0)
    {
        var request = new OpenChest { slot_id = ChestController.SlotId(slot), chest_type = ChestController.Instance.Chests.slots[slot].type, cash_amount = cash > 0 ? cash : null };
        // Answers may leave out what kind of chest it was.
        ChestRewardPopup.LastType = request.chest_type;
        if (await Claim.Take<ChestOpenResponse>(button, "/user/openChest", request, from) != null) ChestController.Instance.Change(books => books.Remove(request.slot_id));
        else await ChestController.Instance.Refresh();
    }
}

/// <summary>One thing that is in a chest, or may be.</summary>
public sealed class ChestContent : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Amount = null!, Odds = null!;
    [Bound] private SceneObject Unknown = null!;

    public void Show(string art, string amount, string odds = "")
    {
        (Icon.Art, Amount.Text, Odds.Text) = (art, amount, odds);
        Unknown.SetActive(amount.Length == 0);
        Amount.Object.SetActive(amount.Length > 0);
        Odds.Object.SetActive(odds.Length > 0);
    }

    /// <summary>Pictures and amounts; what will be a surprise has no amount.</summary>
    internal static IEnumerable<(string Art, string Amount)> Describe(JSONNode reward)
    {
        if (reward.Has("surprise")) yield return ($"Art/reward-card-{reward["surprise"]["rarity"].Text.ToLowerInvariant()}", "");
        foreach (var (rarity, count) in reward["fragments"]["reward"]["grantedFragmentsByRarity"].Entries) yield return (Duzu.Art.Pictures.Find("fragment", rarity)!, $"×{count.Int}");
        // Who has no album gets something else for its packs.
        foreach (var pack in TokkaraPassReward.DeserializeBulk(reward).Where(part => part.type == TokkaraPassReward.RewardType.albumCardPack).Select(RewardsResolver.ResolveWithFallback).OfType<TokkaraPassReward>())
            yield return (RewardRendererHelper.GetRenderValues(pack).Art, pack.IsMoney ? Utils.GetLocaleNumber(pack.point) : "×1");
    }
}

public static partial class StoreSections
{
    public static readonly StoreSection Chests = new()
    {
        Name = "chests", Tab = StoreTab.Chests, Token = "STORE_TAB_CHESTS", News = "STORE_CHESTS_NEWS",
        Goods = () => ChestController.Instance.Chests.kinds.Where(chest => chest.price > 0).Select(Sell),
    };

    private static StoreGoods Sell(KnownChest chest) => new()
    {
        Name = LanguageManager.Instance.GetText(ChestController.Token(chest.type)), Picture = ChestController.Art(chest.type),
        Currency = "Art/cash", Price = Utils.GetLocaleNumber(chest.price), Wait = () => ChestController.Instance.GetTimeUntilSold(chest) / 1000,
        // Nobody buys one without having seen the odds.
        Buy = _ => Show(chest), Show = () => Show(chest),
    };

    internal static void Show(KnownChest chest) => Show(chest.type);

    /// <summary>False for a type that nobody has described.</summary>
    /// <param name="type">"GOLD".</param>
    /// <param name="getIt">Leads to what brings it, where that has to be bought.</param>
    /// <param name="from">What that is: a text.</param>
    internal static bool Show(string type, Action? getIt = null, string from = "")
    {
        if (ChestController.Instance.GetChestInfo(type) is not { } chest || PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_POPUP) is not { } popup) return false;
        popup.GetComponent<ChestPopup>()!.InitializePopup(chest, getIt, from);
        PopupController.Instance.ShowPopup(popup);
        return true;
    }
}

public static partial class RewardPreviewHandler
{
    /// <summary>Whoever pays for a bundle with a chest in it can see the odds, too.</summary>
    public static readonly bool Chests = Add(TokkaraPassReward.RewardType.chest, reward =>
    {
        if (ChestController.Instance.GetChestInfo(reward.chestName) is { } chest) StoreSections.Show(chest);
    });
}
