namespace TW;

public sealed partial class TWSDK
{
    /// <summary>Messages that this machine shows later.</summary>
    public static LocalNotif LNInstance
    {
        get
        {
            Init();
            if (LocalNotif.GetInstance() == null) LocalNotif.InitializeTWNotification(Instance);
            return LocalNotif.GetInstance()!;
        }
    }

    /// <summary>Brings the game to the front and tells the listeners, when the player has pressed a notification.</summary>
    internal void OnNotificationPressed(LNStatus notification)
    {
        Application.ComeForward();
        TWNotificationUtils.updateTriggerCountForLnId(notification.id);
        var message = new LNBackgroundMsgCls(notification.data);
        TWObservable.Instance.ExecuteListener(message, TWObservableType.LocalNotif);
        LocalNotif.setLaunchData(message);
    }
}
