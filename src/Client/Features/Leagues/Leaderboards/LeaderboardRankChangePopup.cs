namespace Duzu;

/// <summary>The player has passed a friend, who now stands behind them.</summary>
public sealed class LeaderboardRankChangePopup : PopupBase, IPopupEnable
{
    [Bound] private LeagueCard[] leagueCards = null!;

    public void OnPopupEnable()
    {
        var boards = LeaderboardController.Instance;
        var rows = boards.FriendLeaderboard?.GetRankChangeList() ?? [];
        for (var i = 0; i < leagueCards.Length; i++)
        {
            leagueCards[i].Object.SetActive(i < rows.Length);
            if (i < rows.Length) leagueCards[i].SetInfo(SeasonLayer.Show(rows[i], SeasonLayer.IconOf(boards.FriendLeaderboardConfig?.Type ?? "")));
        }
    }

    private void OnPlayMore()
    {
        Hide();
        ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
    }

    private void OnSharePressed() => LeaderboardShare.Copy(LanguageManager.Instance.GetText("LB_SHARE_FRIENDS"), "league_reward");
}
