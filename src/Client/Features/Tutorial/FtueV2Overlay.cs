using System.Numerics;

namespace Duzu;

/// <summary>Explains the first game over its table: everything is dark but for one thing, a hand taps that, and a mascot says one sentence.</summary>
public sealed class FtueV2Overlay : Component
{
    private const int FeltFor = 150;
    private const float Dusk = .5f, Unseen = .001f, TrackStep = .028f, BoardWidth = 1248;
    private const int Track = 51, Lane = 5, Around = 6;

    [Bound] private CanvasGroup _overlayImage = null!;
    [Bound] private CutOut Dim = null!;
    [Bound] private TapOverlayHandler _raycastBlockerOverlayHandler = null!;
    [Bound] private Animator Lit = null!;
    [Bound] private SceneObject _pawnTrack = null!;
    [Bound] private Shape TrackDot = null!;
    [Bound] private Animator _handPointer = null!;
    [Bound] private FtueStartInfoAnimType1 countDownScreen = null!;
    [Bound] private FtueStartInfoAnimType2 introInfoScreen = null!;
    [Bound] private FtueV2TopPanel topPanel = null!;
    [Bound] private FtueV2ChestGrant chestGrant = null!;

    private ComponentHolder _componentHolder = null!;
    /// <summary>The pawn that the player is to choose.</summary>
    private Pawn? awaited_;
    /// <summary>Returns the middle and the width of what the rings surround and the hand taps; null while nothing is pointed at.</summary>
    private Func<(Vector2 Place, float Size)>? pointsAt_;
    private List<DuzuCell> way_ = [];

    private static Ftuev2Controller Tutorial => Ftuev2Controller.Instance;
    private static int Me => GameController.Instance.MyIndex;
    private Board Board => _componentHolder.boardComponent;
    private List<Pawn> Pawns => _componentHolder.PawnManager.GetAllPawns();
    private PlayerComponent? Seat => _componentHolder.PlayerController.GetPlayerComponent(Me);

    protected override void OnCreated() => Stage.Pointers.Back += AskToLeave;
    protected override void OnDestroyed() => Stage.Pointers.Back -= AskToLeave;

    public void Initialize(ComponentHolder componentHolder)
    {
        _componentHolder = componentHolder;
        topPanel.Init();
        Follow(Stage.Reshaped, Arrange);
        Arrange();
        UpdateFtueV2Progress(Tutorial.Progress, false);
        UpdateBurgerMenuState();
    }

    private void Arrange()
    {
        topPanel.Arrange(Board.Frame, _componentHolder.InGameHudComponent.Layout.Head, BoardWidth);
        countDownScreen.Frame.Scale = introInfoScreen.Frame.Scale = new(Board.Frame.WorldBounds.Width / BoardWidth);
        PlaceWay();
    }

    private void PlaceWay()
    {
        foreach (var (dot, cell) in _pawnTrack.Children.Zip(way_))
            (dot.Frame.Position, dot.Frame.Size) = (cell.Frame.Position, new(cell.Frame.WorldBounds.Width * .55f));
    }

    private void UpdateBurgerMenuState()
    {
        _raycastBlockerOverlayHandler.LetsThrough = Tutorial.ShouldDisableOverlay();
        _componentHolder.InGameHudComponent.BurgerMenu.Button.Object.SetActive(!Tutorial.ShouldDisableOverlayAndHamburgerMenu());
    }

    public void UpdateFtueV2Progress(float progress, bool animated) => topPanel.SetProgress(progress, animated);

    /// <summary>Asks whether to leave the lesson: the menu of the game lies in the dark.</summary>
    private bool AskToLeave()
    {
        if (!Object.IsActive || Tutorial.FtueFirstPhaseDone || PopupController.Instance.IsAnyPopupActive()) return false;
        OnSkip();
        return true;
    }

    /// <summary>Goes on for who presses the words "Tap to continue", as keys do; a tap anywhere else does the same.</summary>
    private void GoOn() => _raycastBlockerOverlayHandler.Complete();

    private void OnSkip()
    {
        SoundManager.Instance.PlayClickSound();
        Ftuev2Controller.AskToLeave(ExitFromGameType.LEAVE_GAME);
    }

    public void ShowFtueUIElement(FtueStep step)
    {
        // An open menu would lie in the dark, and the player looks at the hint.
        _componentHolder.InGameHudComponent.MakeWay();
        HideCurrentFtue(false);
        ShowOverlayUi();
        topPanel.HandleStep(step);
        switch (step)
        {
            case FtueStep.SHOW_BASE:
                _componentHolder.PawnManager.SetAPawnsVisibility(false);
                countDownScreen.Object.SetActive(true);
                Block();
                break;
            case FtueStep.SHOW_BASE_INFO_1:
                HideOverlayUi();
                _componentHolder.PawnManager.SetAPawnsVisibility(false);
                ActionShowFtueV2PawnsAnim.Create().RunAction();
                Block();
                break;
            case FtueStep.SHOW_BASE_INFO_3: introInfoScreen.Object.SetActive(true); break;
            case FtueStep.SHOW_DICE or FtueStep.SIX_GIVES_EXTRA_ROLL: ShowDiceMaskV2(); break;
            case FtueStep.HIGHLIGHT_PAWN: ShowBaseMask(); break;
            case FtueStep.SHOW_PAWN_TRACK: ShowPawnTrack(); break;
            case FtueStep.HIGHLIGHT_PAWN_FOR_KILL: HighlightTilesForPlayer(); break;
            case FtueStep.SHOW_HOME_LANE or FtueStep.PAWN_HIGHLIGHT_HOME: ShowHomeLane(); break;
            case FtueStep.NEARER_TO_REWARD or FtueStep.PAWN_REACHED_HOME: TapAnyWhere(1); break;
            case FtueStep.YOU_ARE_AHEAD or FtueStep.HIDE_OVERLAY:
                HideOverlayUi();
                ShowDiceMaskV2();
                break;
            case FtueStep.GAME_RESUME:
                HideOverlayUi();
                _raycastBlockerOverlayHandler.InitializeStep(new());
                UpdateBurgerMenuState();
                break;
            case FtueStep.DELAY_TMP: HideOverlayUi(); break;
            case FtueStep.GOT_A_DICE:
                EnableChestGratification();
                break;
        }
    }

    /// <summary>Leaves the table to the player until the next step.</summary>
    public void LetPlay()
    {
        HideCurrentFtue(_overlayImage.Object.IsActive);
        _raycastBlockerOverlayHandler.InitializeStep(new());
        // The countdown hides the pawns, and a lesson may have nothing else.
        _componentHolder.PawnManager.SetAPawnsVisibility(true);
        topPanel.Rest();
    }

    /// <summary>Takes all taps while something is shown that the player only watches.</summary>
    private void Block() => _raycastBlockerOverlayHandler.InitializeStep(new() { Mode = FTUEMode.TapAnywhere });

    private void Wait(Action? done, params Frame[] cutOuts) => _raycastBlockerOverlayHandler.InitializeStep(new()
    {
        Mode = FTUEMode.TapOnCutout, CutoutRects = cutOuts, OnTapProcessed = Tutorial.LogFtueTap, OnTapOutsideCutout = () => Lit.Play("Breathe", 0),
        OnStepComplete = () =>
        {
            Utils.VibrateDeviceForMiliseconds(FeltFor);
            disableHandPointer();
            Lit.Object.SetActive(false);
            done?.Invoke();
        },
    });

    public void HideCurrentFtue(bool hideOverlay)
    {
        ResetAll();
        HideAllInfoPanel();
        // What is lit stays so while the dusk goes.
        if (hideOverlay) HideOverlayUi();
        else Dim.Clear();
    }

    private void ResetAll()
    {
        CancelAll();
        awaited_ = null;
        Lit.Object.SetActive(false);
        foreach (var dot in _pawnTrack.Children.ToArray()) dot.DestroyNow();
        disableHandPointer();
    }

    private void HideAllInfoPanel()
    {
        countDownScreen.Object.SetActive(false);
        introInfoScreen.Object.SetActive(false);
    }

    private void ShowOverlayUi()
    {
        Tweens.Kill(_overlayImage);
        _overlayImage.Object.SetActive(true);
        _overlayImage.Fade(Tutorial.ShouldDisableOverlay() ? Unseen : 1, Dusk);
        Tutorial.LogStep("ftue_v2_overlay_visible");
    }

    private void HideOverlayUi()
    {
        Tweens.Kill(_overlayImage);
        _overlayImage.Fade(0, Dusk).OnComplete(() =>
        {
            _overlayImage.Object.SetActive(false);
            Dim.Clear();
        }).CompleteWhenStopped();
        Tutorial.LogStep("ftue_v2_overlay_hidden");
    }

    /// <summary>Shows rings around what is to be pressed, and a hand that taps it.</summary>
    private void enableHandPointer(Func<(Vector2 Place, float Size)> at)
    {
        // One hand is enough.
        Seat?.HideHand();
        pointsAt_ = at;
        Lit.Object.SetActive(true);
        _handPointer.Object.SetActive(true);
        StayThere();
        Lit.Play("Breathe");
        _handPointer.Play("Tap");
    }

    private void StayThere()
    {
        if (pointsAt_ == null) return;
        var (place, size) = pointsAt_();
        Lit.Frame.Position = _handPointer.Frame.Position = place;
        Lit.Frame.Scale = new(size / Lit.Frame.Width);
    }

    private void disableHandPointer()
    {
        pointsAt_ = null;
        _handPointer.Object.SetActive(false);
    }

    private void ShowDiceMaskV2()
    {
        if (Seat?.DiceRef.Frame is not { } dice) return;
        Dim.Add(dice, HoleShape.Circle, 0);
        enableHandPointer(() => (dice.WorldBounds.Center, dice.WorldBounds.Width * 1.7f));
        Wait(null, dice);
    }

    private Pawn? Choice => Pawns.Find(pawn => pawn.userIdx_ == Me && pawn.isActive);

    /// <summary>Points at the pawn that the player should choose. A press within the rings, or on one of the places, moves that pawn.</summary>
    private void PointAt(Pawn pawn, params Frame[] places)
    {
        enableHandPointer(() => (pawn.Frame.Position + new Vector2(0, pawn.GetHeight() / 2), pawn.GetHeight() * 2));
        awaited_ = pawn;
        Wait(() => { if (pawn.isActive) pawn.OnPawnClicked(); }, [Lit.Frame, .. places]);
    }

    /// <summary>Ends the lesson by itself when the turn has run out.</summary>
    protected override void OnFrame()
    {
        if (awaited_ is { isActive: false }) HideCurrentFtue(true);
        StayThere();
    }

    /// <summary>Lights the player's own yard, with the pawn that can leave it.</summary>
    private void ShowBaseMask()
    {
        if (Choice is not { } pawn || _componentHolder.boardComponent.GetPlayerBaseByIndex(Me) is not { } yard) return;
        Dim.Add(yard.Frame, HoleShape.Rounded, 0, 60);
        PointAt(pawn, yard.Frame);
    }

    private void ShowCells(IEnumerable<DuzuCell> cells)
    {
        foreach (var cell in cells) Dim.Add(cell.Frame, HoleShape.Rounded, 4, 16);
    }

    private void ShowHome()
    {
        if (_componentHolder.boardComponent.GetBoardCell(BoardPosition.Home, Me, 0) is { } home) Dim.Add(home.Frame, HoleShape.Circle, 0);
        // Whoever is there already stands higher than the cell.
        foreach (var pawn in Pawns)
            if (pawn.userIdx_ == Me && pawn.cell_ != null && pawn.cell_ == Board.GetBoardCell(BoardPosition.Home, Me, pawn.pawnId_)) Show(pawn);
    }

    private void Show(Pawn pawn) => Dim.Add(pawn.Figure, HoleShape.Rounded, 6, 40);

    /// <summary>Lets dots run round the board and into the house.</summary>
    private void ShowPawnTrack()
    {
        way_ = [.. Board.GetNTilesFromMyBase(Track), .. Board.GetMyHomeLaneTiles(Lane)];
        var colour = ViewValues.Color(PlayerColours.NameOf(GameController.Instance.GetColorOfPlayer(Me, true)));
        for (var i = 0; i < way_.Count; i++)
        {
            var dot = Views.Copy(TrackDot, _pawnTrack);
            dot.Color = colour;
            dot.Frame.Scale = Vector2.Zero;
            dot.Frame.Scale(1, .2f).Delay(i * TrackStep).Ease(Ease.OutBack);
        }
        PlaceWay();
        ShowHome();
        TapAnyWhere(way_.Count * TrackStep + .3f);
    }

    /// <summary>Lights the pawn on its way, and whoever stands before it.</summary>
    private void HighlightTilesForPlayer()
    {
        var way = Board.GetNTilesFromMyBase(Around);
        var prey = way.FindLastIndex(cell => Pawns.Exists(pawn => pawn.cell_ == cell && pawn.userIdx_ != Me));
        if (prey >= 0)
        {
            way.RemoveRange(prey + 1, way.Count - prey - 1);
            foreach (var pawn in Pawns.Where(pawn => pawn.cell_ == way[prey])) Show(pawn);
        }
        ShowCells(way);
        PointAtChoice();
    }

    private void ShowHomeLane()
    {
        ShowCells(Board.GetMyHomeLaneTiles(Lane));
        ShowHome();
        PointAtChoice();
    }

    private void PointAtChoice()
    {
        if (Choice is { cell_: { } cell } pawn) PointAt(pawn, cell.Frame, pawn.Frame);
    }

    /// <param name="after">Seconds in which the player only looks.</param>
    private void TapAnyWhere(float after)
    {
        Block();
        Schedule(() =>
        {
            topPanel.AskToContinue();
            _raycastBlockerOverlayHandler.InitializeStep(new()
            {
                Mode = FTUEMode.TapAnywhere, OnTapProcessed = Tutorial.LogFtueTap, OnStepComplete = () => Tutorial.OnFtueOverlayTap(true),
            });
        }, after);
    }

    private void EnableChestGratification()
    {
        Block();
        chestGrant.OpenChest(Tutorial.GetDiceRewardId(), ApplyRewardDiceToCurrentPlayer);
    }

    /// <summary>Puts the new die into the player's hand at once.</summary>
    private void ApplyRewardDiceToCurrentPlayer()
    {
        Seat?.DiceRef.SetSkin(Tutorial.GetDiceRewardId(), 1);
        EquipFtueDiceReward();
    }

    /// <summary>Notes that the server has given the die and put it in use.</summary>
    private static void EquipFtueDiceReward()
    {
        TW.StatsController.CountV2("popup", 1, "ftueV2", "dice", Tutorial.GetDiceRewardId(), "auto_equip", GameController.Instance.getCurrentGameInstanceId());
        UserController.Instance.AddReceiptFetchListener(ShowCoins);
        UserController.Instance.FetchPlayerReceipt(false);
    }

    /// <summary>Shows the coins that came with the die.</summary>
    private static void ShowCoins(bool failed)
    {
        UserController.Instance.RemoveReceiptFetchListener(ShowCoins);
        if (!failed) Utils.ShowPurseAtTheTable();
    }
}

/// <summary>Brings the pawns to the table, all at once.</summary>
public sealed class ActionShowFtueV2PawnsAnim : BoardAction
{
    private const float Delay = .35f, GrowTime = .7f;

    public static ActionShowFtueV2PawnsAnim Create() => new();

    public override void Start()
    {
        if (Pawns is { } pawns) pawns.Schedule(() => Appear(pawns), Delay);
    }

    private static void Appear(PawnManager pawns)
    {
        pawns.SetAPawnsVisibility(true);
        SoundManager.Instance.PlaySound(SOUNDS.RESULT_SCREEN_LIKE, SOUNDPOOL.GAME);
        foreach (var pawn in pawns.GetAllPawns())
        {
            var scale = pawn.Frame.Scale;
            pawn.Frame.Scale = Vector2.Zero;
            pawn.Frame.Scale(scale, GrowTime).Ease(Ease.InOutElastic).CompleteWhenStopped();
        }
    }
}
