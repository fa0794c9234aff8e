/*
 * Follows one rewarded clip from the collect button to the purse, and interrupts it by lost
 * answers, a back end restart, a receipt, a closed popup, a reload or another player. Watch brings
 * up the popup, and Collect presses the button and stops at a chosen moment, before or after the
 * answer. OnStep notes the amounts the player sees meanwhile, and Deliver counts the claims. The
 * tests then compare what was seen with what the back end holds.
 */
using Duzu.Backend;

namespace Duzu.Tests;

/// <summary>A present of the real back end on its way into the purse, and what can happen to it there.</summary>
public sealed class ClaimTests : OnlineLobby
{
    /// <summary>
    /// The purse in coins before and after the present, which is worth 100.
    /// </summary>
    private const int Before = 5000, After = 5100;

    /// <summary>
    /// The different amounts the lobby has shown. A present counted twice would leave 5,200 here
    /// even if it was put right a moment later.
    /// </summary>
    private readonly HashSet<long> seen_ = [];
    private volatile int claims_;
    private volatile bool restarts_;
    private LateAnswer? answer_;

    /// <summary>
    /// Returning null loses the answer on its way. The back end has already dealt with the claim by
    /// then, so the client has to ask again for something that may be paid.
    /// </summary>
    protected override string? Deliver(string path, string answer)
    {
        if (path != AdsController.Reward) return answer;
        claims_++;
        if (!restarts_) return answer;
        // Cleared before the restart, so that just one answer is lost this way and the repeated
        // claim gets through.
        restarts_ = false;
        RestartBackend();
        return null;
    }

    protected override void OnStep()
    {
        if (InLobby) seen_.Add(Player.Coins);
    }

    private static void Close() => PopupController.Instance.HidePopup(POPUPS.HOUSE_AD_POPUP);

    private static void SignOut()
    {
        LoginController.Instance.OnLogout();
        // A guest would come back: this one's device knows nobody any more.
        DuzuCache.SaveUserModel("");
        DuzuCache.SaveUserInfo("", SNUID.GUEST, "", "");
        UserController.Instance.LoadCachedUser();
        // Must be off before the reload, which is to end with a new guest in the lobby.
        DuzuCache.BlockAutoGuestLogin = false;
        LoginController.Instance.ReloadGame();
    }

    private void Watch()
    {
        AdsController.Instance.ShowRewardedVideo(AdsController.RewardedPlacements.LOBBY_FREE_ADS);
        stage.Advance(6);
    }

    /// <summary>Presses the button, and waits until the coins fly or the back end has paid.</summary>
    private void Collect(bool beforeTheAnswer)
    {
        Watch();
        seen_.Clear();
        // Notes the amount at the start by hand, so that it is there even if the present arrives
        // before the next step.
        OnStep();
        // The delay has to be in place before the button is pressed, or the answer could slip
        // through.
        answer_ = beforeTheAnswer ? Delay(AdsController.Reward) : null;
        play.Tap("CollectButton");
        // With a delayed answer it waits until the back end has given it, and otherwise until a
        // coin is on its way in the HUD layer.
        Await(() => answer_?.IsGiven ?? PopupPool.instance!.HUDLayer!.FindDeep("Coin") != null);
    }

    [Theory]
    [InlineData("nothing")]
    [InlineData("lost answers")]
    [InlineData("restart")]
    [InlineData("receipt", true)]
    [InlineData("receipt")]
    [InlineData("closed", true)]
    [InlineData("closed")]
    [InlineData("reload", true)]
    [InlineData("reload")]
    public void What_was_won_is_seen_once_whatever_comes_in_between(string what, bool beforeTheAnswer = false)
    {
        restarts_ = what == "restart";
        if (what == "lost answers") Lose(AdsController.Reward, 3);
        Collect(beforeTheAnswer);
        Action between = what switch { "receipt" => FetchReceipt, "closed" => Close, "reload" => LoginController.Instance.ReloadGame, _ => () => { } };
        between();
        // Afterwards the purse counts up while the coins fly.
        if (beforeTheAnswer) Assert.DoesNotContain(After, seen_);
        // Only now does the held answer reach the client, after the interruption has run its
        // course.
        answer_?.Arrive();

        Await(() => InLobby && Player.Coins == After && !IsShown(POPUPS.HOUSE_AD_POPUP));
        stage.Advance(3);
        // One more receipt, after everything has settled, must not add the present again.
        FetchReceipt();
        Assert.Equal([Before, After], seen_);
        Assert.Equal(("5,100", After), (play.Text("CoinsValue"), backend.Players.Find(Player.Pid)!.Coins));
        // However often the client had to ask, the ledger has a single row for it.
        Assert.Equal(1, backend.Database.Query("SELECT count(*) FROM ledger WHERE reason = 'lobby_free_1000_coins'", row => row.GetInt32(0))[0]);
    }

    [Fact]
    public void An_answer_closes_no_popup_that_offers_something_else_by_then()
    {
        Collect(beforeTheAnswer: true);
        Close();
        // A second clip puts up a popup of the same kind while the first answer is still out.
        Watch();
        answer_!.Arrive();
        Await(() => Player.Coins == After);
        stage.Advance(2);
        Assert.True(IsShown(POPUPS.HOUSE_AD_POPUP));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_signs_in_meanwhile_gets_nothing_of_it(bool beforeTheAnswer)
    {
        Collect(beforeTheAnswer);
        var first = Player.Pid;
        SignOut();
        // Cleared after signing out, so that only what the next player sees is compared.
        seen_.Clear();
        answer_?.Arrive();
        Await(() => InLobby && Player.Pid != first);
        FetchReceipt();
        Assert.Equal([Before], seen_);
        Assert.Equal((After, Before), (backend.Players.Find(first)!.Coins, backend.Players.Find(Player.Pid)!.Coins));
    }

    [Fact]
    public void A_clip_is_paid_once_also_when_the_game_ends_before_its_reward_is_collected()
    {
        void Ask()
        {
            var asked = AdsController.Instance.ClaimEarned();
            Await(() => asked.IsCompleted);
        }
        Watch();
        // Nothing is flushed here, so the earned clip must have been saved before the game ended.
        Restart(flush: false);
        // Copied before the claim, to be put back later as if its answer had never come.
        var earned = DuzuCache.EarnedClips;
        Ask();
        Assert.Equal((After, 1), (Player.Coins, claims_));
        Ask();
        Assert.Equal(1, claims_);
        // The answer was lost, and the game stayed closed for two days.
        (DuzuCache.EarnedClips, ServerTime.Ahead) = (earned, TimeSpan.FromDays(2));
        Ask();
        // The back end was asked a second time but paid nothing more.
        Assert.Equal((After, 2), (backend.Players.Find(Player.Pid)!.Coins, claims_));
    }

    /// <summary>
    /// A known reason has its own text, an unknown one gets the general text without its inner
    /// details, and null stands for no answer at all.
    /// </summary>
    [Theory]
    [InlineData("COLLECTED_ALREADY", "You've already collected this present.")]
    [InlineData("row 7 is locked", "Something went wrong. Please try again.")]
    [InlineData(null, "We can't reach the game right now.")]
    public void Who_is_refused_is_told_why_in_plain_words(string? reason, string told)
    {
        Watch();
        // So many lost answers that the client's repeated attempts run out.
        if (reason == null) Lose(AdsController.Reward, 99);
        else Refuse(AdsController.Reward, reason);
        play.Tap("CollectButton");
        Await(() => play.Texts.Contains(told));
        Assert.True(play.Find<Button>("CollectButton").IsInteractable);
    }
}
