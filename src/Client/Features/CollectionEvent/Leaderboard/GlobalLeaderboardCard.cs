/*
 * Fills one row of the leaderboard and answers taps on it. SetInfo writes what is known of the
 * player and passes the prize to ShowPrize, which spreads it over three spots: a trail, one other
 * thing and one kind of money. The player is kept for OnPressed, which also serves a tap on a
 * prize that has no preview.
 */
namespace Duzu;

/// <summary>The row of a player on the event's leaderboard.</summary>
public sealed class GlobalLeaderboardCard : Component
{
    private const int Medals = 3;

    [Bound] private Picture RankImage = null!, Token = null!, flag = null!, Coin = null!;
    [Bound] private RewardsImage Chest = null!, Trail = null!;
    [Bound] private Label Rank = null!, Points = null!, Coins = null!;
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private PlayerNameUI PlayerName = null!;
    [Bound] private SceneObject Computer = null!;
    private LeaguePlayerInfo player_ = new();

    /// <summary>
    /// Sets the optional parts whether they are needed or not, so nothing of an earlier player
    /// stays when a row is filled again.
    /// </summary>
    public void SetInfo(LeaguePlayerInfo player, string pointsIconSprite, JSONNode prize)
    {
        player_ = player;
        var isMe = player.Pid == UserController.GetCurrentUser()?.Pid;
        GetComponent<Looks>()!.Set("me", isMe);
        RankImage.Object.SetActive(player.Rank <= Medals);
        // The limit keeps to medals that exist: rank 7 would ask for medal-3, but the line above
        // has already hidden the picture.
        RankImage.Art = $"Art/medal-{Math.Min(player.Rank, Medals)}";
        Rank.Text = player.Rank <= Medals ? "" : $"{player.Rank}";
        PlayerName.SetData(isMe ? LanguageManager.Instance.GetText("LEAGUE_YOU") : player.DisplayName,
            NameInGoldController.Instance.HasNameInGold(player.Pid, player.nameLook ?? "", FakeNameInGoldType.Leaderboard));
        Points.Text = Utils.PointsOf(player);
        Token.Art = pointsIconSprite;
        ProfilePic.Show(player);
        Computer.SetActive(player.isComputer);
        flag.Art = GlobalLeaderboardController.FlagOf(player);
        ShowPrize(TokkaraPassReward.DeserializeBulk(prize));
    }

    /// <summary>
    /// Coins win over cash because MaxBy ranks true above false. Each search gives null when the
    /// prize has nothing of its kind, and the spots below are set for that case too.
    /// </summary>
    private void ShowPrize(IReadOnlyCollection<TokkaraPassReward> prize)
    {
        var trail = prize.FirstOrDefault(one => one.type == TokkaraPassReward.RewardType.trail);
        // Leaves out the trail already chosen, which would otherwise appear twice. A trail, a
        // chest and 500 coins fill all three spots; a second thing of the chest's kind wouldn't be
        // shown.
        var thing = prize.FirstOrDefault(one => !one.IsMoney && one != trail);
        // There is room for coins or cash, not for both.
        var money = prize.Where(one => one.IsMoney).MaxBy(one => one.type == TokkaraPassReward.RewardType.coins);
        Trail.SetRewardImageForGlobalLeaderboard(trail);
        if (trail != null) AssetPreviewFtueView.InitView(Trail.Object, trail.GetId());
        Chest.SetRewardImageForGlobalLeaderboard(thing);
        Coin.Object.SetActive(money != null);
        Coin.Art = money?.type == TokkaraPassReward.RewardType.cash ? "Art/cash" : "Art/coin";
        // The money is hidden when there is none, and its text is cleared as well.
        Coins.Text = money == null ? "" : Utils.GetLocaleNumber(money.point);
    }

    /// <summary>Shows a prize more closely. One without a preview does what the whole row does.</summary>
    private void OnPrizePressed(Button prize)
    {
        // The preview is tried first, and its result says whether it opened; only a failure goes
        // on to the row's own action.
        if (!RewardPreviewHandler.TryShowPreview(prize.GetComponent<RewardsImage>()!.Reward!)) OnPressed();
    }

    private void OnPressed()
    {
        SoundManager.Instance.PlayClickSound();
        // A computer player gets a short message instead of a profile.
        if (player_.isComputer) Toast.Show("LEAGUE_COMPUTER");
        else ActionShowPlayerProfile.Create(player_.Pid, player_.DisplayName, player_.Avatar).RunAction();
    }
}
