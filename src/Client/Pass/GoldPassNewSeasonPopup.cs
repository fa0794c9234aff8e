/*
 * Announces a new season and, separately, offers the gold pass to players who have got far without
 * it. Each auto-show checks its conditions in CanShow and writes to DuzuCache in OnShowComplete,
 * but only if the popup was really shown; otherwise it stays due. The season popup remembers the
 * event id, the offer the time.
 */
namespace Duzu;

/// <summary>A season has begun: what it looks like, and what waits at the end of its way.</summary>
public sealed class GoldPassNewSeasonPopup : PopupBase, IPopupEnable
{
    [Bound] private Label SeasonName = null!;
    [Bound] private Picture EventImageNode = null!;
    [Bound] private SceneObject Rewards = null!;
    [Bound] private GenericRewardIconCard Reward = null!;

    public void OnPopupEnable()
    {
        var pass = TokkaraPassController.Instance;
        if (pass.TokkaraPassData is not { } season) return;
        TW.StatsController.CountV2("popup", 1, "tokkarapass", "show", "new_season_popup", season.eventId);
        SeasonName.UpdateTokenAndRefresh(pass.SeasonTitle);
        pass.ShowScene(EventImageNode);
        foreach (var old in Rewards.Children.Where(child => child != Reward.Object).ToArray()) old.Destroy();
        // Tiers are indexed by their number, so a list of 31 entries ends with tier 30. A track
        // without a reward there adds no card.
        foreach (var track in Enum.GetValues<SEASONREWARDS>())
            if (season.RewardOf(track, season.tiers.Length - 1) is { } reward) Views.Copy(Reward, Rewards).SetReward(reward);
    }

    private void OnClickActivate()
    {
        Hide();
        ActionShowPopup.Create(POPUPS.TOKKARA_PASS_POPUP).RunAction();
    }
}

/// <summary>Once a season.</summary>
public sealed class GoldPassNewSeasonLobbyAutoShow : ILobbyAutoShow
{
    private static TokkaraPassController Pass => TokkaraPassController.Instance;

    public int GetPopUpId() => POPUPS.GOLDPASS_NEW_SEASON_POPUP;
    public int GetPriority() => 298;
    /// <summary>
    /// IsTokkaraPassRunning comes first because it is false without season data; only then may
    /// eventId be read.
    /// </summary>
    public bool CanShow() => Pass.IsTokkaraPassRunning() && Pass.IsTokkaraPassUnlocked() && Pass.IsAssetDownloaded && DuzuCache.GoldPassEventId != Pass.TokkaraPassData!.eventId;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        if (shown) DuzuCache.GoldPassEventId = Pass.TokkaraPassData!.eventId;
    }
}

/// <summary>Whoever has come far without a pass sees what they would have by now, after a game and once in a while.</summary>
public sealed class GoldPassValueLobbyAutoShow : ILobbyAutoShow
{
    private const int Milestone = 10;
    /// <summary>
    /// Five days in seconds, 432,000, the unit of Utils.SecondsNow.
    /// </summary>
    private const long Interval = 5 * 86_400;

    public int GetPopUpId() => POPUPS.TOKKARA_PASS_PURCHASE_POPUP;
    public int GetPriority() => 0;

    /// <summary>
    /// The property pattern also rules out missing season data. Tier 10 itself is enough, and an
    /// initialized game summary is required.
    /// </summary>
    public bool CanShow() => TokkaraPassController.Instance is { TokkaraPassData: { isPaidUser: false, CurrentMilestone: >= Milestone } } pass && pass.IsTokkaraPassRunning()
        && GameController.Instance.GetGameSummary().Initialized && Utils.SecondsNow() - DuzuCache.GoldPassValuePopUpLastShown >= Interval;

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), popup =>
    {
        // The purchase popup gets its season and track before it is handed on. If loading gave
        // null, Init is skipped and onLoaded still gets the null.
        popup?.GetComponent<TokkaraPassPurchasePopup>()!.Init(TokkaraPassController.Instance.TokkaraPassData!, SEASONREWARDS.GOLD);
        onLoaded(popup);
    });

    public void OnShowComplete(bool shown)
    {
        if (shown) DuzuCache.GoldPassValuePopUpLastShown = Utils.SecondsNow();
    }
}
