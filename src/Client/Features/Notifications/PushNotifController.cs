namespace Duzu;

/// <summary>
/// What the makers tell everybody at once. It comes while the game is open: as a message of the desktop for who has another window
/// in front, and leads to its place when it's pressed.
/// </summary>
public sealed class PushNotifController : AbstractController<PushNotifController>
{
    private const float Stays = 6;

    public void HandleNotif(PushMessage push)
    {
        if (!DuzuCache.NotificationEnabled || DuzuCache.LastPush == push.name) return;
        DuzuCache.LastPush = push.name;
        TW.StatsController.CountV2("push_notif", 1, "received", push.name, Application.HasFocus ? "in_front" : "behind");
        if (Application.HasFocus) PopupController.Instance.ShowToast(push.text, Stays);
        else TW.TWSDK.LNInstance.Service.Show(LanguageManager.Instance.GetText(push.title), LanguageManager.Instance.GetText(push.text), () => TW.TWSDK.Instance.EnqueueOnMainThread(() => Follow(push)));
    }

    private static void Follow(PushMessage push)
    {
        TW.StatsController.CountV2("push_notif_interact", 1, "success", push.name);
        DeviceInfoController.Instance.SetDauSource("push_notif", push.name);
        Application.ComeForward();
        ApplicationController.Instance.setAppLaunchURI(push.link);
    }
}

public static partial class DuzuCache
{
    internal static string LastPush { get => lastPush_.Value; set => lastPush_.Value = value; }
    private static readonly CacheValue<string> lastPush_ = Text("tw:t:lastPush");
}

public static partial class RouterMessages
{
    public static readonly bool Pushes = Hear<PushMessage>(push => PushNotifController.Instance.HandleNotif(push));
}
