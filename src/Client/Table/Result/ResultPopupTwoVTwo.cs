namespace Duzu;

/// <summary>Shows the end of a game of two teams: the winners above, the others below.</summary>
public sealed class ResultPopupTwoVTwo : PopupBase, IPopupEnable, IPopupDisable
{
    private const float CoinsAfter = .55f;

    [Bound] private Label HeaderText = null!;
    [Bound] private SceneObject WinnerLayer = null!;
    [Bound] private Portrait[] WinnerPortraits = null!;
    [Bound] private ResultPurse Purse = null!;
    [Bound] private ResultStall Stall = null!;
    [Bound] private Button LobbyBtn = null!;
    [Bound] private NextGameButton Nextbutton = null!;
    [Bound] private RematchButton Rematchbutton = null!;
    [Bound] private ShareButton CameraBtn = null!;

    private static GameController Games => GameController.Instance;
    private ResultCardTwoVTwo resultCardTwoVTwo_ => Object.GetComponentInChildren<ResultCardTwoVTwo>(true)!;

    public static int GetResultPopupName() => POPUPS.RESULT_POPUP_2V2;

    /// <param name="showRematchOption">Whether the player may ask the same people for another game.</param>
    /// <param name="rematchAvailable">Whether the table can play again.</param>
    /// <param name="timer">Seconds in which they can agree on it.</param>
    public void SetResults(WinMeta winMeta, bool justToRefresh, bool showRematchOption, bool rematchAvailable, long timer)
    {
        var (winners, losers) = Teams(winMeta);
        var mine = winMeta.RewardsMeta.Find(Games.IsMine);
        var won = mine != null && winners.Contains(mine);
        HeaderText.UpdateTokenAndRefresh(won ? "TEAM_WON_TOKEN" : mine == null ? "RESULTS" : "LOST_TOKEN");
        WinnerLayer.SetActive(won);
        ShowTeam(won || mine == null ? winners : losers, hasWon: won || mine == null);
        var card = resultCardTwoVTwo_;
        var myWin = card.SetWinTeamProfile(winners.ElementAtOrDefault(0), winners.ElementAtOrDefault(1));
        var myLoss = card.SetLoseTeamProfile(losers.ElementAtOrDefault(0), losers.ElementAtOrDefault(1));
        var team = Games.Game?.TeamMap.Values.FirstOrDefault(team => winners.Any(winner => team.HasUser(winner.UserId)));
        card.SetHeader(team != null && Games.Game!.LetterOf(team) is "b" or "B", winners, losers);
        if (Games.IsRush()) card.SetRushScore(ScoreOf(winners), ScoreOf(losers));
        SetMainWay(isRematch: showRematchOption && rematchAvailable);
        Rematchbutton.Open(showRematchOption && rematchAvailable, timer, awaitsHost: rematchAvailable && Games.IsPrivate() && !Games.AmIHost());
        // Among friends there is no other table: they play again, or go home.
        Nextbutton.Object.SetActive(!Games.IsPrivate() && Games.Game?.TeamPartnerType != TeamPartnerType.FRIENDS);
        Nextbutton.GetComponent<Button>()!.Interactable = mine != null;
        LobbyBtn.Interactable = true;
        CameraBtn.Open(mine);
        if (justToRefresh)
        {
            Purse.Refresh(myWin ?? myLoss);
            return;
        }
        if (won) SoundManager.Instance.PlaySound(SOUNDS.WIN_POPUP, SOUNDPOOL.COMMON);
        Stall.Clear();
        Stall.Enabled = true;
        var game = new FinishedGame(winMeta, won ? 1 : 2, Stall);
        Purse.Receive(game, mine, myWin ?? myLoss, CoinsAfter, true);
        ResultSteps.Run(game);
    }

    /// <summary>The players by the table's own teams: whoever left has no rank any more, and still belongs to one.</summary>
    internal static (PlayerEndMeta[] Winners, PlayerEndMeta[] Losers) Teams(WinMeta winMeta, IEnumerable<Team> teams)
    {
        var players = winMeta.RewardsMeta.OrderBy(player => player.Rank < 1 ? int.MaxValue : player.Rank).ToArray();
        // Who comes back to a table that has ended is told of the last one who came in.
        var winner = players.FirstOrDefault(player => player.Rank == 1)?.UserId ?? winMeta.UserId;
        var team = teams.FirstOrDefault(team => team.HasUser(winner));
        bool Won(PlayerEndMeta player) => team?.HasUser(player.UserId) ?? player.Rank == 1;
        return ([.. players.Where(Won)], [.. players.Where(player => !Won(player))]);
    }

    internal static (PlayerEndMeta[] Winners, PlayerEndMeta[] Losers) Teams(WinMeta winMeta) => Teams(winMeta, Games.Game?.TeamMap.Values.AsEnumerable() ?? []);

    /// <summary>Shows the reader's own team, whoever has won.</summary>
    private void ShowTeam(PlayerEndMeta[] winners, bool hasWon) =>
        Views.ShowEach(winners, WinnerPortraits, (winner, portrait) =>
        {
            ResultCard.ShowPerson(portrait, winner);
            portrait.Object.Find("Crown")!.SetActive(hasWon);
        });

    /// <summary>The score of a team: each has what the team has together, and who left earlier what it had by then.</summary>
    private static int ScoreOf(PlayerEndMeta[] team) => team.Aggregate(0, (score, player) => Math.Max(score, player.GameScore));

    private void SetMainWay(bool isRematch) => Nextbutton.GetComponent<Looks>()?.Set("secondary", isRematch);

    protected override void OnCreated()
    {
        Rematchbutton.Withdrawn += () => SetMainWay(isRematch: false);
        Rematchbutton.Starts += Purse.EndOffers;
        Rematchbutton.Refused += pid => ResultCard.TellRefusal(Object.GetComponentsInChildren<ResultCard>(), pid);
        Nextbutton.JoiningChanged += () =>
        {
            foreach (var button in new[] { LobbyBtn, CameraBtn.GetComponent<Button>()!, Rematchbutton.GetComponent<Button>()! })
                button.Interactable = !Nextbutton.IsJoining;
            Purse.EndOffers();
        };
        Nextbutton.Failed += Rematchbutton.DisableRematchButton;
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
        WinnerLayer.SetActive(false);
        foreach (var portrait in WinnerPortraits) portrait.Object.SetActive(false);
        Purse.Close();
        Stall.Enabled = false;
        Rematchbutton.Close();
    }

    public override bool OnBack()
    {
        if (LobbyBtn.Interactable && !Rematchbutton.IsStarting) LobbyButton();
        return true;
    }

    private void LobbyButton()
    {
        SoundManager.Instance.PlayClickSound();
        AdsController.OfferClipBefore(() => Games.Disconnect(true, GameExitType.GAME_INTERNAL, ""));
    }
}
