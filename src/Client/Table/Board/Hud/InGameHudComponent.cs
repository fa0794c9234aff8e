namespace Duzu;

/// <summary>Everything around the table that belongs to no seat: the pot, the menu, and a line that says what to do.</summary>
public sealed partial class InGameHudComponent : Component
{
    private const float HintFade = .16f, MentionStays = 3.5f, BetweenMentions = .5f;

    [Bound] public WinAmtInfoComponent WinAmtInfo = null!;
    /// <summary>The player's coins and cash; hidden offline, where nothing is at stake.</summary>
    [Bound] private SceneObject OnlineLayer = null!;
    [Bound] public Label CoinLabel = null!;
    [Bound] public Label CashLabel = null!;
    [Bound] public SceneObject CashLeftLayer = null!;
    [Bound] private Picture RuleLogo = null!;
    [Bound] private Label RuleName = null!;
    [Bound] private SceneObject RuleInfo = null!;
    [Bound] private Label Hint = null!;
    [Bound] private CanvasGroup HintLine = null!;
    [Bound] private SceneObject KickPlayerButton = null!;
    [Bound] private Button SoundButton = null!;

    /// <summary>What the line does when a <see cref="Mention"/> is over; null while it shows none.</summary>
    private Action? afterMention_;

    /// <summary>The layer of the <see cref="InviteButtons"/>: it can be lifted above the popup of a private table.</summary>
    [Bound] public Canvas InviteLayer = null!;
    /// <summary>A button on each seat that is free.</summary>
    [Bound] private SceneObject[] InviteButtons = null!;

    public BurgerMenu BurgerMenu => GetComponent<BurgerMenu>()!;
    public TableLayout Layout => GetComponent<TableLayout>()!;

    protected override void OnStarted()
    {
        RefreshValues();
        SoundButton.Clicked += SwitchSound;
    }

    protected override void OnEnabled()
    {
        Follow(SoundManager.Instance.SoundFxSwitched, ShowSound);
        ShowSound();
    }

    /// <summary>Hides the line while something else lies in its place: a long text would look out behind it.</summary>
    protected override void OnFrame() => HintLine.Object.SetActive(Layout.IsAdviceFreeFor(null));

    /// <summary>Draws everything anew from the match.</summary>
    public void RefreshValues()
    {
        var controller = GameController.Instance;
        var game = controller.Game;
        SetRuleLogo(controller.RuleType, game?.TimedBucket == true);
        KickPlayerButton.SetActive(controller.IsLocalModeGame());
        KickPlayerButton.GetComponent<Button>()!.Interactable = game?.GetSeatedPlayers() > 2;

        var isOnline = game is { IsOfflineGame: false };
        var hasBegun = !controller.IsEligibleForNewPrivateGameFlow() || controller.IsActive();
        OnlineLayer.SetActive(isOnline && hasBegun);
        // Whoever learns the game has nothing to buy yet.
        CashLeftLayer.SetActive(isOnline && hasBegun && !controller.IsSpectator() && controller.LeaveLesson == null);
        UpdateCashOrCoinLayerInGame();
        UpdateBoardOpacity();
        MakeRoomForHint();
        ShowAmount(CoinLabel, game?.GetMyPlayer() is { } me ? me.Coins - me.UntoldCoins : 0);
        ShowAmount(CashLabel, game?.GetMyPlayer()?.Cash ?? 0);

        var isPotShown = isOnline && Buttons != TableButtons.Strip && (!controller.IsPrivate() || controller.IsActive());
        WinAmtInfo.SetWinAmount(isPotShown
            ? new Dictionary<int, long>(game!.WinRewards) { [1] = Math.Max(game.RoomInfo.WinAmount, game.WinRewards.Values.DefaultIfEmpty().Max()) }
            : null);
        RuleInfo.SetActive(!WinAmtInfo.Object.ActiveSelf && !controller.IsRush() && Buttons != TableButtons.Bar);
        WinAmtInfo.Object.Parent!.GetComponent<Looks>()!.Set("potAndClock", WinAmtInfo.Object.ActiveSelf && controller.IsRush());
    }

    private static void ShowAmount(Label label, long amount) => label.Text = Utils.GetShortNumber(amount, maxDecimalPoints: 0);

    /// <param name="rule">The variant that is played.</param>
    /// <param name="isTimed">Whether the bet is offered only for a while.</param>
    public void SetRuleLogo(RuleType rule, bool isTimed)
    {
        var name = rule switch { RuleType.BOLT => "bolt", RuleType.RUSH => "rush", RuleType.DASH_DEATH => "dash", _ => "home" };
        RuleLogo.Art = isTimed ? "Art/clock" : $"Art/{name}";
        RuleName.UpdateTokenAndRefresh(RulesPage.NameOf(rule));
    }

    /// <summary>Mentions something that is good to know: it stays for a moment, and what the player can do is told after it.</summary>
    public void Mention(string token, float seconds = MentionStays, params (string Name, string Value)[] words)
    {
        afterMention_ = null;
        ShowHint(token, words);
        afterMention_ = static () => { };
        Cancel(nameof(EndMention));
        Schedule(EndMention, seconds);
    }

    /// <summary>Mentions something about a side game. It waits for another player's turn, in which nothing is to be done, and until the line is free.</summary>
    /// <param name="game">The side game's button; without it there is nothing to tell.</param>
    /// <param name="token">The name of a text of two lines at most.</param>
    public void MentionBetweenTurns(SceneObject game, string token)
    {
        if (!game.Exists() || !game.IsActive) return;
        if (!IsMentioning && Layout.IsAdviceFreeFor(null) && GameController.Instance is { Game.IsGameOver: false } games && !games.IsMyTurn())
            Mention(token, seconds: ConstantsDuzu.ToolTipDefaultDuration);
        else Schedule(() => MentionBetweenTurns(game, token), BetweenMentions);
    }

    /// <summary>Whether the line shows a <see cref="Mention"/>, which goes by itself.</summary>
    public bool IsMentioning => afterMention_ != null;

    private void EndMention()
    {
        var next = afterMention_;
        afterMention_ = null;
        next?.Invoke();
    }

    /// <summary>Tells what the player can do now.</summary>
    public void ShowHint(string token, params (string Name, string Value)[] words)
    {
        if (afterMention_ != null)
        {
            afterMention_ = () => ShowHint(token, words);
            return;
        }
        var before = Hint.Text;
        Hint.UpdateTokenAndRefresh(token, words);
        FadeHintLine(1);
        if (Hint.Text == before) return;
        Tweens.Kill(Hint);
        Hint.Color = Hint.Color.WithAlpha(0);
        Hint.Fade(1, HintFade).CompleteWhenStopped();
    }

    /// <summary>Hides the line: nothing is to be done.</summary>
    public void ClearHint()
    {
        afterMention_ = null;
        FadeHintLine(0);
    }

    private void FadeHintLine(float opacity)
    {
        Tweens.Kill(HintLine);
        HintLine.Fade(opacity, HintFade).CompleteWhenStopped();
    }

    private static void SwitchSound() => SoundManager.Instance.SetSoundFxState(DuzuCache.SfxEnabled = !DuzuCache.SfxEnabled);

    private void ShowSound() => SoundButton.Icon!.Art = DuzuCache.SfxEnabled ? "Art/speaker" : "Art/speaker-off";

    /// <summary>Shows the buttons that call friends to the free seats of a private table, while it waits.</summary>
    public void UpdateInviteButtonsState(PlayerController playerController, bool forceDisable)
    {
        var games = GameController.Instance;
        var isOpen = !forceDisable && games.IsEligibleForNewPrivateGameFlow() && !games.IsDashModeGame() && games.Game is { } game && !game.IsActive()
            && !game.IsInCountDown();
        for (var seat = 0; seat < InviteButtons.Length; seat++)
        {
            var isFree = isOpen && !games.Game!.SeatedPlayers.Any(player => games.getModifiedComponentIndex(player.Index) == seat);
            InviteButtons[seat].SetActive(isFree);
            if (isFree) InviteButtons[seat].Frame.Position = playerController.playerComponents_[seat].ProfilePicComponent.Frame.Position;
        }
    }

    private void OnInviteButtonClicked()
    {
        TW.StatsController.CountV2("button", 1, "InGameHud", "invite", "", "", GameController.Instance.Game?.InstanceId ?? "");
        FriendsActionsPopup.ShowInGameInvite();
    }

    private void OnRemovePlayerPressed()
    {
        TW.StatsController.CountV2("button", 1, "InGameHud", "OnRemovePlayerPressed");
        Open(POPUPS.PLAYER_KICK_POPUP);
    }

    public void OnInfoButtonPressed()
    {
        TW.StatsController.CountV2("button", 1, "ingame_roominfo", "", "", "", GameController.Instance.Game?.InstanceId ?? "");
        Open(POPUPS.TABLE_INFO_POPUP);
    }

    private void OnCoinsPressed()
    {
        TW.StatsController.CountV2("button", 1, "InGameHud", "OnCashPressed", "", "", GameController.Instance.Game?.InstanceId ?? "");
        TW.StatsController.CountV2("dialog", 1, "store", "open", "room", "chips", Utils.GetInstallOs());
        TW.StatsController.CountV2("button", 1, "InGameHud", "OnCoinsPressed");
        OpenStore("coins");
    }

    private void OnCashPressed()
    {
        TW.StatsController.CountV2("button", 1, "onBuyCashPressed", "", "", "", GameController.Instance.Game?.InstanceId ?? "");
        OpenStore("cash");
    }

    /// <summary>Opens the store: what is bought there counts at the table at once.</summary>
    private static void OpenStore(string currency)
    {
        SoundManager.Instance.PlayClickSound();
        if (GameController.Instance.IsReconnecting()) return;
        if (currency == "cash") TW.StatsController.CountV2("popup", 1, "store", "gems", "open");
        ActionShowStore.Create(currency, source: "game").RunAction();
    }

    private static void Open(int popup)
    {
        SoundManager.Instance.PlayClickSound();
        if (!GameController.Instance.IsReconnecting()) ActionShowPopup.Create(popup).RunAction();
    }
}
