namespace Duzu;

/// <summary>The pictures that pass by on the gifts button, in their order.</summary>
public enum RewardHubFeature { None = 0, CashOnAds = 1, DailyBonus = 2, LuckySpinner = 3, Jackpot = 4, AdsLadder = 5, Piggy = 6 }

/// <summary>The lobby's way to all that is free. Pictures of what waits there slide past on it.</summary>
public sealed class RewardHubButton : Component
{
    /// <summary>The place of a full piggy bank in the order: before all others.</summary>
    private const int SpecialPriority = -99;
    private const float Beat = 1;

    /// <summary>What the button shows for a lobby entry, by the entry's name. Clips are left out, as they are no presents.</summary>
    private static readonly Dictionary<string, RewardHubFeature> features_ = new()
    {
        ["daily_bonus"] = RewardHubFeature.DailyBonus, ["lucky_spinner"] = RewardHubFeature.LuckySpinner, ["dice_jackpot"] = RewardHubFeature.Jackpot,
        ["piggy_bank"] = RewardHubFeature.Piggy,
    };

    [Bound] private CarouselEffect CarouselEffect = null!;
    [Bound] private ImageRewardsHubCarouselItem Item = null!;
    /// <summary>The button's own picture. It's seen while fewer than two pictures could pass by.</summary>
    [Bound] private Picture FallbackButtonImageComp = null!;
    private readonly List<ImageRewardsHubCarouselItem> items_ = [];
    private List<CarouselPicture> shown_ = [];

    internal sealed record CarouselPicture(RewardHubFeature Feature, string Art, bool IsFullPiggy)
    {
        public int OrderPointForCarousel => IsFullPiggy ? SpecialPriority : (int)Feature;
    }

    protected override void OnEnabled() => Schedule(UpdateButtonState, 0, Beat);

    protected override void OnDisabled()
    {
        CancelAll();
        SetCarousalImages([]);
    }

    private void UpdateButtonState()
    {
        var pictures = GetCarouselItems();
        if (!pictures.SequenceEqual(shown_)) SetCarousalImages(pictures);
    }

    private void SetCarousalImages(List<CarouselPicture> pictures)
    {
        shown_ = pictures;
        CarouselEffect.StopEffect();
        foreach (var item in items_) item.Object.Destroy();
        items_.Clear();
        var moves = pictures.Count > 1;
        CarouselEffect.Object.SetActive(moves);
        FallbackButtonImageComp.Object.SetActive(!moves);
        if (!moves) return;
        CarouselEffect.Object.SiblingIndex = FallbackButtonImageComp.Object.SiblingIndex;
        foreach (var picture in pictures)
        {
            var item = Views.Copy(Item, CarouselEffect.Object);
            item.Show(picture);
            items_.Add(item);
        }
        // The first slide begins at once, and the first picture stays after it.
        CarouselEffect.StartEffect([items_[^1], .. items_[..^1]]);
    }

    internal static List<CarouselPicture> GetCarouselItems()
    {
        var running = LobbyEntries.Running(LobbyPlace.RewardHub).ToArray();
        var there = running.Where(entry => features_.ContainsKey(entry.Name)).ToDictionary(entry => features_[entry.Name]);
        if (!running.Any(entry => entry.Name is "lucky_spinner" or "cash_on_ads")) there.Remove(RewardHubFeature.Jackpot);
        return
        [
            .. there.Select(item => new CarouselPicture(item.Key, LobbyEntries.Ask(item.Value.Face, item.Value.FeatureSprite)!,
                item.Key == RewardHubFeature.Piggy && LobbyEntries.Ask(item.Value.CanShowRedDot)))
                .OrderBy(picture => picture.OrderPointForCarousel),
        ];
    }
}

/// <summary>One of the pictures that pass by on the gifts button.</summary>
public sealed class ImageRewardsHubCarouselItem : Component, ICarouselItem
{
    private const float FullPiggyStays = 5;

    public Frame ItemRect => Frame;
    public float FocusDuration { get; private set; }

    internal void Show(RewardHubButton.CarouselPicture picture)
    {
        GetComponent<Picture>()!.Art = picture.Art;
        FocusDuration = picture.IsFullPiggy ? FullPiggyStays : 0;
    }
}
