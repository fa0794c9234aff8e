/*
 * Asks through the shared generic popup whether the computer takes the partner's place. Start sets
 * up two buttons and a timeout, and all three end in Answer, which reports the choice and sends it
 * to the match. The static popUp_ marks the question as open: the first answer clears it, and a
 * later one finds it changed and does nothing.
 */
namespace Duzu;

/// <summary>A partner has left: the computer may play on in its place. Without an answer it does.</summary>
public sealed class ActionShowReplaceWithBotPopup : BoardAction
{
    private const string Kingdom = "2v2_bot_option";
    private static PopUp? popUp_;
    /// <summary>
    /// Start divides by 1000 for the tween, so 15000 waits 15 seconds of real time.
    /// </summary>
    private long timer_;

    /// <param name="timer">Milliseconds to answer.</param>
    public static ActionShowReplaceWithBotPopup Create(long timer) => new() { timer_ = timer };
    public override bool IsQueueable() => false;

    public override void Start()
    {
        // While the question is still on screen, a second step neither asks again nor restarts the
        // time.
        if (popUp_.Exists() && popUp_.Object.IsActive) return;
        if (PopupController.Instance.GetGenericPopup()?.GetComponent<PopUp>() is not { } popup)
        {
            TWLogger.Log("Genric popup GO null header: ReplaceWithBotMessage");
            return;
        }
        popUp_ = popup;
        // The back button would close the popup without an answer.
        popup.PopupComponent.HideOnBackButton = false;
        popup.SetContentLocalised("ATTENTION_TEXT", "2V2_BOT_DESC", true);
        popup.ButtonEnabler(false, true, false, false, false, true, false, true);
        popup.SetButtonNameLocalised("2V2_REPLACE_BOT", "LEAVE_GAME_TOKEN", "2V2_REPLACE_BOT");
        popup.SetButtonColors(PopupButtonColor.Green, PopupButtonColor.Blue, PopupButtonColor.Blue);
        popup.SetTrackingData(new TrackingData { kingdom = Kingdom });
        // Whichever comes first is the answer; the others must not answer the next popup.
        var timeout = Tween.Call(timer_ / 1000f, () => Answer(popup, "timeout", true)).RealTime().Target(popup);
        popup.OnPrimaryClicked = () => Finish("yes", true);
        popup.OnSecondaryClicked = () => Finish("leave", false);
        PopupController.Instance.ShowPopup(popup.Object);

        // Stops the timeout first, so that it can't fire after a button has been pressed.
        void Finish(string answer, bool replace)
        {
            timeout.Kill();
            Answer(popup, answer, replace);
        }
    }

    private static void Answer(PopUp popup, string answer, bool replace)
    {
        if (popUp_ != popup) return;
        popUp_ = null;
        TW.StatsController.CountV2("button", 1, Kingdom, answer, Game?.InstanceId ?? "");
        GameController.Instance.SendReplaceWithBotPacket(replace);
        // No button was pressed, so the popup is taken down here.
        if (answer == "timeout") popup.PopupComponent.HidePopup();
    }
}
