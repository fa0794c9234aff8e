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
    private const float RowHeight = 150, BroadRowHeight = 126, Gap = 20, BroadGap = 14, RailWidth = 28, Side = 48, UprightWidth = 1136, BroadWidth = 1760;

    [Bound] private Label Plate = null!, Sum = null!;
    [Bound] private OfferClock Clock = null!;
    [Bound] private Frame Ladder = null!;
    [Bound] private LadderCardPrefab Card = null!;
    [Bound] private SceneObject Rail = null!;
    private readonly List<LadderCardPrefab> cards_ = [];
    private readonly List<SceneObject> rails_ = [];
    private string id_ = "";
    private int pointer_;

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
        foreach (var card in cards_) card.Object.Destroy();
        cards_.Clear();
        pointer_ = int.MaxValue;
        Refresh();
    }

    public void OnPopupDisable()
    {
        if (LadderSaleController.NullableInstance is { } ladders) ladders.Changed -= Refresh;
    }

    private void Refresh()
    {
        if (LadderSaleController.Instance.Find(id_) is not { } ladder)
        {
            Hide();
            return;
        }
        Plate.UpdateTokenAndRefresh(ladder.title);
        Sum.UpdateTokenAndRefresh("LADDER_SUM", new Dictionary<string, string> { ["PRICE"] = BundleController.PriceOf("", ladder.tiers.Sum(tier => tier.price)) });
        Clock.Count(() => LadderSaleController.Instance.SecondsLeft(ladder), Hide);
        while (cards_.Count < ladder.tiers.Count) cards_.Add(Views.Copy(Card, Ladder.Object));
        foreach (var (i, card) in cards_.Index()) card.Show(ladder, i);
        Arrange();
        if (pointer_ < ladder.progressPointer && ladder.progressPointer == ladder.tiers.Count) ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
        pointer_ = ladder.progressPointer;
    }

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        if (cards_.Count == 0) return;
        var isBroad = PopupLayer.IsBroad(Frame.Size);
        PopupComponent.Content!.Frame.Width = isBroad ? BroadWidth : UprightWidth;
        var (columns, height, gap) = isBroad ? (2, BroadRowHeight, BroadGap) : (1, RowHeight, Gap);
        var rows = (cards_.Count + columns - 1) / columns;
        Ladder.Height = rows * (height + gap) + gap;
        var width = ((isBroad ? BroadWidth : UprightWidth) - 2 * Side - (columns - 1) * Side) / columns;
        foreach (var (i, card) in cards_.Index())
        {
            card.Frame.Size = new(width - 2 * RailWidth, height);
            card.Frame.AnchoredPosition = new(i / rows * (width + Side) + RailWidth, i % rows * (height + gap) + gap);
        }
        while (rails_.Count < 2 * columns) rails_.Add(Rail.Copy(Ladder.Object));
        foreach (var (i, rail) in rails_.Index())
        {
            rail.SetActive(i < 2 * columns);
            rail.MoveToBack();
            rail.Frame.AnchoredPosition = new(i / 2 * (width + Side) + i % 2 * (width - RailWidth), 0);
        }
    }
}

/// <summary>One step: what it brings, and what it takes when it's its turn.</summary>
public sealed class LadderCardPrefab : Component
{
    [Bound] private SceneObject Rewards = null!, Locked = null!, Taken = null!;
    [Bound] private BundleItemCard Reward = null!;
    [Bound] private Label Price = null!;
    [Bound] private Button FreeButton = null!;
    [Bound] private OfferButton PaidButton = null!;
    private (LadderSale Ladder, int Tier) shown_;

    protected override void OnCreated() => FreeButton.Clicked += () =>
    {
        if (shown_.Ladder.tiers[shown_.Tier].clips > shown_.Ladder.tierAdProgress) AdsController.Instance.ShowRewardedVideo("ladder_sale_watch_ads", () => Log.Watch(CountClip()));
        else Log.Watch(Collect());
    };

    public void Show(LadderSale ladder, int tier)
    {
        var wasLocked = shown_.Ladder is { } before && tier > before.progressPointer;
        shown_ = (ladder, tier);
        var (step, isTaken, isNext) = (ladder.tiers[tier], tier < ladder.progressPointer, tier == ladder.progressPointer);
        BundleItemCard.Fill(Reward, Rewards, BundleItemCard.Read(step.rewards));
        if (step.price > 0) Price.UpdateTextAndRefresh(BundleController.PriceOf(step.packId, step.price));
        else Tell(Price, step.clips, "LADDER_FREE");
        Price.Object.SetActive(!isNext);
        Locked.SetActive(!isTaken && !isNext);
        Taken.SetActive(isTaken);
        FreeButton.Object.SetActive(isNext && step.price == 0);
        Tell(FreeButton.Label!, step.clips - (isNext ? ladder.tierAdProgress : 0), "COLLECT_TEXT");
        PaidButton.Object.SetActive(isNext && step.price > 0);
        if (isNext && step.price > 0) PaidButton.Set(step.packId, step.price, ladder.id);
        var looks = GetComponent<Looks>()!;
        looks.Set("next", isNext);
        looks.Set("taken", isTaken);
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
        if (shown_.Ladder.tiers[shown_.Tier].clips == shown_.Ladder.tierAdProgress) await Collect();
    }

    private async Task Collect()
    {
        if (await Claim.Take<LadderSales>(FreeButton, "/ladders/collect", Step, Rewards.Frame, closes: false) is { } ladders) LadderSaleController.Instance.Take(ladders);
        else await LadderSaleController.Instance.Refresh();
    }
}
