/*
 * Keeps a store card for the quest's pass up to date with name, price, discount, rewards and time
 * left. It fills itself whenever it's enabled and again when QuestController reports a change.
 * Tapping the card or its buy button only opens the promo popup; nothing is bought here.
 */
namespace Duzu;

/// <summary>Offers the quest's pass in the store, to whoever is on the quest without it.</summary>
public sealed class BuyPopupEventPassCard : Component
{
    internal const string Source = "store_screen";

    [Bound] private Label QuestName = null!, CutPrice = null!, OfferPercent = null!;
    [Bound] private SceneObject Rewards = null!, Discount = null!;
    [Bound] private BundleItemCard Reward = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private Button BuyButton = null!;

    private static QuestController Quest => QuestController.Instance;

    protected override void OnCreated()
    {
        GetComponent<Button>()!.Clicked += Open;
        BuyButton.Clicked += Open;
    }

    protected override void OnEnabled()
    {
        Follow(Quest.Changed, Show);
        Show();
    }

    private void Show()
    {
        Quest.GetPriceForEventPass(out var price, out var cutPrice, out var percent);
        // Without a price the card is left as it was, and the clock isn't started by this call.
        if (price.Length == 0) return;
        QuestName.UpdateTokenAndRefresh(Quest.GetEventData().NameToken);
        // Shows just the last two of the promo rewards, or fewer if there aren't two.
        BundleItemCard.Fill(Reward, Rewards, Quest.getEventPassPromoRewards().TakeLast(2));
        BuyButton.Label!.UpdateTextAndRefresh(price);
        // An empty old price means no discount, so the badge is hidden.
        Discount.SetActive(cutPrice.Length > 0);
        (CutPrice.Text, OfferPercent.Text) = ($"<s>{cutPrice}</s>", $"−{percent}");
        Clock.Count(() => Quest.SecondsLeft, StoreController.Instance.Tell);
    }

    private void OnInfo()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("popup", 1, "eventpass_store_info_popup", "open");
        ActionShowPopup.Create(POPUPS.EVENT_PASS_INFO_POPUP).RunAction();
    }

    /// <summary>Shows all that the pass brings, before anybody pays.</summary>
    private static void Open()
    {
        SoundManager.Instance.PlayClickSound();
        Quest.ShowPromoPopup(Source);
    }
}
