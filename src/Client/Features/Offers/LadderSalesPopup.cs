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
    private readonly List<LadderCardPrefab> cards_ = [];
    private readonly List<Picture> rails_ = [];
    private LadderTheme? theme_;
    private LadderSaleAbstract ladder_ = null!;
    private int pointer_;

    public static SceneObject? Create(LadderSaleAbstract ladder)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.LADDER_SALES_POPUP);
        popup?.GetComponent<LadderSalesPopup>()!.Init(ladder);
        return popup;
    }

    public static void Show(LadderSaleAbstract ladder)
    {
        if (Create(ladder) is { } popup) PopupController.Instance.ShowPopup(popup);
    }

    public void Init(LadderSaleAbstract ladder) => ladder_ = ladder;

    public void OnPopupEnable()
    {
        LadderSaleFeatureController.Instance.Changed += Refresh;
        foreach (var card in cards_) card.Object.Destroy();
        cards_.Clear();
        pointer_ = int.MaxValue;
        var ladder = ladder_;
        if (!ladder.IsRunning)
        {
            Hide();
            return;
        }
        Best.Show(ladder.Config.BannerTierIds.Select(ladder.Tiers.ElementAtOrDefault).OfType<TierReward>().SelectMany(tier => LadderSaleAbstract.RewardsOf(tier).Take(1)).Take(Prizes));
        Dress(null);
        LadderTheme.Load(ladder, theme =>
        {
            if (ladder_ == ladder) Dress(theme);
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
        if (LadderSaleFeatureController.NullableInstance is { } ladders) ladders.Changed -= Refresh;
    }

    private void Refresh()
    {
        var ladder = ladder_;
        if (!ladder.IsRunning)
        {
            Hide();
            return;
        }
        Plate.UpdateTokenAndRefresh(theme_?.Title ?? ladder.Title);
        var sold = ladder.Tiers.Where(tier => tier.Pack != null).ToArray();
        Sum.UpdateTokenAndRefresh(sold.Any(tier => tier.discountIapPack != null) ? "LADDER_SUM_SAVING" : "LADDER_SUM", new Dictionary<string, string> { ["PRICE"] = SumOf(sold.Select(tier => tier.Pack!)), ["WORTH"] = SumOf(sold.Select(tier => tier.iapPack!)) });
        Progress.UpdateTextAndRefresh($"{ladder.LadderProgressPointer}/{ladder.Tiers.Count}");
        Clock.Count(() => ladder.TellsItsEnd ? ladder.SecondsLeft : 0, Hide);
        while (cards_.Count < ladder.Tiers.Count) cards_.Add(Views.Copy(Card, Ladder.Object));
        foreach (var (i, card) in cards_.Index()) card.Show(ladder, i);
        Arrange();
        if (pointer_ < ladder.LadderProgressPointer && ladder.LadderProgressPointer == ladder.Tiers.Count) ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
        pointer_ = ladder.LadderProgressPointer;
    }

    private static string SumOf(IEnumerable<IapPack> packs) => BundleController.PriceOf("", packs.Select(pack => pack.prices).Aggregate(new double[2], (sum, prices) => [.. sum.Zip(prices, (all, one) => all + one)]));

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        if (cards_.Count == 0) return;
        var isBroad = PopupLayer.IsBroad(Frame.Size);
        PopupComponent.Content!.Frame.Width = isBroad ? BroadWidth : UprightWidth;
        Header.Height = isBroad ? BroadHeaderHeight : HeaderHeight;
        var (columns, height, gap) = isBroad ? (2, BroadRowHeight, BroadGap) : (1, RowHeight, Gap);
        var rows = (cards_.Count + columns - 1) / columns;
        Ladder.Height = rows * (height + gap) + gap;
        var width = ((isBroad ? BroadWidth : UprightWidth) - 2 * Side - (columns - 1) * Side) / columns;
        foreach (var (i, card) in cards_.Index())
        {
            card.Frame.Size = new(width - 2 * RailWidth, height);
            card.Frame.AnchoredPosition = new(i / rows * (width + Side) + RailWidth, i % rows * (height + gap) + gap);
        }
        while (rails_.Count < 2 * columns) rails_.Add(Views.Copy(Rail, Ladder.Object));
        foreach (var (i, rail) in rails_.Index())
        {
            rail.Object.SetActive(i < 2 * columns);
            rail.Object.MoveToBack();
            (rail.Art, rail.Image) = (theme_?.Rail == null ? "Art/ladder-rail" : "", theme_?.Rail);
            rail.Frame.AnchoredPosition = new(i / 2 * (width + Side) + i % 2 * (width - RailWidth) + RailWidth / 2, 0);
        }
    }
}

/// <summary>One step: what it brings, and what it takes when it's its turn.</summary>
public sealed class LadderCardPrefab : Component
{
    [Bound] private SceneObject Rewards = null!, Locked = null!, Taken = null!, Saving = null!;
    [Bound] private BundleItemCard Reward = null!;
    [Bound] private Label Price = null!, Percent = null!, Before = null!;
    [Bound] private Button FreeButton = null!;
    [Bound] private OfferButton PaidButton = null!;
    private LadderSaleAbstract? ladder_;
    private int tierNumber;

    protected override void OnCreated()
    {
        PaidButton.Pressed = () => CountButton("claim");
        FreeButton.Clicked += () =>
        {
            CountButton("claim");
            if (ladder_!.ClipsLeft > 0) ladder_.WatchClip(FreeButton, Rewards.Frame);
            else Log.Watch(ladder_.ClaimLadderSaleReward(FreeButton, Rewards.Frame));
        };
        Locked.GetComponent<Button>()!.Clicked += () =>
        {
            SoundManager.Instance.PlaySound(SOUNDS.DUZU_LOCK_SHAKE, SOUNDPOOL.COMMON);
            Utils.PunchScale(Locked, .2f, .4f);
            Toast.Show("LADDER_LOCKED");
            CountButton("locked");
        };
    }

    private void CountButton(string state)
    {
        var (step, reward) = (ladder_!.Tiers[tierNumber], LadderSaleAbstract.RewardsOf(ladder_.Tiers[tierNumber]).First());
        TW.StatsController.CountV2("button", tierNumber, $"{ladder_.Id}_card", "primary_btn", $"{reward.type}_{(reward.IsMoney ? $"{reward.point}" : reward.GetId())}", step.Pack?.pkgId ?? (step.Clips > 0 ? "ads" : "free"), state);
    }

    public void Show(LadderSaleAbstract ladder, int tier)
    {
        tierNumber = tier;
        var wasLocked = ladder_ != null && Locked.ActiveSelf;
        ladder_ = ladder;
        var (step, isTaken, isNext) = (ladder.Tiers[tier], tier < ladder.LadderProgressPointer, tier == ladder.LadderProgressPointer);
        BundleItemCard.Fill(Reward, Rewards, LadderSaleAbstract.RewardsOf(step));
        if (step.Pack is { } pack)
        {
            Price.UpdateTextAndRefresh(BundleController.PriceOf(pack.pkgId, pack.prices));
            if (isNext) PaidButton.Set(pack.pkgId, pack.prices, ladder.Id);
        }
        else Tell(Price, step.Clips, "LADDER_FREE");
        Price.Object.SetActive(!isNext);
        Saving.SetActive(!isTaken && step.discountIapPack != null);
        Percent.Text = $"−{step.discountPercent}%";
        Before.Text = step.iapPack is { } before ? BundleController.PriceOf(step.discountIapPack?.cutPkgId ?? "", before.prices) : "";
        Locked.SetActive(!isTaken && !isNext);
        Taken.SetActive(isTaken);
        FreeButton.Object.SetActive(isNext && step.Pack == null);
        Tell(FreeButton.Label!, isNext ? ladder.ClipsLeft : step.Clips, "COLLECT_TEXT");
        PaidButton.Object.SetActive(isNext && step.Pack != null);
        var looks = GetComponent<Looks>()!;
        looks.Set("next", isNext);
        looks.Set("taken", isTaken);
        var isLast = tier == ladder.Tiers.Count - 1 && !isTaken && !isNext;
        looks.Set("last", isLast);
        foreach (var reward in Rewards.GetComponentsInChildren<BundleItemCard>()) reward.GetComponent<Looks>()!.Set("onDark", isLast);
        if (!isNext || !wasLocked) return;
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_LOCK_UNLOCK_2, SOUNDPOOL.COMMON);
        Utils.PunchScale(Object, .06f, .4f);
    }

    /// <summary>What there is to watch first, or a word for what is free.</summary>
    private static void Tell(Label label, int clips, string free) => label.UpdateTokenAndRefresh(clips > 0 ? "LADDER_WATCH" : free, new Dictionary<string, string> { ["NUM"] = $"{clips}" });
}
