namespace Duzu;

/// <summary>One of the first three players of a board, on the podium.</summary>
public sealed class LeagueWinner : Component
{
    [Bound] private PlayerNameUI PlayerName = null!;
    [Bound] private Label Points = null!, Money = null!;
    [Bound] private Portrait Picture = null!;
    [Bound] private SceneObject PointsRow = null!, Computer = null!, MoneyRow = null!;
    [Bound] private RewardsImage Prize = null!;
    [Bound] private Picture PointsIcon = null!, MoneyIcon = null!;
    private LeaguePlayerInfo? player_;

    /// <param name="card">The player's line; null while nobody has the place.</param>
    /// <param name="reward">The reward for the place. An item is shown beside the winner; money alone is written on the step.</param>
    public void Show(LeagueCardInfo? card, string pointsIcon, JSONNode reward)
    {
        player_ = card?.LeaguePlayerInfo;
        if (card is { LeaguePlayerInfo: not null }) LeagueCard.ShowName(PlayerName, card);
        else PlayerName.SetData("", "");
        GetComponent<Looks>()!.Set("me", card?.IsMe == true);
        PointsRow.SetActive(player_ != null);
        Picture.Object.SetActive(player_ != null);
        GetComponent<Button>()!.TakesFocus = player_ != null;
        Computer.SetActive(player_?.isComputer == true);
        ShowPrize(TokkaraPassReward.DeserializeBulk(reward));
        if (player_ == null) return;
        PointsIcon.Art = pointsIcon;
        Points.Text = Utils.PointsOf(player_);
        Picture.Show(player_);
        Picture.ShowFrame(player_.frame ?? "", player_.frameLevel ?? 0);
    }

    private void ShowPrize(List<TokkaraPassReward> prize)
    {
        var (thing, money) = (prize.Find(one => !one.IsMoney), prize.FirstOrDefault());
        Prize.SetRewardImageForGlobalLeaderboard(thing);
        MoneyRow.SetActive(thing == null && money != null);
        if (thing == null && money != null) (MoneyIcon.Art, Money.Text) = (LeaguePrizeView.IconOf(money), Utils.GetLocaleNumber(money.point));
    }

    private void OnPressed()
    {
        if (player_ != null) LeagueCard.ShowProfile(player_);
    }
}
