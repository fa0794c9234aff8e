/*
 * Keeps a popup about tournament cups in step with the server. While open it asks for the page
 * again and again, and an accepted answer, whether to such a look or to a step of the player's,
 * goes through Take, which stores it and redraws. Between answers ShowTime counts down from the
 * stored page. Next decides what the one big button offers, both when it is drawn and when it is
 * pressed. The cards below it get their cup, their seconds and the way to enter from the popup.
 */
using static Duzu.ZederuUserMatchState;

namespace Duzu;

/// <summary>Shows the player's cup on top, and what can be entered below it, in place of the platform's page, which a browser would show.</summary>
public sealed class ZederuLobbyPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float BetweenLooks = 4;

    [Bound] private Label CupName = null!, Round = null!, Prize = null!, Status = null!, Reason = null!;
    [Bound] private SceneObject RoundPill = null!, Coming = null!, Apology = null!, Waiting = null!;
    [Bound] private TournamentTreeView Tree = null!;
    [Bound] private Button ActionButton = null!;
    [Bound] private CellList Cups = null!;
    /// <summary>
    /// Null until an answer has something to show, and again when one lists no cup at all; Shown
    /// may only be read while it is set.
    /// </summary>
    private TournamentPage? page_;
    /// <summary>
    /// Local milliseconds at which page_ was taken. The page's times are spans counted from then,
    /// so both are replaced together: a cup told to open in 5000 ms has 3800 ms left after 1200 ms,
    /// which Left rounds up to 4 seconds.
    /// </summary>
    private long toldAt_;
    /// <summary>How often the player has entered, checked in or collected.</summary>
    private int steps_;

    private static ZederuController Tournaments => ZederuController.Instance;

    protected override void OnCreated()
    {
        ActionButton.Clicked += () => Log.Watch(Act());
        // The seconds are worked out when a cell is filled; ShowTime does not touch the cards, so
        // their times move on only with a refill.
        Cups.Fill = (index, cell) => cell.GetComponent<TournamentCard>()!.Show(page_!.cups[index], Left(page_.cups[index].opensIn),
            Left(page_.cups[index].startsIn), Enter);
        Cups.ItemOf = index => page_!.cups[index].id;
    }

    public void OnPopupEnable()
    {
        Follow(Tournaments.Changed, LookAgain);
        Apology.SetActive(false);
        // A page from an earlier opening is kept and stays on show until the first look is
        // answered.
        Waiting.SetActive(page_ == null);
        // What it offers, the first answer says.
        if (page_ == null) ActionButton.Object.SetActive(false);
        this.KeepAsking(Look, 0, BetweenLooks);
        Schedule(ShowTime, .1f, .5f);
    }

    public void OnPopupDisable()
    {
        CancelAll();
    }

    private void LookAgain() => Log.Watch(Look());

    private void OnRetry()
    {
        SoundManager.Instance.PlayClickSound();
        Apology.SetActive(false);
        Waiting.SetActive(true);
        LookAgain();
    }

    private async Task Look()
    {
        // If a look starts at 3 and the player's entry raises the count to 4 meanwhile, the look's
        // answer is dropped. A failed look is shown only while there is no page; otherwise the old
        // one keeps counting down.
        var steps = steps_;
        var answer = await Server.Call<TournamentPage>("/zederu/page");
        // What was asked before the player's last step knows nothing of it.
        if (!IsRunning || steps != steps_) return;
        if (answer.Success) Take(answer.Payload!);
        else if (page_ == null) Apologise(answer.Reason);
    }

    private void Apologise(string reason)
    {
        Reason.UpdateTokenAndRefresh(reason);
        Apology.SetActive(true);
        Waiting.SetActive(false);
    }

    public void Take(TournamentPage page)
    {
        (page_, toldAt_) = (page, Utils.MillisecondsNow());
        // Rank 0 means that the cup has not yet placed the player. This comes before the check for
        // an empty page, so the controller also learns when there is no such cup.
        Tournaments.TakeOwnCup(page.mine is { rank: 0 } own ? own.cup.name : "");
        // Where no cup is planned there is nothing to show.
        if (Mine == null && page.cups.Length == 0) page_ = null;
        if (page_ == null)
        {
            Apologise("CUP_CLOSED");
            return;
        }
        foreach (var layer in new[] { Apology, Waiting }) layer.SetActive(false);
        Coming.SetActive(page.cups.Length > 0);
        if (Cups.Count == page.cups.Length) Cups.Refill();
        else Cups.Count = page.cups.Length;
        var shown = Shown;
        CupName.UpdateTextAndRefresh(ZederuController.NameOf(shown.name));
        // A reward that waits to be collected replaces the cup's advertised prize.
        Prize.Text = Utils.GetLocaleNumber(Mine is { reward.Count: > 0 } won ? won.reward["coins"].Long : shown.prize);
        Tree.Show(Mine);
        RoundPill.SetActive(Mine?.matches.Length > 0);
        // A place goes before a round. Without one the last match counts: rounds 1 and 2 played
        // with rank 0 give the semi-final, so the matches must come in playing order.
        if (Mine is { matches.Length: > 0 } mine) Round.UpdateTokenAndRefresh(
            mine.rank > 0 ? "LEAGUE_PLACE" : mine.matches[^1].round switch { 1 => "ZEDERU_QUARTER_FINAL", 2 => "ZEDERU_SEMI_FINAL", _ => "ZEDERU_FINAL" },
            ("RANK", $"{mine.rank}"));
        ShowTime();
    }

    /// <summary>Seconds that are left, rounded up: nothing opens before its time.</summary>
    private long Left(long told) => (long)Math.Ceiling((told - (Utils.MillisecondsNow() - toldAt_)) / 1000.0);

    /// <summary>The player's cup, as long as there is something to see of it.</summary>
    private TournamentTree? Mine =>
        page_?.mine is { } mine && (mine.rank == 0 || mine.reward.Count > 0 || mine.matches.Length > 0 && !page_.cups.Any(cup => cup.isEntered)) ? mine : null;
    /// <summary>
    /// Without a cup of their own the player sees the first one already open, else the first
    /// listed. Take keeps no page that has neither, which is what the last fallback rests on.
    /// </summary>
    private TournamentCup Shown => Mine?.cup ?? page_!.cups.FirstOrDefault(cup => Left(cup.opensIn) <= 0) ?? page_!.cups[0];

    /// <summary>
    /// None hides the button and shows the status line instead; Wait leaves the button visible but
    /// not pressable.
    /// </summary>
    private enum Step { None, Enter, CheckIn, Wait, Play, Collect }

    /// <summary>
    /// Worked out anew at each reading, so an offer can change by time alone, such as from opening
    /// soon to Enter. The order matters: a waiting reward comes before the state of the matches,
    /// and checking in to the cup is only looked at while there are no matches.
    /// </summary>
    private (Step Step, string Token, long Seconds) Next
    {
        get
        {
            if (Mine is not { } mine) return Left(Shown.opensIn) > 0 ? (Step.None, "ZEDERU_OPENS_IN", Left(Shown.opensIn)) : (Step.Enter, "ZEDERU_ENTER", 0);
            if (mine.reward.Count > 0) return (Step.Collect, "COLLECT_TEXT_TOKEN", 0);
            if (mine.matches.Length == 0)
                return mine.cup.isCheckedIn ? (Step.Wait, "ZEDERU_YOU_ARE_IN", Left(mine.cup.startsIn))
                    : Left(mine.cup.checkInIn) <= 0 ? (Step.CheckIn, "ZEDERU_CHECK_IN", Left(mine.cup.startsIn))
                    : (Step.None, "ZEDERU_CHECK_IN_IN", Left(mine.cup.checkInIn));
            return mine.state switch
            {
                MATCH_CHECK_IN_OPEN => (Step.CheckIn, "ZEDERU_CHECK_IN", Left(mine.left)),
                MATCH_LIVE or MATCH_IN_GAME_TOASTER_ACCEPTED => (Step.Play, "FOOTER_PLAY", Left(mine.left)),
                _ when mine.rank == 0 => (Step.Wait, "ZEDERU_YOU_ARE_IN", 0),
                _ => (Step.None, "ZEDERU_OUT", 0),
            };
        }
    }

    private void ShowTime()
    {
        if (page_ == null) return;
        var (step, token, seconds) = Next;
        // Zero seconds give an empty time, and the button then shows its text without a countdown.
        var (text, time) = (LanguageManager.Instance.GetText(token), seconds > 0 ? LobbyCard.TimeText(seconds) : "");
        ActionButton.Object.SetActive(step != Step.None);
        ActionButton.Interactable = step != Step.Wait;
        ActionButton.Label!.UpdateTextAndRefresh(step == Step.Enter ? $"{text} <sprite name=\"coin\"> {Utils.GetLocaleNumber(Shown.price)}"
            : time.Length > 0 ? $"{text} · {time}"
            : text);
        Status.Object.SetActive(step == Step.None);
        Status.UpdateTokenAndRefresh(token, ("TIME", time));
    }

    private async Task Act()
    {
        SoundManager.Instance.PlayClickSound();
        switch (Next.Step)
        {
            case Step.Enter:
                Enter(Shown);
                break;
            case Step.CheckIn:
                await Change("/zederu/checkIn", new() { eventId = Mine!.cup.id, bracket = Mine.bracketId });
                break;
            case Step.Play:
                Tournaments.Join(Mine!.cup.id, Mine.bracketId);
                break;
            case Step.Collect:
                // Held across the wait, because a look may replace page_ meanwhile and Mine would
                // then be another object or null.
                var mine = Mine!;
                if (!await Tournaments.ClaimReward(ActionButton, mine.cup.id, closes: false)) break;
                // Nobody presses twice before the next look.
                mine.reward = JSONNode.None;
                // Drops looks asked before the claim, which could bring the collected reward back.
                steps_++;
                ShowTime();
                LookAgain();
                break;
        }
    }

    private void Enter(TournamentCup cup)
    {
        SoundManager.Instance.PlayClickSound();
        Log.Watch(Pay(cup));
    }

    private async Task Pay(TournamentCup cup)
    {
        // The popup may have been closed while the question was open; then no entry is sent.
        if (await CheckAndHandleInsufficientFunds(cup) && IsRunning)
            await Change("/zederu/enter", new() { eventId = cup.id, price = cup.price, prize = cup.prize });
    }

    /// <summary>Whether the player can pay for a cup: whoever lacks the coins is led to the store, and everybody else asked.</summary>
    private Task<bool> CheckAndHandleInsufficientFunds(TournamentCup cup) =>
        PurchaseConfirmation.Ask(ItemTypes.Coins, cup.price, "tournaments", cup.name, "ZEDERU_ENTER", () =>
        {
            Hide();
            ActionShowStore.Create("coins", source: "tournaments").RunAction();
        });

    /// <summary>
    /// Sends a step and takes the page that comes back, without another look. The count rises even
    /// after a failure, so looks begun before the answer are dropped either way.
    /// </summary>
    private async Task Change(string path, TournamentEntry wish)
    {
        var answer = await Utils.SpinUntil(ActionButton.Object, Server.Call<TournamentPage>(path, wish));
        if (!answer.Success) Claim.Explain(answer);
        steps_++;
        // The player may have left the page.
        if (!IsRunning) return;
        if (answer.Success) Take(answer.Payload!);
        else ShowTime();
    }

    private void OnClosePressed()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}

/// <summary>The card of a cup that can be entered now or soon.</summary>
public sealed class TournamentCard : Component
{
    [Bound] private Picture Icon = null!, Lock = null!, Tick = null!;
    [Bound] private Label Name = null!, When = null!, Prize = null!, Price = null!;
    [Bound] private Button EnterButton = null!;
    /// <summary>
    /// Replaced at each Show, while the click is hooked up once, so a reused card enters the cup it
    /// shows now.
    /// </summary>
    private Action? enter_;

    protected override void OnCreated() => EnterButton.Clicked += () => enter_?.Invoke();

    public void Show(TournamentCup cup, long opensIn, long startsIn, Action<TournamentCup> enter)
    {
        enter_ = () => enter(cup);
        Icon.Art = "Art/" + cup.picture;
        Name.UpdateTextAndRefresh(ZederuController.NameOf(cup.name));
        When.UpdateTokenAndRefresh(opensIn > 0 ? "ZEDERU_OPENS_IN" : "ZEDERU_BEGINS_IN",
            ("TIME", Utils.FormatOneTime(Math.Max(0, opensIn > 0 ? opensIn : startsIn))));
        Prize.Text = Utils.GetLocaleNumber(cup.prize);
        Price.Text = Utils.GetLocaleNumber(cup.price);
        // Seven players in eight places still leave room, eight do not. Of the button, tick and
        // lock exactly one is visible: the tick for an entered cup, the lock when entering is
        // impossible for another reason.
        var canEnter = opensIn <= 0 && !cup.isEntered && cup.players < cup.places;
        EnterButton.Object.SetActive(canEnter);
        Tick.Object.SetActive(cup.isEntered);
        Lock.Object.SetActive(!canEnter && !cup.isEntered);
    }
}
