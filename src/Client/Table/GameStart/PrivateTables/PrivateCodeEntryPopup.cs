namespace Duzu;

/// <summary>Asks for a friend's code, which leads to their table.</summary>
public sealed class PrivateCodeEntryPopup : PopupBase, IPopupEnable, IPopupDisable
{
    public const int CodeLength = 7;
    private const float FocusAfter = .3f, MessageStays = 2;

    [Bound] private Button EntryCode = null!;
    [Bound] private TextField UserInputText = null!;
    [Bound] private Button CopyButton = null!;
    [Bound] private SceneObject ErrorCode = null!;
    /// <summary>The code whose answer is awaited: no second one is sent before.</summary>
    private string? asked_;

    private static string Mode => OnlineGameStartPopupResolver.GetGameType() == GameType.TYPE_2v2 ? "2v2" : "friends";

    protected override void OnCreated()
    {
        UserInputText.Changed += text =>
        {
            EntryCode.Interactable = text.Length == CodeLength && asked_ == null;
            // An empty copy would take the friend's code out of the clipboard.
            CopyButton.Interactable = text.Length > 0;
            ErrorCode.SetActive(false);
        };
        UserInputText.Submitted += _ => JoinFlow();
    }

    protected override void OnStarted() => PopupComponent.AddBackDelegate(() => TW.StatsController.CountV2("button", 1, "join_private_popup", Mode, "back"));

    public void OnPopupEnable()
    {
        InvitationLink.IsFollowed = false;
        DisableSpinner();
        UserInputText.SetSilently("");
        EntryCode.Interactable = CopyButton.Interactable = false;
        ErrorCode.SetActive(false);
        Schedule(UserInputText.Focus, FocusAfter);
        TW.StatsController.CountV2("popup", 1, "join_private_popup", "show", Mode);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        DisableSpinner();
        TW.StatsController.CountV2("popup", 1, "join_private_popup", "hide", Mode);
        TW.StatsController.CountV2("button", 1, "join_private_popup", Mode, "close", UserInputText.Text);
    }

    private void JoinFlow()
    {
        if (asked_ != null) return;
        var code = UserInputText.Text;
        TW.StatsController.CountV2("button", 1, "join_private_popup", "onJoinPressed", code, Mode);
        SoundManager.Instance.PlayClickSound();
        if (code.Length != CodeLength)
        {
            ErrorCode.SetActive(true);
            return;
        }
        if (!code.All(char.IsAsciiLetterOrDigit))
        {
            Refuse("WRONG_CODE_HEADING", "WRONG_CODE_MESSAGE");
            return;
        }
        asked_ = code;
        Utils.ShowSpinner(EntryCode.Object);
        UserController.Instance.GetPrivateTableInfo(code, () => asked_ == code);
    }

    /// <summary>Copies the code, to pass it on to somebody else.</summary>
    private void OnCopyClicked()
    {
        Application.Clipboard = UserInputText.Text;
        ActionShowInGameGenericMsg.Create("CODE_COPIED", MessageStays).RunAction();
    }

    private void DisableSpinner()
    {
        asked_ = null;
        Utils.HideSpinner(EntryCode.Object);
    }

    /// <summary>Says why a code doesn't work. When the message is closed, the keys write another code.</summary>
    public void Refuse(string title, string message) =>
        ActionShowGenericPopup.Create(title, message, UserInputText.Focus, UserInputText.Focus, showClose: true, secondaryActionOnClose: true).RunAction();

    /// <param name="isOver">Whether the table wasn't found, or can't be joined: the player can try another code.</param>
    public void OnJoinFailed(bool isOver)
    {
        DisableSpinner();
        if (isOver) UserInputText.Text = "";
    }
}

public sealed class ActionOpenCodeEntryPopup : PopupAction
{
    public static ActionOpenCodeEntryPopup Create() => new();
    public override void Start() => PopupController.Instance.ShowPopup(POPUPS.PRIVATE_CODE_ENTRY);
}

/// <summary>Says that a private table can't be joined.</summary>
public sealed class ActionOnPrivateTableError : PopupAction
{
    private bool firePopup_, isUnanswered_;

    /// <param name="firePopup">Whether nothing else tells the player.</param>
    /// <param name="isUnanswered">Whether the server couldn't be asked for the table.</param>
    public static ActionOnPrivateTableError Create(bool firePopup, bool isUnanswered = false) =>
        new() { firePopup_ = firePopup, isUnanswered_ = isUnanswered };

    public override void Start()
    {
        var reason = isUnanswered_ ? "LIVESERVER_CONNECTION_ISSUE_TEXT" : "PRIVATE_POP_TEXT4";
        if (InvitationLink.IsFollowed && firePopup_) Toast.Show(reason);
        InvitationLink.IsFollowed = false;
        // A player who has closed the popup meanwhile doesn't want to know any more.
        if (PopupController.Instance.GetPopup(POPUPS.PRIVATE_CODE_ENTRY, true)?.GetComponent<PrivateCodeEntryPopup>()
            is not { PopupComponent.IsActive: true } entry)
            return;
        entry.OnJoinFailed(isOver: !isUnanswered_);
        if (firePopup_) entry.Refuse("ERROR_POPUP_TITLE", reason);
    }
}
