using Engine;
using TW;

namespace Duzu.Tests;

public sealed class NotificationTests : ClientWorld
{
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
        LocalNotif.Forget();
        TWSDK.Init();
        var begun = TWSDK.LNInstance;
        begun.Service = desktop_ = new();
        begun.AddListener(heard_.Add);
        return begun;
    }

    public override void Dispose()
    {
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
        stage.Step(0);
        Assert.Equal(new LNBackgroundMsgCls("""{"notifId":"chest"}"""), heard_[^1]);
        stage.Advance(120);
        Assert.Single(desktop_.Shown);
    }

    [Fact]
    public void What_waits_survives_a_restart_and_can_be_taken_back()
    {
        var id = notifications_.SendNotification(60_000, "Old", "");
        Assert.Equal(id, notifications_.SendNotification(90_000, "New", "", id));
        Assert.Equal(2, notifications_.GetLNInfoById(id)!.triggerCount);
        var other = notifications_.SendNotification(90_000, "Other", "");
        notifications_.CancelNotification(other);
        notifications_.SendNotification(1, "Missed", "");

        stage.Step(10);
        DiskCacheHandler.Forget();
        notifications_ = Begin();
        Assert.Equal([id], notifications_.GetScheduledLocalNotifID());
        stage.Advance(100);
        Assert.Equal(["New: "], desktop_.Shown);
    }

    [Fact]
    public void Players_who_want_none_get_none()
    {
        DuzuCache.NotificationEnabled = false;
        notifications_.SendRepeatingNotification(2000, TimeSpan.FromSeconds(10), "Daily", "");
        stage.Advance(5);
        Assert.Empty(desktop_.Shown);
        DuzuCache.NotificationEnabled = true;
        stage.Advance(20);
        Assert.Equal(["Daily: ", "Daily: "], desktop_.Shown);
    }
}
