/*
 * Shows one ladder sale as a popup and lets the player buy, collect or watch clips for its next
 * step. Create sets the id, OnPopupEnable looks up the ladder, loads its theme and calls Refresh,
 * which fills one card per tier and has Arrange place them. A card sends its step to the server
 * and gives the answer to LadderSaleController, whose Changed event runs Refresh again. The popup
 * closes itself when the ladder is no longer found.
 */
using System.Numerics;
using Vantor;

namespace Duzu;

public static partial class POPUPS
{
    public static readonly int LADDER_SALES_POPUP = Add("Popups/Lobby/LadderSalesPopup");
}

/// <summary>A ladder, from the foot up; a broad window has room for two halves of it.</summary>
public sealed class LadderSalesPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int Prizes = 3;
    private const float RowHeight = 144, BroadRowHeight = 106, Gap = 16, BroadGap = 12, RailWidth = 28, Side = 48, UprightWidth = 1136, BroadWidth = 1760, HeaderHeight = 290, BroadHeaderHeight = 150;

    [Bound] private Label Plate = null!, Sum = null!, Progress = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private Frame Header = null!, Ladder = null!;
    [Bound] private Picture Scene = null!, Rail = null!;
    [Bound] private BundleScene Best = null!;
    [Bound] private LadderCardPrefab Card = null!;
    /// <summary>
    /// Made anew for each opening, while the rails below are kept and reused.
    /// </summary>
    private readonly List<LadderCardPrefab> cards_ = [];
    private readonly List<Picture> rails_ = [];
    private LadderTheme? theme_;
    private string id_ = "";
    /// <summary>
    /// The progress at the last Refresh, kept to notice when the last step has just been taken.
    /// </summary>
    private int pointer_;

    /// <summary>
    /// Prepares the popup without showing it, as the automatic offer needs; Show does both. The id
    /// must be set before the popup is enabled, because OnPopupEnable looks the ladder up by it.
    /// </summary>
    public static SceneObject? Create(string id)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.LADDER_SALES_POPUP);
        popup?.GetComponent<LadderSalesPopup>()!.Init(id);
        return popup;
    }

    public static void Show(string id)
    {
        if (Create(id) is { } popup) PopupController.Instance.ShowPopup(popup);
    }

    public void Init(string id) => id_ = id;

    public void OnPopupEnable()
    {
        LadderSaleController.Instance.Changed += Refresh;
        // A card remembers the ladder it showed. New cards have no such memory, so opening the
        // popup never plays the unlocking sound.
        foreach (var card in cards_) card.Object.Destroy();
        cards_.Clear();
        // The highest value keeps the first Refresh from seeing progress, so a ladder that was
        // finished before brings no confetti.
        pointer_ = int.MaxValue;
        if (LadderSaleController.Instance.Find(id_) is not { } ladder)
        {
            Hide();
            return;
        }
        // Chosen from the rewards of all tiers, those already taken included.
        Best.Show(BundleItemCard.Read(ladder.tiers.SelectMany(tier => tier.rewards)).OrderByDescending(BundleScene.Rank).Take(Prizes));
        // Shows the popup with the common art first; the theme comes through a callback.
        Dress(null);
        LadderTheme.Load(ladder, theme =>
        {
            // By then the popup may have been given another id, and a theme for the former ladder
            // mustn't dress it.
            if (id_ == ladder.id) Dress(theme);
        });
    }

    private void Dress(LadderTheme? theme)
    {
        theme_ = theme;
        (Scene.Art, Scene.Image) = (theme?.Scene == null ? "Art/ladder-scene" : "", theme?.Scene);
        Refresh();
    }

    public void OnPopupDisable()
    {
        // Undoes the subscription made on enabling. NullableInstance allows for the controller
        // being gone already.
        if (LadderSaleController.NullableInstance is { } ladders) ladders.Changed -= Refresh;
    }

    private void Refresh()
    {
        // The ladder may run out while the popup is open, so it's looked up at each change.
        if (LadderSaleController.Instance.Find(id_) is not { } ladder)
        {
            Hide();
            return;
        }
        Plate.UpdateTokenAndRefresh(theme_?.Title ?? ladder.title);
        // Free steps are left out of the sum. The worth is added up first and then rounded down:
        // 4.99 and 9.99 make 14.98, shown as 14. One step with a saving is enough for the text
        // that speaks of it.
        var sold = ladder.tiers.FindAll(tier => tier.price > 0);
        Sum.UpdateTokenAndRefresh(sold.Exists(tier => BundleController.SavingOf(tier.price, tier.worth).Length > 0) ? "LADDER_SUM_SAVING" : "LADDER_SUM", new Dictionary<string, string>
        {
            ["PRICE"] = BundleController.PriceOf("", sold.Sum(tier => tier.price)), ["WORTH"] = BundleController.PriceOf("", Math.Floor(sold.Sum(tier => tier.worth))),
        });
        Progress.UpdateTextAndRefresh($"{ladder.progressPointer}/{ladder.tiers.Count}");
        Clock.Count(() => LadderSaleController.Instance.SecondsLeft(ladder), Hide);
        while (cards_.Count < ladder.tiers.Count) cards_.Add(Views.Copy(Card, Ladder.Object));
        foreach (var (i, card) in cards_.Index()) card.Show(ladder, i);
        Arrange();
        // Only when this opening saw the last step being taken, as from 4 to 5 of 5. The
        // comparison needs the old pointer_, so that is updated afterwards.
        if (pointer_ < ladder.progressPointer && ladder.progressPointer == ladder.tiers.Count) ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
        pointer_ = ladder.progressPointer;
    }

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        // The size can change before Refresh has made a card, and rows would then be 0.
        if (cards_.Count == 0) return;
        var isBroad = PopupLayer.IsBroad(Frame.Size);
        PopupComponent.Content!.Frame.Width = isBroad ? BroadWidth : UprightWidth;
        Header.Height = isBroad ? BroadHeaderHeight : HeaderHeight;
        var (columns, height, gap) = isBroad ? (2, BroadRowHeight, BroadGap) : (1, RowHeight, Gap);
        // Rounds up: 7 cards in two columns need (7 + 1) / 2 = 4 rows.
        var rows = (cards_.Count + columns - 1) / columns;
        Ladder.Height = rows * (height + gap) + gap;
        // Each column's share after the margins and the space between: (1760 - 96 - 48) / 2 = 808
        // when broad, 1136 - 96 = 1040 when upright.
        var width = ((isBroad ? BroadWidth : UprightWidth) - 2 * Side - (columns - 1) * Side) / columns;
        foreach (var (i, card) in cards_.Index())
        {
            card.Frame.Size = new(width - 2 * RailWidth, height);
            // Fills one column before the next. With 4 rows, card 5 is in column 1 and row 1, at x
            // = 856 + 28 = 884 and y = 118 + 12 = 130.
            card.Frame.AnchoredPosition = new(i / rows * (width + Side) + RailWidth, i % rows * (height + gap) + gap);
        }
        while (rails_.Count < 2 * columns) rails_.Add(Views.Copy(Rail, Ladder.Object));
        // Two rails to a column. After a change from broad to upright four exist, and the last two
        // are switched off.
        foreach (var (i, rail) in rails_.Index())
        {
            rail.Object.SetActive(i < 2 * columns);
            // Rails are added after the cards and would otherwise lie over them.
            rail.Object.MoveToBack();
            (rail.Art, rail.Image) = (theme_?.Rail == null ? "Art/ladder-rail" : "", theme_?.Rail);
            // i / 2 is the column and i % 2 the side. When broad, rail 3 stands at 856 + 780 + 14
            // = 1650.
            rail.Frame.AnchoredPosition = new(i / 2 * (width + Side) + i % 2 * (width - RailWidth) + RailWidth / 2, 0);
        }
    }
}

/// <summary>One step: what it brings, and what it takes when it's its turn.</summary>
public sealed class LadderCardPrefab : Component
{
    [Bound] private SceneObject Rewards = null!, Locked = null!, Taken = null!, Saving = null!;
    [Bound] private BundleItemCard Reward = null!;
    [Bound] private Label Price = null!, Percent = null!;
    [Bound] private Button FreeButton = null!;
    [Bound] private OfferButton PaidButton = null!;
    /// <summary>
    /// Ladder is null until the first Show, in spite of its type.
    /// </summary>
    private (LadderSale Ladder, int Tier) shown_;

    protected override void OnCreated() => FreeButton.Clicked += () =>
    {
        // Clips that are still to be watched come first; with none left the step is collected.
        if (shown_.Ladder.tiers[shown_.Tier].clips > shown_.Ladder.tierAdProgress) AdsController.Instance.ShowRewardedVideo("ladder_sale_watch_ads", () => Log.Watch(CountClip()));
        else Log.Watch(Collect());
    };

    public void Show(LadderSale ladder, int tier)
    {
        // Must be worked out before shown_ is overwritten. When the pointer goes from 2 to 3, card
        // 3 was locked and is now next, so the sound and the punch at the end are played.
        var wasLocked = shown_.Ladder is { } before && tier > before.progressPointer;
        shown_ = (ladder, tier);
        // With the pointer at 2, cards 0 and 1 are taken, 2 is next and those from 3 on are
        // locked.
        var (step, isTaken, isNext) = (ladder.tiers[tier], tier < ladder.progressPointer, tier == ladder.progressPointer);
        BundleItemCard.Fill(Reward, Rewards, BundleItemCard.Read(step.rewards));
        if (step.price > 0) Price.UpdateTextAndRefresh(BundleController.PriceOf(step.packId, step.price));
        else Tell(Price, step.clips, "LADDER_FREE");
        Price.Object.SetActive(!isNext);
        Percent.Text = isTaken ? "" : BundleController.SavingOf(step.price, step.worth);
        Saving.SetActive(Percent.Text.Length > 0);
        Locked.SetActive(!isTaken && !isNext);
        Taken.SetActive(isTaken);
        FreeButton.Object.SetActive(isNext && step.price == 0);
        // tierAdProgress belongs to the current step only: of 3 clips with 1 watched, 2 are still
        // asked for, while a locked step tells its full number.
        Tell(FreeButton.Label!, step.clips - (isNext ? ladder.tierAdProgress : 0), "COLLECT_TEXT");
        PaidButton.Object.SetActive(isNext && step.price > 0);
        if (isNext && step.price > 0) PaidButton.Set(step.packId, step.price, ladder.id);
        var looks = GetComponent<Looks>()!;
        looks.Set("next", isNext);
        looks.Set("taken", isTaken);
        // The last step has its special look only while it's locked.
        var isLast = tier == ladder.tiers.Count - 1 && !isTaken && !isNext;
        looks.Set("last", isLast);
        foreach (var reward in Rewards.GetComponentsInChildren<BundleItemCard>()) reward.GetComponent<Looks>()!.Set("onDark", isLast);
        if (!isNext || !wasLocked) return;
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_LOCK_UNLOCK_2, SOUNDPOOL.COMMON);
        Utils.PunchScale(Object, .06f, .4f);
    }

    /// <summary>What there is to watch first, or a word for what is free.</summary>
    private static void Tell(Label label, int clips, string free) => label.UpdateTokenAndRefresh(clips > 0 ? "LADDER_WATCH" : free, new Dictionary<string, string> { ["NUM"] = $"{clips}" });

    private CollectTier Step => new() { ladder = shown_.Ladder.id, tierId = shown_.Tier };

    /// <summary>After the last one the step is taken at once.</summary>
    private async Task CountClip()
    {
        if (await Server.Call<LadderSales>("/ladders/clip", Step) is not { Success: true } answer) return;
        LadderSaleController.Instance.Take(answer.Payload!);
        // shown_ has the new count only once Refresh has run Show on this card, so it's read after
        // Take and not kept from before.
        if (shown_.Ladder.tiers[shown_.Tier].clips == shown_.Ladder.tierAdProgress) await Collect();
    }

    private async Task Collect()
    {
        // A null answer means nothing was collected here, so the sales are refreshed instead of
        // being left as they were.
        if (await Claim.Take<LadderSales>(FreeButton, "/ladders/collect", Step, Rewards.Frame, closes: false) is { } ladders) LadderSaleController.Instance.Take(ladders);
        else await LadderSaleController.Instance.Refresh();
    }
}
