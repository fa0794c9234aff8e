namespace Duzu;

/// <summary>Shows the end of a game: who came in where, what it brought, and the way on.</summary>
public sealed class ResultPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int Last = 999;
    private const float CardStep = .07f, CoinsAfter = .55f;

    [Bound] private Label HeaderText = null!;
    [Bound(Optional = true)] private Portrait? WinnerPortrait = null;
    [Bound(Optional = true)] private Podium? Podium = null;
    [Bound] private SceneObject Celebration = null!;
    [Bound(Optional = true)] private SceneObject? Crown = null;
    [Bound] private ResultCard[] ResultCards = null!;
    [Bound] private ResultPurse Purse = null!;
    [Bound] private ResultStall Stall = null!;
    [Bound] private Button LobbyBtn = null!;
    [Bound] private NextGameButton NextBtn = null!;
    [Bound] private RematchButton RematchBtn = null!;
    [Bound] private Button SpectateBtn = null!;
    [Bound] private Button OkayBtn = null!;
    [Bound] private ShareButton CameraBtn = null!;

    private string room_ = "";

    private static GameController Games => GameController.Instance;

    /// <summary>
    /// The popup for a result. After a game on this device it has all players on a podium, after an online game only the player's own picture.
    /// </summary>
    public static int GetResultPopupName() => Games.IsOffline() ? POPUPS.GAME_RESULT_POPUP : POPUPS.GAME_RESULT_POPUP_V2;

    /// <param name="Results">How the game ended, as the server tells it.</param>
    /// <param name="myPid">The id of the player who reads the result.</param>
    /// <param name="isRushMode">Points decide.</param>
    /// <param name="isGameOver">False when only one player has finished.</param>
    /// <param name="isLocalGame">Whether the game was played on this device.</param>
    /// <param name="isComputerMode">Against the computer.</param>
    /// <param name="isPrivate">A private table.</param>
    /// <param name="showRematchOption">The player may ask for the same game again.</param>
    /// <param name="timer">Seconds in which the table can agree on it.</param>
    /// <param name="justToRefresh">Whether the result shows already.</param>
    /// <param name="rematchAvailable">The table can play again.</param>
    public void SetResults(WinMeta Results, string myPid, bool isRushMode, bool isGameOver, bool isLocalGame, bool isComputerMode, bool isPrivate,
        bool showRematchOption, long timer, bool justToRefresh, bool rematchAvailable)
    {
        room_ = Games.Game?.RoomId ?? "";
        // The popup is used again: what the last game left must not show through.
        PlayerEndMeta? mine = null;
        ResultCard? myCard = null;
        var players = Results.RewardsMeta.OrderBy(player => player.Rank < 1 ? Last : player.Rank).ToArray();
        Views.ShowEach(players, ResultCards, (player, card) =>
        {
            var isSelf = player.UserId == myPid && (!isLocalGame || isComputerMode);
            card.SetResult(player, isSelf, isLocalGame);
            if (isRushMode) card.SetKillScore(player.GameScore);
            // One of two goes on in a cup, also when they have equal points.
            if (isRushMode && player.Rank == 1 && Match.Last.IsTournamentRoom()
                && players.Any(other => other.Rank > 1 && other.GameScore == player.GameScore))
                card.TellWhyFirst(player.GameScore);
            if (!isSelf) return;
            (mine, myCard) = (player, card);
            card.SetBoosterRecoverCoinLayer(player.RecoverCoin);
        });
        var myRank = mine?.Rank ?? -1;
        TW.StatsController.CountV2("popup", 1, "game_over", $"{myRank}", "", "", Games.getCurrentGameInstanceId());

        SetHeaderText(myRank, isLocalGame, isComputerMode);
        var hero = mine ?? players.FirstOrDefault();
        Podium?.Show(Games.PlacesOf(Results).Players);
        if (hero != null && WinnerPortrait != null)
        {
            ResultCard.ShowPerson(WinnerPortrait, hero);
        }
        var isFeast = myRank == 1 || mine == null;
        Celebration.SetActive(isFeast);
        Crown?.SetActive(isFeast);
        var canPlayAgain = isGameOver && rematchAvailable && players.Count(player => player.Rank >= 1) > 1;
        setPopupButtonLayer(isGameOver, isLocalGame && !isComputerMode, isPrivate, showRematchOption && canPlayAgain, canPlayAgain, timer);
        CameraBtn.Open(mine);
        Purse.Show(!isLocalGame);
        if (justToRefresh)
        {
            Purse.Refresh(myCard);
            return;
        }
        // Four players share the prize: the second has won something, too.
        if (isFeast || mine is { Reward: > 0 } || myRank == 2 && isComputerMode && Games.Game?.GameType == GameType.TYPE_4p)
            SoundManager.Instance.PlaySound(SOUNDS.WIN_POPUP, SOUNDPOOL.COMMON);
        BringInCards();
        Stall.Clear();
        Stall.Enabled = true;
        var game = new FinishedGame(Results, myRank, isLocalGame ? null : Stall);
        if (!isLocalGame) Purse.Receive(game, mine, myCard, CoinsAfter, isGameOver);
        ResultSteps.Run(game);
    }

    private void BringInCards()
    {
        for (var i = 0; i < ResultCards.Length; i++)
        {
            var card = ResultCards[i].Frame;
            Tweens.Kill(card);
            card.Scale = new(.6f, .6f);
            card.Scale(1, .28f).Ease(Ease.OutBack).Delay((ResultCards.Length - i) * CardStep).CompleteWhenStopped();
        }
    }

    private void SetHeaderText(int playerRank, bool isLocalGame, bool isComputerMode) => HeaderText.UpdateTokenAndRefresh((playerRank, isLocalGame
        && !isComputerMode) switch
    {
        (_, true) => "RESULTS",
        (1, _) => "WON_TOKEN",
        (2, _) when Games.Game?.GameType != GameType.TYPE_1v1 => "RUNNERS_UP",
        _ => "RESULTS",
    });

    private void setPopupButtonLayer(bool isGameOver, bool isShared, bool isPrivate, bool showRematch, bool canPlayAgain, long timer)
    {
        LobbyBtn.Interactable = true;
        // Friends may look at their table, but not while it waits to play again.
        SpectateBtn.Object.SetActive(!isShared && (!isGameOver || isPrivate && !showRematch && Games.Game?.IsWaitingForRematch() != true));
        OkayBtn.Object.SetActive(!isGameOver && isShared);
        // Who plays in a tournament is told there when the next game begins.
        var isTournament = Match.Last.IsTournamentRoom();
        showRematch &= !isTournament;
        RematchBtn.Open(isGameOver && showRematch, timer, awaitsHost: isPrivate && canPlayAgain && !isTournament && !Games.AmIHost());
        // People who share the device play on; an online table, and the computer, can be left for the next game.
        NextBtn.Object.SetActive(!isPrivate && !isTournament && (isGameOver || !isShared));
        // One big orange way on: the same players again, where that can be had.
        SetMainWay(isRematch: RematchBtn.Object.ActiveSelf);
    }

    private void SetMainWay(bool isRematch) => NextBtn.GetComponent<Looks>()?.Set("secondary", isRematch);

    protected override void OnCreated()
    {
        RematchBtn.Withdrawn += () => SetMainWay(isRematch: false);
        RematchBtn.Starts += Purse.EndOffers;
        RematchBtn.Refused += pid => ResultCard.TellRefusal(ResultCards, pid);
        NextBtn.JoiningChanged += () =>
        {
            foreach (var button in new[] { LobbyBtn, CameraBtn.GetComponent<Button>()!, RematchBtn.GetComponent<Button>()! })
                button.Interactable = !NextBtn.IsJoining;
            Purse.EndOffers();
        };
        NextBtn.Failed += () =>
        {
            SpectateBtn.Object.SetActive(false);
            RematchBtn.DisableRematchButton();
        };
    }

    public void OnPopupEnable()
    {
        GetComponent<ResultLayout>()!.Begin();
        GameController.TellResultShow();
    }

    /// <summary>True: news wait for the lobby.</summary>
    public override bool IsFull => true;

    public void OnPopupDisable()
    {
        // The next victory is celebrated from the beginning.
        Celebration.SetActive(false);
        Crown?.SetActive(false);
        Purse.Close();
        Stall.Enabled = false;
        RematchBtn.Close();
    }

    /// <summary>
    /// Leads the back key to the lobby, as there is nothing behind a result to go back to. While others at this device still play, it goes back to their game.
    /// </summary>
    public override bool OnBack()
    {
        if (OkayBtn.Object.ActiveSelf) OnOkayPressed();
        else if (!NextBtn.IsJoining && !RematchBtn.IsStarting) OnLobbyPressed();
        return true;
    }

    private void OnNextPressed()
    {
        TW.StatsController.CountV2("button", 1, "ResultPopup", "OnNextPressed");
        TW.StatsController.CountV2("button", 1, "game_over_nextgame");
        // The button has left the game by now.
        if (room_.Length > 0) DuzuDZeroStatsController.LogEvent("button", "ftue_over_newgame", room_, DZeroStatEvent.NewGame);
    }

    private void OnLobbyPressed()
    {
        TW.StatsController.CountV2("button", 1, "game_over_lobby");
        SoundManager.Instance.PlayClickSound();
        Games.UpdateGameSummary(SpectateBtn.Object.ActiveSelf);
        if (Games.Game is { } game) DuzuDZeroStatsController.LogEvent("button", "ftue_over_lobby", game.RoomId, DZeroStatEvent.Lobby);
        AdsController.OfferClipBefore(() => Games.Disconnect(true, GameExitType.GAME_INTERNAL, ""));
    }

    /// <summary>Lets the player watch, while the others still play.</summary>
    private void OnSpectatePressed()
    {
        TW.StatsController.CountV2("button", 1, "ResultPopup", "OnSpectatePressed");
        SoundManager.Instance.PlayClickSound();
        Hide();
    }

    /// <summary>Goes on with the game of the others at this device.</summary>
    private void OnOkayPressed()
    {
        TW.StatsController.CountV2("button", 1, "game_over_okay");
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}

/// <summary>The popups that end a game.</summary>
public static class ResultPopups
{
    private static readonly int[] all_ = [POPUPS.GAME_RESULT_POPUP, POPUPS.GAME_RESULT_POPUP_V2, POPUPS.RESULT_POPUP_2V2];

    public static bool IsShown => all_.Any(PopupController.Instance.IsActive);

    public static void Hide()
    {
        foreach (var popup in all_) PopupController.Instance.HidePopup(popup);
    }

    private static IEnumerable<RematchButton> Rematches =>
        all_.Select(name => PopupController.Instance.GetPopup(name, true)?.GetComponentInChildren<RematchButton>(true)).OfType<RematchButton>();

    public static void OnRematchAgreed()
    {
        foreach (var rematch in Rematches) rematch.OnAgreed();
    }

    /// <summary>Updates the result of a private table after somebody has left it.</summary>
    /// <param name="others">How many other people are still there.</param>
    /// <param name="isHost">Whether it has become the player's table.</param>
    public static void OnOtherLeft(int others, bool isHost)
    {
        foreach (var rematch in Rematches)
        {
            if (others == 0)
            {
                rematch.WithdrawQuestion();
                rematch.DisableRematchButton();
            }
            else if (isHost) rematch.BecomeHost();
        }
    }
}
