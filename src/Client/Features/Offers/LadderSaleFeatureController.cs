/*
 * Keeps the ladder for everybody and the one for newcomers up to date, and puts them in the lobby,
 * the store and a popup that comes up by itself. Logins, purchases and configuration documents
 * come in through the feature, which hands each to its ladder. The ladder then calls the
 * controller's Tell, which informs the views and plans its own next call for when a ladder begins
 * or ends. Lobby and store get functions, so they read a ladder's state when they ask.
 */
namespace Duzu;

/// <summary>Knows both ladders: the one for everybody, and the one for newcomers.</summary>
public sealed class LadderSaleFeatureController : AbstractController<LadderSaleFeatureController>
{
    public LadderSaleAbstract Sale { get; } = new LadderSaleEvent();
    public LadderSaleAbstract Starter { get; } = new StarterLadderEvent();

    /// <summary>Told when views have something new to show.</summary>
    public News Changed { get; } = new();

    /// <summary>
    /// The promised rewards are given as a function, so they are read from the steps left at the
    /// time of asking, not from those at the start.
    /// </summary>
    protected override void Initialize() => Follow(InventoryController.Instance.OnInventoryUpdate,
        new OwnedMeanwhile(this, () => Sale.Promised.Concat(Starter.Promised), UserController.Instance.StartExtendedUserDataGet).LookSoon);

    internal void Tell()
    {
        // Every refresh of a ladder comes through here, so the call planned earlier is dropped
        // first; otherwise planned calls would pile up.
        Cancel(nameof(Tell));
        var changes = new[] { Sale, Starter }.Select(ladder => ladder.SecondsToChange).Where(seconds => seconds > 0).ToArray();
        // Times are whole seconds, so one more is added to land after the change: if one ladder
        // ends in 500 seconds and the other begins in 120.7, the next call comes in 121. A ladder
        // with no change ahead gave 0 and was left out.
        if (changes.Length > 0) Schedule(Tell, Clock.UtcNow.AddSeconds(changes.Min() + 1));
        Changed.Tell();
        // The store's section for newcomers depends on CanShowLadder, so the store has to look
        // again too.
        StoreController.Instance.Tell();
    }
}

public sealed class LadderSalePopupAutoShow() : OfferAutoShow(POPUPS.LADDER_SALES_POPUP, "ladderSale", 400)
{
    private static LadderSaleAbstract Sale => LadderSaleFeatureController.Instance.Sale;

    /// <summary>
    /// Whether the ladder may come up by itself now; never right after the game was started. Ask only once for each showing, as every yes is counted.
    /// </summary>
    protected override bool IsThere() => !SceneController.Instance.IsLastScene(SceneController.LOADING_SCENE_NAME) && Sale.MayShowItself;
    /// <summary>
    /// Between games it is enough that a step is left; the limits for a login and a day are asked
    /// only in IsThere.
    /// </summary>
    protected override bool IsThereBetweenGames() => Sale.CanShowLadder;
    protected override SceneObject? Create(string source)
    {
        // Raises the login's count, which MayShowItself holds against the server's limit.
        var popup = Sale.ShowItself();
        popup?.GetComponent<PopupComponent>()!.setTrackingData(source == InLobby ? null : new() { class_ = source });
        return popup;
    }
}

public sealed class LadderFeature : Feature
{
    private static LadderSaleAbstract Sale => LadderSaleFeatureController.Instance.Sale;
    private static LadderSaleAbstract Starter => LadderSaleFeatureController.Instance.Starter;

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        var told = answer.Part<LadderLogin>();
        // Called even when the answer has no payload, so that a ladder from an earlier login
        // doesn't stay. Without timer data SetConfigData sets the pointer to -1, which turns the
        // ladder off.
        Sale.SetConfigData(told.ladderSaleClientPayload);
        Starter.SetConfigData(told.starterLadderPayload);
    }

    public override void OnPurchase(PurchaseResult result)
    {
        var bought = result.Part<LadderPurchase>();
        // The answer's tierId is the step that comes next: after step 3 was bought it is 4, so
        // OnCollectReward counts step 3 and moves the pointer to 4. A purchase with neither part
        // changes no ladder.
        if (bought.ladderSaleIap is { } sale) Sale.OnCollectReward(sale);
        else if (bought.starterLadderIap is { } starter) Starter.OnCollectReward(starter);
    }

    public override IEnumerable<object> Rows =>
    [
        starterLadderSection_,
        Document("LadderSaleConfiguration", "ladderSaleConfigVersion", "tw:t:LadderSaleConfigVersion", "ladderSaleClientPayload", () => Sale),
        Document("StarterLadderConfiguration", "starterLadderConfigVersion", "tw:t:StarterLadderConfigVersion", "starterLadderPayload", () => Starter),
        Entry("ladder_sale", DuzuFeature.LADDER_SALE, "LADDER_SALE", () => Sale, LadderSaleClicked),
        Entry(StarterLadderStoreCard.Id, DuzuFeature.STARTER_LADDER, "STARTER_LADDER", () => Starter, StarterLadderClicked),
        // Items can be won with the steps that are still to come.
        new GivesRewards(DuzuFeature.LADDER_SALE, (type, id) => OnLadder(LadderSaleFeatureController.Instance.Sale, type, id)),
        new GivesRewards(DuzuFeature.STARTER_LADDER, (type, id) => OnLadder(LadderSaleFeatureController.Instance.Starter, type, id)),
    ];

    private static void LadderSaleClicked()
    {
        TW.StatsController.CountV2("button", 1, Sale.getRewardStatsPhylum(), "lobby", "", "", "open");
        LadderSalesPopup.Show(Sale);
        TW.StatsController.CountV2("popup", 1, Sale.getRewardStatsPhylum(), "manual", "", "", "open");
    }

    private static void StarterLadderClicked()
    {
        TW.StatsController.CountV2("button", 1, Starter.getLadderCardStatsName(), "lobby", "", "", "open");
        // Set before the store opens, so that it is already there when the card is shown.
        StarterLadderStoreCard.ShouldPlayIntroAnimation = true;
        ActionShowStore.Create(StarterLadderStoreCard.Id, source: "lobby").RunAction();
    }

    /// <summary>
    /// Describes one ladder's configuration, found under the key's ".config" and ".version". A
    /// document that arrives goes to ParseLadderSaleConfig, which takes the steps "0", "1" and so
    /// on up to the first gap: with "0", "1" and "3" the ladder has two steps.
    /// </summary>
    private static ServerDocument Document(string name, string sent, string stored, string key, Func<LadderSaleAbstract> ladder) =>
        new(name, sent, stored)
        {
            IsExtended = true, Document = key + ".config", Version = key + ".version",
            Take = config => ladder().ParseLadderSaleConfig(Records.Read<LadderSaleConfigData>(config)),
        };

    /// <summary>The picture of the first reward on the next step.</summary>
    private static string FaceOf(TierReward? next) =>
        next != null && LadderSaleAbstract.RewardsOf(next).FirstOrDefault() is { } reward
            ? BundleItemCard.Heap(reward) ?? RewardRendererHelper.GetRenderValues(reward).Art
            : "Art/ladder-sale";

    /// <summary>Whether the next step is a present: it takes neither money nor clips.</summary>
    private static bool IsFree(LadderSaleAbstract ladder) =>
        ladder.CurrentTier != null && !ladder.IsFirstRewardIap() && LadderCardAdsSection.GetAdsRemaining(ladder, ladder.LadderProgressPointer) == 0;

    /// <summary>The line below the ladder's name: that the next step is free, or else how long the ladder stays.</summary>
    private static string NoteOf(LadderSaleAbstract ladder) =>
        IsFree(ladder) ? LanguageManager.Instance.GetText("FREE_TOKEN")
            : ladder is { PurchaseInited: true, SecondsLeft: > 0 and var left } ? LobbyCard.TimeText(left)
            : "";

    /// <summary>
    /// Both ladders share this entry, but the newcomers' one also gives way while the starter
    /// pack's mini event is on. A step that still takes clips isn't free, so it gets no badge, and
    /// its note is the time left, or empty where players don't see the end.
    /// </summary>
    private static LobbyEntry Entry(string name, DuzuFeature feature, string title, Func<LadderSaleAbstract> ladder, Action open) => new()
    {
        Name = name, Place = LobbyPlace.Offer, FeatureSprite = "Art/ladder-sale", Face = () => FaceOf(ladder().CurrentTier), TitleText = title, Colour = "teal",
        OnCardClick = open, IsThere = () => ladder().CanShowLadder && !(feature == DuzuFeature.STARTER_LADDER && StarterPackFeature.IsMiniEventOn),
        SecondsLeft = () => ladder() is { PurchaseInited: true } told ? told.SecondsLeft : 0, Note = () => NoteOf(ladder()),
        Badge = () => IsFree(ladder()) ? 1 : 0, Feature = feature,
    };

    private static readonly StoreSection starterLadderSection_ = new()
    {
        Name = StarterLadderStoreCard.Id, Tab = StoreSectionType.Coins, Order = 1, View = "Widgets/StarterLadderStoreCard", Height = 462, IsAtTheTable = true,
        IsThere = () => LadderSaleFeatureController.Instance.Starter.CanShowLadder,
    };

    /// <summary>
    /// Looks for an item only on steps not yet taken: with the pointer at 2 of 5 steps, those are
    /// 2, 3 and 4. Null means that the ladder has nothing left to offer.
    /// </summary>
    private static RewardSource? OnLadder(LadderSaleAbstract ladder, TokkaraPassReward.RewardType type, string id) =>
        ladder.CanShowLadder
            ? RewardSources.Among(ladder.Tiers.Skip(ladder.LadderProgressPointer).Select(tier => tier.reward), type, id,
                new("Art/ladder-sale", ladder.Title, () =>
                {
                    TW.StatsController.CountV2("popup", 1, ladder.getRewardStatsPhylum(), "manual", RewardSources.FromItem(type, id), "", "open");
                    LadderSalesPopup.Show(ladder);
                }))
            : null;
}
