namespace Duzu;

public delegate void OnApplicationResumeDelegate();

public sealed partial class ApplicationController
{
    private bool isAppInForground_ = true;
    private long lastBackgroundTime_, lastFrame_;

    /// <summary>Told when the game comes back before its session is out of date.</summary>
    public static NewsOf<OnApplicationResumeDelegate> OnApplicationResumed { get; } = new();

    /// <summary>Seconds in the background after which the session begins anew.</summary>
    internal static long AppReloadDuration => ConfigurationController.Instance.BaseConfiguration.AppReloadDuration;

    /// <summary>Whether an advertisement covers the game: that's no absence.</summary>
    public bool IsRewardedVideoBeingPlayed { get; set; }

    public bool IsAppInForeground() => isAppInForground_;

    /// <summary>Notes that a voice chat ends. Whoever talked while the game was behind another window wasn't away.</summary>
    public void VoiceRoomClosing() => lastBackgroundTime_ = Utils.MillisecondsNow();

    /// <summary>
    /// Whether the machine has woken up, but nobody has touched the game yet. The player may be on another device, so nobody counts as back.
    /// </summary>
    private bool isAwaited_;

    protected override void OnFrame()
    {
        lastFrame_ = Utils.MillisecondsNow();
        if (!isAwaited_ || Stage.IsAlone) return;
        isAwaited_ = false;
        appComingToFocus();
    }

    // Only a minimised window is in the background.
    protected override void OnPaused(bool paused)
    {
        TWLogger.Log($"[OnPauseANR]: START ApplicationController Pause {paused} handleFocus: {!IsRewardedVideoBeingPlayed}");
        TW.StatsController.CountV2("debug", 1, "debug", "Pause", $"{paused}");
        FeatureList.Tell(feature => feature.OnPaused(paused));
        var wasAway = !isAppInForground_;
        // Set before the return runs: the reload in it stops the steps that still wait, which it can't do from the background.
        isAppInForground_ = !paused;
        if (paused) SaveNow();
        if (IsRewardedVideoBeingPlayed) return;
        // A machine that slept reports the pause only when it wakes.
        if (paused && !isAwaited_) lastBackgroundTime_ = lastFrame_;
        else if (!paused && Stage.IsAlone) isAwaited_ = true;
        else if (!paused && wasAway) appComingToFocus();
        TWLogger.Log("[OnPauseANR]: END ApplicationController Pause End");
    }

    /// <summary>
    /// Called when the window gets or loses the focus. In the lobby, whoever was away for long begins a new session; a game or a voice chat goes on behind
    /// another window.
    /// </summary>
    protected override void OnFocused(bool focused)
    {
        TW.StatsController.CountV2("debug", 1, "debug", "Focus", $"{focused}");
        if (isAwaited_) return;
        if (!focused)
        {
            TW.StatsController.CountV2("debug", 1, "lost_focus", "0", "0");
            lastBackgroundTime_ = Utils.MillisecondsNow();
        }
        else if (isAppInForground_ && !IsTalking && SceneController.Instance.IsLobbyLoaded() && !IsRewardedVideoBeingPlayed && IsOutOfDate) appComingToFocus();
    }

    /// <summary>Tells whether a voice chat goes on. The table's voice chat sets it.</summary>
    internal Func<bool>? Talks { private get; set; }
    private bool IsTalking => Talks?.Invoke() == true;

    /// <summary>Tells whether a game goes on that only this device knows, so that nobody could bring the player back into it. The table sets it.</summary>
    internal Func<bool>? PlaysAlone { private get; set; }
    private bool isOverdue_;

    /// <summary>Whether the player was away so long that the session begins anew. A clock that was set back counts as well.</summary>
    private bool IsOutOfDate => Math.Abs(Utils.MillisecondsNow() - lastBackgroundTime_) >= AppReloadDuration * 1000;

    private void appComingToFocus()
    {
        TW.StatsController.CountV2("app_open", 1, "others");
        var now = Utils.MillisecondsNow();
        if (IsTalking) lastBackgroundTime_ = now;
        forgroundTime_ = now;
        var isOutOfDate = IsOutOfDate && !SceneController.Instance.IsInLoading();
        isOverdue_ |= isOutOfDate;
        if (isOutOfDate && PlaysAlone?.Invoke() != true) BeginAnew();
        else OnApplicationResumed.Tell(static heard => heard());
    }

    internal static void BeginAnew()
    {
        PopupController.Instance.HideAllActivePopups();
        FeatureList.Tell(feature => feature.OnOutOfDate());
    }

    /// <summary>Leads from a game to the lobby, through a new session when one was put off for the game.</summary>
    public void GoToLobby()
    {
        if (isOverdue_) Stage.Post(BeginAnew);
        else SceneController.Instance.loadLobbyScene();
    }
}
