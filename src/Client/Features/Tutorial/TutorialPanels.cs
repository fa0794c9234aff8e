/*
 * Shows what the player sees around the tutorial: a talking mascot with a progress bar, two start
 * screens, a chest that gives a die, and a popup for leaving. The panel is led from outside: Init
 * first, Arrange when the board's place is known, then HandleStep for the steps, which looks up a
 * step's text and picks bubble size and face. The progress bar serves both the panel and the leave
 * popup, and needs its own Init to get the die's picture. Animations overlap, so several methods
 * stop the running ones before they set new values.
 */
using System.Numerics;
using Vantor;

namespace Duzu;

/// <summary>The mascot that explains the game, with a heading and a sentence, and the progress towards the promised die.</summary>
public sealed class FtueV2TopPanel : Component
{
    private const float Fade = .2f, SlideTime = .4f, Edge = 32, Beside = 330, SmallBubble = 500, LargeBubble = 1060, InCorner = 374, SmallMascot = .86f;
    private const float AboveHead = 24, RoomAbove = 140;

    [Bound] private Frame content = null!;
    [Bound] private SceneObject Bubble = null!;
    [Bound] private Label Heading = null!;
    [Bound] private Label Info = null!;
    [Bound] private Label tapToContinue = null!;
    [Bound] private Frame mascottContainer = null!;
    [Bound] private SceneObject[] mascottVariants = null!;
    [Bound] private FtueV2ProgressBar progressBar = null!;
    [Bound] private Frame Skip = null!;

    /// <summary>
    /// Arrange sets this and HandleStep sets step_. Fit reads both, so each of the two calls it
    /// after its change.
    /// </summary>
    private bool isBroad_;
    private FtueStep step_;

    public void Init()
    {
        progressBar.Init();
        Say(false);
    }

    /// <summary>Places everything in the room that the board leaves: above and below it in an upright window, beside it in a broad one.</summary>
    public void Arrange(Frame board, Frame head, float designWidth)
    {
        var bounds = board.WorldBounds;
        content.Position = bounds.Center;
        // A board half as wide as the design, say 540 of 1080, gives a scale of 0.5.
        content.Scale = new(bounds.Width / designWidth);
        var window = Stage.ScreenSize.X + 2 * Stage.SideWidth;
        // The room on one side of the board. A window of 1920 with a board of 1000 leaves 460,
        // more than 330, so it is broad and the bar gets 428. A window of 1080 filled by the board
        // leaves 0, and the bar gets 1080 - 64 - 330 = 686.
        var beside = (window - bounds.Width) / 2;
        isBroad_ = beside > Beside;
        progressBar.Frame.Width = isBroad_ ? beside - Edge : window - 2 * Edge - Beside;
        // The table's head is covered, unless there is room above it.
        var (top, row) = (Stage.ScreenSize.Y / 2, head.WorldBounds);
        // Y counts from the top of the screen, downwards negative. With the top at 960 and the
        // head's upper edge at 900, the gap of 60 is too little: a head centred at 850 and a part
        // 80 high give 850 - 960 + 40 = -70. With a gap over 140 it is simply -24.
        foreach (var part in new[] { progressBar.Frame, Skip })
            part.AnchoredPosition = part.AnchoredPosition with { Y = top - row.Top > RoomAbove ? -AboveHead : row.Center.Y - top + part.Height / 2 };
        Fit();
    }

    private void Fit()
    {
        // The way round the board needs to be seen: the bubble keeps to a corner of it.
        var isSmall = isBroad_ || step_ == FtueStep.SHOW_PAWN_TRACK;
        Bubble.GetComponent<Looks>()!.Set("small", isSmall);
        mascottContainer.Scale = new(isSmall ? SmallMascot : 1);
        Bubble.Frame.Width = isSmall ? SmallBubble : LargeBubble;
        Bubble.Frame.AnchoredPosition = Bubble.Frame.AnchoredPosition with { X = isSmall ? InCorner : 0 };
    }

    public void SetProgress(float progress, bool animated) => progressBar.SetProgress(progress, animated);

    /// <summary>
    /// Hiding comes before the text is looked up, so a step that hides but has a text still ends up
    /// visible.
    /// </summary>
    public void HandleStep(FtueStep step)
    {
        tapToContinue.Object.SetActive(false);
        if (step is FtueStep.SHOW_BASE or FtueStep.SHOW_BASE_INFO_1 or FtueStep.SHOW_BASE_INFO_3 or FtueStep.HIDE_OVERLAY) Say(false);
        else if (step is FtueStep.GAME_RESUME or FtueStep.HIDE_FTUE) Hide();
        // A step without a text ends here: step_, words and face stay those of the last step that
        // spoke.
        if (FtueSequenceRegistry.FtueMetaData[step].textToken is not { } token) return;
        ComeBack();
        // The mascot slides in only if the bubble was off. From one text to the next it stays and
        // just the words change.
        if (!Bubble.ActiveSelf) ShowAnim();
        step_ = step;
        Fit();
        changeUI(token);
        changeMascott(step);
    }

    private void changeUI(string token)
    {
        // The first line is the heading and all the rest the sentence: "A\nB\nC" gives "A" and
        // "B\nC". A text without a line break appears in both.
        var lines = LanguageManager.Instance.GetText(token).Split('\n', 2);
        Heading.UpdateTextAndRefresh(lines[0]);
        Info.UpdateTextAndRefresh(lines[^1]);
        Tweens.Kill(Bubble);
        Bubble.Frame.Scale = new(.9f);
        Bubble.Frame.Scale(1, .28f).Ease(Ease.OutBack);
    }

    private void changeMascott(FtueStep step)
    {
        // An index into mascottVariants, whose order therefore matters. Steps not named here get
        // 1.
        var face = step switch
        {
            FtueStep.YOU_ARE_AHEAD or FtueStep.GOT_A_DICE or FtueStep.PAWN_REACHED_HOME or FtueStep.YOU_WON_GAME => 2,
            FtueStep.SHOW_PAWN_TRACK or FtueStep.CLOSER_TO_REWARD => 0,
            _ => 1,
        };
        for (var i = 0; i < mascottVariants.Length; i++) mascottVariants[i].SetActive(i == face);
    }

    /// <summary>
    /// Call it after HandleStep, which switches this label off at its start.
    /// </summary>
    public void AskToContinue()
    {
        tapToContinue.Object.SetActive(true);
        tapToContinue.Color = tapToContinue.Color.WithAlpha(0);
        tapToContinue.Fade(1, 1).Ease(Ease.InOutSine).Yoyo();
    }

    private void Say(bool on)
    {
        Bubble.SetActive(on);
        mascottContainer.Object.SetActive(on);
    }

    private void ShowAnim()
    {
        Say(true);
        // Hide may still be moving the mascot out. Its slide has to end before the new one starts
        // from below.
        Tweens.Kill(mascottContainer);
        mascottContainer.AnchoredPosition = new(0, -600);
        mascottContainer.MoveAnchoredY(0, SlideTime).Ease(Ease.OutBack);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_SCROLL_SNAP, SOUNDPOOL.GAME);
    }

    /// <summary>Says nothing until the next step. After the tutorial's first part, the whole panel is hidden until then.</summary>
    public void Rest()
    {
        if (Ftuev2Controller.Instance.FtueFirstPhaseDone) Hide();
        else Say(false);
    }

    /// <summary>Shows the panel again, in case it was hidden after the tutorial's first part.</summary>
    private void ComeBack()
    {
        var group = Object.GetComponent<CanvasGroup>()!;
        // Stopping comes before switching on: the fade in Hide completes when stopped, and its
        // completion switches the panel off.
        Tweens.Kill(group);
        Object.SetActive(true);
        group.Opacity = 1;
    }

    /// <summary>Hides the panel: the board is the player's.</summary>
    private void Hide()
    {
        if (!Object.ActiveSelf) return;
        // The bubble goes at once, so a step that arrives during the slide finds it off and brings
        // the mascot in again.
        Bubble.SetActive(false);
        mascottContainer.MoveAnchoredY(-600, SlideTime).Ease(Ease.InCubic);
        // Waits for the mascot's slide of 0.4 seconds, then fades for 0.2. Opacity stays 0
        // afterwards, which is why ComeBack sets it to 1.
        Object.GetComponent<CanvasGroup>()!.Fade(0, Fade).Delay(SlideTime).OnComplete(() => Object.SetActive(false)).CompleteWhenStopped();
    }
}

/// <summary>How much has been learnt, and the die at the end of it.</summary>
public sealed class FtueV2ProgressBar : Component
{
    private const float Time = .7f;

    [Bound] private ProgressBar Bar = null!;
    [Bound] private Button rewardImage = null!;
    [Bound] private Picture Die = null!;

    /// <summary>
    /// A die without configuration is looked up under an empty picture name.
    /// </summary>
    public void Init() => Die.Art = Art.Pictures.Find("dice",
        ConfigurationController.Instance.DiceConfiguration.GetDiceInfo(Ftuev2Controller.Instance.GetDiceRewardId())?.inventoryImageName ?? "", "icon")!;

    protected override void OnCreated() => rewardImage.Clicked += OnClickReward;

    private void OnClickReward() => Utils.PunchScale(rewardImage.Object, .3f);

    public void SetProgress(float progress, bool animated)
    {
        // An earlier animation would go on writing its own values over the new one. It is found by
        // the target set below.
        Tweens.Kill(Bar);
        // An unchanged value takes this way too, so no sound is played for it.
        if (!animated || Bar.Value == progress)
        {
            Bar.Value = progress;
            return;
        }
        SoundManager.Instance.PlaySound(progress >= 1 ? SOUNDS.DUZU_FTUE_FINAL_PROGRESS : SOUNDS.DUZU_PROGRESS_TONE, SOUNDPOOL.GAME);
        Tween.Number(Bar.Value, progress, Time, value => Bar.Value = value).Ease(Ease.OutCubic).Target(Bar);
    }
}

/// <summary>The countdown before the tutorial: three, two, one.</summary>
public sealed class FtueStartInfoAnimType1 : Component
{
    private const int From = 3;

    [Bound] private Frame mascott = null!;
    [Bound] private Label timerText = null!;
    /// <summary>
    /// The number that Count shows next.
    /// </summary>
    private int left_;

    protected override void OnEnabled()
    {
        left_ = From;
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_SCROLL_SNAP, SOUNDPOOL.GAME);
        mascott.AnchoredPosition = new(0, -600);
        mascott.MoveAnchoredY(0, .5f).Ease(Ease.InOutCubic);
        // Shows 3 at once. The schedule then brings 2 and 1 a second apart, and the closing sound
        // after three seconds.
        Count();
        Schedule(Count, 1, 1);
    }

    protected override void OnDisabled() => CancelAll();

    private void Count()
    {
        // Ends the repetition. The label keeps showing 1.
        if (left_ == 0)
        {
            CancelAll();
            SoundManager.Instance.PlaySound(SOUNDS.EVENT_REWARD_GRANT, SOUNDPOOL.GAME);
            return;
        }
        timerText.Text = $"{left_--}";
        timerText.Frame.Scale = new(1.5f);
        timerText.Frame.Scale(1, .3f).Ease(Ease.OutBack);
        SoundManager.Instance.PlaySound(SOUNDS.SINGLE_NUMBER_TICK, SOUNDPOOL.GAME);
    }
}

/// <summary>What the game is about, in one sentence.</summary>
public sealed class FtueStartInfoAnimType2 : Component
{
    private const float MoveTime = .2f, BeforeInfo = .2f, InfoTime = .3f;

    [Bound] private Frame mascott = null!;
    [Bound] private CanvasGroup infoCanvasGroup = null!;
    [Bound] private Label tapToContinueText = null!;
    /// <summary>
    /// False until the sentence is there, 0.2 + 0.2 + 0.3 = 0.7 seconds after the start; earlier
    /// taps do nothing.
    /// </summary>
    private bool canSkip;

    protected override void OnEnabled()
    {
        canSkip = false;
        infoCanvasGroup.Opacity = 0;
        Utils.VibrateDeviceForMiliseconds(200);
        tapToContinueText.Color = tapToContinueText.Color.WithAlpha(0);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_SCROLL_SNAP, SOUNDPOOL.GAME);
        mascott.AnchoredPosition = new(1000, -300);
        new Sequence().Append(mascott.MoveAnchored(Vector2.Zero, MoveTime).Ease(Ease.InOutQuad)).Wait(BeforeInfo)
            .Append(infoCanvasGroup.Fade(1, InfoTime)).Append(() =>
            {
                canSkip = true;
                // Enter goes on, too.
                Stage.Pointers.Focus ??= Object.GetComponent<Button>();
                tapToContinueText.Fade(1, .75f).Ease(Ease.InOutSine).Yoyo();
            }).Target(this);
    }

    protected override void OnDisabled()
    {
        Tweens.Kill(this);
        // The pulsing label is animated outside the sequence, so stopping the sequence doesn't
        // stop it.
        Tweens.Kill(tapToContinueText);
    }

    private void TapToContinue()
    {
        if (canSkip) Ftuev2Controller.Instance.OnFtueOverlayTap(true);
    }
}

/// <summary>Shows a chest that comes down, and the promised die that flies from it into the player's hand.</summary>
public sealed class FtueV2ChestGrant : Component
{
    /// <summary>
    /// Opens and Flies both count from OpenChest: the die lands after 3.6 + 0.6 = 4.2 seconds.
    /// </summary>
    private const float Opens = 1.1f, Flies = 3.6f, FlightTime = .6f;

    [Bound] private Animator chestAnimRef = null!;
    [Bound] private Frame myDiceObject = null!;
    [Bound] private Picture Die = null!;

    /// <summary>
    /// The action given runs at the end, once the chest is hidden.
    /// </summary>
    public void OpenChest(string dice, Action given)
    {
        Object.SetActive(true);
        Die.Art = Art.Pictures.Find("dice", ConfigurationController.Instance.DiceConfiguration.GetDiceInfo(dice)?.inventoryImageName ?? "", "icon")!;
        chestAnimRef.Play("Chest_Open");
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_ENTRY_EPIC, SOUNDPOOL.GAME);
        Schedule(ShowDice, Opens);
        Schedule("give", () => Give(given), Flies);
    }

    private static void ShowDice()
    {
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_OPEN_EPIC, SOUNDPOOL.GAME);
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS_SMALL }).RunAction();
    }

    private void Give(Action given)
    {
        // Without a seat at the table there is nowhere to fly to, but the die is still given.
        if (ActionController.Instance.componentHolder_?.PlayerController.GetPlayerComponent(GameController.Instance.MyIndex) is not { } seat)
        {
            OnDiceAnimCompleted(given);
            return;
        }
        // Makes the die as wide as the one at the seat: 60 there and 120 here give 0.5, which
        // multiplies the present scale.
        var size = seat.DiceRef.Frame.WorldBounds.Width / myDiceObject.WorldBounds.Width;
        myDiceObject.Scale(myDiceObject.Scale.X * size, FlightTime);
        // A flight that is stopped counts as completed, so given isn't lost with it.
        myDiceObject.Move(seat.DiceRef.Frame.WorldBounds.Center, FlightTime).Ease(Ease.InOutCubic).CompleteWhenStopped()
            .OnComplete(() => OnDiceAnimCompleted(given));
    }

    private void OnDiceAnimCompleted(Action given)
    {
        Object.SetActive(false);
        given();
    }
}

/// <summary>Asks whether the player really wants to leave the tutorial, and shows the die that waits at its end, unless they have it already.</summary>
public sealed class FtueV2LeaveGamePopup : PopupBase
{
    [Bound] private FtueV2ProgressBar progressBar = null!;
    [Bound] private SceneObject bodyText = null!, bodytextafterFtue = null!;
    [Bound] private Label TitleText = null!, leaveTxt = null!;
    [Bound] private Button GoOn = null!;
    /// <summary>
    /// Kept from Init until LeaveGame hands it to the controller.
    /// </summary>
    private ExitFromGameType _exitFromGameType;

    /// <param name="exitFromGameType">What the player would rather do.</param>
    public void Init(ExitFromGameType exitFromGameType)
    {
        _exitFromGameType = exitFromGameType;
        // Full progress means the die is already won, which changes title, text and button and
        // leaves out the bar.
        var isWon = Ftuev2Controller.Instance.Progress >= 1;
        TitleText.UpdateTokenAndRefresh(isWon ? "FTUE_LEAVE_WON_TITLE" : "FTUE_LEAVE_TITLE");
        bodyText.SetActive(!isWon);
        bodytextafterFtue.SetActive(isWon);
        leaveTxt.UpdateTokenAndRefresh(exitFromGameType switch
        {
            ExitFromGameType.PLAY_OFFLINE => "PLAY_OFFLINE",
            ExitFromGameType.PLAY_ONLINE => "PLAY_NEW_GAME",
            ExitFromGameType.PLAY_WITH_FRIENDS => "PLAY_PRIVATE_NEW",
            _ => "LEAVE_BOX_TOKEN",
        });
        GoOn.Label!.UpdateTokenAndRefresh(isWon ? "FTUE_PLAY_ON" : "FTUE_GO_ON");
        progressBar.Object.SetActive(!isWon);
        if (isWon) return;
        progressBar.Init();
        // Not animated, so the bar stands at its value at once and without a sound.
        progressBar.SetProgress(Ftuev2Controller.Instance.Progress, false);
    }

    private void ContinueGame() => Hide();

    private void LeaveGame()
    {
        Hide();
        Ftuev2Controller.Instance.LeaveGame(_exitFromGameType);
    }
}
