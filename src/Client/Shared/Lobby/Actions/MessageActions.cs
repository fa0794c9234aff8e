namespace Duzu;

/// <summary>Says that the player has signed in somewhere else. Whoever reads it ends this game; whoever comes back later is signed in anew.</summary>
public sealed class ActionShowDisconnectPopup : PopupAction
{
    private readonly PlayerSession session_ = PlayerSession.Current;
    private bool isRead_;

    public override void Start()
    {
        var message = ActionShowGenericPopup.Create("DISCONNECTED", "DISCONNECTED_BODY", Quit, Quit, secondaryActionOnClose: true, trackingData: "router_kick");
        message.RunAction();
        message.popup_?.PopupComponent.SetHideCallBack(() => Stage.Current.Post(GoOn));
    }

    private void Quit()
    {
        isRead_ = true;
        SceneController.Instance.QuitApplication();
    }

    private void GoOn()
    {
        if (!isRead_ && !session_.HasEnded) ApplicationController.BeginAnew();
    }
}

/// <summary>Shows a line for a moment, over the game too.</summary>
public sealed class ActionShowInGameGenericMsg : PopupAction
{
    private string message_ = "";
    private float duration_;
    private Dictionary<string, string>? args_;
    public static ActionShowInGameGenericMsg Create(string msg, float duration, Dictionary<string, string>? args = null) =>
        new() { message_ = msg, duration_ = duration, args_ = args };
    public override void Start() => PopupController.Instance.ShowToast(message_, duration_, args_);
}
