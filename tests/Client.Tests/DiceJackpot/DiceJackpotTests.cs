/*
 * Checks the lobby's dice game from both ends: rolls asked of DiceJackpotController directly, and
 * rolls made by tapping through its popup. Tests that expect a roll to count first lift the player
 * with Reach and call FetchReceipt, and only then look at the purse or open the popup. Deliver can
 * hold back the answers to rolls, so that one test decides when each of two arrives. The second
 * class checks that a roll also moves a quest on, and that an empty answer counts for nothing.
 */
namespace Duzu.Tests;

public sealed class DiceJackpotTests : OnlineLobby
{
    /// <summary>
    /// Adds the least xp that the level asks for, straight in the backend's database. The client
    /// isn't told by this, which is why callers go on to FetchReceipt.
    /// </summary>
    private void Reach(int level) =>
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(level)));

    /// <summary>
    /// The task is complete by the time it is returned, so awaiting it in a test goes straight on
    /// with the result or the exception.
    /// </summary>
    private Task<ResponsePayload<DiceJackpotResponse>> Roll(long bet, int on)
    {
        var answer = DiceJackpotController.Instance.OnDiceRollClicked(bet, on);
        Await(() => answer.IsCompleted);
        return answer;
    }

    [Fact]
    public async Task Each_roll_moves_the_purse_by_exactly_what_it_says()
    {
        // Still below UnlockLevel: the same bet that is taken later is refused here.
        Assert.False((await Roll(500, DiceJackpotRoll.Less)).Success);
        Reach(DiceJackpotRoll.UnlockLevel);
        FetchReceipt();
        var (coins, cash) = (Player.Coins, Player.Cash);
        for (var i = 0; i < 40 && coins >= 500; i++)
        {
            // Whether this is a cash turn has to be read before the roll, as the roll may change
            // it. The side that is bet on goes 1, 2, 3, 1 and so on.
            var (isCashTurn, on) = (DiceJackpotController.Instance.isJackpotCashTurn, 1 + i % 3);
            var roll = (await Roll(500, on)).Payload!;
            Assert.Equal((roll.rollVal.Sum(), DiceJackpotRoll.Outcome(roll.rollValueSum) == on), (roll.rollValueSum, roll.won));
            var paysCash = isCashTurn && on == DiceJackpotRoll.Exactly;
            // With 500 at stake a win pays 1000, or 2000 for Exactly. On a cash turn Exactly pays
            // 2 cash instead; the stake is still lost, so coins then fall by 500 while cash rises
            // by 2.
            Assert.Equal(!roll.won ? 0 : paysCash ? 2 : on == DiceJackpotRoll.Exactly ? 2000 : 1000, roll.winAmount);
            coins += (paysCash ? 0 : roll.winAmount) - 500;
            cash += paysCash ? roll.winAmount : 0;
            Assert.Equal((coins, cash), (Player.Coins, Player.Cash));
        }
        // One step beyond each limit: a bet too small, negative or too large, a side below 1 or
        // above 3, and more than the purse holds. None of them may touch the coins.
        foreach (var (bet, on) in new[] { (499L, 1), (-500, 1), (DiceJackpotRoll.MaxBetAmount + 1, 1), (500, 0), (500, 4), (coins + 500, 1) })
            Assert.False((await Roll(bet, on)).Success);
        Assert.Equal(coins, Player.Coins);
    }

    /// <summary>
    /// ln(10000) is about 9.2103, so the formula gives 69.9986 - 62 = 7.9986, and the expected 7
    /// shows that the fraction is cut off, not rounded. A formula that can't be read yields 2.
    /// </summary>
    [Theory]
    [InlineData(10_000, "max(2,-62+7.6*ln(%bet%))", 7)]
    [InlineData(500, "nonsense here", 2)]
    public void Cash_grows_with_the_bet(long bet, string formula, long cash) => Assert.Equal(cash, DiceJackpotRoll.CalculateCash(bet, formula));

    [Fact]
    public void A_roll_by_mouse_ends_with_its_sum_and_the_next_can_follow()
    {
        Reach(DiceJackpotRoll.UnlockLevel);
        FetchReceipt();
        stage.Advance(4);
        LobbyEntries.Find("dice_jackpot").Press();
        stage.Advance(1);
        play.Tap(play.Find("IncreaseBetButton")!);
        play.Tap("DiceRollButton");
        // Without a card chosen the button must not send a roll.
        Assert.Empty(DiceJackpotController.Instance.Rolls);
        play.Tap("Card_Lessthan7");
        play.Tap("DiceRollButton");
        Await(() => DiceJackpotController.Instance.Rolls.Count == 1);
        stage.Advance(5);
        Assert.Contains($"{DiceJackpotController.Instance.Rolls[0].Sum}", play.Texts);
        Assert.Equal(1000, DuzuCache.DiceJackpotCacheBet);
        Await(() => play.Find<Button>("DiceRollButton").IsInteractable);
    }

    /// <summary>
    /// Gates for the answers to the first roll and to later ones. Both start open, so tests that
    /// don't reset them aren't held up.
    /// </summary>
    private readonly ManualResetEventSlim mayFirst_ = new(true), maySecond_ = new(true);
    private volatile int rolls_;

    /// <summary>
    /// Counts the roll before waiting at its gate, so a test that sees rolls_ reach 1 knows that
    /// the first answer is being held. The wait ends after 30 seconds, lest a failed test block for
    /// good.
    /// </summary>
    protected override string? Deliver(string path, string answer)
    {
        if (path.Contains("diceJackpotRollUpdate")) (Interlocked.Increment(ref rolls_) == 1 ? mayFirst_ : maySecond_).Wait(30_000);
        return answer;
    }

    [Fact]
    public void What_comes_of_a_roll_that_was_left_is_not_shown_as_that_of_the_next()
    {
        Reach(DiceJackpotRoll.UnlockLevel);
        FetchReceipt();
        stage.Advance(4);
        mayFirst_.Reset();
        maySecond_.Reset();
        void Begin(string card)
        {
            LobbyEntries.Find("dice_jackpot").Press();
            stage.Advance(1);
            play.Tap(card);
            play.Tap("DiceRollButton");
        }
        bool IsTold() => play.Find("WinLayer") != null || play.Find("LoseLayer") != null;

        Begin("Card_Lessthan7");
        Await(() => rolls_ == 1);
        PopupController.Instance.HidePopup(POPUPS.DICE_JACKPOT_POPUP);
        stage.Advance(1);
        Begin("Card_Greaterthan7");
        mayFirst_.Set();
        // The late answer has been taken in and recorded, yet neither the win nor the lose layer
        // may appear for it, because the popup now belongs to the second roll.
        Await(() => DiceJackpotController.Instance.Rolls.Count == 1);
        stage.Advance(1);
        Assert.False(IsTold());
        maySecond_.Set();
        Await(IsTold);
        Assert.Equal(2, DiceJackpotController.Instance.Rolls.Count);
    }
}

public sealed class DiceJackpotDocumentTests() : DocumentedLobby("DiceJackpot", "Quests")
{
    [Fact]
    public void A_roll_brings_the_tasks_of_the_quest_further()
    {
        // Looks only in the current milestone; Single throws if the task isn't there, so the call
        // also proves that the progress set below has made milestone 4 the current one.
        int ProgressOf(string task) => QuestController.Instance.GetEventData().GetCurrentMilestone()!.TasksData.Single(one => one.Id == task).Progress;
        QuestController.Instance.updateEventDataWithRewards(Records.Read<QuestPart>(JSONNode.Parse("""{ "eventData": { "214": { "1": { "311": 3 }, "2": { "321": 6000 }, "3": { "331": 8 },"""
            + """ "4": { "341": 0, "342": 0, "343": 0 } } } }""")));
        Assert.Equal((0, 0), (ProgressOf("343"), ProgressOf("342")));
        // A server that merely nods has rolled nothing.
        nodded = "/user/diceJackpotRollUpdate";
        var answer = DiceJackpotController.Instance.OnDiceRollClicked(500, DiceJackpotRoll.Less);
        Await(() => answer.IsCompleted);
        Assert.Equal((false, 0), (answer.Result.Success, DiceJackpotController.Instance.Rolls.Count));

        nodded = "";
        answer = DiceJackpotController.Instance.OnDiceRollClicked(500, DiceJackpotRoll.Less);
        Await(() => answer.IsCompleted);
        // The one real roll of 500 brings 2 to task 343 and 1 to task 342.
        Assert.Equal((2, 1), (ProgressOf("343"), ProgressOf("342")));
    }
}
