/*
 * Fills the hooks of the start popup for a design with a single bet between a plus and a minus
 * button. When a screen is shown, the base calls OnScreenChosen first, then ShowBet if the game is
 * online, and OnVoiceLayerSet last. The buttons go through Step to UpdateBetAmount, which stores
 * the bet and comes back to ShowBet, so the bet is drawn in one place. Colours take a similar path
 * from PickPawn to OnPawnSelected.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>Offers one bet at a time, with what it can win, and the colours for the player's pawns.</summary>
public sealed class OnlineStartPopUpV3 : OnlineStartPopUp
{
    /// <summary>
    /// Two looks of the bet's text that are switched separately: one follows the player's coins,
    /// the other the pointer to the highest bet.
    /// </summary>
    private const string TooHigh = "tooHigh", Best = "best";

    [Bound] private SceneObject betSelectScreenReRollOptinV5 = null!;
    /// <summary>The buttons that open tables, or enter them.</summary>
    [Bound] private SceneObject StartLayer = null!;
    [Bound] private Label BetTxtValV5 = null!;
    [Bound] private Label betTextV3_REROLL_V5 = null!;
    [Bound] private SceneObject SecondPrize = null!;
    [Bound] private Label SecondPrizeText = null!;
    [Bound] private Button plusButtonRefV5 = null!;
    [Bound] private Button minusButtonRefV5 = null!;
    [Bound] private SceneObject maxBetHightLightV5 = null!;
    [Bound] private EventsMultiplierSpawner multiplierSpawner = null!;
    [Bound] private SceneObject levelupTextForEventsMultplier = null!;

    [Bound] private SceneObject ColourSelection = null!;
    [Bound] private PawnSelectionView PawnSelection = null!;

    protected override void OnCreated()
    {
        base.OnCreated();
        ((MaxBetTollTip)maxBetReference).OnMaxBetUIShow += ShowAsHighest;
        PawnSelection.PawnPicked += PickPawn;
        // Coins can change while the popup is open. Only the look of the bet depends on them, so
        // the chosen bet stays.
        Follow(UserController.Instance.EconomyUpdated, _ => ShowWhetherTooHigh());
    }

    protected override void OnScreenChosen()
    {
        betSelectScreenReRollOptinV5.SetActive(!forOffline_);
        if (forOffline_)
        {
            // ShowBet isn't reached from ShowTab when offline, so a button disabled for want of
            // bets has to be enabled here.
            StartButton.Interactable = !IsJoining;
            // Events that an online game was chosen for before count nothing here.
            multiplierSpawner.Show([]);
            levelupTextForEventsMultplier.SetActive(false);
        }
        // At a private table everybody sees the same colours: the seat gives them.
        ColourSelection.SetActive(Current != Screen.Friends);
        // Leaves the usual colour that Show has just set.
        if (Current == Screen.Friends) return;
        // A missing or empty name falls back to BLUE. PickPawn also writes the colour back, so the
        // fallback is remembered for this screen.
        PickPawn(PawnSelectionController.ToColor(Choices.Pawn is { Length: > 0 } pawn ? pawn : PawnSelectionController.BLUE));
    }

    protected override void OnVoiceLayerSet() => StartLayer.SetActive(!IsVoiceMissing);

    private void PickPawn(SKColor color)
    {
        OnPawnSelected(color);
        Choices.Pawn = PawnSelectionController.ToName(color);
        CountChoice("colour_selection", PawnSelectionController.ToName(color));
    }

    /// <summary>
    /// Show comes here too, with the usual colour. Marking it without storing keeps it from
    /// overwriting the colour remembered for the screen; PickPawn does the storing.
    /// </summary>
    public override void OnPawnSelected(SKColor color)
    {
        base.OnPawnSelected(color);
        PawnSelection.Apply(color);
    }

    protected override void ShowBet()
    {
        // Each read of Tiers builds a new one, so this one serves the whole method.
        var tiers = Tiers;
        StartButton.Interactable = tiers.Exist && !IsJoining;
        BetTxtValV5.Text = tiers.Exist ? Number(Bet) : "–";
        ShowWhetherTooHigh();
        betTextV3_REROLL_V5.Text = tiers.Exist ? Number(tiers.Prize(betIndex_)) : "–";
        SecondPrize.SetActive(tiers.SecondPrize(betIndex_) > 0);
        SecondPrizeText.Text = Number(tiers.SecondPrize(betIndex_));
        // At index 0 minus asks for tier -1 and plus for tier 1. This keeps Step in range, as it
        // checks nothing itself.
        minusButtonRefV5.Interactable = tiers.IsBetBucketAvailable(betIndex_ - 1);
        plusButtonRefV5.Interactable = tiers.IsBetBucketAvailable(betIndex_ + 1);
        ShowEventMultipliers();
    }

    private void ShowWhetherTooHigh() =>
        BetTxtValV5.GetComponent<Looks>()?.Set(TooHigh, UserController.Instance.IsInsufficientCurrency(ItemTypes.Coins, Bet));

    private static string Number(long coins) => Utils.GetLocaleNumber(coins, minDecimalPoints: 2);

    private void PlusButton()
    {
        // Comes first, so that Bet in the statistics is the new amount.
        Step(1, "increase");
        TW.StatsController.CountV2("button", 1, gameType_ == GameType.TYPE_PRIVATE ? "bet_private_layer" : "bet_select_layer", "plus", $"{Bet}", "", ModeName);
    }

    private void MinusButton() => Step(-1, "decrease");

    private void Step(int by, string counted)
    {
        SoundManager.Instance.PlayClickSound();
        maxBetReference.ResetMaxBetUI();
        // An index above the last tier is cut back there, but one below 0 isn't; the disabled
        // minus button has to prevent it.
        UpdateBetAmount(betIndex_ + by);
        CountChoice("bet_selection", counted);
    }

    /// <summary>Lets the bet stand out while it is pointed at.</summary>
    private void ShowAsHighest(bool isHighest)
    {
        BetTxtValV5.GetComponent<Looks>()?.Set(Best, isHighest);
        // At a private table the highlight needs the multipliers to be on; elsewhere it follows
        // the pointer alone.
        maxBetHightLightV5.SetActive(isHighest && (gameType_ != GameType.TYPE_PRIVATE || EventsMultiplierController.Instance.isMultiplierEnabled));
    }

    /// <summary>Shows the events that get more points from this bet.</summary>
    private void ShowEventMultipliers()
    {
        var events = new BetEvents(ruleType_, gameType_, Tiers, betIndex_);
        multiplierSpawner.Show(events.Applied);
        // The hint stands in for an empty list: it appears only when multipliers are on, none
        // applies to this bet, and the game is online and not private.
        levelupTextForEventsMultplier.SetActive(EventsMultiplierController.Instance.isMultiplierEnabled && events.Applied.Count == 0
            && gameType_ != GameType.TYPE_PRIVATE && !forOffline_);
        events.Count();
    }

    public override void OnEventEndRefresh()
    {
        // Offline the list was emptied by OnScreenChosen and has to stay so.
        if (!forOffline_) ShowEventMultipliers();
    }
}
