/*
 * Shows the reachable bets as a pooled carousel and keeps its page and the chosen bet in step,
 * both ways. ShowBet goes from bet to page: it rebuilds the row when the game or its bets changed,
 * or else scrolls. OnBetCarouselSettled goes from page to bet when a scroll ends. betCardIndices
 * links the two, a page being a position in that list and not a bet index. On the first suitable
 * opening a delayed routine runs the row from its last page back to the bet. Offline games hide
 * the carousel and use the plain start button.
 */
using System.Collections;

namespace Duzu;

/// <summary>All bets side by side, each on a card that can be played. The colour is the one that the player likes.</summary>
public sealed class OnlineGameStartNewPopUp : OnlineStartPopUp
{
    private const float betCarouselIntroDelay = .35f;

    [Bound] private BannerScrollSnapPooled betCarousel = null!;
    [Bound] private SceneObject nudge4P = null!;
    [Bound] private Label nudge4PText = null!;

    /// <summary>The bet on each page.</summary>
    private List<int> betCardIndices = [];
    /// <summary>The game that the cards were made for.</summary>
    private (RuleType, GameType, TeamPartnerType, StringBetConfigDictionary?)? cardsFor_;
    /// <summary>
    /// Set only while the intro waits out its delay; null at other times.
    /// </summary>
    private Routine? betCarouselIntro;
    /// <summary>
    /// Limits the carousel's stat to one for each Initialize, however often the row is rebuilt.
    /// </summary>
    private bool betCarouselStatSent_;

    /// <summary>
    /// Falls back to the plain button when there is no current card, as in an offline game.
    /// </summary>
    protected override Button PlayButton => CurrentCard()?.PlayButton ?? StartButton;

    private BetTierCardView? CurrentCard() =>
        forOffline_ ? null : betCarousel.GetCellForPage(betCardIndices.IndexOf(betIndex_))?.GetComponent<BetTierCardView>();

    /// <summary>
    /// Reaches only cells that are live now. A page that comes into view later gets the same state
    /// from BindBetCard, so a new per-card state has to be set in both places.
    /// </summary>
    private void ForEachCard(Action<BetTierCardView> action)
    {
        if (!forOffline_) betCarousel.ForEachLiveCell((cell, _) => action(cell.GetComponent<BetTierCardView>()!));
    }

    private static void CountSwipe(string counter, string what, string value, string more = "", string most = "") =>
        TW.StatsController.CountV2(counter, 1, "bet_screen_swipe", what, value, more, most);

    protected override void OnCreated()
    {
        base.OnCreated();
        Follow(PawnSelectionController.Instance.OnPawnColorChanged, OnPawnSelected);
        // A pending intro gives way as soon as the selection starts to change, so it can't pull
        // the row away from where the player moves it.
        betCarousel.OnSelectionChangeStartEvent += StopBetCarouselIntro;
        betCarousel.OnSelectionPageChangedEvent += OnBetCarouselSettled;
        betCarousel.Swiped += BundleShelf.FireScrollMoveStat;
        foreach (var arrow in new[] { betCarousel.PrevButton!, betCarousel.NextButton! })
            arrow.Clicked += () => SoundManager.Instance.PlayClickSound();
    }

    public override void Initialize(RuleType ruleType, GameType gameType, TeamPartnerType teamPartnerType, string pid, bool isOffline)
    {
        // Forgetting the game makes the next ShowBet build the row anew, even for the same game as
        // before.
        base.Initialize(ruleType, gameType, teamPartnerType, pid, isOffline);
        (betCarouselStatSent_, cardsFor_) = (false, null);
    }

    public override void OnPopupDisable()
    {
        base.OnPopupDisable();
        StopBetCarouselIntro();
    }

    protected override void OnScreenChosen()
    {
        StartButton.Object.SetActive(forOffline_);
        betCarousel.Object.SetActive(!forOffline_);
        Show4PNudge();
    }

    private void Show4PNudge()
    {
        // Asked again each time the screen is chosen. It shows only online, and not to someone who
        // is already on the four-player tab.
        nudge4P.SetActive(Current == Screen.Online && gameType_ != GameType.TYPE_4p && BetSelectionUIController.Instance.CanShow4pNudge());
        if (!nudge4P.ActiveSelf) return;
        nudge4PText.UpdateTokenAndRefresh("BET_SCREEN_4P_NUDGE_WIN", ("COIN", "<sprite name=\"coin\">"));
        CountNudge("popup", "show");
    }

    private void CountNudge(string counter, string what) => CountSwipe(counter, "4p_nudge", ScreenName, what, $"{DuzuCache.Nudge4pTabSelectedCount}");

    protected override void OnTabChosen()
    {
        if (Current != Screen.Online || gameType_ != GameType.TYPE_4p) return;
        // The click counts only if the nudge was in sight, so this test has to come before the
        // nudge is hidden. The stat also carries the selected count as it was before the increment
        // below.
        if (nudge4P.ActiveSelf) CountNudge("button", "click");
        nudge4P.SetActive(false);
        BetSelectionUIController.Instance.IncrementNudge4pTabSelectedCount();
    }

    /// <summary>Brings the card of the bet to the middle.</summary>
    protected override void ShowBet()
    {
        // An inactive popup leaves cardsFor_ alone, so the cards are still made by a later call
        // when it is active.
        if (forOffline_ || !Object.IsActive) return;
        StopBetCarouselIntro();
        // A changed game, partner or set of bets needs new cards, and so does a bet that has no
        // page. This check also protects the next line, which would fail on an empty list.
        if (cardsFor_ != (ruleType_, gameType_, partnerType_, User?.BetConfigs) || !betCardIndices.Contains(betIndex_)) SetupBetCarousel();
        else if (betCardIndices[betCarousel.CurrentPage] != betIndex_) TryGoToBetIndex(betIndex_);
    }

    private void SetupBetCarousel()
    {
        cardsFor_ = (ruleType_, gameType_, partnerType_, User?.BetConfigs);
        betCardIndices = Tiers.BuildReachableBetIndices(betIndex_);
        betCarousel.Object.SetActive(betCardIndices.Count > 0);
        // With no reachable bet the row stays hidden and neither stat nor intro runs; an index
        // into the empty list would throw.
        if (betCardIndices.Count == 0) return;

        var target = betCardIndices.IndexOf(betIndex_);
        var intro = ShouldPlayBetCarouselIntro(target);
        // With an intro the row opens on its last page. For five bets and target 1 it starts at
        // page 4, and the routine moves it to page 1 after .35 seconds.
        betCarousel.InitPooled(betCardIndices.Count, BindBetCard, intro ? betCardIndices.Count - 1 : target);
        CurrentCard()?.EmitMultiplierStat();
        if (intro) StartBetCarouselIntro(target);
        EmitBetCarouselStat(target);
    }

    /// <summary>Whether the row of cards runs back from its end, once: there is more to see at the sides.</summary>
    private bool ShouldPlayBetCarouselIntro(int targetPage) => targetPage < betCardIndices.Count - 1 && !Choices.IsIntroSeen;

    private void StartBetCarouselIntro(int targetPage)
    {
        // Marked as seen before the delay, so an intro that the player interrupts doesn't come
        // back.
        Choices.IsIntroSeen = true;
        CountSwipe("popup", "intro", $"{targetPage}");
        betCarouselIntro = StartRoutine(PlayBetCarouselIntro(targetPage));
    }

    private void EmitBetCarouselStat(int page)
    {
        if (betCarouselStatSent_) return;
        betCarouselStatSent_ = true;
        CountSwipe("popup", string.Join('_', betCardIndices.Select(tier => Tiers.Bet(tier))), $"{page}", $"{User?.Coins}",
            $"{BetSelectionUIController.Instance.GetTagToken(ruleType_, gameType_, Bet)}_{Bet}");
    }

    private BetTierCardData BuildBetCardData(int betIndex)
    {
        var (tiers, selection) = (Tiers, BetSelectionUIController.Instance);
        var bet = tiers.Bet(betIndex);
        return new(betIndex, tiers.GetMaxBetIndex(), bet, tiers.Prize(betIndex), tiers.SecondPrize(betIndex), ruleType_, gameType_,
            selection.GetCard(ruleType_, gameType_, bet), selection.GetTagToken(ruleType_, gameType_, bet));
    }

    private void BindBetCard(SceneObject cell, int page)
    {
        var card = cell.GetComponent<BetTierCardView>()!;
        // Cells are used again for other pages.
        card.Played -= OnBetCardActivated;
        // Removing the handler first leaves exactly one, however often the cell is bound. With
        // two, one click would be handled twice.
        card.Played += OnBetCardActivated;
        card.Init(BuildBetCardData(betCardIndices[page]));
        card.SetPlayState(partnerType_, gameType_);
        // A cell bound while a join is under way starts out blocked; SetBetCardsWaitingForJoin
        // reached only the cells that were live when it ran.
        card.SetPlayInteractable(!IsJoining && !IsVoiceMissing);
    }

    private IEnumerator PlayBetCarouselIntro(int page)
    {
        yield return Wait.Seconds(betCarouselIntroDelay);
        // Cleared before the move, because the start of a scroll calls StopBetCarouselIntro, which
        // should then find no routine to stop.
        betCarouselIntro = null;
        betCarousel.GoToScreen(page);
    }

    private void StopBetCarouselIntro()
    {
        ComponentExtensions.StopSafely(ref betCarouselIntro);
    }

    private void OnBetCarouselSettled(int page)
    {
        // A scroll that ends on the bet already chosen changes nothing and counts nothing. That is
        // how moves made by ShowBet and the intro end without a false bet change.
        if (page >= betCardIndices.Count || betCardIndices[page] == betIndex_) return;
        StopBetCarouselIntro();
        // Taken before UpdateBetAmount, since it needs the bet that is being left. With indices 2,
        // 3, 4 and bet 3, settling on page 2 gives bet 4: "increase" and "right".
        var goesUp = betCardIndices[page] > betIndex_;
        UpdateBetAmount(betCardIndices[page]);
        maxBetReference.ResetMaxBetUI();
        CountChoice("bet_selection", goesUp ? "increase" : "decrease");
        EmitBetSwipeDirectionStat(goesUp, page);
        CurrentCard()?.EmitMultiplierStat();
    }

    private void EmitBetSwipeDirectionStat(bool increase, int page) =>
        CountSwipe("button", increase ? "right" : "left", $"{page}", $"{User?.Coins}_{Tiers.Prize(betIndex_)}", $"{Bet}");

    /// <summary>Plays for a card's bet. One at the side comes to the middle first: nobody plays for a bet that they only brushed.</summary>
    private void OnBetCardActivated(int betIndex)
    {
        // Compares bets and not pages: the card knows only its bet index, and betCardIndices says
        // which bet the middle page holds.
        if (betIndex != betCardIndices[betCarousel.CurrentPage])
        {
            TryGoToBetIndex(betIndex);
            return;
        }
        // The row may not have run back yet to the bet that was chosen.
        OnBetCarouselSettled(betCarousel.CurrentPage);
        OnStartClicked();
    }

    private void TryGoToBetIndex(int betIndex)
    {
        StopBetCarouselIntro();
        // IndexOf gives -1 for a bet without a page, and the row then stays where it is.
        if (betCardIndices.IndexOf(betIndex) is var page and >= 0) betCarousel.GoToScreen(page);
    }

    /// <summary>Lets all cards wait while a table is on its way.</summary>
    protected override void OnJoining() => SetBetCardsWaitingForJoin(IsJoining || IsVoiceMissing);
    /// <summary>
    /// Voice is the other half of the same condition, so a change there recomputes the state of all
    /// live cards.
    /// </summary>
    protected override void OnVoiceLayerSet() => OnJoining();

    private void SetBetCardsWaitingForJoin(bool waiting) => ForEachCard(card => card.SetPlayInteractable(!waiting));

    public override void OnEventEndRefresh() => ForEachCard(card => card.RefreshEventMultipliers());
}
