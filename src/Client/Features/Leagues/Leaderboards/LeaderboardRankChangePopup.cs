/*
 * Lists the rows of the friends' board's rank change list each time the popup is enabled, and
 * leads on to another game or to sharing.
 */
namespace Duzu;

/// <summary>The player has passed a friend, who now stands behind them.</summary>
public sealed class LeaderboardRankChangePopup : PopupBase, IPopupEnable
{
    [Bound] private LeagueCard[] leagueCards = null!;

    public void OnPopupEnable()
    {
        var boards = LeaderboardController.Instance;
        // Without a friends' board the list is empty; without a season the icon is looked up for
        // an empty type.
        var rows = boards.FriendLeaderboard?.GetRankChangeList() ?? [];
        Views.ShowEach(rows, leagueCards, (row, card) =>
            card.SetInfo(SeasonLayer.Show(row, SeasonLayer.IconOf(boards.FriendLeaderboardConfig?.Type ?? ""))));
    }

    private void OnPlayMore()
    {
        Hide();
        ActionShowOnlineGamePopup.Create(RuleType.NONE, GameType.NONE).RunAction();
    }

    private void OnSharePressed() => LeaderboardShare.Copy(LanguageManager.Instance.GetText("LB_SHARE_FRIENDS"), "league_reward");
}
