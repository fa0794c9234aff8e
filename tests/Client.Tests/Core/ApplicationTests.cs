/*
 * Checks what ApplicationController does when the player comes back: an absence of at least
 * AppReloadDuration reloads the game, and a shorter one lets it go on. An absence may be a pause,
 * a lost focus or a sleeping machine, and ReloadCount tells whether it led to a reload. The
 * constructor enters the loading scene before it asks for the controller; most absence tests then
 * go to the game or the lobby and let the stage run until it is there. Delayed tasks, the start of
 * the SDKs and the loading bar are checked here as well.
 */
namespace Duzu.Tests;

public sealed class ApplicationTests : ClientWorld
{
    private readonly ApplicationController application_;

    public ApplicationTests()
    {
        stage.Scenes.LoadAsync(SceneController.LOADING_SCENE_NAME);
        stage.Step(0);
        application_ = ApplicationController.Instance;
    }

    private void Leave(double seconds)
    {
        stage.Pause(true);
        stage.Step(seconds);
        stage.Pause(false);
    }

    /// <summary>
    /// The limit itself counts as long: a hundredth of a second less resumes the session, and
    /// exactly AppReloadDuration reloads it.
    /// </summary>
    [Theory]
    [InlineData(-.01, false)]
    [InlineData(0, true)]
    public void A_long_absence_begins_the_session_anew(double more, bool reloads)
    {
        SceneController.Instance.loadGameScene();
        stage.Advance(1);
        int reloaded = 0, resumed = 0;
        void Reloaded() => reloaded++;
        void Resumed() => resumed++;
        // Both events are static and outlive this test, so the handlers have to be removed in the
        // finally block even when an assertion fails.
        PlayerSession.Ended.Add(Reloaded);
        ApplicationController.OnApplicationResumed.Add(Resumed);
        try
        {
            // A step that never ends must not outlive the session.
            ActionController.Instance.RunAction(ActionDelay.Create(1e6f));
            Leave(ApplicationController.AppReloadDuration + more);
            // Just one of the two events may come: a reload ends the session and doesn't also
            // announce a resume.
            Assert.Equal(reloads ? (1, 0) : (0, 1), (reloaded, resumed));
            Assert.Equal(reloads, SceneController.Instance.IsInLoading());
            Assert.Equal(reloads ? "" : "ActionDelay", ActionController.Instance.CurrentActionName);
            Assert.Equal(reloads ? 1 : 0, application_.ReloadCount);
        }
        finally
        {
            PlayerSession.Ended.Remove(Reloaded);
            ApplicationController.OnApplicationResumed.Remove(Resumed);
        }
    }

    [Fact]
    public void Who_talks_behind_another_window_is_away_from_the_end_of_the_talk()
    {
        var talks = true;
        // The test decides whether a talk is going on by replacing this delegate; the local
        // variable behind it can change while the stage is paused.
        application_.Talks = () => talks;
        SceneController.Instance.loadGameScene();
        stage.Advance(1);
        void TalkAndStay(double seconds)
        {
            talks = true;
            stage.Pause(true);
            // The whole limit passes during the talk and doesn't count. The absence is measured
            // from VoiceRoomClosing, so 60 seconds after it cause no reload, while one second more
            // than the limit does. The flag is cleared first, so that the controller finds the
            // talk over.
            stage.Advance(ApplicationController.AppReloadDuration);
            talks = false;
            application_.VoiceRoomClosing();
            stage.Advance(seconds);
            stage.Pause(false);
        }
        TalkAndStay(60);
        Assert.Equal(0, application_.ReloadCount);
        TalkAndStay(ApplicationController.AppReloadDuration + 1);
        Assert.Equal(1, application_.ReloadCount);
    }

    [Fact]
    public void A_night_that_the_machine_slept_is_an_absence()
    {
        SceneController.Instance.loadGameScene();
        stage.Advance(1);
        // The test doesn't pause the stage: ComeBackAfter wakes it, presses a key and takes one
        // step. One second under the limit keeps the session, and the limit itself reloads it.
        ComeBackAfter(ApplicationController.AppReloadDuration - 1);
        Assert.Equal((0, true), (application_.ReloadCount, application_.IsAppInForeground()));
        stage.Step(0);
        ComeBackAfter(ApplicationController.AppReloadDuration);
        Assert.Equal(1, application_.ReloadCount);
    }

    [Fact]
    public void Losing_the_focus_is_an_absence_from_the_lobby_and_not_from_a_game()
    {
        void LookAway(double seconds)
        {
            stage.Focus(false);
            // A window without focus still counts as being in the foreground, unlike a reason to
            // reload, which depends on the scene: beyond the limit the game stays and the lobby is
            // reloaded.
            Assert.True(application_.IsAppInForeground());
            stage.Advance(seconds);
            stage.Focus(true);
            stage.Advance(1);
        }
        SceneController.Instance.loadGameScene();
        stage.Advance(1);
        LookAway(ApplicationController.AppReloadDuration + 1);
        Assert.Equal(0, application_.ReloadCount);
        SceneController.Instance.loadLobbyScene();
        stage.Advance(2);
        LookAway(60);
        Assert.Equal((0, true), (application_.ReloadCount, SceneController.Instance.IsInLobby()));
        LookAway(ApplicationController.AppReloadDuration + 1);
        Assert.Equal(1, application_.ReloadCount);
    }

    [Fact]
    public void The_screen_may_go_dark_while_another_window_is_in_use()
    {
        bool IsAwakeWhile(Action leave, Action comeBack)
        {
            leave();
            // The value is read between leaving and coming back, because the return switches it on
            // again, which is asserted too.
            var isKeptAwake = Application.IsKeptAwake;
            comeBack();
            Assert.True(Application.IsKeptAwake);
            return isKeptAwake;
        }
        Assert.False(IsAwakeWhile(() => stage.Focus(false), () => stage.Focus(true)));
        Assert.False(IsAwakeWhile(() => stage.Pause(true), () => stage.Pause(false)));
    }

    [Fact]
    public void Who_turns_to_the_window_for_the_first_time_finds_it_as_it_is()
    {
        SceneController.Instance.loadLobbyScene();
        stage.Advance(2);
        // Focus comes here without having been lost before, so there is no absence to measure and
        // the lobby must stay.
        stage.Focus(true);
        stage.Advance(1);
        Assert.Equal((0, true), (application_.ReloadCount, SceneController.Instance.IsInLobby()));
    }

    [Fact]
    public void Of_delayed_tasks_only_the_last_of_an_id_runs()
    {
        var ran = new List<string>();
        application_.StartDelayedExecution(DelayedTaskId.FTUE, 1, () => ran.Add("first"));
        // The same id replaces the task that waits: "first", due after 1 second, is dropped and
        // "second" runs after 2. The nudge has an id of its own and is stopped by it.
        application_.StartDelayedExecution(DelayedTaskId.FTUE, 2, () => ran.Add("second"));
        application_.StartDelayedExecution(DelayedTaskId.OFFER_PACK_NUDGE, 2, () => ran.Add("nudge"));
        application_.StopDelayedExecution(DelayedTaskId.OFFER_PACK_NUDGE);
        stage.Advance(3);
        Assert.Equal(["second"], ran);
        application_.StartDelayedExecution(DelayedTaskId.FTUE, 1, () => ran.Add("late"));
        // A reload drops tasks that still wait, so "late" doesn't run although its second passes.
        application_.OnReload();
        stage.Advance(3);
        Assert.Equal(["second"], ran);
    }

    [Fact]
    public void The_first_launch_after_installation_leaves_the_sdks_to_the_lobby()
    {
        var started = new List<string>();
        ApplicationController.Sdks[APP_ACTIVITY.SOCIAL_NETWORK_INIT] = () => started.Add("social network");
        ApplicationController.Sdks[APP_ACTIVITY.ADS_INIT] = () => started.Add("ads");
        try
        {
            DuzuCache.IsAppFirstLaunchAfterInstall = true;
            // The first launch is remembered in isFirstLaunch while the stored flag is cleared, so
            // the next process no longer counts as the first. The SDKs are left out here, and
            // after the two calls below each must have started exactly once.
            application_.StartUp();
            Assert.True(application_.isFirstLaunch);
            Assert.False(DuzuCache.IsAppFirstLaunchAfterInstall);
            Assert.Empty(started);
            application_.InitRemainingSDKsWhichWereNotLoadedInApplicationController();
            // The loading scene again, after a reload.
            application_.StartUp();
            Assert.Equal(["ads", "social network"], started);
        }
        finally { ApplicationController.Sdks.Clear(); }
    }

    [Fact]
    public void The_loading_bar_fills_only_when_the_next_scene_loads()
    {
        var view = Views.Read("""
            <object component="LoadingBar" w="900" h="160"><text id="m_Percentage"/><progress id="m_LoadingProgress" w="900" h="60"/></object>
            """);
        view.MoveTo(stage.Scenes.Active);
        var bar = view.GetComponent<LoadingBar>()!;
        bar.TurnOnGO(true);
        // The arguments are shares that add up: .5 + .49 + .01 = 1. At .5 the bar stands still
        // however long it waits. At .99 it is held between .91 and .95, and the last share takes
        // it to 1 at once, without a frame in between.
        bar.UpdateLoadingPercentage(.5f);
        stage.Advance(10);
        Assert.Equal(.5f, bar.Value, .001f);
        bar.UpdateLoadingPercentage(.49f);
        stage.Advance(10);
        Assert.InRange(bar.Value, .91f, .95f);
        bar.UpdateLoadingPercentage(.01f);
        Assert.Equal(1, bar.Value);
    }
}
