namespace Duzu;

/// <summary>The player has signed in somewhere else: whichever way the message closes, this game ends.</summary>
public sealed class ActionShowDisconnectPopup : PopupAction
{
    public override void Start()
    {
        var message = ActionShowGenericPopup.Create("DISCONNECTED", "DISCONNECTED_BODY", trackingData: "router_kick");
        message.RunAction();
        message.popup_?.PopupComponent.SetHideCallBack(SceneController.Instance.QuitApplication);
    }
}

/// <summary>A line that shows for a moment, over the game too.</summary>
public sealed class ActionShowInGameGenericMsg : PopupAction
{
    private string message_ = "";
    private float duration_;
    private Dictionary<string, string>? args_;
    public static ActionShowInGameGenericMsg Create(string msg, float duration, Dictionary<string, string>? args = null) =>
        new() { message_ = msg, duration_ = duration, args_ = args };
    public override void Start() => PopupController.Instance.ShowToast(message_, duration_, args_);
}
