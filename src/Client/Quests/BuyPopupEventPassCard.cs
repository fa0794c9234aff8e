/*
 * Shows the quest's pass as a store card, and puts that card in the store while the player can
 * still buy the pass. Once enabled, the card fills itself, and again at every change of the quest
 * until it is disabled. Pressing the card or its button only opens the promotion popup; nothing is
 * bought here. StoreSections.EventPass asks IsOffered whether the section is there.
 */
namespace Duzu;

/// <summary>The quest's pass in the store, for whoever is on the quest without it.</summary>
public sealed class BuyPopupEventPassCard : Component
{
    [Bound] private Label QuestName = null!;
    [Bound] private SceneObject Rewards = null!;
    [Bound] private BundleItemCard Reward = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private Button BuyButton = null!;

    private static QuestController Quest => QuestController.Instance;

    /// <summary>
    /// The "or" joins the two states inside the pattern, so the test of the pass holds for both of
    /// them. A price of 0 means no offer.
    /// </summary>
    internal static bool IsOffered => Quest.GetEventState() is QuestEventState.SHOW_FIRST_UNLOCK or QuestEventState.EVENT_STARTED && Quest.Event is { hasPass: false, passPrice: > 0 };

    protected override void OnCreated()
    {
        GetComponent<Button>()!.Clicked += Open;
        BuyButton.Clicked += Open;
    }

    protected override void OnEnabled()
    {
        Quest.Changed += Show;
        Show();
    }

    protected override void OnDisabled()
    {
        // The controller may be gone before the card is.
        if (QuestController.NullableInstance is { } quest) quest.Changed -= Show;
    }

    private void Show()
    {
        QuestName.UpdateTokenAndRefresh(Quest.Event.name);
        // Merged first and cut afterwards, so the two that are shown end the merged list.
        BundleItemCard.Fill(Reward, Rewards, TokkaraPassReward.MergeRewards(BundleItemCard.Read(Quest.Event.milestones.Select(milestone => milestone.passReward))).TakeLast(2));
        BuyButton.Label!.UpdateTextAndRefresh(BundleController.PriceOf(QuestPacks.Pass, Quest.Event.passPrice));
        Clock.Count(() => Quest.SecondsLeft, StoreController.Instance.Tell);
    }

    /// <summary>All that it brings is told before anybody pays.</summary>
    private static void Open()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "quest_pass", "store_card", Quest.Event.id);
        ActionShowPopup.Create(POPUPS.QUEST_PASS_PROMO).RunAction();
    }
}

public static partial class StoreSections
{
    public static readonly StoreSection EventPass = new()
    {
        Name = "event_pass", Tab = StoreTab.Coins, Order = 2, View = "Widgets/EventPassStoreCard", Height = 276, IsThere = () => BuyPopupEventPassCard.IsOffered,
    };
}
