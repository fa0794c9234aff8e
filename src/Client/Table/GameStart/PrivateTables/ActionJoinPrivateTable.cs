namespace Duzu;

/// <summary>Shows the code of a private table, its bet and, to the host, the button to begin, while the table waits for its players.</summary>
public sealed class ActionJoinPrivateTable : AbstractAction
{
    private bool isHost_;
    private string privateKey_ = "";
    private long betAmount_;
    private GameType privateGameType_;

    public static ActionJoinPrivateTable Create(bool isHost, string key, long betAmount, int privateGameType) =>
        new() { isHost_ = isHost, privateKey_ = key, betAmount_ = betAmount, privateGameType_ = (GameType)privateGameType };

    public override bool IsQueueable() => true;
    public override void ForceStop() { }

    public override void Start()
    {
        if (!PersistentComponent.Exists())
        {
            OnComplete();
            return;
        }
        PopupController.Instance.CreateAndGetPopupAsync(BaseJoinPrivateTablePopup.GetPopupName(), popup =>
        {
            // The host may have begun while the popup was made.
            if (GameController.Instance.Game is { } game && !game.IsActive())
            {
                // Who has played a game here is at home in the lobby by now.
                var table = popup?.GetComponent<BaseJoinPrivateTablePopup>();
                table?.Initialize(isHost_, privateKey_, betAmount_,
                    GameController.Instance.FlowId == RoomJoinFlow.NewStartScreenPrivate && !game.IsInRematch(), privateGameType_);
                PersistentComponent.UpdateInviteButtons();
                PopupController.Instance.ShowPopup(popup);
            }
            OnComplete();
        });
    }
}
