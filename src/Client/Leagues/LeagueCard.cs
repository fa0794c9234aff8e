/*
 * Draws a line of a standing and the prize at its end. A card can be either a player or a border:
 * SetInfo and SetZone each switch one layer on and the other off, so the last call decides. The
 * league given to SetInfo settles the colours, the note and the kind of prize; null means the list
 * of friends. A click opens the profile of the player whom SetInfo kept last.
 */
namespace Duzu;

/// <summary>One line of the standing: a player, or the border to those who go up or down.</summary>
public sealed class LeagueCard : Component
{
    internal const string ProfileHint = "LPP_2TT__V1";

    [Bound] private SceneObject CardLayer = null!, ZoneLayer = null!, Computer = null!;
    [Bound] private Label Rank = null!, Name = null!, Note = null!, CoinsWon = null!, ZoneText = null!;
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private NameInGold NameInGold = null!;
    [Bound] private Picture ZoneBadge = null!;
    [Bound] private LeaguePrizeView Prize = null!;
    private LeaguePlayerInfo player_ = new();

    private static LeagueController League => LeagueController.Instance;

    /// <param name="league">Whose places are shown; null among friends.</param>
    public void SetInfo(LeaguePlayerInfo player, LeagueDef? league)
    {
        player_ = player;
        var isMe = LeagueController.IsMe(player);
        CardLayer.SetActive(true);
        ZoneLayer.SetActive(false);
        var looks = GetComponent<Looks>()!;
        // Among friends the league is null and both comparisons come out false, so neither look is
        // set.
        looks.Set("up", player.Rank <= league?.Border);
        looks.Set("down", league?.ZoneOf(player.Rank) == LeagueZoneType.DemotedZone);
        looks.Set("me", isMe);
        Rank.Text = $"{player.Rank}";
        ProfilePic.Show(player.Pid, player.Avatar);
        Computer.SetActive(player.isComputer);
        var name = isMe ? LanguageManager.Instance.GetText("LEAGUE_YOU") : player.Name;
        Name.UpdateTextAndRefresh(name);
        // The plain label gives way when NameInGold takes over the name, otherwise it would be
        // there twice.
        Name.Object.SetActive(!NameInGold.Activate(name, player.nameLook));
        CoinsWon.Text = Utils.GetLocaleNumber(player.Points);
        Note.Object.SetActive(isMe && league != null);
        if (isMe && league != null) ShowWay(player, league);
        // In a league the rank decides the prize; among friends the badge of the player's own
        // league stands there.
        if (league != null) Prize.Show(league.GetRewardForRank(player.Rank));
        else Prize.ShowLeague(player.league);
    }

    /// <summary>What is missing to the next border.</summary>
    private void ShowWay(LeaguePlayerInfo me, LeagueDef league)
    {
        // In the demotion zone the goal is the last rank that stays: with a DemotionIndex of 21
        // that is 20. Elsewhere it is the league's own border.
        var border = league.ZoneOf(me.Rank) == LeagueZoneType.DemotedZone ? league.DemotionIndex - 1 : league.Border;
        // At the border or above it nothing is missing, and the note depends on whether this
        // league has promotion at all. Below it, the gap is measured to the player at the border,
        // so the list must be in order of rank. If that player has 500 points and this one 420,
        // the note says 500 - 420 + 1 = 81, as 80 would merely draw level.
        if (me.Rank <= border) Note.UpdateTokenAndRefresh(league.PromotionIndex > 0 ? "LEAGUE_YOU_GO_UP" : "LEAGUE_YOU_STAY");
        else Note.UpdateTokenAndRefresh("LEAGUE_BEHIND", new Dictionary<string, string> { ["NUM"] = Utils.GetLocaleNumber(League.Leagues.players[border - 1].Points - me.Points + 1), ["RANK"] = $"{border}" });
    }

    /// <param name="badge">Of the league that lies beyond.</param>
    public void SetZone(LeagueZoneType zone, string badge, string token, int count)
    {
        CardLayer.SetActive(false);
        ZoneLayer.SetActive(true);
        GetComponent<Looks>()!.Set("downwards", zone == LeagueZoneType.DemotedZone);
        ZoneBadge.Art = badge;
        ZoneText.UpdateTokenAndRefresh(token, new Dictionary<string, string> { ["NUM"] = $"{count}" });
    }

    private void CardClick() => ShowProfile(player_);

    /// <summary>Computer players have none.</summary>
    internal static void ShowProfile(LeaguePlayerInfo player)
    {
        SoundManager.Instance.PlayClickSound();
        // Returns before the hint is marked as done, so a tap on a computer player doesn't use it
        // up.
        if (player.isComputer)
        {
            Toast.Show("LEAGUE_COMPUTER");
            return;
        }
        ToolTipFtueHandler.MarkTooltipComplete(ProfileHint);
        ActionShowPlayerProfile.Create(player.Pid, player.Name, player.Avatar).RunAction();
    }
}

/// <summary>What a place brings: the chest, and the coins.</summary>
public sealed class LeaguePrizeView : Component
{
    [Bound] private Picture Chest = null!;
    [Bound] private SceneObject Coin = null!;
    [Bound] private Label Coins = null!;

    public void Show(JSONNode reward)
    {
        var things = TokkaraPassReward.DeserializeBulk(reward);
        // Takes the first chest and the first coins; other rewards aren't shown. Either may be
        // null, which hides its part.
        var (chest, coins) = (things.Find(thing => thing.type == TokkaraPassReward.RewardType.chest), things.Find(thing => thing.type == TokkaraPassReward.RewardType.coins));
        Chest.Object.SetActive(chest != null);
        if (chest != null) Chest.Art = RewardRendererHelper.GetRenderValues(chest).Art;
        Coin.SetActive(coins != null);
        Coins.Text = coins == null ? "" : Utils.GetLocaleNumber(coins.point);
    }

    /// <summary>In its place, among friends.</summary>
    public void ShowLeague(int league)
    {
        // League 0 has no badge to show.
        Chest.Object.SetActive(league > 0);
        Chest.Art = LeagueController.BadgeOf(LeagueController.Instance.GetLeagueDef(league));
        Coin.SetActive(false);
        Coins.Text = "";
    }
}
