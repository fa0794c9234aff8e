/*
 * Shows the result of a finished leaderboard and claims its reward.
 * ActionShowCollectionResultPopup fetches the result, shows the popup and calls SetResult, which
 * fills the views and then starts Celebrate. OnCollectPressed makes the claim and tells
 * CollectionEventController how it went; OnBack clicks the collect button instead of closing the
 * popup. The result kept in result_ serves both the filling and the celebration.
 */
using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>Shows how an event has ended: the first three, the player's own place, and what it brings.</summary>
public sealed class CollectionResultPopup : PopupBase
{
    private const float BetweenWinners = .35f, Appears = .3f;
    /// <summary>
    /// The last rank that gets confetti: 3 does, 4 doesn't.
    /// </summary>
    private const int Celebrated = 3;

    [Bound] private CollectionWinner[] Winners = null!;
    [Bound] private Picture Scene = null!;
    [Bound] private Label EventName = null!, Place = null!;
    [Bound] private RewardCards Cards = null!;
    [Bound] private Button CollectButton = null!;
    private GlobalLbResult result_ = new();

    public void SetResult(GlobalLbResult result)
    {
        result_ = result;
        var theme = CollectionEventController.Instance.ThemeOf(result_.Config.ClientMeta.Theme);
        var players = GlobalLeaderboardController.GetLeaderboardResultPlayerData(result_);
        EventName.UpdateTokenAndRefresh(theme.TextOf("TITLE"));
        Scene.Art = theme.Scene;
        // Ranks start at 1 and the array at 0, so Winners[0] looks for rank 1. A rank that nobody
        // holds gives null, which hides that place.
        for (var i = 0; i < Winners.Length; i++) Winners[i].Show(players.Find(player => player.Rank == i + 1), theme.Token);
        Place.UpdateTokenAndRefresh("COLLECTION_FINAL", ("RANK", $"{result_.myRank}"), ("NUM", Utils.GetLocaleNumber(result_.myPoints)));
        // Whether the cards are active is the record of whether there is a reward: the button's
        // text below and the deal in Celebrate both read it.
        Cards.Object.SetActive(Cards.Show(TokkaraPassReward.DeserializeBulk(result_.Reward)));
        CollectButton.Interactable = true;
        CollectButton.Label!.UpdateTokenAndRefresh(Cards.Object.ActiveSelf ? "COLLECT_TEXT_TOKEN" : "PRIVACY_OKAY");
        TW.StatsController.CountV2("popup", 1, "collectionEventLb", "show", $"{result_.myRank}");
        // Comes last because Celebrate relies on the result and on the state of the cards set
        // above.
        StartRoutine(Celebrate());
    }

    private IEnumerator Celebrate()
    {
        // All shrink before the first wait; otherwise the later ones would stand at full size
        // until their turn.
        foreach (var winner in Winners) winner.Frame.Scale = default;
        // Goes from the last place to the first, so the winner appears at the end. The growth
        // isn't waited for: with three places they start at .35, .7 and 1.05 seconds, and the
        // sound comes as the first place starts to grow. A hidden place still takes its pause.
        foreach (var winner in Winners.Reverse())
        {
            yield return Wait.Seconds(BetweenWinners);
            winner.Frame.Scale(1, Appears).Ease(Ease.OutBack);
        }
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_REWARD_GRANT, SOUNDPOOL.COMMON);
        if (result_.myRank <= Celebrated) ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
        if (Cards.Object.ActiveSelf) Cards.Deal();
    }

    /// <summary>Collects the reward, also for whoever just wants to go on.</summary>
    public override bool OnBack()
    {
        // While the button can't be pressed, going back does nothing but still counts as handled,
        // so the popup stays.
        if (CollectButton.Interactable) CollectButton.Click();
        return true;
    }

    private async Task OnCollectPressed(Button button)
    {
        // A null answer means that nothing was claimed. Only then is the popup hidden here, but
        // the controller's callback hears of both outcomes.
        var answer = await GlobalLeaderboardController.Instance.ClaimReward(LeaderboardType.COLLECTIONEVENT, button);
        // Collected on another device, or without a connection: nobody is kept here, and what still waits is offered again.
        if (answer == null) Hide();
        CollectionEventController.Instance.LeaderboardClaimRewardCallback(answer != null);
    }
}

/// <summary>A player on one of the first three places.</summary>
public sealed class CollectionWinner : Component
{
    [Bound] private Portrait ProfilePic = null!;
    [Bound] private Label Name = null!, Points = null!;
    [Bound] private Picture Token = null!;
    [Bound] private SceneObject Computer = null!;

    public void Show(LeaguePlayerInfo? player, string token)
    {
        Object.SetActive(player != null);
        if (player == null) return;
        ProfilePic.Show(player);
        Name.UpdateTextAndRefresh(player.Pid == UserController.GetCurrentUser()?.Pid ? LanguageManager.Instance.GetText("LEAGUE_YOU") : player.DisplayName);
        Points.Text = Utils.PointsOf(player);
        Token.Art = token;
        Computer.SetActive(player.isComputer);
    }
}

/// <summary>Shows how the player's last event has ended, in the lobby.</summary>
public sealed class ActionShowCollectionResultPopup : PopupAction
{
    public static ActionShowCollectionResultPopup Create() => new();

    public override void Start()
    {
        // The result is checked first, so no popup is created when there is nothing to show.
        if (GlobalLeaderboardController.Instance.GetLeaderboardResult(LeaderboardType.COLLECTIONEVENT) is not { } result
            || PopupController.Instance.CreateAndGetPopup(POPUPS.GLOBAL_LEADERBOARD_REWARD_POPUP) is not { } popup)
            return;
        PopupController.Instance.ShowPopup(popup);
        popup.GetComponent<CollectionResultPopup>()!.SetResult(result);
    }
}
