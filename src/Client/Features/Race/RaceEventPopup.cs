using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>Shows the race: all balloons rise from where the player last saw them to where they are now.</summary>
public sealed class RaceEventPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float UntilTheyRise = .7f, UntilResult = 1.5f, UntilClaim = 3, UntilAsked = 1, LongestWait = 10;

    [Bound] private Label titleText = null!, levelText = null!, LevelUpInfoText = null!;
    [Bound] private RaceTrack raceTrackTemplate = null!;
    [Bound] private FinishLineTrack finishLineTrack = null!;
    [Bound] private ScheduleTimerUI timerUI = null!;
    [Bound] private Frame raceTrackParent = null!, LevelUpInfoObject = null!;
    [Bound] private Button PlayButton = null!;

    private readonly List<RaceTrack> raceTracks = [];
    private string raceId_ = "";
    private Routine? progress_;

    private static RaceEventController Live => RaceEventController.Instance;
    private static RaceLevelController Race => RaceLevelController.Instance;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "open", "race_event", "event", "", Race.Event.eventId);
        raceId_ = "";
        raceTrackParent.Object.SetActive(true);
        Follow(Live.Changed, UpdateProgress);
        UpdateProgress();
    }

    public void OnPopupDisable()
    {
        CancelAll();
        StopAllRoutines();
        // A closed popup lives on unseen: nobody comes in over the lobby.
        raceTrackParent.Object.SetActive(false);
    }

    /// <summary>Hangs the cups anew, over lanes of another width.</summary>
    protected override void OnRectChanged()
    {
        if (Racing.Any()) ShuffleTrophies(isAtOnce: true);
    }

    /// <summary>Shows that somebody has come further, or that the race is another one.</summary>
    private void UpdateProgress()
    {
        var (id, racers, target) = (Race.Event.seasonId, Race.Event.playersInfo, Race.Event.WayLength);
        if (!IsRunning || racers.Length == 0) return;
        var isFirstLook = id != raceId_;
        timerUI.UpdateSchedule(Race.Event.result == null || Live.EventSecondsLeft > 0 ? Live.GetStateModel() : null, OnEventOver);
        titleText.UpdateTokenAndRefresh(Race.Assets.TitleToken);
        if (isFirstLook)
        {
            raceId_ = id;
            finishLineTrack.InitFinishLine(Race.Event.rankRewardList);
            levelText.UpdateTokenAndRefresh("PROMO_RACE_TEXT_TOKENS", Race.LevelArgs);
        }
        PlayButton.Object.SetActive(Race.Event.result == null);
        InstantiateTracks(racers, target, isFirstLook);
        if (isFirstLook && Race.Event.result == null) finishLineTrack.ShowFinalRewards();
        Say(racers, target);
        progress_?.Stop();
        progress_ = StartRoutine(MakeProgress(racers, target, isFirstLook));
    }

    /// <summary>Asks the server how the race has ended, as the event's time is over. The popup shows that once the server has answered.</summary>
    private void OnEventOver()
    {
        if (Race.Event.result != null) return;
        timerUI.UpdateSchedule(null);
        // To a server whose clock is behind it isn't over yet.
        if (IsScheduled(nameof(Live.ForcedServiceConnect))) return;
        Schedule(Live.ForcedServiceConnect, UntilAsked);
        Schedule(GiveUp, LongestWait);
    }

    private void GiveUp()
    {
        if (Race.Event.result == null) Hide();
    }

    /// <summary>Makes the lanes. The player's is the first. Others stay in theirs, also when a person takes the computer's place.</summary>
    private void InstantiateTracks(PlayerRaceEventData[] racers, int target, bool isFirstLook)
    {
        Views.ShowEach(racers.OrderByDescending(RaceLevelController.IsMe).ThenBy(racer => racer.seat).Index(), raceTracks, (lane, track) =>
        {
            var (i, racer) = lane;
            if (isFirstLook || track.Racer.Pid != racer.Pid)
                track.InitializeTrack(new()
                {
                    isFirstTrack = i == 0, isLastTrack = i == racers.Length - 1, playerInfo = racer, milestone = target, index = i,
                    MaxRewardRank = Race.Event.HighestRewardRank, OnCompleteProgression = OnCompleteProgression,
                });
        }, () => Views.Copy(raceTrackTemplate, raceTrackParent.Object));
        if (isFirstLook) ShuffleTrophies(isAtOnce: true);
    }

    private IEnumerator MakeProgress(PlayerRaceEventData[] racers, int target, bool isFirstLook)
    {
        if (isFirstLook) yield return Wait.Seconds(UntilTheyRise);
        foreach (var track in Racing) track.MakeProgress(Array.Find(racers, racer => racer.Pid == track.Racer.Pid)!);
        if (Racing.Any(track => track.IsMoving)) SoundManager.Instance.PlaySound(SOUNDS.PROGRESS_SOUND, SOUNDPOOL.COMMON);
        while (Racing.Any(track => track.IsMoving))
        {
            ShuffleTrophies();
            yield return null;
        }
        ShuffleTrophies();
        finishLineTrack.IsNear = racers.Any(racer => racer.CurrentPoints < target && RaceLevelController.IsLastStretch(racer.CurrentPoints, target));
        Race.OnRankOrderChanged(Race.Event);
        LogRankStatsForPlayers(racers);
        // Who had come in before asks for the prize again.
        if (Race.Event is { result: null, state: FeatureUserState.USER_COMPLETED } && Race.Me is { } me) OnCompleteProgression(me.Pid);
        if (Race.Event.result is not { } result) yield break;
        // Who has come in is celebrated in their lane.
        if (result is { isTimeOver: true, reward.Length: > 0 }) ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
        yield return Wait.Seconds(UntilResult);
        Race.SpawnUncollectedRewardPopup();
    }

    private void OnCompleteProgression(string pid) => Schedule(() => Log.Watch(Race.ClaimReward(PlayButton, pid)), UntilClaim);

    /// <summary>The lanes of the first, the second and so on.</summary>
    private RaceTrack[] ComputeTrophyTargets() => [.. Racing.OrderByDescending(track => track.Progress).ThenBy(track => track.Racer.Rank)];

    private void LogRankStatsForPlayers(PlayerRaceEventData[] racers)
    {
        foreach (var racer in racers.Where(racer => racer.Rank <= Race.Event.HighestRewardRank))
            TW.StatsController.CountV2("events", racer.Rank, "rank", $"{racer.CurrentPoints}", "race_event",
                RaceLevelController.IsMe(racer) ? racer.Pid : "botId_" + racer.Pid, raceId_);
    }

    private IEnumerable<RaceTrack> Racing => raceTracks.Where(track => track.Object.ActiveSelf);

    /// <summary>Hangs the cups as the balloons fly at this moment: whoever passes somebody does so before the player's eyes.</summary>
    private void ShuffleTrophies(bool isAtOnce = false)
    {
        var ranked = ComputeTrophyTargets();
        foreach (var (place, track) in ranked.Index()) track.ShowPlace(place + 1);
        var width = raceTrackParent.Width / ranked.Length;
        finishLineTrack.ShuffleTrophiesFromCurrent([.. ranked.Select(track => (raceTracks.IndexOf(track) + .5f) * width)], isAtOnce);
    }

    /// <summary>Says what stands between the player and the next place, or the finish.</summary>
    private void Say(PlayerRaceEventData[] racers, int target)
    {
        void Tell(string token, int points, string name = "") =>
            LevelUpInfoText.UpdateTokenAndRefresh(token, ("NUM", $"{points}"), ("RANK", $"{points}"), ("NAME", Label.Quote(name)));
        Tweens.Kill(LevelUpInfoObject);
        LevelUpInfoObject.Scale = new(1);
        var me = Array.Find(racers, RaceLevelController.IsMe)!;
        if (Race.Event.result != null) Tell("YOU_FINISHED_TOKENS", me.Rank);
        else if (RaceLevelController.IsLastStretch(me.CurrentPoints, target)) Tell("RACE_LAST_STRETCH", target - me.CurrentPoints);
        // Who has come in can't be passed any more.
        else if (me.CurrentPoints > 0 && Array.Find(racers, racer => racer.Rank == me.Rank - 1) is { } next && next.CurrentPoints < target)
            Tell("RACE_BEHIND", next.CurrentPoints - me.CurrentPoints + 1, next.Name);
        else if (racers.Length > 1 && me.CurrentPoints - racers.Where(racer => racer != me).Max(racer => racer.CurrentPoints) is > 0 and var lead)
            Tell("RACE_AHEAD", lead);
        else
        {
            Tell("LEVEL_UP_RULE_RACE_TEXT_TOKENS", Race.Event.HighestRewardRank);
            LevelUpInfoObject.Scale(.9f, .5f).Ease(Ease.InOutSine).Yoyo();
        }
    }

    private void OnPlayPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
        ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
    }

    private void OnInfoBtnClicked() => RaceLevelController.SpawnRaceEventInfoPopup();

    private void OnClosePressed()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}
