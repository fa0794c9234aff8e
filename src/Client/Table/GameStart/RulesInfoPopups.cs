/*
 * Turns a way to play into a scrolling page of rule texts and puts that page into popups for a
 * running game and for the start popup. RulesPage builds text tokens from the rule and a topic,
 * and shows arrows by the scroll position. The popups pick the rule, and the team ones also switch
 * between partner help and general rules. During a game the rule is read from GameController when
 * the popup is enabled. From the start popup, ShowRules merely stores the rule and OnPopupEnable
 * displays it, so ShowRules has to come first.
 */
namespace Duzu;

/// <summary>Explains one way to play: the goal, a turn, catching, safe places, the way home, extra rolls.</summary>
public sealed class RulesPage : Component
{
    /// <summary>
    /// EndsAt is how near to an end the scroll may be and still count as there.
    /// </summary>
    private const float EndsAt = 24, LayoutTime = .05f;
    /// <summary>
    /// Matched by index with RuleTexts, so that array must not be longer than this one. The words
    /// are also the endings of the text tokens.
    /// </summary>
    private static readonly string[] Topics = ["GOAL", "MOVES", "CAPTURE", "SAFE", "HOME", "EXTRA"];

    [Bound] private Label[] RuleTexts = null!;
    [Bound] private ScrollView contentTransform = null!;
    /// <summary>The pictures above the rules, or beside them.</summary>
    [Bound] private SceneObject[] TeamPicture = null!;
    [Bound] private SceneObject UpArrow = null!;
    [Bound] private SceneObject DownArrow = null!;

    protected override void OnCreated() => contentTransform.Scrolled += OnScrollValueChanged;
    /// <summary>
    /// A new size changes how far the page scrolls, so the arrows are worked out again after the
    /// layout delay.
    /// </summary>
    protected override void OnRectChanged() => Schedule(OnScrollValueChanged, LayoutTime);

    /// <summary>
    /// The result is a heading token as well as the middle of the rule tokens, so a new name needs
    /// texts for both. Rules not listed here read as CLASSIC.
    /// </summary>
    public static string NameOf(RuleType rule) => rule switch
    {
        RuleType.DASH_DEATH => "DASH",
        RuleType.BOLT or RuleType.RUSH or RuleType.PARCHEESI => $"{rule}",
        _ => "CLASSIC",
    };

    /// <param name="rule">The way to play.</param>
    /// <param name="forTeams">Whether to tell only what partners do for each other.</param>
    public void Show(RuleType rule, bool forTeams = false)
    {
        for (var i = 0; i < RuleTexts.Length; i++)
        {
            // For BOLT at index 2 this gives RULES_BOLT_CAPTURE, or null on the partner page,
            // which has no such topic.
            var token = forTeams ? TeamTokenOf(rule, Topics[i]) : $"RULES_{NameOf(rule)}_{Topics[i]}";
            // The block two levels above the label is switched, not just the label. It is switched
            // on again too, since an earlier call may have hidden it.
            RuleTexts[i].Object.Parent!.Parent!.SetActive(token != null);
            if (token != null) RuleTexts[i].UpdateTokenAndRefresh(token);
        }
        foreach (var picture in TeamPicture) picture.SetActive(forTeams);
        contentTransform.Offset = default;
        // How much there is to scroll is known when the texts have been laid out.
        Schedule(OnScrollValueChanged, LayoutTime);
    }

    /// <summary>
    /// The arms are tried from the top, so DASH_DEATH yields null for every topic. RUSH gets GOAL
    /// and SAFE; the other rules get GOAL, SAFE and, in the place of HOME, the help text. Null
    /// hides the topic's block.
    /// </summary>
    private static string? TeamTokenOf(RuleType rule, string topic) => (topic, rule) switch
    {
        (_, RuleType.DASH_DEATH) => null,
        ("GOAL", RuleType.RUSH) => "RULES_2V2_RUSH_GOAL",
        ("GOAL", _) => "RULES_2V2_GOAL",
        ("HOME", not RuleType.RUSH) => "RULES_2V2_HELP",
        ("SAFE", _) => "RULES_2V2_SAFE",
        _ => null,
    };

    /// <summary>Shows arrows to where there is more to read.</summary>
    private void OnScrollValueChanged()
    {
        // With a range of 300, the up arrow shows beyond 24 and the down arrow below 276. With a
        // range of 0, neither shows.
        var (at, end) = (contentTransform.Offset.Y, contentTransform.Range.Y);
        UpArrow.SetActive(at > EndsAt);
        DownArrow.SetActive(at < end - EndsAt);
    }
}

/// <summary>Explains the rules of the game in progress, with the others to leaf through.</summary>
public sealed class RulesInfoPopUp : PopupBase, IPopupEnable
{
    /// <summary>
    /// The order in which the arrows leaf. A rule that isn't in it, such as PARCHEESI, has no
    /// neighbours and so gets no arrows.
    /// </summary>
    private static readonly RuleType[] RuleModeOrder = [RuleType.CLASSIC, RuleType.RUSH, RuleType.BOLT, RuleType.DASH_DEATH];

    [Bound] private RulesPage Page = null!;
    [Bound] private Button Prev = null!;
    [Bound] private Button Next = null!;
    [Bound] private Label RuleName = null!;
    private RuleType ruleSelected;

    protected override void OnCreated()
    {
        Prev.Clicked += () => SwitchRules(-1);
        Next.Clicked += () => SwitchRules(1);
    }

    public void OnPopupEnable() => ShowRules(GameController.Instance.RuleType);

    public void ShowRules(RuleType rule)
    {
        // Set before the arrows are worked out, because Neighbour starts from this field.
        ruleSelected = rule;
        Page.Show(rule);
        RuleName.UpdateTokenAndRefresh(RulesPage.NameOf(rule));
        Prev.Object.SetActive(Neighbour(-1) != null);
        Next.Object.SetActive(Neighbour(1) != null);
    }

    /// <summary>The nearest rule that is offered before (-1) or after (1) the present one.</summary>
    private RuleType? Neighbour(int side)
    {
        // Walks from the present rule towards one side and skips rules whose experiment is off.
        // From BOLT at 2 with side -1 it tries RUSH at 1, then CLASSIC at 0. Without a current
        // user the comparison with true fails for each, so the result is null.
        var at = Array.IndexOf(RuleModeOrder, ruleSelected);
        if (at < 0) return null;
        for (at += side; at >= 0 && at < RuleModeOrder.Length; at += side)
            if (UserController.GetCurrentUser()?.IsRuleExperimentOn(RuleModeOrder[at]) == true) return RuleModeOrder[at];
        return null;
    }

    private void SwitchRules(int side)
    {
        // The count carries the rule of the running game, not the rule on the page.
        TW.StatsController.CountV2("button", 1, "rules_popup", "arrow", "", "", $"{GameController.Instance.RuleType}");
        SoundManager.Instance.PlayClickSound();
        if (Neighbour(side) is { } rule) ShowRules(rule);
    }
}

/// <summary>Explains games of teams on two pages: what partners do for each other, and the rules that hold for everybody.</summary>
public abstract class TeamRulesPopup : PopupBase
{
    [Bound] private RulesPage Page = null!;
    [Bound] private Button Arrow1 = null!;
    [Bound] private Button Arrow2 = null!;
    /// <summary>
    /// Kept so that the arrows can change the page without being told the rule again.
    /// </summary>
    protected RuleType ruleType_ { get; private set; }

    /// <summary>
    /// An override must call this one, or the arrows do nothing.
    /// </summary>
    protected override void OnCreated()
    {
        Arrow1.Clicked += SwitchRules;
        Arrow2.Clicked += SwitchRules;
    }

    protected void ShowTeamPage(RuleType rule)
    {
        ruleType_ = rule;
        Show(true);
    }

    private void Show(bool forTeams)
    {
        Page.Show(ruleType_, forTeams);
        // One arrow shows per page. Arrow1 being active also marks the partner page, and
        // SwitchRules relies on that.
        Arrow1.Object.SetActive(forTeams);
        Arrow2.Object.SetActive(!forTeams);
    }

    private void SwitchRules()
    {
        TW.StatsController.CountV2("button", 1, "rules_popup_2v2", "arrow", "", "", $"{GameController.Instance.RuleType}");
        SoundManager.Instance.PlayClickSound();
        // There is no separate field for the page: Arrow1 is active on the partner page, so its
        // negation asks for the other one.
        Show(!Arrow1.Object.ActiveSelf);
    }
}

/// <summary>The <see cref="TeamRulesPopup"/> during a game of teams.</summary>
public sealed class RulesInfo2v2 : TeamRulesPopup, IPopupEnable
{
    public void OnPopupEnable() => ShowRules(GameController.Instance.RuleType);
    public void ShowRules(RuleType rule) => ShowTeamPage(rule);
}

/// <summary>Explains the rules of every game, from the start popup.</summary>
public sealed class RulesInfoPopUpV2 : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private RulesPage Page = null!;
    [Bound] private RuleSelectionView ruleSelectionView = null!;
    private RuleType ruleSelected;
    private GameType _gameType;

    /// <summary>
    /// Used for the statistics alone; a game type without a name here is counted with an empty one.
    /// </summary>
    private string GameName => _gameType switch
    {
        GameType.TYPE_2v2 => "2v2",
        GameType.TYPE_PRIVATE => "friends",
        GameType.TYPE_1v1 or GameType.TYPE_4p => "online",
        _ => "",
    };

    public void ShowRules(RuleType rule, GameType gameType) => (ruleSelected, _gameType) = (rule, gameType);

    protected override void OnCreated()
    {
        ruleSelectionView.hideInfo();
        ruleSelectionView.RulePicked += OnRulePick;
    }

    protected override void OnStarted() =>
        PopupComponent.CloseButton!.Clicked += () => TW.StatsController.CountV2("button", 1, "game_mode_info", GameName, "close");

    public void OnPopupEnable()
    {
        ruleSelectionView.RefreshView(GameType.NONE, TeamPartnerType.NONE);
        TW.StatsController.CountV2("popup", 1, "game_mode_info", "show", GameName);
        // Opening takes the same path as a pick, so it also counts a button and plays the click.
        OnRulePick(ruleSelected);
    }

    public void OnPopupDisable() => TW.StatsController.CountV2("popup", 1, "game_mode_info", "hide", GameName);

    private void OnRulePick(RuleType rule)
    {
        TW.StatsController.CountV2("button", 1, "game_mode_info", GameName, $"{rule}");
        SoundManager.Instance.PlayClickSound();
        // Overwrites what ShowRules stored, so enabling the popup again without a new ShowRules
        // starts from the last pick.
        ruleSelected = rule;
        Page.Show(rule);
        ruleSelectionView.OnSelection(rule);
    }
}

/// <summary>The <see cref="TeamRulesPopup"/> from the start popup.</summary>
public sealed class RulesInfo2v2V2 : TeamRulesPopup, IPopupEnable, IPopupDisable
{
    [Bound] private RuleSelectionView ruleSelectionView = null!;
    /// <summary>
    /// Picks leave this unchanged, unlike in RulesInfoPopUpV2: enabling again starts from the rule
    /// that ShowRules gave.
    /// </summary>
    private RuleType firstRule_;
    private GameType _gameType;
    private TeamPartnerType _partnerType;

    public void ShowRules(RuleType rule, GameType gameType, TeamPartnerType partnerType) =>
        (firstRule_, _gameType, _partnerType) = (rule, gameType, partnerType);

    protected override void OnCreated()
    {
        // Connects the two page arrows, which the base class owns.
        base.OnCreated();
        ruleSelectionView.hideInfo();
        ruleSelectionView.RulePicked += OnRulePick;
    }

    protected override void OnStarted() =>
        PopupComponent.CloseButton!.Clicked += () => TW.StatsController.CountV2("button", 1, "game_mode_info", "2v2", "close");

    public void OnPopupEnable()
    {
        ruleSelectionView.RefreshView(_gameType, _partnerType);
        TW.StatsController.CountV2("popup", 1, "game_mode_info", "show", "2v2");
        OnRulePick(firstRule_);
    }

    public void OnPopupDisable() => TW.StatsController.CountV2("popup", 1, "game_mode_info", "hide", "online");

    private void OnRulePick(RuleType rule)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "game_mode_info", "2v2", $"{rule}");
        // A pick leads back to the partner page, even from the general rules.
        ShowTeamPage(rule);
        ruleSelectionView.OnSelection(rule);
    }
}
