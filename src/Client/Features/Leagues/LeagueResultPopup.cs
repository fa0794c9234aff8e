using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>How a week has ended: the podium fills from the third to the first, then comes what the player gets.</summary>
public sealed class LeagueResultPopup : PopupBase
{
    private const float BetweenWinners = .35f, Appears = .3f;

    [Bound] private LeagueWinner[] Winners = null!;
    [Bound] private SceneObject PodiumLayer = null!;
    [Bound] private LeagueResultTypeComponent Outcome = null!;
    [Bound] private RewardCards rewardLayer_ = null!;
    [Bound] private Button CollectButton = null!;
    private LeagueResults result_ = new();
    private bool HasRewards => result_.chips > 0 || result_.rewardsV2.Count > 0;

    private static LeagueController League => LeagueController.Instance;

    public void SetResults(LeagueResults result)
    {
        result_ = result;
        LeaguePlayerResult[] best = [.. result.players.Where(player => player.Name != null && player.Rank <= Winners.Length).OrderBy(player => player.Rank)];
        PodiumLayer.SetActive(best.Length > 0);
        for (var i = 0; i < Winners.Length; i++)
            Winners[i].Show(best.ElementAtOrDefault(i) is { } player ? new() { LeaguePlayerInfo = Describe(player) } : null, "Art/trophy", JSONNode.None);
        Outcome.SetBadge(League.GetLeagueDef(result.newLeague - result.change), League.GetLeagueDef(result.newLeague));
        Outcome.SetLeagueName(NameOf(League.GetLeagueDef(result.newLeague)), result.change, isLast: result.newLeague == League.GetLeagueDefs().Count);
        Outcome.SetPreviousRank(result.rank, result.points);
        PopulateRewardsV2(result);
        CollectButton.Label!.UpdateTokenAndRefresh(HasRewards ? "COLLECT_TEXT_TOKEN" : "PRIVACY_OKAY");
        TW.StatsController.CountV2("popup", 1, "LeagueRewardPopup", "show", "cash",
            $"{result.rank}_{result.change switch { > 0 => "promote", < 0 => "demote", _ => "stay" }}", result.leagueId);
        StartRoutine(FillPodium());
    }

    private void PopulateRewardsV2(LeagueResults result)
    {
        var coins = JSONNode.Object();
        if (result.chips > 0) coins["coins"] = result.chips;
        rewardLayer_.Object.SetActive(rewardLayer_.Show(new[] { coins, result.rewardsV2 }.Where(reward => reward.Count > 0)
            .SelectMany(TokkaraPassReward.DeserializeBulk)));
    }

    private static LeaguePlayerInfo Describe(LeaguePlayerResult player) => new()
    {
        Pid = player.Pid, Name = player.Name!, Avatar = player.Avatar ?? 0, Points = player.Points, Rank = player.Rank, frame = player.frame,
        frameLevel = player.frameLevel,
    };

    private static string NameOf(LeagueDef? league) => LanguageManager.Instance.GetText(LeagueController.TokenOf(league));

    private IEnumerator FillPodium()
    {
        foreach (var winner in Winners) winner.Frame.Scale = default;
        Outcome.Badge.Scale = default;
        foreach (var winner in Winners.Reverse())
        {
            yield return Wait.Seconds(BetweenWinners);
            winner.Frame.Scale(1, Appears).Ease(Ease.OutBack);
        }
        yield return Wait.Seconds(BetweenWinners);
        Outcome.Badge.Scale(1, Appears).Ease(Ease.OutBack);
        if (result_.change > 0) ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
        if (rewardLayer_.Object.ActiveSelf) rewardLayer_.Deal();
    }

    /// <summary>Gives the reward also to whoever just wants to go on.</summary>
    public override bool OnBack()
    {
        if (!CollectButton.Interactable) return true;
        TW.StatsController.CountV2("button", 0, "league_reward", "close_button");
        Log.Watch(ClaimReward(CollectButton));
        return true;
    }

    private Task OnCollectPressed(Button button)
    {
        TW.StatsController.CountV2("button", (int)result_.chips, "league_reward", HasRewards ? "collect_button" : "okay_button");
        return ClaimReward(button);
    }

    private async Task ClaimReward(Button button)
    {
        // Collected on another device, or without a connection: nobody is kept here, and what still waits is offered again.
        if (!await League.ClaimReward(button)) Hide();
    }

    /// <summary>Copies the result: there is no share sheet on the desktop, and the words wait in the clipboard.</summary>
    private void OnCameraPressed()
    {
        TW.StatsController.CountV2("button", 0, "league_reward", "share_button");
        SoundManager.Instance.PlaySound(SOUNDS.CAMERA_BUTTON, SOUNDPOOL.COMMON);
        var args = new Dictionary<string, string> { ["LEAGUE"] = NameOf(League.GetLeagueDef(result_.newLeague)), ["RANK"] = $"{result_.rank}" };
        Utils.CopyToClipboard(LanguageManager.Instance.GetText(result_.change > 0 ? "LEAGUE_SHARE_UP" : "LEAGUE_SHARE", args)
            + $" {LinkConfigController.Instance.getLinkConfig().inviteNow2Link}");
        Toast.Show("INVITATION_COPIED");
        Log.Watch(UserController.SendWinResultShare("LeagueResult"));
    }
}

/// <summary>Shows whether the player has gone up, gone down or stayed in their league, and at which place they finished.</summary>
public sealed class LeagueResultTypeComponent : Component
{
    [Bound] private Picture OldBadge = null!, badge_ = null!;
    [Bound] private SceneObject Arrow = null!;
    [Bound] private Label NewLeagueHeading = null!, PreviousRank = null!, ConsolationText = null!;

    internal Frame Badge => badge_.Frame;

    public void SetBadge(LeagueDef? before, LeagueDef? now)
    {
        (OldBadge.Art, badge_.Art) = (LeagueController.BadgeOf(before), LeagueController.BadgeOf(now));
        OldBadge.Object.SetActive(before != now);
        Arrow.SetActive(before != now);
    }

    /// <param name="name">The name of the league in which the player is now.</param>
    /// <param name="change">By how many leagues the player has moved; below 0 for down.</param>
    /// <param name="isLast">Whether there is no league above it.</param>
    public void SetLeagueName(string name, int change, bool isLast)
    {
        NewLeagueHeading.UpdateTokenAndRefresh(change switch { > 0 => "LEAGUE_WENT_UP", < 0 => "LEAGUE_WENT_DOWN", _ => "LEAGUE_STAYED" }, ("LEAGUE", name));
        ConsolationText.Object.SetActive(change == 0 && !isLast);
    }

    public void SetPreviousRank(long rank, long points) =>
        PreviousRank.UpdateTokenAndRefresh("LEAGUE_FINAL", ("RANK", $"{rank}"), ("NUM", Utils.GetLocaleNumber(points)));
}

/// <summary>Shows how the player's last week has ended, in the lobby.</summary>
public sealed class ActionShowLeagueResultPopup : PopupAction
{
    public static ActionShowLeagueResultPopup Create() => new();

    public override void Start()
    {
        if (LeagueController.Instance.GetResults() is not { } result || PopupController.Instance.IsActive(POPUPS.LEAGUES_RESULT_POPUP)) return;
        foreach (var board in new[] { POPUPS.LEAGUES_POPUP, POPUPS.LEAGUES_NEW_POPUP }) PopupController.Instance.HidePopup(board);
        // At once: other results wait for a free lobby, too.
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.LEAGUES_RESULT_POPUP);
        if (PopupController.Instance.ShowPopup(popup)) popup!.GetComponent<LeagueResultPopup>()!.SetResults(result);
    }
}
