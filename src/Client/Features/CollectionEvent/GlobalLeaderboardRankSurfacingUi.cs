using System.Collections;

namespace Duzu;

/// <summary>Shows at the table, in the place of the advice, that a token has brought the player past somebody: the two change places.</summary>
public sealed class GlobalLeaderboardRankSurfacingUi : Component
{
    private const float Appears = .25f, Pause = .6f, SwapTime = 1, Stays = 1.6f;

    [Bound] private CollectionRankCell[] leaderboardCells = null!;
    private int myPlayerIndex;

    /// <param name="players">The player, and whoever stands beside them now.</param>
    /// <param name="me">The player.</param>
    public IEnumerator AnimateCellsForRankChange(IReadOnlyList<LeaguePlayerInfo> players, LeaguePlayerInfo me)
    {
        UpdateNearestCells(players, me);
        Frame.Scale = default;
        // Beside the board there is less room.
        yield return Frame.Scale(Math.Min(1, Frame.Parent!.Width / Frame.Width), Appears).Ease(Ease.OutBack);
        // Whoever was passed last stands to the right of the player now; before, it was the other way round.
        if (myPlayerIndex + 1 < Math.Min(leaderboardCells.Length, players.Count))
        {
            var (own, passed) = (leaderboardCells[myPlayerIndex].Frame, leaderboardCells[myPlayerIndex + 1].Frame);
            own.Object.MoveToFront();
            var (to, from) = (own.AnchoredPosition, passed.AnchoredPosition);
            (own.AnchoredPosition, passed.AnchoredPosition) = (from, to);
            yield return Wait.Seconds(Pause);
            own.MoveAnchored(to, SwapTime).Ease(Ease.InOutQuad);
            yield return passed.MoveAnchored(from, SwapTime).Ease(Ease.InOutQuad);
        }
        yield return Wait.Seconds(Stays);
        yield return Frame.Scale(0, Appears).Ease(Ease.InQuad);
        Object.Destroy();
    }

    private void UpdateNearestCells(IReadOnlyList<LeaguePlayerInfo> players, LeaguePlayerInfo me)
    {
        myPlayerIndex = players.TakeWhile(player => player != me).Count();
        Views.ShowEach(players, leaderboardCells, (player, cell) => cell.Show(player, player == me));
    }
}

public sealed class CollectionRankCell : Component
{
    [Bound] private Label Rank = null!, Points = null!;
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private Picture Token = null!, countryFlag = null!;

    public void Show(LeaguePlayerInfo player, bool isMe)
    {
        (Rank.Text, Points.Text, Token.Art) = ($"{player.Rank}", Utils.PointsOf(player), CollectionEventController.Instance.TokenArt);
        ProfilePic.Show(player);
        countryFlag.Art = GlobalLeaderboardController.FlagOf(player);
        GetComponent<Looks>()!.Set("me", isMe);
    }
}
