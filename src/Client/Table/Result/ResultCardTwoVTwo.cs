namespace Duzu;

/// <summary>Shows how two teams fared: the winners above, the others below. Of each team the reader comes first.</summary>
public sealed class ResultCardTwoVTwo : Component
{
    [Bound] private SceneObject WinnerTeamHeader = null!, LoseTeamHeader = null!;
    [Bound] private Label WinnerLetter = null!, LoserLetter = null!;
    [Bound] private ResultCard WinTeamLeft = null!, WinTeamRight = null!, LoseTeamLeft = null!, LoseTeamRight = null!;

    private static GameController Games => GameController.Instance;

    /// <returns>The reader's own card, when it is among them.</returns>
    public ResultCard? SetWinTeamProfile(PlayerEndMeta? left, PlayerEndMeta? right) => SetTeam(WinTeamLeft, WinTeamRight, left, right);
    public ResultCard? SetLoseTeamProfile(PlayerEndMeta? left, PlayerEndMeta? right) => SetTeam(LoseTeamLeft, LoseTeamRight, left, right);

    private static ResultCard? SetTeam(ResultCard leftCard, ResultCard rightCard, PlayerEndMeta? left, PlayerEndMeta? right)
    {
        if (Games.IsMine(right)) (left, right) = (right, left);
        SetProfile(leftCard, left);
        SetProfile(rightCard, right);
        return Games.IsMine(left) ? leftCard : null;
    }

    private static void SetProfile(ResultCard card, PlayerEndMeta? player)
    {
        card.Object.SetActive(player != null);
        if (player == null) return;
        card.SetResult(player, Games.IsMine(player), Games.IsOffline());
        if (Games.IsMine(player)) card.SetBoosterRecoverCoinLayer(player.RecoverCoin);
    }

    /// <summary>Shows the letters and colours that the teams had at their bases.</summary>
    /// <param name="isB">Whether the team "B" has won.</param>
    public void SetHeader(bool isB, PlayerEndMeta[] winners, PlayerEndMeta[] losers)
    {
        (WinnerLetter.Text, LoserLetter.Text) = isB ? ("B", "A") : ("A", "B");
        Paint(WinnerTeamHeader, winners);
        Paint(LoseTeamHeader, losers);

        static void Paint(SceneObject mark, PlayerEndMeta[] team)
        {
            var isWarm = team.Length > 0 && PawnSelectionController.ToName(Games.GetColorOfPlayer(team[0].Index, true)) is "red" or "yellow";
            Views.Set(mark, "color", isWarm ? "accent" : "plumLine");
        }
    }

    /// <summary>Shows the points that decide, which a team has together.</summary>
    public void SetRushScore(int winScore, int loseScore)
    {
        foreach (var card in new[] { WinTeamLeft, WinTeamRight }) card.SetKillScore(winScore);
        foreach (var card in new[] { LoseTeamLeft, LoseTeamRight }) card.SetKillScore(loseScore);
    }
}
