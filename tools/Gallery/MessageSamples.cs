/*
 * Fills message popups, toasts and banners with fixed content, so each can be looked at without
 * the game state that normally leads to it. Each class pairs a view path with a Fill that fetches
 * the view's own component and hands it literal values. The samples share no state, so their order
 * doesn't matter. The two notification banners are initialized first and then passed to
 * Samples.SlideIn.
 */
namespace Gallery;

internal sealed class ImageMessage : ISample
{
    public string View => "Popups/Common/GenericImagePopUp";

    public void Fill(SceneObject view)
    {
        var popup = view.GetComponent<GenericImagePopup>()!;
        popup.ButtonEnabler(true, true, false, true);
        popup.SetContentLocalised("QUIT_GAME", "LEAVE_GAME_CONFIRM_TEXT");
        popup.SetButtonNameLocalised("CONTINUE_TOKEN", "CANCEL_TOKEN", "");
        popup.SetImage(Art.Image("Art/mascot-sorry", 320, 320), true);
    }
}

internal sealed class ImageMessage2 : ISample
{
    public string View => "Popups/Common/GenericImagePopUp2";

    /// <summary>
    /// The heading goes in as finished text through SetContent, while the body and the button name
    /// are given as tokens, so one popup shows both ways of setting text.
    /// </summary>
    public void Fill(SceneObject view)
    {
        var popup = view.GetComponent<GenericImagePopup2>()!;
        popup.ButtonEnabler(true, false, true, true);
        popup.InitializeImages("bundle", "mascot-cheer", "star");
        popup.SetContent("No more ads", "Just the game");
        popup.SetBodyText("NO_ADS_PROMO", null);
        popup.SetButtonNameLocalised("", "", "OKAY_TOKEN");
    }
}

internal sealed class DynamicMessage : ISample
{
    public string View => "Popups/Common/DynamicGenericPopup";
    public void Fill(SceneObject view) => view.GetComponent<DynamicGenericPopup>()!.Init(new DynamicGenericPopup.InitParams(
        "Your daily cash", "You missed a day. Collect today and nothing is lost.", "One day of grace", "The next one is in 12 hours."));
}

internal sealed class ServerMessage : ISample
{
    public string View => "Popups/Common/CommonPopup";
    /// <summary>
    /// The popup reads its content from JSON, so a misspelt key in this literal isn't caught by the
    /// compiler. ButtonCount is 2, in step with the Primary and Secondary entries.
    /// </summary>
    public void Fill(SceneObject view) => view.GetComponent<CommonPopup>()!.ParseData(JSONNode.Parse("""
        {"Title": "The table is closing", "Message": "The server needs a break. Your bet is back in your purse.", "ButtonCount": 2, "PrimaryText": "Other tables", "SecondaryText": "OKAY_TOKEN",
        "PrimaryButtonColor": "Green", "SecondaryButtonColor": "Blue", "PrimaryAction": "Reselect", "SecondaryAction": "Hide", "ShouldHideOnAction": true}
        """));
}

internal sealed class LongToast : ISample
{
    public string View => "Popups/Common/Toast";

    public void Fill(SceneObject view)
    {
        var toast = view.GetComponent<Toast>()!;
        // Both labels get the same token, so the text is there whichever of the two is looked at.
        foreach (var label in new[] { toast.MessageText, toast.CardText }) label.UpdateTokenAndRefresh("GAME_ENDED_MEANWHILE");
    }
}

internal sealed class PurseSample : ISample
{
    public string View => "Widgets/PopupHud";

    public void Fill(SceneObject view)
    {
        var purse = view.GetComponent<PopupHud>()!;
        // Pressing back repeats the update below with the same totals, so the widget can be tried
        // again by hand.
        purse.SetBackButton(() => purse.UpdateCurrencyValues(10500, 42));
        // The starting amounts have to be set before the update: from 10000 to 10500 is a gain of
        // 500 coins, while cash stays at 42.
        purse.SetHUdCoinAndCash(10000, 42);
        purse.UpdateCurrencyValues(10500, 42);
    }
}

internal sealed class PlainMessage : ISample
{
    public string View => "Popups/Common/PlainMessage";
    public void Fill(SceneObject view) => view.GetComponent<GenericPopup>()!.Initialize("Leave the table?", "Your seat stays free for a minute.", true);
}

internal sealed class Message : ISample
{
    public string View => "Popups/Common/GenericPopUp";

    public void Fill(SceneObject view)
    {
        var popup = view.GetComponent<PopUp>()!;
        popup.SetContentLocalised("QUIT_GAME", "LEAVE_GAME_CONFIRM_TEXT", true);
        popup.SetButtonNameLocalised("CONTINUE_TOKEN", "QUIT_GAME", "");
        popup.SetButtonColors(PopupButtonColor.Green, PopupButtonColor.Blue, PopupButtonColor.Green);
        // The first two flags are on and the other six off, in step with the two button names set
        // above.
        popup.ButtonEnabler(true, true, false, false, false, false, false, false);
    }
}

internal sealed class Progress : ISample
{
    public string View => "Popups/Lobby/ProgressNotification";

    public void Fill(SceneObject view)
    {
        var banner = view.GetComponent<ProgressNotification>()!;
        // Going from 2 to 7 out of 10 moves the progress from 20 to 70 percent, so it is neither
        // empty at the start nor full at the end.
        banner.Initialize(new BaseProgressionInfo
        {
            from = 2, to = 7, max = 10, title_token = SampleTask.Text(QuestDeed.Win, 2, table: GameType.TYPE_4p, bet: 250), milestonText = "+5", featureSprite = "Art/chest-gold",
        });
        Samples.SlideIn(banner);
    }
}

internal sealed class Invitation : ISample
{
    public string View => "Popups/Common/InGameNotification";

    public void Fill(SceneObject view)
    {
        var banner = view.GetComponent<InGameNotification>()!;
        // CanStillShow answers true each time, so the invitation doesn't lapse while it is looked
        // at, and the empty primaryCallback means that accepting it leads nowhere.
        banner.Initialize(new InviteNotificationInfo(new()
        {
            friendPid = "7", senderName = "Juniper", senderAvatar = 4, betAmount = 2500, rule_type = (int)RuleType.CLASSIC,
        }) { CanStillShow = () => true, primaryCallback = () => { } });
        Samples.SlideIn(banner);
    }
}
