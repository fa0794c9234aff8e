/*
 * Explains the rules of play as pages of texts, whose tokens are built from a rule and a topic.
 * RulesPopup fills a page in ShowPage; RulesInfoPopUpV2 lets the player pick the rule from a
 * selection view, RulesInfoPopUp with two arrows during a game. Both override TokenOf to ask
 * TeamRules first in a game of teams, and fall back to the common text where it has none.
 */
namespace Duzu;

/// <summary>One way to play, explained: the goal, a turn, catching, safe places, the way home, extra throws.</summary>
public abstract class RulesPopup : PopupBase
{
    /// <summary>
    /// Label i gets topic i, so the order must match RuleTexts, which may not hold more labels than
    /// there are topics.
    /// </summary>
    private static readonly string[] Topics = ["GOAL", "MOVES", "CAPTURE", "SAFE", "HOME", "EXTRA"];

    [Bound] private Label[] RuleTexts = null!;
    [Bound(Optional = true)] private Picture? BoardPicture = null;

    protected RuleType ruleSelected { get; private set; }

    /// <summary>
    /// The name goes into tokens and pictures alike: BOLT leads to RULES_BOLT_GOAL and
    /// Art/board-bolt. A rule that isn't listed gets the classic texts and picture.
    /// </summary>
    protected static string NameOf(RuleType rule) => rule switch
    {
        RuleType.DASH_DEATH => "DASH",
        RuleType.BOLT or RuleType.RUSH or RuleType.PARCHEESI => $"{rule}",
        _ => "CLASSIC",
    };

    protected virtual string TokenOf(RuleType rule, string topic) => $"RULES_{NameOf(rule)}_{topic}";

    protected void ShowPage(RuleType rule)
    {
        ruleSelected = rule;
        for (var i = 0; i < RuleTexts.Length; i++) RuleTexts[i].UpdateTokenAndRefresh(TokenOf(rule, Topics[i]));
        if (BoardPicture != null) BoardPicture.Art = $"Art/board-{NameOf(rule).ToLowerInvariant()}";
    }
}

/// <summary>The rules of every game, from the start popup.</summary>
public sealed class RulesInfoPopUpV2 : RulesPopup, IPopupEnable, IPopupDisable
{
    [Bound] private RuleSelectionView ruleSelectionView = null!;
    private GameType _gameType;
    private TeamPartnerType _partnerType;

    /// <summary>
    /// The &amp;&amp; binds before the ||: a 2v2 game counts whatever the partner type, a private
    /// one just with STRANGERS.
    /// </summary>
    private bool IsTeamGame => _gameType == GameType.TYPE_2v2 || _gameType == GameType.TYPE_PRIVATE && _partnerType == TeamPartnerType.STRANGERS;
    private string GameName => _gameType switch { GameType.TYPE_2v2 => "2v2", GameType.TYPE_PRIVATE => "friends", GameType.TYPE_1v1 or GameType.TYPE_4p => "online", _ => "" };

    protected override string TokenOf(RuleType rule, string topic) => IsTeamGame && TeamRules.TokenOf(rule, topic) is { } token ? token : base.TokenOf(rule, topic);

    public static void Show(RuleType rule, GameType gameType, TeamPartnerType partnerType)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(PopupController.POPUPS.RULES_INFO_POPUPV2);
        // Has to come before ShowPopup, because OnPopupEnable works from the rule, game type and
        // partner type stored here.
        popup?.GetComponent<RulesInfoPopUpV2>()?.ShowRules(rule, gameType, partnerType);
        PopupController.Instance.ShowPopup(popup);
    }

    public void ShowRules(RuleType rule, GameType gameType, TeamPartnerType partnerType)
    {
        (_gameType, _partnerType) = (gameType, partnerType);
        ShowPage(rule);
    }

    protected override void OnCreated()
    {
        ruleSelectionView.hideInfo();
        ruleSelectionView.RulePicked += rule =>
        {
            SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
            OnRulePick(rule);
        };
    }

    public void OnPopupEnable()
    {
        ruleSelectionView.RefreshView(_gameType, _partnerType);
        TW.StatsController.CountV2("popup", 1, "game_mode_info", "show", GameName);
        // Takes the same way as a tap, so that the selection view marks the rule. Opening the
        // popup therefore also counts as a pick in the statistics, but makes no click sound.
        OnRulePick(ruleSelected);
    }

    public void OnPopupDisable() => TW.StatsController.CountV2("popup", 1, "game_mode_info", "hide", GameName);

    private void OnRulePick(RuleType rule)
    {
        TW.StatsController.CountV2("button", 1, "game_mode_info", GameName, $"{rule}");
        ShowPage(rule);
        ruleSelectionView.OnSelection(rule);
    }
}

/// <summary>During a game: its own rules, and the others to leaf through.</summary>
public sealed class RulesInfoPopUp : RulesPopup, IPopupEnable
{
    /// <summary>
    /// The arrows follow this order. A rule that isn't in it, such as PARCHEESI, has no neighbours,
    /// and both arrows disappear.
    /// </summary>
    private static readonly RuleType[] RuleModeOrder = [RuleType.CLASSIC, RuleType.RUSH, RuleType.BOLT, RuleType.DASH_DEATH];

    [Bound] private Button Prev = null!;
    [Bound] private Button Next = null!;
    [Bound] private Label RuleName = null!;

    protected override void OnCreated()
    {
        Prev.Clicked += () => SwitchRules(-1);
        Next.Clicked += () => SwitchRules(1);
    }

    public void OnPopupEnable() => ShowRules(GameController.Instance.RuleType);

    protected override string TokenOf(RuleType rule, string topic) =>
        GameController.Instance.IsTeamGame() && TeamRules.TokenOf(rule, topic) is { } token ? token : base.TokenOf(rule, topic);

    public void ShowRules(RuleType rule)
    {
        ShowPage(rule);
        RuleName.UpdateTokenAndRefresh(NameOf(rule));
        // Neighbour starts from ruleSelected, so the arrows can be set only after ShowPage has
        // stored the new rule.
        Prev.Object.SetActive(Neighbour(-1) != null);
        Next.Object.SetActive(Neighbour(1) != null);
    }

    /// <summary>The next rule on that side that is offered.</summary>
    private RuleType? Neighbour(int side)
    {
        var at = Array.IndexOf(RuleModeOrder, ruleSelected);
        if (at < 0) return null;
        // Passes over rules that are switched off: from CLASSIC, with RUSH off and BOLT on, side 1
        // gives BOLT. The search stops at the ends instead of wrapping round, and without a user
        // it finds nothing.
        for (at += side; at >= 0 && at < RuleModeOrder.Length; at += side)
            if (UserController.GetCurrentUser()?.IsRuleExperimentOn(RuleModeOrder[at]) == true) return RuleModeOrder[at];
        return null;
    }

    private void SwitchRules(int side)
    {
        // Reports the rule that is being played, not the page that the player has leafed to.
        TW.StatsController.CountV2("button", 1, "rules_popup", "arrow", "", "", $"{GameController.Instance.RuleType}");
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        if (Neighbour(side) is { } rule) ShowRules(rule);
    }
}

/// <summary>In a game of teams, what partners do for each other comes in the place of what everybody knows.</summary>
internal static class TeamRules
{
    /// <summary>
    /// The first arm that fits wins, so the goal of RUSH must stand before the general one. Null
    /// keeps the common text, as for HOME in RUSH.
    /// </summary>
    public static string? TokenOf(RuleType rule, string topic) => (topic, rule) switch
    {
        ("GOAL", RuleType.RUSH) => "RULES_2V2_RUSH_GOAL",
        ("GOAL", _) => "RULES_2V2_GOAL",
        ("HOME", not RuleType.RUSH) => "RULES_2V2_HELP",
        ("SAFE", _) => "RULES_2V2_SAFE",
        _ => null,
    };
}
