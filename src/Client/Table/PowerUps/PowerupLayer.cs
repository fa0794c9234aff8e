using System.Numerics;

namespace Duzu;

public partial class ComponentHolder
{
    [Bound] public PowerupLayer PowerupLayer = null!;
}

/// <summary>
/// The power-ups of whoever plays at this device. A button on the die opens them; what is chosen there holds for the next throw, and
/// is paid with it.
/// </summary>
public sealed partial class PowerupLayer : Component
{
    private const int TellsOfFavor = 2, IsFree = 3;

    [Bound] internal Frame Overlay = null!;
    [Bound] private Grid Options = null!;
    [Bound] private PowerToggle Option = null!;
    [Bound] private Label Info = null!;
    [Bound] private FreePowerupPopup FreePowerupPopup = null!;
    [Bound] private PowerupIntroPopup PowerupIntroPopup = null!;

    private readonly List<PowerToggle> PowerUps = [];
    private readonly List<SeatPower> seats_ = [];
    private ComponentHolder holder_ = null!;
    private TableLayout table_ = null!;
    private string chosen_ = "0";
    private bool couldChoose_, isDiceHidden_, isVisible_;
    /// <summary>Own turns in this match on which the player could have been told of a power-up.</summary>
    private int PowerupHighlightCounter;
    private string match_ = "";
    /// <summary>They are on their way to the button.</summary>
    private bool m_keepPowerupLayerHiddenForPopup;

    internal MultiRollLayer GetMultirollLayer() => multiRollLayer;
    internal Frame? GetMainButton() => Own?.Button;
    /// <summary>What is chosen for the next throw; "0" for nothing.</summary>
    internal string GetPowerup() => chosen_;
    /// <summary>What would help now.</summary>
    internal PowerToggle? HighlightedButton(string? id = null) => PowerUps.Find(toggle => toggle.Power.PowerupId == (id ?? Game?.PowerupHighlight?.Id));
    private bool HasNewPowerups => PowerUps.Exists(toggle => toggle.IsNew);

    private static Game? Game => GameController.Instance.Game;
    internal PlayerComponent? Seat => Game is { MyIndex: >= 0 and var index } ? holder_.PlayerController.GetPlayerComponent(index) : null;
    private SeatPower? Own => At(Seat);

    private SeatPower? At(PlayerComponent? seat)
    {
        foreach (var power in seats_)
            if (power.Seat == seat) return power;
        return null;
    }

    /// <summary>Something is to be chosen where they open.</summary>
    internal bool IsPowerupUiOpen => Overlay.Object.IsActive || multiRollLayer.Object.IsActive;

    /// <summary>The die waits for the player's throw.</summary>
    internal bool MayChoose =>
        GameController.Instance.LeaveLesson == null && Variant is not (PowerupVariant.NO_POWERUP or PowerupVariant.REROLL_ONLY) && GameController.Instance.GetTournamentGameMetaInfo().HasPowerUps && Game is { IsOfflineGame: false, IsGameOver: false } game && game.CurrentIndex == game.MyIndex && game.GetMyPlayer() is { AutoPlay: false, IsInDiceRoll: true, PowerUps: not null }
        && Seat is { IsActivated: true, DiceRef: { CanTap: true, isRolling_: false } };

    protected override void OnCreated()
    {
        holder_ = Object.GetComponentInParent<ComponentHolder>()!;
        table_ = holder_.InGameHudComponent.Layout;
        foreach (var seat in holder_.PlayerController.playerComponents_)
        {
            var power = Views.Create<SeatPower>("Board/SeatPower", seat.Object);
            power.Pressed += ToggleOverlay;
            seats_.Add(power);
        }
        foreach (var power in ConfigurationController.Instance.PowerupsConfiguration.PowerupList.OrderBy(power => power.Order))
        {
            var toggle = Views.Copy(Option, Options.Object);
            toggle.InitPowerupButton(power);
            toggle.GetComponent<Toggle>()!.Changed += _ => OnPowerUpSelect(toggle);
            PowerUps.Add(toggle);
        }
        holder_.TurnChanged += SetState;
    }

    protected override void OnEnabled()
    {
        Stage.Pointers.Back += CloseTrayIfOpen;
        GamePlayer.PowerupUsed += ShowUse;
        GamePlayUiEventSystem.Instance.Register(GamePlayUiEvent.GameStart, BeginGame);
        UserController.Instance.AddEconomyUpdateListener(OnPurseChanged);
        BoardIntroItemController.Instance.Gone += Fetch;
        GameController.Instance.FeatureData.Register(new TaskNews<OfferedDice>(OfferedDice.FeatureKey, TakeDice));
    }

    protected override void OnDisabled()
    {
        Stage.Pointers.Back -= CloseTrayIfOpen;
        GamePlayer.PowerupUsed -= ShowUse;
        GamePlayUiEventSystem.Instance.Unregister(GamePlayUiEvent.GameStart, BeginGame);
        UserController.NullableInstance?.RemoveEconomyUpdateListener(OnPurseChanged);
        BoardIntroItemController.Instance.Gone -= Fetch;
    }

    /// <summary>What was bought during the game can be spent in it.</summary>
    private static void OnPurseChanged(EconomyUpdateEventArgs change)
    {
        if (change.CashUpdated && UserController.GetCurrentUser() is { } user && Game?.GetMyPlayer() is { } me && user.Cash > me.Cash) AskForPrices();
    }

    /// <summary>The table looks again at what the player has, and pays for power-ups.</summary>
    /// <param name="activation">What the server has said to whatever has changed there.</param>
    internal static void AskForPrices(string activation = "")
    {
        if (Game is { IsOfflineGame: false, IsGameOver: false } game && game.IsActive()) GameController.Instance.sendFeatureActiveRequest(activation);
    }

    private void BeginGame()
    {
        if (MultiRollController.CanShowPromo()) DuzuCache.GamesPlayedWithMultirollOn++;
        ActionShowFreePowerupPopup.Create().RunAction();
    }

    internal void ShowGift()
    {
        if (GetMainButton() is { } button) FreePowerupPopup.Init(holder_.boardComponent.Frame.WorldBounds.Center, button);
    }

    internal void ShowIntro(Vector2 source)
    {
        if (GetMainButton() is { } button) PowerupIntroPopup.Init(holder_.boardComponent.Frame.WorldBounds.Center, source, button, RevealPowerupLayerForPopup);
        else RevealPowerupLayerForPopup();
    }

    private void RevealPowerupLayerForPopup() => m_keepPowerupLayerHiddenForPopup = false;

    /// <summary>Newcomers have no power-ups before a pawn has fetched them.</summary>
    private bool ShouldHidePowerupLayerForPopup => m_keepPowerupLayerHiddenForPopup || BoardIntroItemController.Instance.IsItemOnTile(BoardIntroItemType.PowerupIntro);

    private void Fetch(BoardIntroItemType type, Vector2 place)
    {
        if (type != BoardIntroItemType.PowerupIntro) return;
        m_keepPowerupLayerHiddenForPopup = true;
        ActionShowPowerupIntroPopup.Create(place).RunAction();
    }

    protected override void OnFrame()
    {
        if (Own is not { } own) return;
        var mayChoose = MayChoose;
        var choosesDie = mayChoose && HasDice;
        if (mayChoose && !couldChoose_)
        {
            RefreshPowerupAvailability();
            EnableShine();
        }
        couldChoose_ = mayChoose;
        if (!mayChoose) ShowDiceHolderAfterAutoOpenTray();
        if (!mayChoose || choosesDie) ToggleReset();
        else if (Overlay.Object.IsActive && Stage.Pointers.Touches.Any(touch => touch.Phase == PointerPhase.Down && IsElsewhere(Stage.Pointers.TargetAt(touch.Position), own))) CloseTrayIfOpen();
        foreach (var seat in seats_)
            if (seat != own) seat.Offer(SeatPower.Offers.Nothing);
        if (isInReRollTimer) own.Offer(SeatPower.Offers.Reroll, timeLeft: RerollTimeLeft);
        else if (mayChoose && !choosesDie && !ShouldHidePowerupLayerForPopup) own.Offer(SeatPower.Offers.PowerUps, Game!.GetMyPlayer()!.PowerupCount, PowerPlayController.Instance.PartLeft);
        else own.Offer(SeatPower.Offers.Nothing);
        LogPowerupLayerVisibility(own.Button.Object.ActiveSelf);
        own.UpdateNewTag(!Overlay.Object.IsActive && HasNewPowerups);
        if (choosesDie && !multiRollLayer.Object.ActiveSelf) Seat!.HideHand();
        if (choosesDie) multiRollLayer.ShowDiceOptions(Game!);
        else multiRollLayer.Withdraw();
        if (Overlay.Object.IsActive) Arrange(Overlay);
        if (multiRollLayer.Object.ActiveSelf) multiRollLayer.Arrange(isHigh: table_.PlaceAtOwnSeat(multiRollLayer.Frame));
        holder_.PowerupFtue.Follow();
    }

    private void LogPowerupLayerVisibility(bool isVisible)
    {
        if (isVisible == isVisible_) return;
        isVisible_ = isVisible;
        TW.StatsController.CountV2("powerups", 1, "layer_visibility", isVisible ? "visible" : "hidden", $"v1_{(isVisible ? 1 : 0)}_v2_0", "", Game?.InstanceId ?? "");
    }

    private void Arrange(Frame part) => Options.Columns = table_.PlaceAtOwnSeat(part) ? 3 : PowerUps.Count(toggle => toggle.Object.ActiveSelf);

    /// <summary>Shows what the match says about prices and levels.</summary>
    public void RefreshPowerupAvailability()
    {
        if (Game?.GetMyPlayer() is not { } me) return;
        foreach (var toggle in PowerUps) toggle.Refresh(me, isAdvised: toggle.Power.PowerupId == Game.PowerupHighlight?.Id);
        ShowInfo();
    }

    private void ShowInfo()
    {
        if (PowerUps.Find(toggle => toggle.IsOn) is { } chosen) Info.UpdateTokenAndRefresh(chosen.Power.toolTipToken);
        else if (Game?.GetMyPlayer() is { CanPayPowerup: false }) Info.UpdateTokenAndRefresh("INSUF_CASH_TOKEN");
        else Info.UpdateTokenAndRefresh("POWERUP_CHOOSE", new Dictionary<string, string> { ["COUNT"] = $"{Game?.GetMyPlayer()?.PowerupCount ?? 0}" });
    }

    private void ToggleOverlay()
    {
        if (Game is not { } game || game.GetMyPlayer() is not { } me) return;
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        if (isInReRollTimer) OnDiceReRollClicked();
        else if (me.PowerupCount < 1)
        {
            Count("main", "over", $"{me.PowerupCount}");
            holder_.InGameHudComponent.ShowHint("POWERUP_NONE_LEFT");
        }
        else
        {
            TW.StatsController.CountV2("gamescene", 1, "powerupButton", Overlay.Object.IsActive ? "hide" : "show");
            if (CloseTrayIfOpen())
            {
                SetGlowStats(me);
                return;
            }
            Overlay.Object.SetActive(true);
            SetGlowStats(me);
            RefreshPowerupAvailability();
            Arrange(Overlay);
            Seat!.HoldHandBack();
            Options.Frame.Scale = new(.9f);
            Options.Frame.Scale(1, .16f).Ease(Ease.OutBack).OnComplete(ExplainNew);
        }
    }

    private void SetGlowStats(GamePlayer me)
    {
        if (!Overlay.Object.IsActive)
        {
            Count("main", "hide", "");
            return;
        }
        Count("main", "show", $"{me.PowerupCount}");
        Count("main", HighlightedButton() != null ? "select_glow" : "select_noglow", Game?.PowerupHighlight?.Id ?? "");
    }

    /// <summary>What the player has never tried says what it does.</summary>
    private void ExplainNew()
    {
        if (Overlay.Object.IsActive && chosen_ == "0" && PowerUps.Find(toggle => toggle.IsNew && PowerupController.Instance.getController(toggle.Power.PowerupId).CanShowPowerUpTooltip()) is { } toggle) Tooltip.Show(toggle.Object, toggle.Power.toolTipToken);
    }

    private bool IsElsewhere(SceneObject? pressed, SeatPower own) => pressed == null || !pressed.IsWithin(Overlay.Object) && !pressed.IsWithin(own.Seat.Object);

    /// <summary>Whoever presses something else has seen enough; what is chosen stays chosen.</summary>
    private bool CloseTrayIfOpen()
    {
        if (!Overlay.Object.IsActive) return false;
        Overlay.Object.SetActive(false);
        Seat?.ShowHandAfterPowerupTooltipIfApplicable();
        return true;
    }

    internal void ToggleReset()
    {
        Overlay.Object.SetActive(false);
        if (chosen_ == "0") return;
        chosen_ = "0";
        ActionStopTileHighlight.Create().RunAction();
        foreach (var toggle in PowerUps) toggle.TurnOff();
    }

    private void OnPowerUpSelect(PowerToggle toggle)
    {
        if (Game?.GetMyPlayer() is not { } me || Seat is not { } seat) return;
        if (toggle.IsOn && !me.CanPayPowerup)
        {
            Count("button_" + toggle.Power.PowerupId, "gems_error", $"{me.PowerupCount}", me.Cash);
            ActionShowInsufficientFundsPopup.Create("cash", me.PowerupPrice, false, "powerup").RunAction();
            toggle.TurnOff();
        }
        chosen_ = PowerUps.Find(other => other.IsOn)?.Power.PowerupId ?? "0";
        foreach (var other in PowerUps) Tooltip.Hide(other.Object);
        Count("button_" + toggle.Power.PowerupId, toggle.IsOn ? "select" : "deselect", $"{me.PowerupCount}", me.Cash);
        seat.DiceRef.PowerId = chosen_;
        seat.EnableChargeAnim(chosen_ != "0");
        if (chosen_ == "0") seat.SetDiceChargeSound(false);
        Own?.Choose(chosen_);
        ShowInfo();
        ActionStopTileHighlight.Create().RunAction();
        if (chosen_ != "0") ActionTileHighlight.Create([.. chosen_.ToPower().Faces()]).RunAction();
    }

    /// <summary>Everybody sees who has used what.</summary>
    private void ShowUse(GamePlayer player, string id)
    {
        if (player == Game?.GetMyPlayer())
        {
            PowerupsSeen.Know(id);
            PowerupController.Instance.getController(id).OnPowerUpUsed(player.Index, id);
        }
        At(holder_.PlayerController.GetPlayerComponent(player.Index))?.ShowUse(id);
    }

    /// <summary>The server sees when one would help, and says so now and then; who has used none is reminded of them.</summary>
    private void EnableShine()
    {
        if (Game?.GetMyPlayer() is not { } me || Overlay.Object.IsActive) return;
        // A connection that was lost brings new players, but not another game.
        if (match_ != Game.InstanceId) (match_, PowerupHighlightCounter) = (Game.InstanceId, 0);
        if (CanShowPowerupHelp(me)) ShowPowerupHelpBubble(Game.PowerupHighlight!);
        else if (PowerupHighlightCounter == 0 && PowerUpsFeature.Told.isFirstWeekFreePowerUp) ShowFirstWeekFavor(me);
        PowerupHighlightCounter++;
    }

    /// <summary>In the first week some players are told that they are cheap, or cost nothing.</summary>
    private void ShowFirstWeekFavor(GamePlayer me)
    {
        var variant = ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_POWERUP_FREE_1STWEEK);
        if (variant >= TellsOfFavor) holder_.InGameHudComponent.ShowHint(variant == IsFree && me.PowerupPrice < 1 ? "POWERUP_FREE_FAVOR" : "POWERUP_CHEAP_FAVOR");
    }

    private bool CanShowPowerupHelp(GamePlayer me)
    {
        if (!GameController.Instance.CanShowPowerupHighlight()) return false;
        if (Game!.PowerupHighlight!.Nudge != PowerUpNudge.NONE) return true;
        var after = PowerupHighlightCounter - PowerUpsFeature.Told.powerup_help_start;
        if (me.IsPowerupUsed || after < 0 || after > 0 && after < PowerUpsFeature.Told.powerup_help_interval) return false;
        PowerupHighlightCounter = PowerUpsFeature.Told.powerup_help_start;
        return true;
    }

    private void HideDice(int seconds)
    {
        if (seconds <= 0 || Seat is not { } seat) return;
        seat.OverrideDiceHoderVisibility(false);
        isDiceHidden_ = true;
        Cancel(nameof(ShowDiceHolderAfterAutoOpenTray));
        Schedule(ShowDiceHolderAfterAutoOpenTray, seconds);
    }

    private void ShowDiceHolderAfterAutoOpenTray()
    {
        if (!isDiceHidden_) return;
        isDiceHidden_ = false;
        Cancel(nameof(ShowDiceHolderAfterAutoOpenTray));
        Seat?.OverrideDiceHoderVisibility(true);
    }

    private void ShowPowerupHelpBubble(PowerupHighlightData advice)
    {
        if (PowerUps.Find(toggle => toggle.Power.PowerupId == advice.Id) is not { } toggle) return;
        HideDice(advice.ContextualFtue?.HideDiceDuration ?? 0);
        Count("main", "help_bubble", advice.Id);
        if (advice.Nudge != PowerUpNudge.NONE) Count("dice_powerup", "show", $"{advice.Nudge}");
        if (advice.ContextualFtue is { IsFtue: true } && !DuzuCache.KnowsPowerups)
        {
            SoundManager.Instance.PlaySound(SOUNDS.POWER_UP_ACTIVATE, SOUNDPOOL.GAME);
            Count("dice_powerup", "show", $"{advice.Nudge}_FTUE_EXP");
            holder_.PowerupFtue.Init(advice);
            return;
        }
        holder_.InGameHudComponent.ShowHint(advice.Nudge == PowerUpNudge.NONE ? "POWER_TEXT1" : $"{advice.Nudge}", new Dictionary<string, string> { ["POWER"] = LanguageManager.Instance.GetText(toggle.Power.Name) });
        Own?.EnableButtonShineAnimation();
        if (advice.ContextualFtue is { WithTrayOpen: true } && !Overlay.Object.IsActive) ToggleOverlay();
    }

    private void Help()
    {
        TW.StatsController.CountV2("powerups", 1, "help", "click");
        ActionShowPopup.Create(POPUPS.POWERUP_INFO_POPUP, Utils.currentSceneGameInstanceTrackingData()).RunAction();
    }

    private static void Count(string kingdom, string phylum, string count, long number = 1) =>
        TW.StatsController.CountV2("powerups", (int)number, kingdom, phylum, count, $"{Game?.GetMyPlayer()?.PowerupPrice}", Game?.InstanceId ?? "");
}

/// <summary>One power-up, with its price.</summary>
public sealed class PowerToggle : Component
{
    private const int Numbers = 2, Dots = 3, MostFaces = 3;

    [Bound] private Picture Icon = null!;
    [Bound] private Label Name = null!, Price = null!;
    [Bound] private SceneObject Cash = null!, Faces = null!, newTag = null!;
    [Bound] private Shape Face = null!, Cost = null!;

    /// <summary>The player has it, and has never tried it.</summary>
    public bool IsNew => newTag.ActiveSelf;
    public PowerupConfig Power { get; private set; } = null!;
    public bool IsOn => GetComponent<Toggle>()!.IsOn;
    public void TurnOff() => GetComponent<Toggle>()!.SetSilently(false);

    public void InitPowerupButton(PowerupConfig power)
    {
        Power = power;
        Icon.Art = "Art/" + power.Icon;
        Name.UpdateTokenAndRefresh(power.Name);
        InitialiseIcons();
    }

    private void InitialiseIcons()
    {
        // Some players see what can be thrown in place of an emblem.
        var look = ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.DUZU_POWERUP_V2);
        var faces = Power.PowerupId.ToPower().Faces();
        if (look < Numbers || faces.Length > MostFaces) return;
        Icon.Object.SetActive(false);
        foreach (var value in faces)
        {
            var face = Views.Copy(Face, Faces);
            face.Object.GetComponentInChildren<Picture>(true)!.Art = look >= Dots ? $"Art/die-{value}" : "";
            face.Object.GetComponentInChildren<Label>(true)!.Text = look >= Dots ? "" : $"{value}";
        }
    }

    private void SetHighlight(bool enable) => GetComponent<Looks>()!.Set("advised", enable);

    /// <summary>Who hasn't reached its level yet doesn't see it.</summary>
    /// <param name="me">Whoever pays.</param>
    /// <param name="isAdvised">It would help now.</param>
    public void Refresh(GamePlayer me, bool isAdvised)
    {
        var kind = PowerupController.Instance.getController(Power.PowerupId);
        Object.SetActive(kind.CanShow() && me.PowerUps?.TryGetValue(Power.PowerupId, out var level) == true && (!int.TryParse(level, out var needed) || me.Level >= needed));
        SetHighlight(isAdvised);
        newTag.SetActive(Object.ActiveSelf && kind.isPowerupNew());
        Cash.SetActive(me.PowerupPrice > 0);
        Cost.Color = ViewValues.Color(me.CanPayPowerup ? "tealLip" : "berryLine");
        if (me.PowerupPrice > 0) Price.Text = Utils.GetLocaleNumber(me.PowerupPrice);
        else Price.UpdateTokenAndRefresh("FREE_TOKEN");
    }
}
