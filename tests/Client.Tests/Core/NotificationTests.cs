/*
 * Runs the scheduling of local notifications on the stage's clock and records what the desktop
 * would show. Begin sets up LocalNotif with a new Desktop and a listener; calling it again within
 * a test plays a restart. The tests schedule through LocalNotif, TWSDKController or a controller
 * of the game, move the clock, and then look at Shown or at what is still scheduled. The last test
 * runs DesktopNotifications itself against a small shell script.
 */
using _TWSDK;
using TW;

namespace Duzu.Tests;

public sealed class NotificationTests : ClientWorld
{
    /// <summary>
    /// Keeps each notification as "title: message", so an empty message leaves a trailing space, as
    /// in "New: ". Press belongs to the latest one only.
    /// </summary>
    private sealed class Desktop : INotificationService
    {
        public List<string> Shown { get; } = [];
        public Action? Press { get; private set; }

        public void Show(string title, string message, Action pressed)
        {
            Shown.Add($"{title}: {message}");
            Press = pressed;
        }
    }

    private Desktop desktop_ = new();
    private readonly List<object?> heard_ = [];
    private LocalNotif notifications_;

    public NotificationTests() => notifications_ = Begin();

    private LocalNotif Begin()
    {
        // Has to come before Init, so that the new session doesn't go on with the old instance.
        // What an earlier Desktop has shown is gone afterwards too, as desktop_ is replaced.
        LocalNotif.Forget();
        TWSDK.Init();
        var begun = TWSDK.LNInstance;
        begun.Service = desktop_ = new();
        begun.AddListener(heard_.Add);
        return begun;
    }

    public override void Dispose()
    {
        // This delegate is a new object, but equal to the one added in Begin, because target and
        // method are the same.
        notifications_.RemoveListener(heard_.Add);
        LocalNotif.Forget();
        base.Dispose();
    }

    [Fact]
    public void A_notification_comes_when_it_is_due_and_tells_when_it_is_pressed()
    {
        notifications_.SendNotification(60_000, "Chest", "It can be opened", data: """{"notifId":"chest"}""");
        stage.Advance(58);
        Assert.Empty(desktop_.Shown);
        stage.Advance(3);
        Assert.Equal(["Chest: It can be opened"], desktop_.Shown);
        desktop_.Press!();
        // The press is heard by the listener once the stage has stepped, even if no time passes.
        stage.Step(0);
        Assert.Equal(new LNBackgroundMsgCls("""{"notifId":"chest"}"""), heard_[^1]);
        stage.Advance(120);
        Assert.Single(desktop_.Shown);
    }

    [Fact]
    public void What_waits_survives_a_restart_and_can_be_taken_back()
    {
        var id = notifications_.SendNotification(60_000, "Old", "");
        // Passing the id again replaces the waiting notification instead of adding one, and raises
        // its triggerCount to 2.
        Assert.Equal(id, notifications_.SendNotification(90_000, "New", "", id));
        Assert.Equal(2, notifications_.GetLNInfoById(id)!.triggerCount);
        var other = notifications_.SendNotification(90_000, "Other", "");
        notifications_.CancelNotification(other);
        notifications_.SendNotification(1, "Missed", "");

        // One jump carries the clock past the due time of Missed before anything can show it.
        // Forgetting the disk cache then makes Begin read what was really stored: only New is
        // left, due at 90 seconds and reached by 10 + 100.
        stage.Step(10);
        DiskCacheHandler.Forget();
        notifications_ = Begin();
        Assert.Equal([id], notifications_.GetScheduledLocalNotifID());
        stage.Advance(100);
        Assert.Equal(["New: "], desktop_.Shown);
    }

    [Fact]
    public void Those_that_wait_for_the_same_hour_come_one_an_hour()
    {
        // All three fall due after 5 seconds, yet one is shown and the others wait. Each further
        // hour brings one more, so there are two after the first hour and three after the second;
        // Distinct makes sure that none is a repeat.
        foreach (var title in new[] { "Chest", "Quest", "League" }) notifications_.SendNotification(5000, title, "");
        stage.Advance(10);
        Assert.Single(desktop_.Shown);
        foreach (var hours in new[] { 1, 2 })
        {
            stage.Step(3600);
            stage.Advance(2);
            Assert.Equal(1 + hours, desktop_.Shown.Distinct().Count());
        }
    }

    [Fact]
    public void What_fell_due_while_the_machine_slept_isnt_said_when_it_may_be_over()
    {
        notifications_.SendNotification(60_000, "Begins in ten minutes", "");
        notifications_.SendNotification(8 * 3_600_000, "Tomorrow", "");
        // The first is almost seven hours late on waking and is dropped. The second is due at 8
        // hours and comes on time, as 7 hours, 2 seconds, 1 hour and 2 seconds make a little more
        // than that.
        stage.WakeUp(7 * 3600);
        stage.Advance(2);
        Assert.Empty(desktop_.Shown);
        stage.Step(3600);
        stage.Advance(2);
        Assert.Equal(["Tomorrow: "], desktop_.Shown);
    }

    [Fact]
    public void Reminders_speak_the_language_that_the_player_has_chosen_since()
    {
        var login = new UserGetResponse { user = { pid = "7", experiments = { ["a"] = 1, ["b"] = 1 } } };
        // Distinct texts of all that is scheduled. If the second login left the English reminders
        // standing, two texts would come back instead of one.
        string[] Planned() => [.. notifications_.GetScheduledLocalNotifID().Select(id => notifications_.GetLNInfoById(id)!.message).Distinct()];
        foreach (var language in new[] { Languages.ENGLISH, Languages.GERMAN })
        {
            LanguageManager.Instance.ChangeLanguage(language);
            new RemindersFeature().OnLogin(login);
            stage.Advance(1);
            Assert.Equal([LanguageManager.Instance.GetText("LOCAL_NOTIF_4HOUR_ACTION")], Planned());
        }
    }

    [Fact]
    public void Players_who_want_none_get_none()
    {
        DuzuCache.NotificationEnabled = false;
        // Due at 2, 12 and 22 seconds. The first falls into the time when notifications are off
        // and isn't made up for, so 25 seconds bring two.
        notifications_.SendRepeatingNotification(2000, TimeSpan.FromSeconds(10), "Daily", "");
        stage.Advance(5);
        Assert.Empty(desktop_.Shown);
        DuzuCache.NotificationEnabled = true;
        stage.Advance(20);
        Assert.Equal(["Daily: ", "Daily: "], desktop_.Shown);
    }

    [Fact]
    public void A_feature_has_one_notification_of_a_name_across_restarts()
    {
        var names = TWSDKController.Instance;
        names.SetLocalNotification(new("chest", "Old", "") { DeltaTime = 50_000 });
        // Ends the controller as a restart would, so the next one must still know that chest is
        // scheduled. Otherwise Old would show at 50 seconds, before New.
        names.Reset();
        stage.Step(0);
        names = TWSDKController.Instance;
        names.SetLocalNotification(new("chest", "New", "")
        {
            DeltaTime = 60_000, metaData = new(new("local_notif_display", 1, "display", "chest_open", "local", "7", "")),
        });
        names.SetLocalNotification(new("other", "Other", "") { DeltaTime = 60_000 });
        names.DeleteLocalNotification("other");
        stage.Advance(62);
        Assert.Equal(["New: "], desktop_.Shown);
        Assert.Contains("local_notif_display/display/chest_open/local/7/", counted);
        desktop_.Press!();
        stage.Step(0);
        Assert.Contains("local_notif_interact/interact/chest_open/local/7/", counted);
        Assert.StartsWith("dau,1,local_notif", DeviceInfoController.Instance.GetDauSource());
    }

    [Fact]
    public void Developers_see_all_that_waits_one_after_the_other()
    {
        foreach (var name in new[] { "a", "b" }) TWSDKController.Instance.SetLocalNotification(new(name, name, "") { DeltaTime = 86_400_000 });
        // Both are a day away, but now come within seconds and with a gap: one after 12 seconds,
        // two after 22. Their order isn't fixed, hence the sorting.
        TWSDKController.Instance.TriggerAllLocalNotifs();
        stage.Advance(12);
        Assert.Single(desktop_.Shown);
        stage.Advance(10);
        Assert.Equal(["a: ", "b: "], desktop_.Shown.Order());
    }

    [Fact]
    public void Players_are_told_of_tomorrows_challenges_once_they_have_done_these_and_of_the_end_of_their_league()
    {
        const long day = 86_400_000;
        string[] Planned() => [.. notifications_.GetScheduledLocalNotifID().Select(id => notifications_.GetLNInfoById(id)!.message).Order()];
        // An unfinished challenge plans no reminder and withdraws one that was planned, which the
        // last lines rely on.
        void Challenge(bool isDone) => DailyChallengeController.Instance.OnDailyChallengeResponse(new()
        {
            endTimeDiff = day, milestone = new() { milestoneProgress = [0, 9] },
            tasks = [new() { taskProgress = [isDone ? 1 : 0, 1], isCompleted = isDone }],
        });
        // The league's timers count seconds, whereas the challenge's day above is in milliseconds.
        // An empty id means no league and takes both of its reminders back.
        void League(string id) => LeagueController.Instance.OnOnlineLogin(new()
        {
            canJoinLeagues = true, league_season_timer = 3 * 86_400, league_cooldown_timer = 7200,
            leagues = new() { id = id, league = 1, expiry = 3 * 86_400 },
        });
        Challenge(false);
        Assert.Empty(Planned());
        Challenge(true);
        League("week");
        Assert.Equal([.. new[] { "DAILY_NEWS", "LEAGUE_REMIND_END", "LEAGUE_REMIND_PRIZES" }.Select(text => LanguageManager.Instance.GetText(text)).Order()],
            Planned());
        Challenge(false);
        League("");
        Assert.Empty(Planned());
    }

    /// <summary>
    /// Hours are counted from local midnight of the same day. A reminder comes four hours from now
    /// if that is a fit time: 10 gives 14 and 17 gives 21. From 2 it would be 6, so it waits until
    /// 13; from 19 it would be 23, so it moves to 13 on the next day, which is 37.
    /// </summary>
    [Theory]
    [InlineData(10, 14)]
    [InlineData(2, 13)]
    [InlineData(19, 24 + 13)]
    [InlineData(17, 21)]
    public void Reminders_come_at_polite_hours(int now, int due)
    {
        var local = new DateTime(2026, 5, 2, now, 0, 0, DateTimeKind.Local);
        stage.Step((local.ToUniversalTime() - Clock.UtcNow).TotalSeconds);
        TWSDKController.Instance.StartRoutine(NotificationHelper.QueueRetentionLocalNotifs());
        stage.Advance(1);
        // Rounding takes away the moments that pass between setting the clock and scheduling.
        var hours = notifications_.GetScheduledLocalNotifID()
            .Select(id => (notifications_.GetLNInfoById(id)!.scheduledTime - Utils.ConvertDateTimeToMsUtc(local.Date.ToUniversalTime())) / 3_600_000d);
        Assert.Equal([due, due + 24], hours.Select(h => (int)Math.Round(h)).Order());
    }

    [Fact]
    public void Texts_never_become_options_links_or_commands()
    {
        if (OperatingSystem.IsWindows() || OperatingSystem.IsMacOS()) return;
        // This folder is put first in PATH, so the script is found before an installed
        // notify-send. It refuses --action, which forces a second try without it, and renames its
        // finished draft so that the wait below can't read half a file.
        var command = AppFolder.Inside("notify-send");
        // An older one, which knows no actions.
        File.WriteAllText(command,
            $"#!/bin/sh\ncase \"$*\" in *--action*) exit 1;; esac\nprintf '%s|' \"$@\" >\"{AppFolder.Inside("draft")}\"\nmv \"{AppFolder.Inside("draft")}\" \"{AppFolder.Inside("shown")}\"\n");
        File.SetUnixFileMode(command, UnixFileMode.UserRead | UnixFileMode.UserExecute | UnixFileMode.UserWrite);
        var path = Environment.GetEnvironmentVariable("PATH");
        Environment.SetEnvironmentVariable("PATH", $"{AppFolder.Path}:{path}");
        try
        {
            new DesktopNotifications().Show("--icon=/x", "<a href='x'>Tom</a> & $(rm) \\n", () => { });
            for (var tries = 200; !File.Exists(AppFolder.Inside("shown")) && tries > 0; tries--) Thread.Sleep(25);
        }
        finally { Environment.SetEnvironmentVariable("PATH", path); }
        // The bare -- keeps a title that starts with dashes from being read as an option. Markup
        // is escaped and the backslash doubled, while $(rm) arrives as plain text.
        Assert.Equal(@"--app-name=Duzu|--|--icon=/x|&lt;a href='x'&gt;Tom&lt;/a&gt; &amp; $(rm) \\n|", File.ReadAllText(AppFolder.Inside("shown")));
    }
}
