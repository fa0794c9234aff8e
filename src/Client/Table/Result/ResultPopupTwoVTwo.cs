using Vantor;

namespace Duzu;

/// <summary>The end of a game of two teams: the winners above, the others below.</summary>
public sealed class ResultPopupTwoVTwo : PopupBase, IPopupEnable, IPopupDisable
{
    private const float CoinsAfter = .55f;

    [Bound] private Label HeaderText = null!;
    [Bound] private SceneObject Celebration = null!;
    [Bound] private Portrait[] WinnerPortraits = null!;
    [Bound] private SceneObject WinnerTeam = null!;
    [Bound] private SceneObject LoserTeam = null!;
    [Bound] private Label WinnerLetter = null!;
    [Bound] private Label LoserLetter = null!;
    [Bound] private ResultCard[] WinTeam = null!;
    [Bound] private ResultCard[] LoseTeam = null!;
    [Bound] private Label WinTeamRushScore = null!;
    [Bound] private Label LoseTeamRushScore = null!;
    [Bound] private ResultPurse Purse = null!;
    [Bound] private ResultExtras Extras = null!;
    [Bound] private Button LobbyBtn = null!;
    [Bound] private NextGameButton NextBtn = null!;
    [Bound] private RematchButton RematchBtn = null!;
    [Bound] private ShareButton CameraBtn = null!;

    private static GameController Games => GameController.Instance;

    public static int GetResultPopupName() => POPUPS.RESULT_POPUP_2V2;

    /// <param name="showRematchOption">The player may ask the same people for another game.</param>
    /// <param name="rematchAvailable">The table can play again.</param>
    /// <param name="timer">Seconds in which they can agree on it.</param>
    public void SetResults(WinMeta winMeta, bool justToRefresh, bool showRematchOption, bool rematchAvailable, long timer)
    {
        var (winners, losers) = Teams(winMeta);
        var mine = winMeta.RewardsMeta.Find(player => player.Index == Games.MyIndex);
        var won = mine != null && winners.Contains(mine);
        HeaderText.UpdateTokenAndRefresh(won ? "TEAM_WON_TOKEN" : mine == null ? "RESULTS" : "LOST_TOKEN");
        Celebration.SetActive(won);
        var (myWin, myLoss) = (Show(WinTeam, winners, mine), Show(LoseTeam, losers, mine));
        ShowWinners(winners);
        ShowTeams(winMeta.UserId, winners, losers);
        ShowScore(WinTeamRushScore, winners);
        ShowScore(LoseTeamRushScore, losers);
        RematchBtn.Open(showRematchOption && rematchAvailable, timer, awaitsHost: rematchAvailable && Games.IsPrivate() && !Games.AmIHost());
        // Among friends there is no other table: they play again, or go home.
        NextBtn.Object.SetActive(!Games.IsPrivate() && Games.Game?.TeamPartnerType != TeamPartnerType.FRIENDS);
        NextBtn.GetComponent<Button>()!.Interactable = Games.MyIndex >= 0;
        LobbyBtn.Interactable = true;
        CameraBtn.Open(mine);
        if (justToRefresh) return;
        if (won) ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS, PlaySound = false }).RunAction();
        if (won) SoundManager.Instance.PlaySound(SOUNDS.WIN_POPUP, SOUNDPOOL.COMMON);
        Purse.Receive(mine, myWin ?? myLoss, CoinsAfter, true);
        Extras.Clear();
        ResultSteps.Run(winMeta, won ? 1 : 2, Extras);
    }

    /// <summary>By the table's own teams: whoever left has no rank any more, and still belongs to one.</summary>
    internal static (PlayerEndMeta[] Winners, PlayerEndMeta[] Losers) Teams(WinMeta winMeta, IEnumerable<Team> teams)
    {
        var players = winMeta.RewardsMeta.OrderBy(player => player.Rank < 1 ? int.MaxValue : player.Rank).ToArray();
        var winner = winMeta.UserId.Length > 0 ? winMeta.UserId : players.FirstOrDefault()?.UserId ?? "";
        var team = teams.FirstOrDefault(team => team.HasUser(winner));
        bool Won(PlayerEndMeta player) => team?.HasUser(player.UserId) ?? player.Rank == 1;
        return ([.. players.Where(Won)], [.. players.Where(player => !Won(player))]);
    }

    internal static (PlayerEndMeta[] Winners, PlayerEndMeta[] Losers) Teams(WinMeta winMeta) => Teams(winMeta, Games.Game?.TeamMap.Values.AsEnumerable() ?? []);

    private void ShowWinners(PlayerEndMeta[] winners)
    {
        for (var i = 0; i < WinnerPortraits.Length; i++)
        {
            WinnerPortraits[i].Object.SetActive(i < winners.Length);
            if (i >= winners.Length) continue;
            WinnerPortraits[i].Show(winners[i].UserId, ResultCard.AvatarOf(winners[i]));
            WinnerPortraits[i].SetColour(Games.GetColorOfPlayer(winners[i].Index, true));
        }
    }

    /// <summary>The letters and colours that the teams had at their bases.</summary>
    private void ShowTeams(string winner, PlayerEndMeta[] winners, PlayerEndMeta[] losers)
    {
        var isB = Games.Game?.TeamMap.Values.FirstOrDefault(team => team.HasUser(winner))?.TeamName is "b" or "B";
        (WinnerLetter.Text, LoserLetter.Text) = isB ? ("B", "A") : ("A", "B");
        Paint(WinnerTeam, winners);
        Paint(LoserTeam, losers);

        static void Paint(SceneObject mark, PlayerEndMeta[] team)
        {
            var isWarm = team.Length > 0 && PawnSelectionController.ToName(Games.GetColorOfPlayer(team[0].Index, true)) is "red" or "yellow";
            Views.Set(mark, "color", isWarm ? "accent" : "plumLine");
        }
    }

    /// <returns>The player's own card, when it is among them.</returns>
    private static ResultCard? Show(ResultCard[] cards, PlayerEndMeta[] players, PlayerEndMeta? mine)
    {
        ResultCard? own = null;
        players = [.. players.OrderBy(player => player != mine)];
        for (var i = 0; i < cards.Length; i++)
        {
            cards[i].Object.SetActive(i < players.Length);
            if (i >= players.Length) continue;
            cards[i].SetResult(players[i], players[i] == mine, Games.IsOffline());
            if (players[i] != mine) continue;
            own = cards[i];
            own.SetBoosterRecoverCoinLayer(players[i].RecoverCoin);
        }
        return own;
    }

    private static void ShowScore(Label label, PlayerEndMeta[] team)
    {
        label.Object.SetActive(Games.IsRush());
        label.UpdateTokenAndRefresh("RESULT_POINTS", new Dictionary<string, string> { ["NUM"] = $"{team.Sum(player => Math.Max(0, player.GameScore))}" });
    }

    protected override void OnCreated()
    {
        NextBtn.JoiningChanged += () =>
        {
            LobbyBtn.Interactable = !NextBtn.IsJoining;
            Purse.EndOffers();
        };
        NextBtn.Failed += RematchBtn.DisableRematchButton;
    }

    public void OnPopupEnable() => GameController.TellResultShow();

    public void OnPopupDisable()
    {
        // The next victory is celebrated from the beginning.
        Celebration.SetActive(false);
        foreach (var portrait in WinnerPortraits) portrait.Object.SetActive(false);
        Purse.Close();
        RematchBtn.Close();
    }

    public override bool OnBack()
    {
        if (LobbyBtn.Interactable) LobbyButton();
        return true;
    }

    private void LobbyButton()
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        Games.Disconnect(true, GameExitType.GAME_INTERNAL, "");
    }
}
