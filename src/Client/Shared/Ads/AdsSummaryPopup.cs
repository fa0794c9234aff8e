namespace Duzu;

/// <summary>Offers coins for a clip after a lost game, so that the player can play another.</summary>
public sealed class AdsSummaryPopup : PopupBase, IPopupEnable
{
    private const string Placement = AdsController.RewardedPlacements.LOBBY_FREE_ADS;

    [Bound] private Label Amount = null!;

    public void OnPopupEnable() => Amount.Text = "+" + Utils.GetLocaleNumber(AdsController.Instance.GetRewardForPlacementId(Placement).RewardAmount);

    private void OnAdsButtonClick()
    {
        TW.StatsController.CountV2("button", 1, "ads_button", "ads_lobby_popup");
        Hide();
        AdsController.Instance.ShowLobbyFreeCoinsAd(nameof(AdsSummaryPopup));
    }
}

public static partial class POPUPS
{
    public static readonly int ADS_SUMMARY_POPUP = Add("Popups/Lobby/AdsSummaryPopup");
}

/// <summary>
/// Offers coins for a clip, once a visit, after a lost online game with a small bet. Players whom an experiment offers something else never see it.
/// </summary>
public sealed class RecoverCoinsByAdsLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.ADS_SUMMARY_POPUP;
    public int GetPriority() => 484;

    public bool CanShow() => ExperimentController.Variant(ExperimentNames.DUZU_NEW_IAP_POPUP) <= 1
        && !AdsController.Instance.SummaryPopupShown && AdsController.Instance.IsVideoAvailable(AdsController.RewardedPlacements.LOBBY_FREE_ADS)
        && Match.Last is { Initialized: true, IsPrivate: false, IsOffline: false, FinalRank: not 1 } game
        && !game.IsTournamentRoom() && game.BetAmount <= ConfigurationController.Instance.BaseConfiguration.LobbyAdsMaxBoot;

    public void OnShowComplete(bool shown)
    {
        if (shown) AdsController.Instance.SummaryPopupShown = true;
    }
}
