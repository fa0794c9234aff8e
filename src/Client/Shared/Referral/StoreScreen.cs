/*
 * Shows the referral store's packs as cards and sells them. RefreshCards reads the packs from the
 * store controller, gives the one with a great prize to PremiumCard and the others to packs_, from
 * which the Goods list fills its cells by index. Arrange then places the winners strip, the great
 * prize and the list according to which of them are visible. A tap on a card runs through
 * GenericItemCard to ReferralController.Buy, while the tour is told before and after.
 * WinnersBanner hides itself until there is a winner to show.
 */
using Vantor;

namespace Duzu;

/// <summary>The page with the store of the referral programme, the great prize first.</summary>
public sealed class StoreScreen : Component
{
    private const float WinnersHeight = 176, PremiumHeight = 350, Gap = 28, BroadPremium = 600, Peek = .2f, PeekTime = 1.5f, DoMoreStays = 5;

    [Bound] private WinnersBanner Winners = null!;
    [Bound] private GenericItemCard PremiumCard = null!;
    [Bound] private CellList Goods = null!;
    /// <summary>
    /// The packs without a great prize, in the store's order. Cells look them up by index, so this
    /// array has to be replaced before Goods.Count changes or Goods refreshes.
    /// </summary>
    private StorePack[] packs_ = [];
    /// <summary>
    /// isBroad_ keeps the last answer given to Arrange, so that RefreshCards can lay the page out
    /// again by itself.
    /// </summary>
    private bool hasPeeked_, isBroad_;

    private static ReferralController Referral => ReferralController.Instance;

    protected override void OnCreated() => Goods.Fill = (index, cell) => cell.GetComponent<GenericItemCard>()!.Init(packs_[index]);

    /// <summary>
    /// The list starts at its top with each opening. Orbs may change while the page is open, and
    /// the great prize shows how many the player has, so its card follows the economy.
    /// </summary>
    protected override void OnEnabled()
    {
        Goods.View.Offset = default;
        Follow(VantorController.Instance.OnEconomyUpdate, ShowPremium);
        if (!hasPeeked_ && !Referral.Tour.IsFtueActive()) StartRoutine(ShowThatThereIsMore());
        // Set during the tour as well, so a page first opened in the tour doesn't peek at a later
        // opening either.
        hasPeeked_ = true;
    }

    protected override void OnDisabled()
    {
        // A peek that is cut off halfway leaves the list scrolled; OnEnabled puts the offset back.
        StopAllRoutines();
    }

    private System.Collections.IEnumerator ShowThatThereIsMore()
    {
        yield return Wait.Seconds(1);
        // An offset other than the start means that the player has scrolled within the first
        // second and needs no hint.
        if (Goods.View.Offset != default) yield break;
        // Goes down a fifth of the way, so a range of 1000 gives 200, and returns once the same
        // time has passed.
        Goods.View.ScrollTo(Goods.View.Range * Peek, PeekTime, Ease.InOutSine);
        yield return Wait.Seconds(PeekTime);
        Goods.View.ScrollTo(default, PeekTime, Ease.InOutSine);
    }

    public void RefreshCards()
    {
        // Visibility is noted before ShowPremium and Winners.Refresh change it, because the layout
        // is only done anew when one of the two has appeared or gone.
        var hadPremium = PremiumCard.Object.ActiveSelf;
        packs_ = [.. Referral.Store.Packs.Where(pack => pack.Premium == null)];
        ShowPremium();
        var hadWinners = Winners.Object.ActiveSelf;
        Winners.Refresh();
        if (PremiumCard.Object.ActiveSelf != hadPremium || Winners.Object.ActiveSelf != hadWinners) Arrange(isBroad_);
        // With an equal number the packs themselves may still differ, for instance in price, so
        // the cells are filled again.
        if (Goods.Count != packs_.Length) Goods.Count = packs_.Length;
        else Goods.Refresh();
    }

    private void ShowPremium()
    {
        var premium = Referral.Store.PremiumPack;
        PremiumCard.Object.SetActive(premium != null);
        if (premium != null) PremiumCard.Init(premium);
    }

    /// <summary>
    /// Broad pages have the great prize in a column at the left, narrow ones have it between the
    /// winners and the goods. Hidden parts take no room, so it has to run again when one of them
    /// appears or goes.
    /// </summary>
    public void Arrange(bool isBroad)
    {
        isBroad_ = isBroad;
        var (width, height, hasPremium) = (Frame.Width, Frame.Height, PremiumCard.Object.ActiveSelf);
        // The column and its gap push the rest to the right by 600 + 28 = 628; without a great
        // prize the rest starts at 0.
        var side = isBroad && hasPremium ? BroadPremium + Gap : 0;
        var below = Winners.Object.ActiveSelf ? WinnersHeight + Gap : 0;
        Winners.Frame.Put(side, 0, width - side, WinnersHeight);
        PremiumCard.Frame.Put(0, isBroad ? 0 : below, isBroad ? BroadPremium : width, isBroad ? height - 40 : PremiumHeight);
        // On a narrow page with both parts the goods start at 176 + 28 + 350 + 28 = 582; on a
        // broad one just the winners' 204 counts.
        var top = below + (!isBroad && hasPremium ? PremiumHeight + Gap : 0);
        Goods.View.Frame.Put(side, top, width - side, height - top);
    }

    /// <summary>The cheapest thing for blue orbs: the tour leads there.</summary>
    public GenericItemCard? CheapestBlueCard =>
        Goods.Visible.Select(cell => cell.Cell.GetComponent<GenericItemCard>()!)
            .FirstOrDefault(card => card.Pack?.PackId == Referral.Store.GetCheapestCashRewardPackId(VANTOR_ECONOMY.BLUE_ORBS));
    /// <summary>Shows a tip that friends bring the orbs for the great prize.</summary>
    public void SetDoMoreProgressTooltip() => Tooltip.Show(PremiumCard.GetProgressBar() ?? Goods.View.Object, "REFERRAL_TIP_MORE", duration: DoMoreStays);
}

/// <summary>One thing in the store.</summary>
public sealed class GenericItemCard : Component
{
    [Bound] private Picture ItemImage = null!, PriceIcon = null!;
    [Bound] private Label ItemName = null!, Quantity = null!, CutText = null!, Price = null!;
    [Bound] public Button BuyButton = null!;
    /// <summary>
    /// These three are missing on some cards. Init takes a ProgressBar as the sign of the great
    /// prize's card and then relies on ProgressText and the button's Looks being there, too.
    /// </summary>
    [Bound(Optional = true)] private SceneObject? CutBox = null;
    [Bound(Optional = true)] private ProgressBar? ProgressBar = null;
    [Bound(Optional = true)] private Label? ProgressText = null;

    private static ReferralController Referral => ReferralController.Instance;

    public StorePack? Pack { get; private set; }
    /// <summary>The bar with the gold orbs that the player has for the great prize; null on other cards.</summary>
    public SceneObject? GetProgressBar() => ProgressBar?.Object;

    /// <summary>
    /// Cells are used again for other packs, so everything that depends on the pack is set anew,
    /// hidden parts included.
    /// </summary>
    public void Init(StorePack pack)
    {
        Pack = pack;
        var (look, price) = (RewardRendererHelper.GetRenderValues(pack.Reward), pack.Cost.Now);
        ItemImage.Art = look.Art;
        // Rewards with points show their amount, and those without, such as assets, show their
        // name instead.
        var isCounted = pack.Reward.point > 0;
        Quantity.Object.SetActive(isCounted);
        Quantity.Text = look.Text;
        ItemName.Object.SetActive(!isCounted);
        ItemName.UpdateTokenAndRefresh(pack.Premium?.RewardTextName ?? look.Token);
        CutBox?.SetActive(pack.Cut != null);
        if (pack.Cut != null) CutText.Text = RewardRendererHelper.GetRenderValues(pack.Cut).Text;
        (Price.Text, PriceIcon.Art) = (Utils.GetLocaleNumber(price.Amount), price.BlueOrbs != 0 ? "Art/orb-blue" : "Art/orb-gold");
        // Ordinary cards end here: what follows compares the player's gold orbs with the price.
        if (ProgressBar == null) return;
        var gold = ReferralController.Economy.goldOrbs.free;
        (ProgressBar.Max, ProgressBar.Value) = (price.Amount, gold);
        ProgressText!.Text = $"{Utils.GetLocaleNumber(gold)} / {Utils.GetLocaleNumber(price.Amount)}";
        // There are orbs enough for the prize: the button stands out.
        BuyButton.GetComponent<Looks>()!.Set("ready", gold >= price.Amount);
    }

    /// <summary>
    /// Needs Init to have set Pack. A reward without points is counted as one, so that the event's
    /// number is at least 1.
    /// </summary>
    private void Count(string phylum) =>
        TW.StatsController.CountV2("button", Math.Max(1, Pack!.Reward.point), "referral", phylum, $"{Pack.Reward.type}_{Pack.Reward.GetId()}",
            Referral.Tour.Mark(Pack.PackId), $"{(Pack.Cost.Now.BlueOrbs != 0 ? "blue_orbs" : "gold_orbs")}_{Pack.Cost.Now.Amount}");

    private void ShowAssetPreview()
    {
        // The tour leads to buying, so a preview doesn't open while it is active.
        if (Referral.Tour.IsFtueActive()) return;
        SoundManager.Instance.PlayClickSound();
        Count("asset_preview");
        RewardPreviewHandler.TryShowPreview(Pack!.Reward);
    }

    private async Task OnCardPurchased(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        Count("buy_init");
        // The tour hears of the tap before the purchase starts and of its end afterwards, whether
        // the player has bought or cancelled.
        Referral.Tour.OnCardPurchaseClicked();
        Count(await Referral.Buy(button, Pack!.PackId, ItemImage.Frame) ? "buy_confirm" : "buy_cancel");
        Referral.Tour.OnPurchaseComplete();
    }
}

/// <summary>A strip with players who have bought something in the store, and a button to invite friends.</summary>
public sealed class WinnersBanner : Component
{
    [Bound] private LoopingHorizontalScroller Strip = null!;
    private int shown_;

    public void Refresh()
    {
        var winners = ReferralController.Instance.Store.Winners.ToArray();
        // No winner is made up: the strip appears with the first one.
        Object.SetActive(winners.Length > 0);
        // The strip is set up again only when the number of winners has changed, so a refresh with
        // the same number leaves it running. Having begun at 0, it isn't set up for an empty list
        // at first.
        if (winners.Length == shown_) return;
        shown_ = winners.Length;
        Strip.Initialize(winners);
    }

    private void OnInviteNowButtonClicked() => ReferralController.Instance.Invites.DoInviteAction("winners_banner");
}

/// <summary>The picture of a player, and what they have bought in the store.</summary>
public sealed record WinnerData(int Avatar, TokkaraPassReward Won) : ICellData;

public sealed class WinnerCell : Component, ICellBinder
{
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private Picture Won = null!;

    public void Bind(ICellData data)
    {
        // The strip is given WinnerData by WinnersBanner; other cell data would make this cast
        // throw.
        var winner = (WinnerData)data;
        ProfilePic.Show("", winner.Avatar);
        Won.Art = RewardRendererHelper.GetRenderValues(winner.Won).Art;
    }
}
