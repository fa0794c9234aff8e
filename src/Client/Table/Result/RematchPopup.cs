namespace Duzu;

/// <summary>Shows who would like to play again at a private table, where the host begins. There is room for other friends, too.</summary>
public sealed class RematchPopup : RematchPopupWithPlayerStatus, IPopupDisable
{
    private const float Beat = .2f;

    private static GameController Games => GameController.Instance;

    private static List<string> Pids
    {
        get
        {
            var players = Games.Game?.PlayersList.Where(player => player.RematchStatus != RematchStatus.NONE).ToList() ?? [];
            // Whoever has said no or has gone makes room for others, and so does the computer, which says nothing.
            while (players.Count > SeatMap.Seats && players.Find(player => player.RematchStatus == RematchStatus.REJECT || player.IsComputer) is { } other)
                players.Remove(other);
            return [.. players.Select(player => player.Pid)];
        }
    }

    public static void Show()
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.REMATCH_POPUP) is not { } popup) return;
        popup.GetComponent<RematchPopup>()!.Initialize(Pids, 0);
        PopupController.Instance.ShowPopup(popup);
    }

    public override void Initialize(List<string> pids, long expireTime)
    {
        base.Initialize(pids, expireTime);
        Cancel(nameof(Follow));
        Schedule(Follow, Beat, Beat);
    }

    public void OnPopupDisable() => CancelAll();

    /// <summary>Follows the table: friends come by its code, and the host may go.</summary>
    private void Follow()
    {
        if (Games.Game is not { } game || !game.IsInRematch())
        {
            Hide();
            return;
        }
        if (Pids is var pids && !pids.SequenceEqual(pidToStatusMapping_.Keys)) Initialize(pids, 0);
        foreach (var (pid, status) in pidToStatusMapping_.ToArray())
            if (game.GetPlayerById(pid) is { } player && player.RematchStatus != status) UpdateStatus(pid, player.RematchStatus);
        CheckAndUpdateActionButton();
    }

    protected override void CheckAndUpdateActionButton()
    {
        StartButton.Object.SetActive(Games.AmIHost());
        StartButton.Interactable = Games.CanShowStartButton();
        WaitingTextLayer.SetActive(!Games.AmIHost());
    }

    protected override void OnStartPressed()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, "play_start_rematch", $"{Games.Game?.GetSeatedPlayers()}", $"{Games.GetBetAmount()}");
        Games.SendGameStart(false);
    }

    /// <summary>Opens the table's own popup, which has its code, and calls friends.</summary>
    private void OnInvite()
    {
        Hide();
        if (Games.Game is { } table) ActionJoinPrivateTable.Create(table.AmIHost(), table.PrivateRoomKey, table.BetAmount, table.PrivateGameType).RunAction();
    }

    private void OnLeave() => Games.AskToLeave(() =>
    {
        Hide();
        Games.Disconnect(true);
    });

    public override bool OnBack()
    {
        OnLeave();
        return true;
    }
}
