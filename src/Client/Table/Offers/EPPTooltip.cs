/*
 * Runs a newcomer's offer from the first turn of a match until it has been shown twice, is bought
 * or the table stops being eligible. OnFrame polls the game, calls Show once a turn has begun, and
 * from then on only places, covers or uncovers the offer. PlayTooltipAnimation does the sliding
 * and waiting, and Hide ends everything. A non-null showing_ means that the offer is running, even
 * while it's covered; offer_ is the copy that the price, the button and the purchase check share.
 * InGameBuyToolTip asks HasOffer and steps aside while there is one.
 */
using System.Collections;

namespace Duzu;

public partial class ComponentHolder
{
    [Bound] public EPPTooltip InGameBuyEPPToolTip = null!;
}

/// <summary>A newcomer's offer at the table, in place of single packs: it slides in, stays for a while, and comes once more.</summary>
public sealed class EPPTooltip : Component
{
    /// <summary>
    /// Times are in seconds, Aside is a distance. Despite its name, fadeOutTime is the wait after
    /// each round: .4 + 600 + .4 + 5 makes about 606 seconds a round.
    /// </summary>
    private const float SlideTime = .4f, stayDuration = 600, fadeOutTime = 5, Aside = 2000;
    private const int Animationloop = 2;
    /// <summary>The number of games before the first offer: who has hardly begun is left alone.</summary>
    private const int FirstGames = 3;
    private const string Kingdom = "eppTooltip";

    /// <summary>
    /// Place is what OnFrame positions and switches on and off; eppTooltipRect slides inside it and
    /// has its own switch, so covering the offer doesn't disturb the round it's in.
    /// </summary>
    [Bound] private Frame Place = null!, eppTooltipRect = null!;
    [Bound] private Label purchaseText = null!;
    [Bound] private SceneObject Items = null!, Bought = null!;
    [Bound] private Picture Item = null!;
    [Bound] private Button buyButton = null!;
    private ComponentHolder holder_ = null!;
    private Offer? offer_;
    private Routine? showing_;
    /// <summary>
    /// The turn seen in the last frame; -1 until a turn has begun at an eligible table.
    /// </summary>
    private int turn_ = -1;

    /// <summary>
    /// Gives both sources of an offer one shape. Buy runs only at a click, so each source brings
    /// its own way to its popup.
    /// </summary>
    private sealed record Offer(string PackageId, IEnumerable<TokkaraPassReward> Items, string Price, Action Buy);

    /// <summary>Whether there is an offer: as long as there is one, single packs aren't offered at the table.</summary>
    public static bool HasOffer => FindOffer() != null;

    /// <summary>
    /// The nudge pack wins over the lobby's pack. Without a user, or with three games or fewer,
    /// there is no offer: 3 played gives null, 4 goes on to the packs.
    /// </summary>
    private static Offer? FindOffer()
    {
        var packs = EarlyPayerIapController.Instance;
        if (UserController.GetCurrentUser() is not { GamesPLayed: > FirstGames }) return null;
        if (packs.NudgePack is { } nudge)
            return new(nudge.pkgId, packs.FetchIAPrewards()[nudge.pkgId], BundleController.PriceOf(nudge.pkgId, [.. nudge.prices]),
                ActionShowNewIAPPopup.Create(Kingdom, ignoreFrequency: true).RunAction);
        return EppLobbyAutoShow.Pack is { } pack
            ? new(pack.PackageId, pack.Items.Shown(), BundleController.PriceOf(pack), () => BundleDovoredozPopup_v2.Show(pack))
            : null;
    }

    protected override void OnCreated() => holder_ = Object.GetComponentInParent<ComponentHolder>()!;
    protected override void OnEnabled() => Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchaseCompleted);

    protected override void OnFrame()
    {
        var games = GameController.Instance;
        if (!games.InGameBuyTooltipEligible)
        {
            // Forgetting the turn lets the next match begin with an offer again.
            turn_ = -1;
            Hide();
            return;
        }
        // The first turn begins the game.
        if (turn_ < 0 && games.Game!.CurrentIndex >= 0 && FindOffer() is { } offer) Show(offer);
        // Stored whether or not an offer was found, so the search happens at the first turn only:
        // a pack that turns up later in the match isn't shown by this.
        turn_ = games.Game!.CurrentIndex;
        if (showing_ != null)
            Place.Object.SetActive(holder_.InGameHudComponent.Layout.PlaceOffer(Place) && !QuickSuggestionController.Instance.IsShown);
    }

    private void Show(Offer offer)
    {
        TW.StatsController.CountV2("debug", 1, Kingdom, "updateAction", "start", "True");
        TW.StatsController.CountV2("debug", 1, Kingdom, "setup", offer.PackageId, "started");
        offer_ = offer;
        // The template Item lies among the children and must survive, since the copies are made
        // from it. The array is taken first because destroying changes what is being listed.
        foreach (var old in Items.Children.Where(child => child != Item.Object).ToArray()) old.Destroy();
        foreach (var reward in offer.Items.Take(3)) Views.Copy(Item, Items).Art = RewardRendererHelper.GetRenderValues(reward).Art;
        var timesBought = GetEPPPurchaseAmt(offer.PackageId);
        Bought.SetActive(timesBought > 0);
        purchaseText.UpdateTokenAndRefresh("EPP_PURCHASE_TEXT", ("NUM", Utils.GetLocaleNumber(timesBought, compress: false)));
        buyButton.Label!.Text = offer.Price;
        TW.StatsController.CountV2("debug", 1, Kingdom, "setup", offer.PackageId, "success");
        TW.StatsController.CountV2("popup", 1, Kingdom, "enabled", $"{SlideTime}");
        Place.Object.SetActive(true);
        showing_ = StartRoutine(PlayTooltipAnimation());
    }

    /// <summary>How often all players together have bought the offer, or the number that the server wants to be shown.</summary>
    private static long GetEPPPurchaseAmt(string pack) =>
        EarlyPayerIapController.Instance.nudgeConfig is { } config
            ? EPPTooltipPurchases.Today(config)
            : BundleController.Instance.GetBundlePackMetaDataForPackageId(pack)?.timesBought ?? 0;

    private IEnumerator PlayTooltipAnimation()
    {
        for (var i = 0; i < Animationloop; i++)
        {
            eppTooltipRect.Object.SetActive(true);
            eppTooltipRect.AnchoredPosition = new(-Aside, 0);
            yield return eppTooltipRect.MoveAnchoredX(0, SlideTime).Ease(Ease.OutCubic);
            // Something may have covered it on its way.
            eppTooltipRect.AnchoredPosition = default;
            yield return Wait.Seconds(stayDuration);
            yield return eppTooltipRect.MoveAnchoredX(Aside, SlideTime).Ease(Ease.InCubic);
            eppTooltipRect.Object.SetActive(false);
            yield return Wait.Seconds(fadeOutTime);
        }
        // Reached after the wait of the second round. As turn_ isn't negative by then, OnFrame
        // doesn't start the offer again in this match.
        Hide();
    }

    /// <summary>
    /// Callable in every frame: without a running offer it returns at once, so the statistics count
    /// each end once. offer_ is kept on purpose for OnPurchaseCompleted, which still compares with
    /// it after this.
    /// </summary>
    private void Hide()
    {
        if (showing_ == null) return;
        TW.StatsController.CountV2("debug", 1, Kingdom, "updateAction", "start", "False");
        showing_.Stop();
        showing_ = null;
        // A slide may be under way when the routine stops; it's ended too, so that nothing goes on
        // moving the rectangle.
        Tweens.Kill(eppTooltipRect);
        Place.Object.SetActive(false);
        TW.StatsController.CountV2("popup", 1, Kingdom, SceneController.Instance.CurrentSceneName, "disabled");
    }

    private void OnBuyClicked()
    {
        if (offer_ is not { } offer || Utils.CheckAndShowOfflinePopup()) return;
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, Kingdom, "buy", offer.PackageId);
        offer.Buy();
    }

    /// <summary>
    /// Told of every pack that is bought, not just this one. A pack that was given ends the offer
    /// if it's the one shown, or if FindOffer now gives another pack or none.
    /// </summary>
    private void OnPurchaseCompleted(string pack, bool isGiven)
    {
        if (showing_ == null) return;
        // The statistics know it in this spelling.
        const string kingdom = "epptoolTip";
        TW.StatsController.CountV2("debug", 1, kingdom, "purchaseComplete", "start", pack, $"{isGiven}");
        // Another purchase may have ended all that newcomers are offered.
        if (isGiven && (pack == offer_!.PackageId || FindOffer()?.PackageId != offer_.PackageId)) Hide();
        if (pack != offer_!.PackageId) return;
        TW.StatsController.CountV2(isGiven ? "events" : "debug", 1, kingdom, "purchaseComplete", isGiven ? "completed" : "failed", pack, $"{isGiven}");
    }
}
