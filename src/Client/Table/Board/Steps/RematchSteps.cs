namespace Duzu;

/// <summary>Shows the players of a rematch and their answers.</summary>
public sealed class ActionShowRematchPopup : BoardAction
{
    private List<string> Pids = [];
    private long expireTimeMS;

    /// <param name="pids">Who may play again.</param>
    /// <param name="expireTimeMS">When the offer ends, in milliseconds of <see cref="Utils.SteadyNow"/>.</param>
    public static ActionShowRematchPopup Create(List<string> pids, long expireTimeMS) => new() { Pids = pids, expireTimeMS = expireTimeMS };

    public static bool IsShown => PopupController.Instance.IsActive(POPUPS.REMATCH_SENDER);

    public override void Start()
    {
        PopupController.Instance.CreateAndGetPopupAsync(POPUPS.REMATCH_SENDER, popup =>
        {
            popup?.GetComponent<RematchPopupWithPlayerStatus>()?.Initialize(Pids, expireTimeMS);
            PopupController.Instance.ShowPopup(popup);
        });
    }
}

/// <summary>Shows that a player has answered the offer of a rematch.</summary>
public sealed class ActionUpdateRematchStatus : BoardAction
{
    private string pid_ = "";
    private RematchStatus status_;

    public static ActionUpdateRematchStatus Create(string pid, RematchStatus status) => new() { pid_ = pid, status_ = status };

    public override void Start()
    {
        if (ActionShowRematchPopup.IsShown)
            PopupController.Instance.GetPopup(POPUPS.REMATCH_SENDER, true)?.GetComponent<RematchPopupWithPlayerStatus>()?.UpdateStatus(pid_, status_);
        if (Game is { IsRematchAgreed: true }) ResultPopups.OnRematchAgreed();
    }
}
