namespace Duzu;

/// <summary>All that is free today. A feature adds itself as a <see cref="LobbyEntry"/> with <see cref="LobbyPlace.RewardHub"/>.</summary>
public sealed class RewardHubPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Beat = .5f;

    [Bound] private LobbyCards RewardHubCells = null!;

    public void OnPopupEnable()
    {
        Refresh();
        Schedule(Refresh, Beat, Beat);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        RewardHubCells.Show([]);
    }

    private void Refresh() => RewardHubCells.Show([.. LobbyEntries.Running(LobbyPlace.RewardHub)]);
}

public static partial class POPUPS
{
    public static readonly int REWARD_HUB_POPUP = Add("Popups/Lobby/RewardHubPopup");
}

public sealed class GiftsFeature : Feature
{
    public override IEnumerable<object> Rows => [rewardHubEntry_, cashOnAdsEntry_, coinsOnAdsEntry_];

    private static readonly LobbyEntry rewardHubEntry_ = new()
    {
        Name = "reward_hub", Place = LobbyPlace.Footer, KeptPlace = 4, FeatureSprite = "Art/present", TitleText = "FOOTER_GIFTS",
        View = "Widgets/RewardHubButton", IsThere = () => LobbyEntries.Running(LobbyPlace.RewardHub).Any(), News = TellOfGifts,
        Badge = () => LobbyEntries.Running(LobbyPlace.RewardHub).Sum(entry => LobbyEntries.Ask(entry.Badge)),
        OnCardClick = RewardHubClicked,
    };

    private static void RewardHubClicked() => ActionShowPopup.Create(POPUPS.REWARD_HUB_POPUP).RunAction();

    /// <summary>Of what is behind it.</summary>
    private static LobbyNews? TellOfGifts() =>
        (from entry in LobbyEntries.Running(LobbyPlace.RewardHub) let news = LobbyEntries.Ask(entry.News) where news != null && !news.IsSeen
            select news with { Picture = entry.FeatureSprite, OnSliderButtonClick = entry.Press })
            .FirstOrDefault();

    private static readonly LobbyEntry cashOnAdsEntry_ = new()
    {
        Name = "cash_on_ads", Place = LobbyPlace.RewardHub, FeatureSprite = "Art/free-video", TitleText = "CASH_ON_ADS_TITLE",
        IsThere = () => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.CASH_ON_ADS) > 1 && AdsController.Instance.IsVideoAvailable(Clips),
        Badge = () => Math.Max(0, AdsController.Instance.GetAdsCountLeft(Clips)),
        Note = () => $"<sprite name=\"cash\"> {Utils.GetLocaleNumber(AdsController.Instance.GetRewardForPlacementId(Clips).RewardAmount, compressToK: true)}  {AdsController.Instance.GetAdsShownCount(Clips)}/{AdsController.Instance.GetAdsMaxCount(Clips)}",
        GetCardProgress = () => new(AdsController.Instance.GetAdsShownCount(Clips), AdsController.Instance.GetAdsMaxCount(Clips)),
        OnCardClick = OnCashOnAdsClicked,
    };

    private static void OnCashOnAdsClicked()
    {
        TW.StatsController.CountV2("button", 1, "cash_on_ads", "lobby");
        ActionShowWatchAdsPopup.Create(Clips).RunAction();
    }

    private static readonly LobbyEntry coinsOnAdsEntry_ = new()
    {
        Name = FreeCoins, Place = LobbyPlace.RewardHub, FeatureSprite = "Art/free-video", TitleText = "COINS_ON_ADS_TITLE",
        Amount = () => AdsController.Instance.GetRewardForPlacementId(FreeCoins).RewardAmount,
        IsThere = () => AdsController.Instance.IsVideoAvailable(FreeCoins),
        GetCardProgress = () => new(AdsController.Instance.GetAdsShownCount(FreeCoins), AdsController.Instance.GetAdsMaxCount(FreeCoins)),
        OnCardClick = OnWatchAdsClicked,
    };

    private static void OnWatchAdsClicked()
    {
        TW.StatsController.CountV2("button", 1, "lobby_ad");
        ActionShowWatchAdsPopup.Create(FreeCoins).RunAction();
    }

    private const string Clips = AdsController.RewardedPlacements.CASH_ON_ADS, FreeCoins = AdsController.RewardedPlacements.LOBBY_FREE_ADS;
}

public static partial class ExperimentNames
{
    /// <summary>Above 1 clips bring cash.</summary>
    public const string CASH_ON_ADS = "duzu_cash_on_ads";
}
