using System.Numerics;

namespace Duzu;

public partial class ComponentHolder
{
    [Bound] public PowerupLayer PowerupLayer = null!;
}

/// <summary>
/// Shows the power-ups of whoever plays at this device. A button on the die opens them; what is chosen there holds for the next roll, and is paid with it.
/// </summary>
public sealed partial class PowerupLayer : Component
{
    /// <summary>The height of what opens above the player's own seat.</summary>
    internal const float BroadHeight = 488;
    private const float ReasonStays = 1;
    private const int OfFirstWeek = 3, OfFirstGames = 2;

    [Bound] internal Frame Overlay = null!;
    [Bound] private Grid Options = null!;
    [Bound] private PowerToggle Option = null!;
    [Bound] private Label Info = null!;
    [Bound] private FreePowerupPopup FreePowerupPopup = null!;
    [Bound] private PowerupIntroPopup PowerupIntroPopup = null!;

    private readonly List<PowerToggle> PowerUps = [];
    private readonly HashSet<string> _newPowerupIds = [];
    private readonly List<SeatPower> seats_ = [];
    private ComponentHolder holder_ = null!;
    private TableLayout table_ = null!;
    private int powerupCount_, powerupPrice_;
    private bool boosterPowerUpActive, couldChoose_, wasActivated_, isVisible_;
    /// <summary>Whether power-ups are on their way to the button.</summary>
    private bool m_keepPowerupLayerHiddenForPopup;
    private readonly News<bool> m_onTrayToggleCallback = new();
    private readonly News<string> m_onPowerupSelectedCallback = new();
    private readonly News m_onHideFtueCallback = new();

    internal MultiRollLayer GetMultirollLayer() => multiRollLayer;
    internal Frame? GetMainButton() => Own?.PowerupMainButton;
    /// <summary>The id of the power-up that is chosen for the next roll; "0" for none.</summary>
    internal string GetPowerup() => Seat?.DiceRef.PowerId ?? "0";
    private bool HasNewPowerups => _newPowerupIds.Count > 0;

    private static Game? Game => GameController.Instance.Game;
    internal PlayerComponent? Seat => Game is { MyIndex: >= 0 and var index } ? holder_.PlayerController.GetPlayerComponent(index) : null;
    private SeatPower? Own => At(Seat);

    private SeatPower? At(PlayerComponent? seat)
    {
        foreach (var power in seats_)
            if (power.Seat == seat) return power;
        return null;
    }

    /// <summary>Whether the power-ups, or two dice, are open to choose from.</summary>
    internal bool IsPowerupUiOpen => Overlay.Object.IsActive || multiRollLayer.Object.IsActive;

    /// <summary>Whether it's the player's own turn, at a table with power-ups or re-rolls.</summary>
    private bool IsOwnTurn =>
        GameController.Instance.LeaveLesson == null && Variant != PowerupVariant.NO_POWERUP
            && GameController.Instance.GetTournamentGameMetaInfo().HasPowerUps && Game is { IsOfflineGame: false, IsGameOver: false } game
            && game.CurrentIndex == game.MyIndex && game.GetMyPlayer() is { } me && (me.PowerUps != null || Variant == PowerupVariant.REROLL_ONLY)
        && Seat is { IsActivated: true };

    /// <summary>Whether power-ups can be used in this turn.</summary>
    private bool HasTurn => IsOwnTurn && Variant != PowerupVariant.REROLL_ONLY && !IsPlayedFor;
    private static bool IsPlayedFor => Game?.GetMyPlayer() is { AutoPlay: true };

    /// <summary>Whether the die waits for the player's roll.</summary>
    internal bool MayChoose => HasTurn && Game!.GetMyPlayer()!.IsInDiceRoll && Seat!.DiceRef is { CanTap: true, isRolling_: false };

    internal void AddTrayToggleListener(Action<bool> listener) => m_onTrayToggleCallback.Add(listener);
    internal void RemoveTrayToggleListener(Action<bool> listener) => m_onTrayToggleCallback.Remove(listener);
    internal void AddPowerupSelectedListener(Action<string> listener) => m_onPowerupSelectedCallback.Add(listener);
    internal void RemovePowerupSelectedListener(Action<string> listener) => m_onPowerupSelectedCallback.Remove(listener);
    internal void AddHideFtueCallback(Action listener) => m_onHideFtueCallback.Add(listener);
    internal void RemoveHideFtueCallback(Action listener) => m_onHideFtueCallback.Remove(listener);

    protected override void OnCreated()
    {
        holder_ = Object.GetComponentInParent<ComponentHolder>()!;
        table_ = holder_.InGameHudComponent.Layout;
        foreach (var seat in holder_.PlayerController.playerComponents_)
        {
            var power = Views.Create<SeatPower>("Board/SeatPower", seat.Object);
            power.Pressed += ToggleOverlay;
            power.RerollButtonComponent.Clicked += OnDiceReRollClicked;
            seats_.Add(power);
        }
        InitialisePowerups();
        Follow(holder_.TurnChanged, SetState);
    }

    private void InitialisePowerups()
    {
        foreach (var power in ConfigurationController.Instance.PowerupsConfiguration.PowerupList.OrderBy(power => power.Order))
        {
            var toggle = Views.Copy(Option, Options.Object);
            toggle.InitPowerupButton(power);
            toggle.toggle.Changed += _ => OnPowerUpSelect(toggle);
            PowerUps.Add(toggle);
        }
    }

    protected override void OnEnabled()
    {
        Stage.Pointers.Back += GoBack;
        Follow(GamePlayer.PowerupUsed, ShowUse);
        Follow(GamePlayUiEventSystem.Instance[GamePlayUiEvent.GameStart], BeginGame);
        Follow(UserController.Instance.EconomyUpdated, _ => OnPurseChanged());
        Follow(InGameRewardCollectionController.Instance.CollectionFinished, _ => OnPurseChanged());
        // The table hears of payments by themselves.
        Follow(PaymentController.Instance.PaymentSucsessfull, (isGiven, _) => { if (isGiven) Cancel(nameof(TellOfPurse)); });
        Follow(GameController.Instance.Processed, Hear);
        Follow(BoardIntroItemController.Instance.Gone, Fetch);
        GameController.Instance.FeatureData.Register(new TaskNews<OfferedDice>(OfferedDice.FeatureKey, TakeDice));
    }

    protected override void OnDisabled() => Stage.Pointers.Back -= GoBack;

    /// <summary>Closes the tray for Escape, unless something lies above it, such as its help.</summary>
    private bool GoBack() => !PopupController.Instance.IsAnyPopupActive() && CloseByHand();

    /// <summary>What the player owns, with what is still flying to the purse.</summary>
    private static (long Coins, long Cash) Purse => (UserController.Instance.Purse.Owned.Coins, UserController.Instance.Purse.Owned.Cash);
    /// <summary>Whether the player's seat has what the purse has, or will have it when the table answers.</summary>
    private static bool IsPurseAtTable => Game?.GetMyPlayer() is not { } me || (me.AskedFor ?? (me.Coins, me.Cash)) == Purse;

    /// <summary>Tells the table of a purse that isn't what the player's seat has: what is won or bought during the game counts in it.</summary>
    private void OnPurseChanged()
    {
        if (IsPurseAtTable) return;
        Cancel(nameof(TellOfPurse));
        Schedule(TellOfPurse, 0);
    }

    /// <summary>Asks the table to look at the purse, unless whoever has changed it has done so by now.</summary>
    private void TellOfPurse()
    {
        if (!InGameRewardCollectionController.Instance.IsBusy && Game?.GetMyPlayer()?.AskedFor != Purse) AskForPrices();
    }

    private void Hear(InGamePacket news)
    {
        // It's the table that has told the purse.
        if (news is InGameFeatureAckPacket { Purse: not null } && IsPurseAtTable) Cancel(nameof(TellOfPurse));
    }

    /// <summary>Asks the table to look again at what the player has, and at what power-ups cost them.</summary>
    /// <param name="activation">What the server has given with a reward, for the table to know it; empty for a purchase.</param>
    internal static void AskForPrices(string activation = "")
    {
        if (Game is not { IsOfflineGame: false, IsGameOver: false } game || !game.IsActive()) return;
        game.GetMyPlayer()?.OnAskedFor(Purse);
        GameController.Instance.sendFeatureActiveRequest(activation);
    }

    private void BeginGame()
    {
        if (MultiRollController.CanShowPromo()) DuzuCache.GamesPlayedWithMultirollOn++;
        ActionShowFreePowerupPopup.Create().RunAction();
    }

    internal void ShowGift()
    {
        if (GetMainButton() is { } button) FreePowerupPopup.Init(table_, button);
    }

    internal void ShowIntro(Vector2 source)
    {
        if (GetMainButton() is { } button) PowerupIntroPopup.Init(table_, source, button, RevealPowerupLayerForPopup);
        else RevealPowerupLayerForPopup();
    }

    private void RevealPowerupLayerForPopup() => m_keepPowerupLayerHiddenForPopup = false;

    /// <summary>Whether the power-ups are hidden: newcomers have none before a pawn has fetched them.</summary>
    private bool ShouldHidePowerupLayerForPopup =>
        m_keepPowerupLayerHiddenForPopup || BoardIntroItemController.Instance.IsItemOnTile(BoardIntroItemType.PowerupIntro);

    private void Fetch(BoardIntroItemType type, Vector2 place)
    {
        if (type != BoardIntroItemType.PowerupIntro) return;
        m_keepPowerupLayerHiddenForPopup = true;
        ActionShowPowerupIntroPopup.Create(place).RunAction();
    }

    protected override void OnFrame()
    {
        if (Own is not { } own) return;
        FollowTurn(own);
        CloseTrayInTime(own);
        ShowButtons(own);
        ShowOfferedDice();
        if (Overlay.Object.IsActive) Arrange(Overlay);
        holder_.PowerupFtue.Follow();
    }

    /// <summary>Whether two dice have been paid for.</summary>
    private bool ChoosesDie => MayChoose && HasDice;
    /// <summary>Whether the button for power-ups stays for the whole turn, as re-rolls have their own.</summary>
    private bool StaysForTurn => HasBothButtons && HasTurn;
    /// <summary>Whether the button stays, but can't be pressed while a roll can be taken back.</summary>
    private bool IsLocked => HasBothButtons && isInReRollTimer && BothButtons >= MainButtonLocked;

    /// <summary>Closes the tray when there is nothing to choose any more, or by a press elsewhere.</summary>
    private void CloseTrayInTime(SeatPower own)
    {
        if (ChoosesDie || !MayChoose && !StaysForTurn || IsLocked) CloseTrayIfOpen();
        else if (Overlay.Object.IsActive
            && Stage.Pointers.Touches.Any(touch => touch.Age == 0 && IsElsewhere(Stage.Pointers.TargetAt(touch.Position), own)))
            CloseByHand();
    }

    private void ShowButtons(SeatPower own)
    {
        foreach (var seat in seats_)
            if (seat != own) seat.Offer(SeatPower.Offers.Nothing);
        // Pressed at a wrong moment it says why; where there are only re-rolls, what they are.
        var (tells, tellsOfRerolls) = (IsOwnTurn && IsPlayedFor, IsOwnTurn && Variant == PowerupVariant.REROLL_ONLY);
        var offersPowerUps = (MayChoose || StaysForTurn || tells) && !ChoosesDie && !ShouldHidePowerupLayerForPopup;
        own.Offer(isInReRollTimer && !HasBothButtons || tellsOfRerolls ? SeatPower.Offers.Reroll
            : offersPowerUps && !(IsLocked && BothButtons > MainButtonLocked) ? SeatPower.Offers.PowerUps
            : SeatPower.Offers.Nothing);
        own.PowerupMainButton.Object.GetComponent<Button>()!.Interactable = !IsLocked;
        own.OfferReroll(HasBothButtons && (offersPowerUps || isInReRollTimer), RerollTimeLeft);
        own.ShowTimeLeft(isInReRollTimer && !HasBothButtons ? RerollTimeLeft
            : MayChoose && PowerPlayController.Instance.isRewardCollectedInGame ? PowerPlayController.Instance.PartLeft
            : 0);
        LogPowerupLayerVisibility(own.PowerupMainButton.Object.ActiveSelf);
    }

    private void ShowOfferedDice()
    {
        if (ChoosesDie)
        {
            if (!multiRollLayer.Object.ActiveSelf) Seat!.HideHand();
            multiRollLayer.ShowDiceOptions(Game!);
        }
        else multiRollLayer.ToggleReset();
        if (multiRollLayer.Object.ActiveSelf) multiRollLayer.GetComponent<Looks>()!.Set("beside", table_.PlaceAtOwnSeat(multiRollLayer.Frame));
    }

    /// <summary>Follows the turn: the die begins to wait for the player, or the turn goes on to somebody else.</summary>
    private void FollowTurn(SeatPower own)
    {
        var (mayChoose, isActivated) = (MayChoose, own.Seat.IsActivated);
        if (mayChoose && !couldChoose_) EnableButtonShineAnimation();
        if (wasActivated_ && !isActivated)
        {
            ToggleReset();
            DisableButtonShineAnimation();
            HideFtue();
        }
        (couldChoose_, wasActivated_) = (mayChoose, isActivated);
    }

    private void HideFtue() => m_onHideFtueCallback.Tell();

    private void LogPowerupLayerVisibility(bool isVisible)
    {
        if (isVisible == isVisible_) return;
        isVisible_ = isVisible;
        TW.StatsController.CountV2("powerups", 1, "layer_visibility", isVisible ? "visible" : "hidden", $"v1_{(isVisible ? 1 : 0)}_v2_0",
            "", Game?.InstanceId ?? "");
    }

    private void Arrange(Frame part)
    {
        var isBroad = table_.PlaceAtOwnSeat(part, BroadHeight);
        Options.Columns = isBroad ? 3 : PowerUps.Count(toggle => toggle.Object.ActiveSelf);
        part.Object.GetComponent<Looks>()!.Set("beside", isBroad);
        foreach (var toggle in PowerUps) toggle.GetComponent<Looks>()!.Set("beside", isBroad);
    }

    /// <summary>Shows which power-ups the player's level unlocks, and what they cost.</summary>
    public void RefreshPowerupAvailability()
    {
        foreach (var toggle in PowerUps) RefreshPowerupLayer(toggle.PowerupId);
        ShowInfo();
    }

    internal void RefreshPowerupLayer(string powerupId)
    {
        if (Game?.GetMyPlayer() is not { } me || PowerUps.Find(toggle => toggle.PowerupId == powerupId) is not { } toggle) return;
        var canShow = PowerupController.CanShowPowerup(powerupId, me);
        toggle.Object.SetActive(canShow);
        if (toggle.ShowIfNew() && canShow) _newPowerupIds.Add(powerupId);
        else _newPowerupIds.Remove(powerupId);
        toggle.ShowPrice(me);
        UpdateNewTag();
    }

    private void UpdateNewTag() => Own?.NewTag.SetActive(HasNewPowerups && !Overlay.Object.IsActive && powerupCount_ > 0);

    internal bool Shows(int cashLeft, int powerUpLeft) => (powerupPrice_, powerupCount_) == (cashLeft, powerUpLeft);

    public void SetCashLeft(int cashLeft)
    {
        powerupPrice_ = cashLeft;
        Own?.ShowPrice(cashLeft);
    }

    public void SetPowerLeft(int powerUpLeft)
    {
        powerupCount_ = powerUpLeft;
        UpdateNewTag();
        if (Own is not { } own) return;
        var isOut = powerUpLeft < 1;
        own.SetDim(isOut);
        if (isOut) own.freePowerupPerkRef.SetActive(false);
        CheckAndUpdateForPowerUpBooster(own);
    }

    private void CheckAndUpdateForPowerUpBooster(SeatPower own)
    {
        own.PowerUpLeft.UpdateNum(boosterPowerUpActive ? 0 : powerupCount_);
        own.BoosterPowerUp.Show(boosterPowerUpActive ? powerupCount_ : 0);
    }

    /// <param name="forceUpdate">Whether what the booster has brought is used up, or there was nothing.</param>
    internal void UpdateBoosterPowerUpState(bool forceUpdate) =>
        boosterPowerUpActive = !forceUpdate && Game?.GetMyPlayer()?.BoosterRoomData?.GetBoosterActiveStatus(BoosterType.PowerUpBooster) == true;

    internal bool IsBoosterPowerUpActive() => boosterPowerUpActive;

    /// <summary>Shows why the next power-up costs nothing: there is one reason at a time.</summary>
    /// <param name="powerupClaimed">Whether the next power-up is this game's present.</param>
    internal void SetFreePowerupPerk(bool powerupClaimed)
    {
        if (Own is not { } own) return;
        var isPowerPlay = PowerPlayController.Instance.isRewardCollectedInGame;
        // Power play may have run out just before the game began: then there is a price to be read.
        own.freePowerPlayRef.SetActive(isPowerPlay && powerupPrice_ <= 0 && powerupCount_ > 0);
        own.freePowerupPerkRef.SetActive(powerupClaimed && !isPowerPlay);
        UpdateFreeText();
    }

    /// <summary>Shows free power-ups, with which some players begin.</summary>
    private void UpdateFreeText()
    {
        if (Own is not { } own) return;
        var isBeginner = PowerUpsFeature.Told.isFirstWeekFreePowerUp && ExperimentController.Variant(ExperimentNames.DUZU_POWERUP_FREE_1STWEEK) == OfFirstWeek
            || ExperimentController.Variant(ExperimentNames.DUZU_FREE_PU_FIRSTX_GAMES) >= OfFirstGames;
        own.FreeBubble.SetActive(isBeginner && powerupPrice_ <= 0 && powerupCount_ > 0
            && !own.freePowerupPerkRef.ActiveSelf && !own.freePowerPlayRef.ActiveSelf);
        own.CashREf.SetActive(powerupCount_ > 0 && !own.FreeBubble.ActiveSelf && !own.freePowerupPerkRef.ActiveSelf && !own.freePowerPlayRef.ActiveSelf);
    }

    private void ShowInfo()
    {
        if (PowerUps.Find(toggle => toggle.IsOn) is { } chosen) Info.UpdateTokenAndRefresh(chosen.Power.toolTipToken);
        else if (Game?.GetMyPlayer() is { CanPayPowerup: false }) Info.UpdateTokenAndRefresh("INSUF_CASH_TOKEN");
        else Info.UpdateTokenAndRefresh("POWERUP_CHOOSE", ("COUNT", $"{powerupCount_}"));
    }

    private void ToggleOverlay()
    {
        SoundManager.Instance.PlayClickSound();
        if (Game == null) return;
        if (isInReRollTimer && !HasBothButtons)
        {
            OnDiceReRollClicked();
            return;
        }
        if (Variant == PowerupVariant.REROLL_ONLY)
        {
            Help();
            return;
        }
        TW.StatsController.CountV2("gamescene", 1, "powerupButton", Overlay.Object.IsActive ? "hide" : "show");
        HidePowerupHelpBubble();
        ActionStopTileHighlight.Create().RunAction();
        if (powerupCount_ < 1)
        {
            Count("main", "over", $"{powerupCount_}");
            holder_.InGameHudComponent.ShowHint("POWERUP_NONE_LEFT");
            ToggleReset();
        }
        else if (IsPlayedFor)
        {
            Count("main", "autobot", $"{powerupCount_}");
            holder_.InGameHudComponent.Mention("AUTO_PLAY_TOKEN", seconds: ReasonStays);
            ToggleReset();
        }
        else if (Overlay.Object.IsActive) CloseByHand();
        else OpenTray();
    }

    private void OpenTray()
    {
        Overlay.Object.SetActive(true);
        SetGlowStats();
        RefreshPowerupAvailability();
        Arrange(Overlay);
        Seat!.HoldHandBack();
        Options.Frame.Scale = new(.9f);
        Options.Frame.Scale(1, .16f).Ease(Ease.OutBack).OnComplete(ExplainNew);
        EnablePowerupHighlight();
        Own!.ButtonShineAnimation.Play("IdlePowerUpAnim");
        m_onTrayToggleCallback.Tell(true);
    }

    private bool IsElsewhere(SceneObject? pressed, SeatPower own) => pressed == null || !pressed.IsWithin(Overlay.Object) && !pressed.IsWithin(own.Seat.Object);

    /// <summary>Closes the tray when the player presses something else; what is chosen stays chosen.</summary>
    private bool CloseByHand()
    {
        if (!CloseTrayIfOpen()) return false;
        SetGlowStats();
        Seat?.ShowHandAfterPowerupTooltipIfApplicable();
        if (buttonShineAnimationEnabled_) Own?.ButtonShineAnimation.Play("PowerUpAnim");
        m_onTrayToggleCallback.Tell(false);
        return true;
    }

    private bool CloseTrayIfOpen()
    {
        if (!Overlay.Object.IsActive) return false;
        Overlay.Object.SetActive(false);
        UpdateNewTag();
        return true;
    }

    /// <summary>Closes the tray, with nothing chosen.</summary>
    internal void ToggleReset()
    {
        CloseTrayIfOpen();
        ClearSelectedPowerup();
        UpdateFreeText();
    }

    internal void ClearSelectedPowerup()
    {
        foreach (var toggle in PowerUps) toggle.toggle.IsOn = false;
        if (Seat is { } seat) seat.DiceRef.PowerId = "0";
    }

    /// <summary>Chooses a power-up for the next roll, or none, after a press on it in the tray.</summary>
    private void OnPowerUpSelect(PowerToggle toggle)
    {
        if (Game?.GetMyPlayer() is not { } me || Seat is not { } seat) return;
        var kingdom = "button_" + toggle.PowerupId;
        // What the next press would do.
        TW.StatsController.CountV2("powerups", 1, kingdom, toggle.IsOn ? "deselect" : "select");
        if (toggle.IsOn && !me.CanPayPowerup)
        {
            Count(kingdom, "gems_error", $"{powerupCount_}", $"{powerupPrice_}", me.Cash);
            ActionShowInsufficientFundsPopup.Create("cash", powerupPrice_, false, "powerup").RunAction();
            toggle.toggle.IsOn = false;
            return;
        }
        seat.DiceRef.PowerId = toggle.IsOn ? toggle.PowerupId : "0";
        toggle.PlayAnim();
        Count(kingdom, toggle.IsOn ? "select" : "deselect", $"{powerupCount_}", $"{powerupPrice_}", me.Cash);
        if (!PowerUps.Exists(other => other.IsOn)) DisableChargeAnimSound.Create().RunAction();
        Tooltip.Hide(toggle.Object);
        var highlighted = Game.PowerupHighlight?.Id ?? "";
        if (me.CanPayPowerup) Count(kingdom, highlighted == toggle.PowerupId ? "select_glow" : "select_noglow", highlighted);
        Own?.Choose(GetPowerup());
        ShowInfo();
        ActionStopTileHighlight.Create().RunAction();
        if (!toggle.IsOn) return;
        ActionTileHighlight.Create(toggle.Power.DiceValues).RunAction();
        m_onPowerupSelectedCallback.Tell(toggle.PowerupId);
    }

    /// <summary>Shows at a player's seat which power-up they have used.</summary>
    private void ShowUse(GamePlayer player, string id)
    {
        if (player == Game?.GetMyPlayer())
        {
            PowerupsSeen.Know(id);
            PowerupController.Instance.getController(id).OnPowerUpUsed(player.Index, id);
            if (holder_.PowerupFtue.IsActive()) DuzuCache.KnowsPowerups = true;
        }
        At(holder_.PlayerController.GetPlayerComponent(player.Index))?.ShowUse(id);
    }

    private void Help()
    {
        TW.StatsController.CountV2("powerups", 1, "help", "click");
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(Variant switch
        {
            PowerupVariant.PRE_POWERUP_REROLL => POPUPS.POWERUP_REROLL_INFO_POPUP,
            PowerupVariant.REROLL_ONLY => POPUPS.REROLL_INFO_POPUP,
            _ => POPUPS.POWERUP_INFO_POPUP,
        }, Utils.currentSceneGameInstanceTrackingData()).RunAction();
    }

    private static void Count(string kingdom, string phylum, string classs, string family = "", long number = 1) =>
        TW.StatsController.CountV2("powerups", (int)number, kingdom, phylum, classs, family, Game?.InstanceId ?? "");
}
