namespace Duzu;

/// <summary>Asks a player whose partner has left whether the computer may play on in the partner's place. Without an answer it does.</summary>
public sealed class ActionShowReplaceWithBotPopup : BoardAction
{
    private const string Kingdom = "2v2_bot_option";
    private static PopUp? popUp_;
    private long timer_;

    /// <param name="timer">Milliseconds to answer.</param>
    public static ActionShowReplaceWithBotPopup Create(long timer) => new() { timer_ = timer };

    public override void Start()
    {
        if (popUp_.Exists()) return;
        if (PopupController.Instance.GetGenericPopup()?.GetComponent<PopUp>() is not { } popup)
        {
            TWLogger.Log("Genric popup GO null header: ReplaceWithBotMessage");
            return;
        }
        popUp_ = popup;
        popup.PopupComponent.HideOnBackButton = false;
        popup.SetContentLocalised("ATTENTION_TEXT", "2V2_BOT_DESC", true);
        popup.ButtonEnabler(false, true, false, false, false, true, false, true);
        popup.SetButtonNameLocalised("2V2_REPLACE_BOT", "LEAVE_GAME_TOKEN", "2V2_REPLACE_BOT");
        popup.SetButtonColors(PopupButtonColor.Green, PopupButtonColor.Blue, PopupButtonColor.Blue);
        popup.SetTrackingData(new TrackingData { kingdom = Kingdom, class_ = Game?.InstanceId });
        popup.OnPrimaryClicked = () => Answer("yes", true);
        // Who thinks better of it stays, and the computer plays on.
        popup.OnSecondaryClicked = () => GameController.Instance.AskToLeave(() => Answer("leave", false));
        var timeout = Tween.Call(timer_ / 1000f, () =>
        {
            Answer("timeout", true);
            popup.PopupComponent.HidePopup();
        }).RealTime().Target(popup);
        // However it closes: the next message that it shows isn't to be answered.
        PopupController.Instance.ShowPopup(popup.Object, upDateAction: () =>
        {
            timeout.Kill();
            popUp_ = null;
        });
    }

    private static void Answer(string answer, bool replace)
    {
        TW.StatsController.CountV2("button", 1, Kingdom, answer, Game?.InstanceId ?? "");
        GameController.Instance.SendReplaceWithBotPacket(replace);
    }
}
