using static Duzu.LeaderboardType;

namespace Duzu;

/// <summary>Shows how the last season of a board has ended. Closing the popup collects the reward, too.</summary>
public abstract class LbResultPopup : PopupBase
{
    protected const string PlayMore = "LB_PLAY_MORE_TOKEN";

    [Bound] protected Button CollectButton = null!;
    [Bound] private LbTrophy lbTrophy = null!;

    protected static LeaderboardController Boards => LeaderboardController.Instance;
    protected abstract string Statistic { get; }
    /// <summary>The coins of the reward, for statistics; null when there is no reward.</summary>
    protected virtual int? Worth => null;

    public abstract void SetResults(LbResult result);

    protected void Show(LbResult result, Label standing, Label beaten, string beatenToken)
    {
        standing.UpdateTokenAndRefresh("LEAGUE_PLACE", ("RANK", Utils.GetLocaleNumber(result.pastRank)));
        beaten.UpdateTokenAndRefresh(beatenToken, ("NUM", Utils.GetLocaleNumber(result.playersBeaten)));
        // "You beat 0 friends." would be mockery.
        beaten.Object.SetActive(result.playersBeaten > 0 || beatenToken == PlayMore);
        ShowTrophy(lbTrophy, result.pastRank);
    }

    protected abstract void ShowTrophy(LbTrophy trophy, long rank);
    protected abstract Task<bool> Take(Button button);

    public override bool OnBack()
    {
        if (!CollectButton.Interactable) return true;
        if (Worth is { } coins) TW.StatsController.CountV2("button", coins, Statistic, "collect_button");
        TW.StatsController.CountV2("button", 0, Statistic, "close_button");
        Log.Watch(Collect(CollectButton));
        return true;
    }

    private Task OnCollectPressed(Button button)
    {
        TW.StatsController.CountV2("button", Worth ?? 0, Statistic, Worth == null ? "okay_button" : "collect_button");
        return Collect(button);
    }

    private async Task Collect(Button button)
    {
        // Without a connection nobody is kept here: the result comes again.
        if (!await Take(button)) Hide();
    }

    private void OnCameraPressed() =>
        LeaderboardShare.Copy(LanguageManager.Instance.GetText(this is CountryLbResultPopup ? "LB_SHARE_COUNTRY" : "LB_SHARE_FRIENDS"), Statistic);
}

/// <summary>How a season has ended among the players of a country, with what the place brings.</summary>
public sealed class CountryLbResultPopup : LbResultPopup
{
    [Bound] private CountryFlag Flag = null!;
    [Bound] private Label CountryText = null!, MyRankText = null!, PlayersBeaterText = null!;
    [Bound] private RewardCards Cards = null!;

    protected override string Statistic => "country_lb_reward";
    protected override int? Worth => Boards.GetResult(COUNTRY) is { } result && result.Cash + result.Coins > 0 ? (int)result.Coins : null;

    public override void SetResults(LbResult result)
    {
        Show(result, MyRankText, PlayersBeaterText, result.Cash + result.Coins > 0 ? "PLAYER_BEATEN_LB" : PlayMore);
        var country = CountriesConfiguration.Shipped.GetCountryById(result.countryName);
        Flag.Show(country);
        CountryText.UpdateTokenAndRefresh(country.Token);
        var prize = JSONNode.Object();
        foreach (var (key, amount) in new[] { ("cash", result.Cash), ("coins", result.Coins) })
            if (amount > 0) prize[key] = amount;
        Cards.Object.SetActive(Cards.Show(TokkaraPassReward.DeserializeBulk(prize)));
        if (Cards.Object.ActiveSelf) Cards.Deal();
        CollectButton.Label!.UpdateTokenAndRefresh(prize.Count > 0 ? "COLLECT_TEXT_TOKEN" : "PRIVACY_OKAY");
    }

    /// <summary>Shows the cup for the place: places with the same reward share one.</summary>
    protected override void ShowTrophy(LbTrophy trophy, long rank) =>
        trophy.SetTrophy(Math.Max(rank - 1, Boards.CountryLeaderboardConfig?.GetRewardIndex(rank) ?? 0));
    protected override Task<bool> Take(Button button) => Boards.ClaimCountryReward(button);
}

/// <summary>How a season has ended among friends, where nothing is won but the place.</summary>
public sealed class FriendLbResultPopup : LbResultPopup
{
    [Bound] private Label StandingText = null!, BeatenText = null!;

    protected override string Statistic => "friend_lb_reward";
    public override void SetResults(LbResult result) => Show(result, StandingText, BeatenText, "FRIENDS_BEATEN_LB");
    protected override void ShowTrophy(LbTrophy trophy, long rank) => trophy.SetFriendRank(rank);
    protected override Task<bool> Take(Button button) => Boards.ResetFriendResult(button);
}

/// <summary>A cup: the better the place, the finer it is.</summary>
public sealed class LbTrophy : Component
{
    private static readonly string[] LbTrophySprites = ["Art/medal-1", "Art/medal-2", "Art/medal-3", "Art/trophy"];

    [Bound] private Picture Trophy = null!;

    /// <param name="index">From 0, the best.</param>
    public void SetTrophy(long index) => Trophy.Art = LbTrophySprites[Math.Clamp(index, 0, LbTrophySprites.Length - 1)];
    public void SetFriendRank(long rank) => SetTrophy(rank - 1);
}

/// <summary>Shows how the last season of a board has ended, if nobody has taken it meanwhile.</summary>
public sealed class ActionShowLbResultPopup : PopupAction
{
    private string popupType_ = "";

    public static ActionShowLbResultPopup Create(string popupType) => new() { popupType_ = popupType };

    public override void Start()
    {
        var name = popupType_ == COUNTRY ? POPUPS.LEAGUES_COUNTRY_RESULT_POPUP : POPUPS.LEAGUES_FRIENDS_RESULT_POPUP;
        if (LeaderboardController.Instance.GetResult(popupType_) is not { } result || PopupController.Instance.IsActive(name)) return;
        // At once: other results wait for a free lobby, too.
        var popup = PopupController.Instance.CreateAndGetPopup(name);
        if (PopupController.Instance.ShowPopup(popup)) popup!.GetComponent<LbResultPopup>()!.SetResults(result);
    }
}
