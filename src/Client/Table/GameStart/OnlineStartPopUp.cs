/*
 * Holds the rule, game type, partner and pawn colour chosen for a game and keeps the popup in step
 * with them. Initialize stores the values, then one of the set...State methods runs Show, which
 * dresses the screen and ends in ShowTab. A pressed tab changes the game type or partner,
 * remembers it through StartChoices and comes to ShowTab as well. There the rule is checked
 * against the new tab and the bet is looked up again. Subclasses fill in the hooks for the screen,
 * the bet and the voice layer.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>
/// Where games start: online for two or four, two against two, a private table, or against the computer. Every screen
/// remembers what the player chose on it. The popups made from this differ in how a bet is chosen.
/// </summary>
public abstract partial class OnlineStartPopUp : PopupBase, IStartUp, IOnlineStartPopUp, IPopupEnable, IPopupDisable
{
    protected enum Screen { Online, Team, Friends, Computer }

    [Bound] private Label headerText = null!;
    [Bound] private Toggle HeadFirstButton = null!;
    [Bound] private Toggle HeadSecondButton = null!;
    [Bound] private SceneObject ModeSelection = null!;
    [Bound] private RuleSelectionView ruleSelectionView = null!;
    [Bound] private Label RuleNote = null!;
    [Bound] private SceneObject joinLayer = null!;
    [Bound] private RerollSelection RerollSelection = null!;
    [Bound] protected Button StartButton = null!;

    protected RuleType ruleType_ { get; private set; } = RuleType.CLASSIC;
    protected GameType gameType_ { get; private set; }
    protected TeamPartnerType partnerType_ { get; private set; }
    protected bool forOffline_ { get; private set; }
    private string pid_ = "";
    private SKColor pawnColor_;

    /// <summary>
    /// Built anew at each read from the present game type, so gameType_ has to change before a
    /// choice is written through it; otherwise the choice lands with the former type.
    /// </summary>
    private protected StartChoices Choices => new(gameType_, forOffline_);
    protected static UserModel? User => UserController.GetCurrentUser();
    public GameType GetGameType() => gameType_;

    /// <summary>
    /// Playing offline outranks the game type: TYPE_4p is Computer when forOffline_ is set and
    /// Online when it isn't.
    /// </summary>
    protected Screen Current => forOffline_ ? Screen.Computer : gameType_ switch
    {
        GameType.TYPE_2v2 => Screen.Team,
        GameType.TYPE_PRIVATE => Screen.Friends,
        _ => Screen.Online,
    };

    internal bool IsAgainstComputer => forOffline_;

    /// <summary>
    /// Teams exist in two forms: the 2v2 type with either partner, and a private table whose
    /// partner is STRANGERS. A private table with FRIENDS is played solo. The offline flag isn't
    /// looked at, so callers that can be offline test it themselves.
    /// </summary>
    private bool IsTeamGame => gameType_ == GameType.TYPE_2v2 || gameType_ == GameType.TYPE_PRIVATE && partnerType_ == TeamPartnerType.STRANGERS;

    // Names of the screens and rules in the statistics.
    protected string ScreenName => Current switch { Screen.Computer => "computer", Screen.Team => "2v2", Screen.Friends => "friends", _ => "online" };
    private string PlaceName => Current switch { Screen.Computer => "offline", Screen.Friends => "private", _ => "online" };
    private string RuleName => ruleType_ == RuleType.DASH_DEATH ? "dash" : $"{ruleType_}".ToLowerInvariant();
    /// <summary>
    /// These values go to the statistics as they are. Online tabs send 2P and 4P in capitals,
    /// computer tabs 2p and 4p, so making them alike would change what is counted.
    /// </summary>
    private string TabName => Current switch
    {
        Screen.Online => gameType_ == GameType.TYPE_4p ? "4P" : "2P",
        Screen.Computer => gameType_ == GameType.TYPE_4p ? "4p" : "2p",
        Screen.Team => partnerType_ == TeamPartnerType.FRIENDS ? "friend" : "online",
        _ => partnerType_ == TeamPartnerType.STRANGERS ? "2v2" : "single_player",
    };

    /// <summary>The text of the button that starts a game: friends need a table first, and its code.</summary>
    protected string PlayToken =>
        Current == Screen.Friends || Current == Screen.Team && partnerType_ == TeamPartnerType.FRIENDS ? "CREATE_GENERIC" : "START_TEXT";

    protected void CountChoice(string what, string value = "") => TW.StatsController.CountV2("button", 0, "lobby_play_settings", ScreenName, what, value);

    protected override void OnCreated()
    {
        // A change of tabs turns one toggle on and the other off; acting only on the one that
        // turns on handles the change once.
        HeadFirstButton.Changed += isOn => { if (isOn) OnTabPressed(true); };
        HeadSecondButton.Changed += isOn => { if (isOn) OnTabPressed(false); };
        ruleSelectionView.RulePicked += rule =>
        {
            // The rule is set before counting, because RuleName reads ruleType_.
            OnRulePick(rule, true);
            CountChoice("mode_selection", RuleName);
        };
        ruleSelectionView.RuleTimerStateChanged += OnRuleTimerStateChange;
        ruleSelectionView.UnavailableRuleClicked += OnUnavailableRuleClick;
        RerollSelection.RerollToggle.onRerollClicked += maxBetReference.ResetMaxBetUI;
        VoiceTick1V5.Changed += VoiceTicked;
        // The list of bets can change while the popup is open, and the index alone would then
        // point to another amount. KeepBet searches by amount instead.
        Follow(UserController.Instance.BetsChanged, KeepBet);
    }

    protected override void OnStarted()
    {
        // Both delegates read the screen and rule when they run, so they report what is chosen at
        // that moment and not what was chosen at the start.
        PopupComponent.AddBackDelegate(() => TW.StatsController.CountV2("button", 1, "lobby_play_settings", ScreenName, "back", PlaceName));
        PopupComponent.AddHideDelegate(() => TW.StatsController.CountV2("popup", 1, "lobby_play_settings", "hide", ScreenName, $"{ruleType_}", PlaceName));
    }

    public void OnPopupEnable()
    {
        ResetSpinner();
        ListenToVoice();
    }

    public virtual void OnPopupDisable()
    {
        // Has to come before ResetSpinner, which clears the mark that IsJoining reads. The mark
        // also stays after a game has arrived, since WaitForTable resets only when there is none.
        if (IsJoining) GameController.Instance.Start.GiveUpJoin();
        ResetSpinner();
        // Ends the repeated call that ListenToVoice scheduled when the popup was enabled.
        Cancel(nameof(UpdateVoiceChatTime));
        maxBetReference.ResetMaxBetUI();
    }

    /// <summary>
    /// Only stores the choice; one of the set...State methods has to follow to show it. Offline the
    /// rule becomes CLASSIC whatever is passed, and the steps for bets and events are left out. The
    /// bet index stays 0 until ShowTab resolves the remembered bet.
    /// </summary>
    public virtual void Initialize(RuleType ruleType, GameType gameType, TeamPartnerType teamPartnerType, string pid, bool isOffline)
    {
        (ruleType_, gameType_, partnerType_, pid_, forOffline_) = (isOffline ? RuleType.CLASSIC : ruleType, gameType, teamPartnerType, pid, isOffline);
        betIndex_ = 0;
        if (isOffline) return;
        maxBetReference.ResetMaxBetUI();
        maxBetReference.CheckForMaxBetUISelection();
        FeatureList.Tell(feature => feature.OnGameStart());
    }

    /// <summary>
    /// These four pass only a header and the tab to mark. Show takes everything else from Current,
    /// so the one called has to fit the game type and offline flag given to Initialize.
    /// </summary>
    public void setOnlineState() => Show("ONLINE_MULTIPLAYER", gameType_ == GameType.TYPE_1v1);
    public void set2v2State() => Show("2_VS_2_TOKEN", partnerType_ == TeamPartnerType.FRIENDS);
    public void setFriendsState() => Show("PLAY_PRIVATE", partnerType_ != TeamPartnerType.STRANGERS);
    public void setComputerState() => Show("VS_COMPUTER", gameType_ != GameType.TYPE_4p);

    /// <summary>
    /// The order matters: the player's usual colour is set first, so that OnScreenChosen can
    /// replace it with the one remembered for this screen. ShowTab follows with rule and bet, and
    /// voice chat then starts switched off.
    /// </summary>
    private void Show(string header, bool isFirstTab)
    {
        TW.StatsController.CountV2("popup", 0, "lobby_play_settings", "show", ScreenName);
        headerText.UpdateTokenAndRefresh(header);
        switch (Current)
        {
            case Screen.Team: LabelTabs("PLAY_PRIVATE", "ONLINE"); break;
            case Screen.Friends: LabelTabs("SOLO_PLAYER_TEXT", "2_VS_2_TOKEN"); break;
            default: LabelTabs("PLAYER_TOKEN_NEW", "PLAYER_TOKEN_NEW"); break;
        }
        ModeSelection.SetActive(!forOffline_);
        joinLayer.SetActive(Current is Screen.Team or Screen.Friends);
        RerollSelection.Object.SetActive(!forOffline_ && RerollToggleController.Instance.GetReRollOptinVal());
        OnPawnSelected(PawnSelectionController.Instance.SelectedPawnColor);
        OnScreenChosen();
        ShowTab(isFirstTab);
        setVoiceLayer(false);
        SoundManager.Instance.PlayClickSound();
    }

    /// <summary>Shows what else belongs to the chosen screen.</summary>
    protected abstract void OnScreenChosen();

    private void LabelTabs(string first, string second)
    {
        // The number fills a placeholder in the token. On the default screens both tabs share one
        // token, and only 2 or 4 tells them apart.
        HeadFirstButton.Label!.UpdateTokenAndRefresh(first, ("NUM", "2"));
        HeadSecondButton.Label!.UpdateTokenAndRefresh(second, ("NUM", "4"));
    }

    /// <summary>
    /// Current and the side pressed decide what changes. The second tab on the friends screen, for
    /// example, keeps TYPE_PRIVATE, sets the partner to STRANGERS, remembers "2v2" and shows that
    /// tab. The fields change before CountChoice, because TabName is derived from them.
    /// </summary>
    private void OnTabPressed(bool isFirst)
    {
        SoundManager.Instance.PlayClickSound();
        switch (Current)
        {
            case Screen.Team when isFirst: setGame2v2Frnd(); break;
            case Screen.Team: setGame2v2Online(); break;
            case Screen.Friends when isFirst: setGamePartnerFriends(GameType.TYPE_PRIVATE); break;
            case Screen.Friends: setGamePartnerStranger(GameType.TYPE_PRIVATE); break;
            default: SetPlayers(isFirst ? GameType.TYPE_1v1 : GameType.TYPE_4p); break;
        }
        CountChoice("player_selection", TabName);
        OnTabChosen();
        ShowTab(isFirst);
    }

    protected virtual void OnTabChosen() { }

    private void SetPlayers(GameType gameType)
    {
        gameType_ = gameType;
        // Both tabs belong to one screen: either name finds the same place.
        new StartChoices(gameType, forOffline_).Panel = gameType == GameType.TYPE_4p ? "4p" : "2p";
    }

    /// <summary>
    /// These four count a press, and the two for players can also click. They leave the game type
    /// and partner as they are.
    /// </summary>
    public void Player2Button(bool playClick) => MarkPlayers("1v1", playClick);
    public void Player4Button(bool playClick) => MarkPlayers("4p", playClick);
    public void Player2v2Button(bool playClick) => CountTeam();
    public void PlayerFrndButton(bool playClick) => CountTeam();

    private static void MarkPlayers(string mode, bool playClick)
    {
        TW.StatsController.CountV2("button", 1, "play_popup_mode", mode);
        if (playClick) SoundManager.Instance.PlayClickSound();
    }

    private static void CountTeam() => TW.StatsController.CountV2("button", 1, "play_2v2", "2v2");

    /// <summary>
    /// The setters change and remember the choice but redraw nothing; OnTabPressed calls ShowTab
    /// afterwards for that.
    /// </summary>
    public void setGame2v2Frnd() => SetPartner(GameType.TYPE_2v2, TeamPartnerType.FRIENDS, "friend");
    public void setGame2v2Online() => SetPartner(GameType.TYPE_2v2, TeamPartnerType.STRANGERS, "online");
    public void setGamePartnerFriends(GameType gameType) => SetPartner(gameType, TeamPartnerType.FRIENDS, "single_player");
    public void setGamePartnerStranger(GameType gameType) => SetPartner(gameType, TeamPartnerType.STRANGERS, "2v2");

    private void SetPartner(GameType gameType, TeamPartnerType partner, string panel)
    {
        (gameType_, partnerType_) = (gameType, partner);
        // Tabs lead here only from the team and friends screens, which Current gives only while
        // forOffline_ is false.
        new StartChoices(gameType, false).Panel = panel;
    }

    /// <summary>Shows everything that depends on the tab: the rules it allows, its bets, what the button does.</summary>
    private void ShowTab(bool isFirst)
    {
        // The toggles are set silently, since a raised change would lead through OnTabPressed back
        // into this method.
        HeadFirstButton.SetSilently(isFirst);
        HeadSecondButton.SetSilently(!isFirst);
        StartButton.Label!.UpdateTokenAndRefresh(PlayToken);
        // A game against the computer has no bet and no choice of rule, so nothing below applies
        // to it.
        if (forOffline_)
        {
            ShowRule();
            return;
        }
        ruleSelectionView.RefreshView(gameType_, partnerType_);
        // The rule kept from another tab may not be allowed here: DASH_DEATH picked for two
        // players fails once a team game is chosen. CLASSIC then takes its place and is remembered
        // through OnRulePick, which also resolves the bet.
        if (CanPlay(ruleType_))
        {
            ShowRule();
            ResolveBetAmountUsingCache();
        }
        else OnRulePick(RuleType.CLASSIC, true);
    }

    /// <summary>
    /// Without a user only CLASSIC passes. Otherwise the rule has to be switched on, started, not
    /// expired and have bets for this game type. A level lock counts only outside private tables
    /// and games with friends, so a rule locked for TYPE_1v1 with strangers can still pass at a
    /// private table. Team games rule out DASH_DEATH.
    /// </summary>
    private bool CanPlay(RuleType rule)
    {
        if (User is not { } user) return rule == RuleType.CLASSIC;
        var isFree = gameType_ == GameType.TYPE_PRIVATE || partnerType_ == TeamPartnerType.FRIENDS;
        return user.IsRuleExperimentOn(rule) && user.IsModeStarted(rule) && !user.IsModeExpired(rule) && (isFree || !user.IsLevelLocked(rule))
            && !(IsTeamGame && rule == RuleType.DASH_DEATH) && new BetTiers(user, rule, gameType_).Exist;
    }

    private void ShowRule()
    {
        ruleSelectionView.OnSelection(ruleType_);
        RuleNote.UpdateTokenAndRefresh(ruleType_ switch
        {
            RuleType.BOLT => "BOLT_SHORT_INFO",
            RuleType.RUSH => "RUSH_SHORT_INFO",
            RuleType.DASH_DEATH => "DASH_SHORT_INFO",
            _ => !forOffline_ && IsTeamGame ? "TEAM_SHORT_INFO" : "CLASSIC_SHORT_INFO",
        });
    }

    /// <summary>
    /// Both read what is remembered for the type passed in, which needn't be the one chosen now,
    /// and change nothing.
    /// </summary>
    public string getPlayerPanel(GameType gameType, bool forOffline) => new StartChoices(gameType, forOffline).Panel;
    public RuleType getModeSelected(GameType gameType, bool forOffline) => new StartChoices(gameType, forOffline).Rule;

    /// <summary>
    /// Doesn't ask CanPlay, so the caller answers for the rule being allowed.
    /// </summary>
    public void OnRulePick(RuleType ruleType, bool playClick)
    {
        if (playClick) SoundManager.Instance.PlayClickSound();
        // Stored before the next two calls, because the note and the list of bets both follow
        // ruleType_. The same index can mean another amount under another rule.
        ruleType_ = Choices.Rule = ruleType;
        ShowRule();
        ResolveBetAmountUsingCache();
    }

    /// <summary>Sets the colour of the pawns for the game that is started here. It becomes the player's usual colour only when they start.</summary>
    public virtual void OnPawnSelected(SKColor color) => pawnColor_ = color;

    private void OnRuleTimerStateChange(RuleType rule, RuleTimerState state)
    {
        // A hidden popup's clocks run on.
        if (!PopupComponent.IsActive) return;
        if (state == RuleTimerState.AfterEnd && rule == RuleType.BOLT) ActionShowGenericPopup.Create("BOLT_TOKEN", "BOLT_MODE_EXPIRE_POPUP_BODY").RunAction();
        // Shows the same tab again, so that CanPlay drops a rule that has just ended and
        // RefreshView brings the list of rules up to date.
        ShowTab(HeadFirstButton.IsOn);
    }

    private static void OnUnavailableRuleClick(RuleType rule, RuleUIState state)
    {
        // The state is asked first: a rule that needs an update opens the store page, even
        // DASH_DEATH. In other states only DASH_DEATH has an answer, and other rules do nothing.
        if (state == RuleUIState.UPDATE) OpenURLWithOptions.Open(ConstantsDuzu.StorePageURL);
        else if (rule == RuleType.DASH_DEATH) ActionShowPopup.Create(POPUPS.DASH_COMING_SOON).RunAction();
    }

    /// <summary>Explains the rules of the game that is chosen.</summary>
    private void OnRuleInfoClickForView()
    {
        CountChoice("mode_info");
        SoundManager.Instance.PlayClickSound();
        // The offline test is needed because IsTeamGame looks only at the game type and partner.
        var isTeamGame = !forOffline_ && IsTeamGame;
        var popup = PopupController.Instance.CreateAndGetPopup(isTeamGame ? POPUPS.RULES_POPUP_2V2V2 : POPUPS.RULES_INFO_POPUPV2);
        // The rules are filled in before the popup is shown. A popup that couldn't be made, or
        // that lacks the component, skips this step.
        if (isTeamGame) popup?.GetComponent<RulesInfo2v2V2>()?.ShowRules(ruleType_, gameType_, partnerType_);
        else popup?.GetComponent<RulesInfoPopUpV2>()?.ShowRules(ruleType_, gameType_);
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>
    /// Only opens the entry of a code; the choices made on this screen play no part in it.
    /// </summary>
    private void JoinPrivateTable()
    {
        TW.StatsController.CountV2("button", 1, "join_table", ScreenName);
        ActionOpenCodeEntryPopup.Create().RunAction();
    }
}
