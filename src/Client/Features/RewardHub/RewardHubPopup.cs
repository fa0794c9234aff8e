/*
 * Offers the lobby's free rewards: a popup with all running entries of the reward hub, a smaller
 * one with just its two games, and the feature that supplies two footer buttons and two ad cards.
 * The footer buttons hold no state of their own; whether they are there and what their badges say
 * is worked out from the running hub entries whenever it is asked. Both popups fill their cards
 * from the same source and repeat that on a timer while open, so a card comes or goes as its
 * IsThere changes. The ad cards lead on to the popup for watching a clip.
 */
namespace Duzu;

/// <summary>All that is free today. A feature adds itself as a <see cref="LobbyEntry"/> with <see cref="LobbyPlace.RewardHub"/>.</summary>
public sealed class RewardHubPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Beat = .5f;

    [Bound] private LobbyCards RewardHubCells = null!;

    public void OnPopupEnable()
    {
        // Filled directly, so the cards don't wait for the timer, whose first run is a whole beat
        // later.
        Refresh();
        Schedule(Refresh, Beat, Beat);
    }

    public void OnPopupDisable()
    {
        // The timer stops before the cards are cleared; a later refresh would fill the closed
        // popup again.
        CancelAll();
        RewardHubCells.Show([]);
    }

    private void Refresh() => RewardHubCells.Show([.. LobbyEntries.Running(LobbyPlace.RewardHub)]);
}

/// <summary>The wheel and the dice jackpot in a popup of their own, for servers that keep these games apart from the gifts.</summary>
public sealed class MiniGamePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Beat = .5f;

    [Bound] private LobbyCards Games = null!;

    /// <summary>
    /// Picked anew from the hub's entries at each call, by name. Renaming either entry would drop
    /// its game from the popup, and from the footer button's badge and visibility.
    /// </summary>
    internal static List<LobbyEntry> Running => [.. LobbyEntries.Running(LobbyPlace.RewardHub).Where(entry => entry.Name is "lucky_spinner" or "dice_jackpot")];

    public void OnPopupEnable()
    {
        Schedule(Refresh, 0, Beat);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        Games.Show([]);
    }

    private void Refresh() => Games.Show(Running);
}

public static partial class POPUPS
{
    public static readonly int MINI_GAME_POPUP = Add("Popups/Lobby/MiniGamesPopup");
    public static readonly int REWARD_HUB_POPUP = Add("Popups/Lobby/RewardHubPopup");
}

public sealed class GiftsFeature : Feature
{
    public override IEnumerable<object> Rows => [rewardHubEntry_, miniGamesEntry_, cashOnAdsEntry_, coinsOnAdsEntry_];

    /// <summary>
    /// Adds the clip statistics once per lobby object, however often this runs for it, and reports
    /// a state. The reported flag decides nothing on screen: with CASH_ON_ADS at 2, REWARD_HUB at 2
    /// and 3 clips left it is False, while the cash card, which doesn't ask for REWARD_HUB, may
    /// still be shown.
    /// </summary>
    public override void OnLobby(LobbyComponent lobby)
    {
        if (lobby.GetComponent<LobbyClips>() == null) lobby.AddComponent<LobbyClips>();
        var isButton = ExperimentController.Variant(ExperimentNames.CASH_ON_ADS) > 1 && ExperimentController.Variant(ExperimentNames.REWARD_HUB) <= 1
            && AdsController.Instance.GetAdsCountLeft(Clips) > 0;
        TW.StatsController.CountV2("button_state", 1, "cash_on_ads", $"{isButton}");
    }

    /// <summary>
    /// Stands in the footer while at least one hub entry runs. Its badge is the sum of theirs, so 2
    /// and 1 give 3, and one red dot among them is enough for its own.
    /// </summary>
    private static readonly LobbyEntry rewardHubEntry_ = new()
    {
        Name = "reward_hub", Place = LobbyPlace.Footer, KeptPlace = 4, FeatureSprite = "Art/present", TitleText = "FOOTER_GIFTS",
        View = "Widgets/RewardHubButton", IsThere = () => LobbyEntries.Running(LobbyPlace.RewardHub).Any(), News = TellOfGifts,
        Feature = DuzuFeature.GIFTS,
        Badge = () => LobbyEntries.Running(LobbyPlace.RewardHub).Sum(entry => LobbyEntries.Ask(entry.Badge)),
        CanShowRedDot = () => LobbyEntries.Running(LobbyPlace.RewardHub).Any(entry => LobbyEntries.Ask(entry.CanShowRedDot)),
        OnCardClick = RewardHubClicked,
    };

    private static void RewardHubClicked() => ActionShowPopup.Create(POPUPS.REWARD_HUB_POPUP).RunAction();

    /// <summary>
    /// Needs REWARD_HUB at 1 or below and at least one running game. The games stay hub entries all
    /// the same, so their badges count here and on the gifts button.
    /// </summary>
    private static readonly LobbyEntry miniGamesEntry_ = new()
    {
        Name = "mini_games", Place = LobbyPlace.Footer, KeptPlace = 5, FeatureSprite = "Art/spin-wheel", TitleText = "FOOTER_MINI_GAMES",
        IsThere = () => ExperimentController.Variant(ExperimentNames.REWARD_HUB) <= 1 && MiniGamePopup.Running.Count > 0,
        Badge = () => MiniGamePopup.Running.Sum(entry => LobbyEntries.Ask(entry.Badge)), OnCardClick = ShowMiniGamePopup,
    };

    private static void ShowMiniGamePopup()
    {
        TW.StatsController.CountV2("button", 1, "lobby_mini_games");
        ActionShowPopup.Create(POPUPS.MINI_GAME_POPUP).RunAction();
        TW.StatsController.CountV2("popup", 1, "lobby_mini_games");
    }

    /// <summary>The news of what is behind the gifts' button.</summary>
    private static LobbyNews? TellOfGifts() =>
        (from entry in LobbyEntries.Running(LobbyPlace.RewardHub) let news = LobbyEntries.Ask(entry.News) where news != null && !news.IsSeen
         select news with { Picture = LobbyEntries.Ask(entry.Face, entry.FeatureSprite)!, OnSliderButtonClick = entry.Press })
            .FirstOrDefault();

    /// <summary>
    /// Depends on the clips left, not on one being loaded, so the card stays while the next clip
    /// loads and the click has to check. The maximum above 0 also keeps the progress from being
    /// measured against nothing.
    /// </summary>
    private static readonly LobbyEntry cashOnAdsEntry_ = new()
    {
        Name = "cash_on_ads", Place = LobbyPlace.RewardHub, FeatureSprite = "Art/free-video", TitleText = "CASH_ON_ADS_TITLE",
        IsThere = () => ExperimentController.Variant(ExperimentNames.CASH_ON_ADS) > 1 && AdsController.Instance.GetAdsCountLeft(Clips) > 0
            && AdsController.Instance.GetAdsMaxCount(Clips) > 0,
        Note = () => $"<sprite name=\"cash\"> {Utils.GetLocaleNumber(AdsController.Instance.GetRewardForPlacementId(Clips).RewardAmount)}   "
            + LanguageManager.Instance.GetText("WATCH_AD_POPUP_TXT02", ("NUM", $"{AdsController.Instance.GetAdsCountLeft(Clips)}")),
        GetCardProgress = () => new(AdsController.Instance.GetAdsShownCount(Clips), AdsController.Instance.GetAdsMaxCount(Clips)),
        OnCardClick = OnCashOnAdsClicked,
    };

    /// <summary>
    /// The press is counted before the check, so the statistics include presses that found no clip
    /// ready.
    /// </summary>
    private static void OnCashOnAdsClicked()
    {
        TW.StatsController.CountV2("button", 1, "cash_on_ads", "lobby");
        // The next one may still be loading.
        if (AdsController.Instance.IsVideoAvailable(Clips)) ActionShowWatchAdsPopup.Create(Clips).RunAction();
        else AdsController.TellVideoOver(Clips, Clips);
    }

    /// <summary>
    /// Unlike the cash card, this one is there only while a clip is available, which is why its
    /// click opens the popup without asking again.
    /// </summary>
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
        // The clips left are read before the popup opens, so the one about to be watched is still
        // among them.
        TW.StatsController.CountV2("button", 1, "ad", "HUD_icon", $"{AdsController.Instance.GetAdsCountLeft(FreeCoins)}", FreeCoins);
        TW.StatsController.CountV2("visit", 1, "ad_screen", $"{ApplicationController.Instance.TimeSinceAppLoad}");
        ActionShowWatchAdsPopup.Create(FreeCoins).RunAction();
    }

    /// <summary>
    /// These must stay constants: the static entries above read FreeCoins while they are being
    /// initialised, when a static field declared down here would still be null. FreeCoins is both
    /// the ad placement and the entry's name, so changing it changes both.
    /// </summary>
    private const string Clips = AdsController.RewardedPlacements.CASH_ON_ADS, FreeCoins = AdsController.RewardedPlacements.LOBBY_FREE_ADS;
}

public static partial class ExperimentNames
{
    /// <summary>The experiment with cash for clips: above 1 they bring it.</summary>
    public const string CASH_ON_ADS = "duzu_cash_on_ads";
}
