namespace Duzu;

/// <summary>Waits for the server's answer after the player has left a game, and may then offer them the stake back.</summary>
public sealed class UserLeaveResultsPopUp : PopupBase, IPopupDisable
{
    private const float LongestWait = 10;

    [Bound] private Portrait profilePic = null!;
    [Bound] private Label nameLabel = null!;
    [Bound] private RecoverCoinSection recoverCoinInner = null!, recoverCoinOuter = null!;
    [Bound] private Button lobbyButton = null!;
    [Bound] private NextGameButton nextButton = null!;
    [Bound] private SceneObject mainContent = null!, loadingContent = null!;

    private string instanceId = "";
    private Tween? rescue_;

    private void Count(string counter, string phylum) => TW.StatsController.CountV2(counter, 1, "UserLeaveResultsPopUp", phylum, instanceId);

    protected override void OnCreated() => nextButton.JoiningChanged += () =>
    {
        lobbyButton.Interactable = !nextButton.IsJoining;
        // What the last game has cost stays lost.
        foreach (var offer in new[] { recoverCoinInner, recoverCoinOuter }) offer.Object.SetActive(false);
    };

    private void SetUIState(bool showMainContent)
    {
        mainContent.SetActive(showMainContent);
        loadingContent.SetActive(!showMainContent);
    }

    /// <summary>Waits for the server's answer.</summary>
    public void LoadingInit(string gameInstanceId)
    {
        instanceId = gameInstanceId;
        Count("events", "loadingInit");
        SetUIState(false);
        rescue_?.Kill();
        rescue_ = Tween.Call(LongestWait, () => { if (SceneController.Instance.IsInGame()) OnLobbyPressed(); });
    }

    /// <param name="pid">The player who has left.</param>
    /// <param name="snAvaId">Their picture.</param>
    /// <param name="name">Their name, as others read it.</param>
    public void Init(string pid, int snAvaId, string name)
    {
        rescue_?.Kill();
        Count("events", "init");
        SetUIState(true);
        profilePic.Show(pid, snAvaId);
        nameLabel.UpdateTextAndRefresh(name);
        lobbyButton.Interactable = true;
        nextButton.Object.SetActive(true);
        RecoverCoinController.Instance.SetRecoverySection(recoverCoinInner, recoverCoinOuter);
        recoverCoinInner.ShowInitialAnimation();
        recoverCoinOuter.ShowInitialAnimation();
    }

    private void OnLobbyPressed()
    {
        Count("button", "lobby");
        SoundManager.Instance.PlayClickSound();
        Hide();
        GameController.Instance.GotoLobbyInternal();
    }

    private void OnNextPressed() => Count("button", "nextGame");

    public void OnPopupDisable()
    {
        rescue_?.Kill();
        instanceId = "";
    }

    /// <summary>Leads the back key to the lobby: there is no game behind the popup to go back to.</summary>
    public override bool OnBack()
    {
        if (mainContent.ActiveSelf && !nextButton.IsJoining) OnLobbyPressed();
        return true;
    }
}

public sealed class ActionShowUserLeaveResults : AbstractAction
{
    private GamePlayer? leaving_;
    private bool isLoading_;

    /// <param name="leavingPlayer">The player whose result it is.</param>
    /// <param name="isLoading">Whether the result isn't known yet.</param>
    public static ActionShowUserLeaveResults Create(GamePlayer? leavingPlayer, bool isLoading) => new() { leaving_ = leavingPlayer, isLoading_ = isLoading };

    public override bool IsQueueable() => false;
    public override void ForceStop() { }

    public override void Start()
    {
        if (SceneController.Instance.IsInGame() && PopupController.Instance.CreateAndGetPopup(POPUPS.GAME_LEAVE_RESULT_POPUP) is { } popup)
        {
            var results = popup.GetComponent<UserLeaveResultsPopUp>()!;
            if (isLoading_) results.LoadingInit(GameController.Instance.getCurrentGameInstanceId());
            else if (leaving_ != null) results.Init(leaving_.Pid, leaving_.SnAvt, leaving_.Name);
            PopupController.Instance.ShowPopup(popup);
        }
        OnComplete();
    }
}
