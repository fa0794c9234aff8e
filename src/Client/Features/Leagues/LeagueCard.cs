namespace Duzu;

public enum LeagueCardType { PlayerCard, ZoneCard, DotCard, FirstCard, SecondCard, ThirdCard }

/// <summary>What a line of a board shows.</summary>
public sealed class LeagueCardInfo
{
    /// <summary>The player; null for borders and dots between players.</summary>
    public LeaguePlayerInfo? LeaguePlayerInfo;
    public LeagueCardType cardType;
    public LeagueZoneType zoneType = LeagueZoneType.SafeZone;
    /// <summary>The picture beside the points; on a border the badge of the league beyond it.</summary>
    public string pointsIconSprite = "";
    /// <summary>The reward for the place.</summary>
    public JSONNode Reward = JSONNode.None;
    /// <summary>Whether any place on the board has a reward: lines without one keep its room free, so that all points stand below one another.</summary>
    public bool HasPrizes;
    /// <summary>Whether others on the board can be asked to be friends.</summary>
    public bool CanAsk;
    /// <summary>A line below the player's own name, or on a border.</summary>
    public string Note = "";
    public FakeNameInGoldType NamePlace;

    public bool IsMe => LeaguePlayerInfo != null && LeagueController.IsMe(LeaguePlayerInfo);
}

/// <summary>A line of a board: a player, the border to those who go up or down, or dots for those who are left out.</summary>
public sealed class LeagueCard : Component
{
    [Bound]
    private SceneObject cardLayer_ = null!, zoneLayer_ = null!, DotLayer = null!, Computer = null!, countryFirst_ = null!,
        countrySecond_ = null!, countryThird_ = null!;
    [Bound] private Label rank_ = null!, Note = null!, coinsWon_ = null!, ZoneText = null!;
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private PlayerNameUI PlayerName = null!;
    [Bound] private Picture ZoneBadge = null!, coinImg_ = null!;
    [Bound] private LeaguePrizeView Prize = null!;
    [Bound] private FriendRequestButtonUI friendRequestButtonUI = null!;
    private LeagueCardInfo _cardInfo = new();

    internal static float LengthOf(LeagueCardInfo card) => card.cardType switch
    {
        LeagueCardType.ZoneCard => 84,
        LeagueCardType.DotCard => 48,
        _ => card.IsMe ? 148 : 108,
    };

    public void SetInfo(LeagueCardInfo card)
    {
        _cardInfo = card;
        cardLayer_.SetActive(card.LeaguePlayerInfo != null);
        zoneLayer_.SetActive(card.cardType == LeagueCardType.ZoneCard);
        DotLayer.SetActive(card.cardType == LeagueCardType.DotCard);
        var looks = GetComponent<Looks>()!;
        looks.Set("up", card.zoneType == LeagueZoneType.PromotedZone);
        looks.Set("down", card.zoneType == LeagueZoneType.DemotedZone);
        looks.Set("me", card.IsMe);
        if (card.LeaguePlayerInfo is { } player) ShowPlayer(player, card);
        else
        {
            ZoneBadge.Art = card.pointsIconSprite;
            ZoneText.UpdateTextAndRefresh(card.Note);
        }
    }

    private void ShowPlayer(LeaguePlayerInfo player, LeagueCardInfo card)
    {
        countryFirst_.SetActive(card.cardType == LeagueCardType.FirstCard);
        countrySecond_.SetActive(card.cardType == LeagueCardType.SecondCard);
        countryThird_.SetActive(card.cardType == LeagueCardType.ThirdCard);
        rank_.Text = card.cardType == LeagueCardType.PlayerCard ? $"{player.Rank}" : "";
        ProfilePic.Show(player);
        Computer.SetActive(player.isComputer);
        ShowName(PlayerName, card);
        coinImg_.Art = card.pointsIconSprite;
        coinsWon_.Text = Utils.PointsOf(player);
        Note.Object.SetActive(card.Note.Length > 0);
        Note.UpdateTextAndRefresh(card.Note);
        Prize.Show(card.Reward, card.HasPrizes);
        // The button is set up also when it's hidden: lines are used again for other players.
        friendRequestButtonUI.InitForPid(card is { CanAsk: true, IsMe: false } && !player.isComputer ? player.Pid : "", FriendRequestSource.League,
            player.DisplayName, LeagueController.Instance.MyLeagueId);
    }

    /// <summary>Shows the player's name, which shines in gold or diamond when they have won that.</summary>
    internal static void ShowName(PlayerNameUI name, LeagueCardInfo card)
    {
        var player = card.LeaguePlayerInfo!;
        name.SetData(card.IsMe ? LanguageManager.Instance.GetText("LEAGUE_YOU") : player.DisplayName,
            NameInGoldController.Instance.HasNameInGold(player.Pid, player.nameLook ?? "", card.NamePlace, LeagueController.Instance.MyLeague));
    }

    private void CardClick() => ShowProfile(_cardInfo.LeaguePlayerInfo!);

    /// <summary>Opens the player's profile; computer players have none.</summary>
    internal static void ShowProfile(LeaguePlayerInfo player)
    {
        SoundManager.Instance.PlayClickSound();
        if (player.isComputer)
        {
            Toast.Show("LEAGUE_COMPUTER");
            return;
        }
        ToolTipFtueHandler.MarkTooltipComplete(TkToolTips.LEAGUE_POPUP_PROFILE_TOOL_TIP);
        var league = LeagueController.Instance.MyLeagueId;
        ActionShowPlayerProfile.Create(player.Pid, player.DisplayName, player.Avatar, $"{PROFILE_VIEW_SOURCES.LEAGUE}:{league}", league).RunAction();
    }
}

/// <summary>What a place brings: the chest, and the money.</summary>
public sealed class LeaguePrizeView : Component
{
    [Bound] private RewardsImage Chest = null!;
    [Bound] private Picture Coin = null!;
    [Bound] private Label Coins = null!;

    public static string IconOf(TokkaraPassReward money) => money.type == TokkaraPassReward.RewardType.coins ? "Art/coin" : "Art/cash";

    public void Show(JSONNode reward, bool keepsPlace)
    {
        var prize = TokkaraPassReward.DeserializeBulk(reward);
        var (thing, money) = (prize.Find(one => !one.IsMoney), prize.Find(one => one.IsMoney));
        Object.SetActive(keepsPlace || prize.Count > 0);
        Chest.SetRewardImageForGlobalLeaderboard(thing);
        Coin.Object.SetActive(money != null);
        if (money != null) Coin.Art = IconOf(money);
        Coins.Text = money == null ? "" : Utils.GetLocaleNumber(money.point);
    }
}
