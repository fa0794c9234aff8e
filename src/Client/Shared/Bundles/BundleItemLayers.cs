/*
 * Draws the contents of a bundle as a row of cards. Fill clears the row's earlier copies, settles
 * which thing each item stands for, and copies the template for each one left. A card's initialise
 * then turns the item into a reward, picks a layer by the item's type, turns it on and hands it
 * the data it shows. Layers are only turned on here and none is turned off, so a card takes one
 * item in its life, and a changed bundle needs new cards from Fill.
 */
using Duzu.Art;

namespace Duzu;

/// <summary>One thing of a bundle. Each kind has a layer of its own, which knows how to show it; a tap shows more of it.</summary>
public sealed class BundlePopupCard : Component
{
    /// <summary>
    /// Holds what the card shows. SetSizeAndPosition scales and moves this object and leaves the
    /// card's own frame alone.
    /// </summary>
    [Bound] private SceneObject RewardImage = null!;
    [Bound] private BundleCashLayer CashLayer = null!;
    [Bound] private BundleCoinLayer CoinLayer = null!;
    [Bound] private BundleObjectLayer ObjectLayer = null!;
    [Bound] private BundleXPLayer XPLayer = null!;
    [Bound] private BundleVoiceLayer VoiceLayer = null!;
    [Bound] private BundleBoosterLayer BoosterLayer = null!;
    [Bound] private BundleChestLayer ChestLayer = null!;
    [Bound] private BundleFragmentsLayer FragmentsLayer = null!;
    [Bound] private BundleMetaOfferItem MetaOfferLayer = null!;
    [Bound] private SceneObject NoAdsLayer = null!;
    private TokkaraPassReward reward_ = new();

    /// <summary>
    /// The handler reads reward_ at the moment of the tap, so it can be attached before initialise
    /// has set the reward.
    /// </summary>
    protected override void OnCreated() => GetComponent<Button>()!.Clicked += () => RewardPreviewHandler.TryShowPreview(reward_);

    public void initialise(BundleItem bundleItem)
    {
        // Set first, because the button's state, a later tap and some of the layers below all work
        // from the reward and not from the item.
        reward_ = TokkaraPassReward.Of(bundleItem);
        GetComponent<Button>()!.Interactable = RewardPreviewHandler.HasPreview(reward_);
        switch (bundleItem.Type)
        {
            // Both types share one layer, so gems get the heap pictures of cash.
            case "cash" or "gems": Open(CashLayer).Init(bundleItem.Quantity); break;
            case "coins": Open(CoinLayer).Init(bundleItem.Quantity); break;
            case "xp": Open(XPLayer).Init(bundleItem.Quantity); break;
            case "voice_time": Open(VoiceLayer).Init(bundleItem.Param("voice_time").Long); break;
            case "booster": Open(BoosterLayer).Init(reward_); break;
            case "chest": Open(ChestLayer).Init(bundleItem.GetId()); break;
            case "fragments": Open(FragmentsLayer).Init(bundleItem.Param("fragmentRange"), bundleItem.Param("rarity").Text); break;
            case "eventProgress" or "weeklyEventDayCompletion": Open(MetaOfferLayer).Init(bundleItem); break;
            case "noAdsPack": NoAdsLayer.SetActive(true); break;
            // Takes every type without a case above. The rental part needs its own call, as the
            // reward passed to Init doesn't set it; a null there hides the container.
            default:
                Open(ObjectLayer).Init(reward_);
                ObjectLayer.ShowRentalContainer(bundleItem.rentalItemMeta);
                break;
        }
    }

    /// <summary>
    /// Gives the layer back so that Init can be chained to it.
    /// </summary>
    private static T Open<T>(T layer) where T : Component
    {
        layer.Object.SetActive(true);
        return layer;
    }

    /// <summary>Sets the size and the place of what the card shows, but not of the card, so that its neighbours keep their places.</summary>
    public void SetSizeAndPosition(float scale, float yOffset) => (RewardImage.Frame.Scale, RewardImage.Frame.AnchoredPosition) = (new(scale), new(0, yOffset));

    /// <summary>Fills a row with a card for each thing; what the player has already isn't among them.</summary>
    public static List<BundlePopupCard> Fill(BundlePopupCard template, SceneObject row, IEnumerable<BundleItem> items)
    {
        // The template may stand in the row itself, so it is spared; Fill still has to copy it.
        // ToArray completes the list before the first card is destroyed.
        foreach (var old in row.GetComponentsInChildren<BundlePopupCard>(true).Where(card => card != template).ToArray()) old.Object.Destroy();
        // An item with fallbacks becomes the first candidate the player lacks, or null when all
        // are owned, which OfType drops. The result can therefore be shorter than the items given,
        // but keeps their order. ToList is what runs the query and so makes the cards.
        return items.Select(item => item.ResolveBundleItemForDisplay()).OfType<BundleItem>()
            .Where(item => TokkaraPassReward.Of(item).type != TokkaraPassReward.RewardType.none).Select(item =>
            {
                var card = Views.Copy(template, row);
                card.initialise(item);
                return card;
            }).ToList();
    }
}

public sealed class BundleCashLayer : Component
{
    [Bound] private Picture cashLayerRef = null!;
    [Bound] private Label cashAmount_ = null!;

    public void Init(int cashAmount)
    {
        // Heap gives null only for rewards that are neither coins nor cash, so the result is there
        // for any amount. Its limits belong to the higher step: 49 gives "Art/cash-small", 50
        // gives "Art/cash-medium".
        cashLayerRef.Art = BundleItemCard.Heap(new(TokkaraPassReward.RewardType.cash, cashAmount))!;
        cashAmount_.Text = Utils.GetLocaleNumber(cashAmount);
    }
}

public sealed class BundleCoinLayer : Component
{
    [Bound] private Picture coinLayerRef = null!;
    [Bound] private Label coinAmount_ = null!;

    public void Init(int coinAmount)
    {
        // As with cash, a limit belongs to the higher step: 999 gives "Art/coin", 1000 gives
        // "Art/coins-small".
        coinLayerRef.Art = BundleItemCard.Heap(new(TokkaraPassReward.RewardType.coins, coinAmount))!;
        coinAmount_.Text = Utils.GetLocaleNumber(coinAmount);
    }
}

/// <summary>Shows what can be owned, and packs of stickers.</summary>
public sealed class BundleObjectLayer : Component
{
    /// <summary>The thing's own picture, and the picture of its kind, which shows until the first has come.</summary>
    [Bound] private Picture AssetPlaceholder = null!, AssetIcon = null!;
    [Bound] private Label AssetText = null!, rentalItemDurationText = null!;
    [Bound] private SceneObject rentalItemContainer = null!;
    private TokkaraPassReward reward_ = new();

    /// <summary>
    /// An inventory update draws the layer again, which is how the thing's own picture replaces
    /// that of its kind once it is no longer on its way.
    /// </summary>
    protected override void OnEnabled() => Follow(InventoryController.Instance.OnInventoryUpdate, Refresh);

    public void Init(TokkaraPassReward reward)
    {
        reward_ = reward;
        Refresh();
    }

    /// <summary>
    /// Runs from Init and again on inventory updates, so it sets everything from reward_ alone. One
    /// of the two pictures is on at a time, and the thing's own Art is set only when it has come.
    /// </summary>
    private void Refresh()
    {
        var (look, isOnItsWay) = (RewardRendererHelper.GetRenderValues(reward_), RewardAssets.IsOnItsWay(reward_));
        AssetText.UpdateTokenAndRefresh(look.Token);
        AssetIcon.Art = Pictures.Find("reward", $"{reward_.type}") ?? "";
        AssetIcon.Object.SetActive(isOnItsWay);
        AssetPlaceholder.Object.SetActive(!isOnItsWay);
        if (!isOnItsWay) AssetPlaceholder.Art = look.Art;
    }

    /// <param name="rentItemMeta">How long it's lent for; null for what is kept.</param>
    public void ShowRentalContainer(RentedAsset? rentItemMeta)
    {
        // A null fails the pattern just as a duration of 0 does, so either hides the container.
        rentalItemContainer.SetActive(rentItemMeta is { rentDur: > 0 });
        // The duration is in milliseconds and TimeText takes seconds: 3,600,000 becomes 3,600.
        if (rentItemMeta != null) rentalItemDurationText.Text = LobbyCard.TimeText(rentItemMeta.rentDur / 1000);
    }
}

public sealed class BundleChestLayer : Component
{
    [Bound] private Picture currentChestImageComp = null!;
    [Bound] private Label chestDescription_ = null!;

    public void Init(string chestValue)
    {
        currentChestImageComp.Art = Pictures.Find("chest", chestValue) ?? "";
        chestDescription_.UpdateTokenAndRefresh(GetTextToken(chestValue));
    }

    /// <summary>
    /// BundleItemCard builds its chest token in the same form; the two must stay alike for a chest
    /// to have the same name on both cards.
    /// </summary>
    public static string GetTextToken(string chestValue) => $"CHEST_{chestValue}_TEXT_TOKEN";
}

public sealed class BundleBoosterLayer : Component
{
    [Bound] private Picture boosterLayer = null!;
    /// <summary>The booster's name: how long it works depends on the player.</summary>
    [Bound] private Label boosterDuration_ = null!;

    public void Init(TokkaraPassReward reward) => RewardRendererHelper.Apply(RewardRendererHelper.GetRenderValues(reward), boosterLayer, boosterDuration_);
}

public sealed class BundleFragmentsLayer : Component
{
    [Bound] private Picture BaseFragment = null!;
    [Bound] private Label description_ = null!;

    /// <param name="fragmentRange">The fewest and the most pieces.</param>
    /// <param name="rarity">"RARE"; empty for any.</param>
    public void Init(JSONNode fragmentRange, string rarity)
    {
        // An empty rarity borrows the picture for "COMMON", though the pieces may be of any
        // rarity.
        BaseFragment.Art = Pictures.Find("fragment", rarity.Length > 0 ? rarity : "COMMON") ?? "";
        // The range is read by position: [5, 10] fills FROM with 5 and TO with 10.
        description_.UpdateTokenAndRefresh("BUNDLE_FRAGMENTS", ("FROM", fragmentRange[0].Text), ("TO", fragmentRange[1].Text));
    }
}

public sealed class BundleVoiceLayer : Component
{
    [Bound] private Label voiceDuration_ = null!;

    /// <param name="voiceTime">The time for voice chat, in milliseconds.</param>
    public void Init(long voiceTime) => voiceDuration_.Text = GetText(voiceTime);

    /// <summary>
    /// Less than a full second gives no text. Whole-number division drops the rest above that, so
    /// 1500 is shown as 1 second.
    /// </summary>
    private static string GetText(long voiceTime) => voiceTime < 1000 ? "" : LobbyCard.TimeText(voiceTime / 1000);
}

public sealed class BundleXPLayer : Component
{
    [Bound] private Label xpAmount_ = null!;

    public void Init(int xpAmount) => xpAmount_.Text = Utils.GetLocaleNumber(xpAmount);
}
