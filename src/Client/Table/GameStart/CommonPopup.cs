/*
 * Shows a message described by the server and carries out the action named for each button.
 * ParseData has to fill PopupData before OnStarted, which reads it once to set the texts, the
 * buttons and the close button. A button's click goes through PerformAction, which matches the
 * action by its text and then asks HideAction to close the popup.
 */
namespace Duzu;

/// <summary>What the game server wants to be said, and what the buttons do.</summary>
public sealed class PopupCommonData
{
    /// <summary>
    /// Empty strings stand for anything the server leaves out. An empty action makes its button do
    /// nothing.
    /// </summary>
    public string Title = "", Message = "", PrimaryButtonColor = "", SecondaryButtonColor = "", PrimaryText = "", SecondaryText = "",
        PrimaryAction = "", SecondaryAction = "";
    public string Url = "", PopupName = "", PrimaryButtonStat = "", SecondaryButtonStat = "";
    public int ButtonCount;
    public bool ShouldHideOnAction, CloseButtonVisible;
}

/// <summary>A message whose texts, buttons and actions come from the game server. Each is a popup of its own.</summary>
public sealed class CommonPopup : PopupBase, IPopupCommon
{
    [Bound] private Label titleTxt = null!, messageTxt = null!;
    [Bound] private Button primaryButton = null!, secondaryButton = null!;

    public PopupCommonData PopupData { get; private set; } = new();

    public void ParseData(JSONNode node)
    {
        // Without a node the defaults stay: empty texts, one button without an action, and no
        // close button.
        if (node.Exists) PopupData = Records.Read<PopupCommonData>(node);
    }

    protected override void OnStarted()
    {
        Count("popup", "show");
        titleTxt.UpdateTokenAndRefresh(PopupData.Title);
        messageTxt.UpdateTokenAndRefresh(PopupData.Message);
        SetupButtons();
    }

    private void SetupButtons()
    {
        SetButton(primaryButton, true, PopupData.PrimaryText, PopupData.PrimaryButtonColor, PopupData.PrimaryButtonStat, PopupData.PrimaryAction);
        // The second button needs a count of exactly 2, while the first shows whatever the count
        // is.
        SetButton(secondaryButton, PopupData.ButtonCount == 2, PopupData.SecondaryText, PopupData.SecondaryButtonColor, PopupData.SecondaryButtonStat,
            PopupData.SecondaryAction);
        // The popup may have no close button; then there is nothing left to set up.
        if (PopupComponent.CloseButton is not { } close) return;
        close.Object.SetActive(PopupData.CloseButtonVisible);
        close.SetClickListener(HideAction);
    }

    private void SetButton(Button button, bool shown, string token, string color, string stat, string action)
    {
        // A colour that this version doesn't know is no reason to lose the button.
        Enum.TryParse<PopupButtonColor>(color, true, out var known);
        PopUp.Set(button, shown, token, known);
        button.SetClickListener(() =>
        {
            // Without an action the click is not counted, makes no sound here and doesn't close
            // the popup.
            if (action.Length == 0) return;
            Count("button", stat);
            PerformAction(action);
        });
    }

    private void PerformAction(string action)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        // Action names must match to the letter, capitals included. An unknown one still plays the
        // sound and goes on to HideAction.
        if (action == "Reselect") ReselectAction();
        else if (action == "Openurl") OpenUrlAction();
        HideAction();
    }

    /// <summary>Leaves the game for another bet.</summary>
    private static void ReselectAction()
    {
        var games = GameController.Instance;
        games.ShowOnlineBetSelectionPopup();
        games.Disconnect(true);
        games.QuittingGame(true);
        ActionController.Instance.StopAllActions(true);
    }

    private void OpenUrlAction()
    {
        if (PopupData.Url.Length > 0) OpenURLWithOptions.Open(PopupData.Url);
    }

    private void HideAction()
    {
        // The close button and both actions end here, so this one flag decides whether any of them
        // closes the popup. The hide stat is counted only when it really closes.
        if (!PopupData.ShouldHideOnAction) return;
        Count("popup", "hide");
        PopupComponent.HidePopup();
    }

    private void Count(string counter, string what) => TW.StatsController.CountV2(counter, 1, PopupData.PopupName, what);
}
