/*
 * Opens the rematch popup that fits the way the players agree, and passes later answers on to it.
 * NameOf ties each RematchUI to its popup; the opening step and the check for an open popup both
 * use it. ActionUpdateRematchStatus reaches only a popup that is already active, so an answer
 * never opens one.
 */
namespace Duzu;

/// <summary>Shows the players of a rematch and their answers.</summary>
public sealed class ActionShowRematchPopup : BoardAction
{
    private List<string> Pids = [];
    private RematchUI rematchUI;
    private long expireTimeMS;

    /// <param name="pids">Who may play again.</param>
    /// <param name="rematchUI">How they agree on it.</param>
    /// <param name="expireTimeMS">Epoch milliseconds; then the offer is void.</param>
    public static ActionShowRematchPopup Create(List<string> pids, RematchUI rematchUI, long expireTimeMS) => new() { Pids = pids, rematchUI = rematchUI, expireTimeMS = expireTimeMS };
    public override bool IsQueueable() => false;

    /// <summary>
    /// -1 means that this kind has no popup; callers must rule it out before they use the name.
    /// </summary>
    private static int NameOf(RematchUI ui) => ui switch
    {
        RematchUI.Old => PopupController.POPUPS.REMATCH_POPUP,
        RematchUI.Sender1V1 => PopupController.POPUPS.REMATCH_SENDER,
        RematchUI.Receiver1V1 => PopupController.POPUPS.REMATCH_RECIEVER,
        _ => -1,
    };

    /// <summary>
    /// A kind without a popup counts as not active, and the controller isn't asked.
    /// </summary>
    public static bool IsPopupForUiAlreadyActive(RematchUI ui) => NameOf(ui) is not -1 and var name && PopupController.Instance.IsActive(name);

    public override void Start()
    {
        // The receiver's popup has a name in NameOf for the check above, but isn't opened by this
        // step.
        if (rematchUI is not (RematchUI.Old or RematchUI.Sender1V1)) return;
        // The popup arrives in the callback, after Start may have returned. It gets its players
        // and expiry before it is shown, so it doesn't appear empty.
        PopupController.Instance.CreateAndGetPopupAsync(NameOf(rematchUI), popup =>
        {
            popup?.GetComponent<RematchPopupWithPlayerStatus>()?.Initialize(Pids, expireTimeMS);
            PopupController.Instance.ShowPopup(popup);
        });
    }
}

/// <summary>A player has answered.</summary>
public sealed class ActionUpdateRematchStatus : BoardAction
{
    private string pid_ = "";
    private RematchStatus status_;

    public static ActionUpdateRematchStatus Create(string pid, RematchStatus status) => new() { pid_ = pid, status_ = status };
    public override bool IsQueueable() => false;

    public override void Start()
    {
        // Tries both popups that list the players' answers, since the step doesn't know which was
        // opened. An inactive one is passed over.
        foreach (var name in new[] { PopupController.POPUPS.REMATCH_SENDER, PopupController.POPUPS.REMATCH_POPUP })
            if (PopupController.Instance.IsActive(name)) PopupController.Instance.GetPopup(name, true)?.GetComponent<RematchPopupWithPlayerStatus>()?.UpdateStatus(pid_, status_);
    }
}
