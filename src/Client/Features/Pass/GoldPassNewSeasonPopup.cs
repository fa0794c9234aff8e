/*
 * Presents a season by its name, its picture and the rewards of its last tier, and leads to the
 * season and the offer of a pass. The popup fills itself on enabling from the season that the
 * controller holds, so it needs no Init; without a season it stops before filling anything. The
 * auto show notes the time and number of showings in DuzuCache, under keys of the player and the
 * season.
 */
namespace Duzu;

/// <summary>Tells that a season has begun: what it looks like, and what waits at the end of its way.</summary>
public sealed class GoldPassNewSeasonPopup : SeasonPopup
{
    [Bound] private Label SeasonName = null!;
    [Bound] private Picture EventImageNode = null!;
    [Bound] private SceneObject Rewards = null!;
    [Bound] private GenericRewardIconCard Reward = null!;
    private bool isActivated_;

    public override void OnPopupEnable()
    {
        base.OnPopupEnable();
        isActivated_ = false;
        if (Pass.TokkaraPassData is not { } season) return;
        TW.StatsController.CountV2("popup", 1, "tokkarapass", "show", "new_season_popup", season.eventId);
        SeasonName.UpdateTokenAndRefresh(Pass.SeasonTitle);
        Pass.ShowScene(EventImageNode);
        foreach (var old in Rewards.Children.Where(child => child != Reward.Object).ToArray()) old.Destroy();
        // Makes one card for each track with a reward at the last tier; a track for which RewardOf
        // gives null gets no card.
        foreach (var track in Enum.GetValues<SEASONREWARDS>())
            if (Pass.RewardOf(track, season.LastTier) is { } reward) Views.Copy(Reward, Rewards).SetReward(reward);
    }

    public override void OnPopupDisable()
    {
        base.OnPopupDisable();
        if (!isActivated_) TW.StatsController.CountV2("button", 1, "tokkarapass", "close", "new_season_popup", Pass.TokkaraPassData?.eventId ?? "");
    }

    private void OnClickActivate()
    {
        // Set before Hide, since OnPopupDisable would otherwise count the press as a close as
        // well.
        isActivated_ = true;
        TW.StatsController.CountV2("button", 1, "tokkarapass", "activate", "new_season_popup", Pass.TokkaraPassData?.eventId ?? "");
        Hide();
        ActionShowTokkaraPassUI.Create("").RunAction();
        // Whoever lacks a pass sees it above the season.
        if (Pass.TokkaraPassData?.Offered is { Count: > 0 } offered)
            ActionShowTokkaraPassPurchasePopup.Create("new_season_popup", offered[0] == SEASONREWARDS.DIAMOND).RunAction();
    }
}

/// <summary>Lets the popup come some times in a season, until a pass is bought.</summary>
public sealed class GoldPassNewSeasonLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.GOLDPASS_NEW_SEASON_POPUP;
    public int GetPriority() => 298;
    public bool CanShow() => TokkaraPassController.Instance.CanShowNewSeasonPopUp();

    public void OnShowComplete(bool shown)
    {
        // A popup that wasn't shown leaves the time and the count as they were.
        if (!shown) return;
        DuzuCache.GoldPassNewSeasonPopupLastShown = Utils.SecondsNow();
        DuzuCache.GoldPassNewSeasonPopupCount++;
    }
}
