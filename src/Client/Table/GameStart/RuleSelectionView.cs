namespace Duzu;

/// <summary>
/// A row with a button for each rule. It shows what the server offers and the player's level opens; private tables and
/// games with a friend ignore the levels.
/// </summary>
public sealed class RuleSelectionView : Component
{
    [Bound] private BaseRuleSelectionButton[] Rules = null!;
    private GameType gameType;
    private TeamPartnerType partnerType;
    private bool isInformation_;
    private RuleType selected_;

    /// <summary>Called when the player has tapped a rule that can be played.</summary>
    public event Action<RuleType>? RulePicked;
    /// <summary>Called when the time window of a rule has opened or closed.</summary>
    public event Action<RuleType, RuleTimerState>? RuleTimerStateChanged;
    /// <summary>Called when the player has tapped a rule that is only announced, or needs a newer version of the game.</summary>
    public event Action<RuleType, RuleUIState>? UnavailableRuleClicked;

    private static UserModel? User => UserController.GetCurrentUser();

    protected override void OnCreated()
    {
        foreach (var rule in Rules)
        {
            rule.Clicked += OnRuleSelectionClick;
            rule.TimerStateChanged += (type, state) => RuleTimerStateChanged?.Invoke(type, state);
        }
    }

    /// <summary>Shows plain buttons, for popups that explain the rules: nothing is locked, nothing counts down.</summary>
    public void hideInfo() => isInformation_ = true;

    public void RefreshView(GameType newGameType, TeamPartnerType newPartnerType)
    {
        (gameType, partnerType) = (newGameType, newPartnerType);
        foreach (var rule in Rules) Refresh(rule);
    }

    private bool IsOffered(RuleType rule)
    {
        if (User is not { } user) return rule == RuleType.CLASSIC;
        // There is no Dash for teams.
        var isTeamGame = gameType == GameType.TYPE_2v2 || gameType == GameType.TYPE_PRIVATE && partnerType == TeamPartnerType.STRANGERS;
        return user.IsRuleAvailable(rule) && user.RuleState(rule) != RuleUIState.NONE && !user.IsModeExpired(rule)
            && !(isTeamGame && rule == RuleType.DASH_DEATH);
    }

    private void Refresh(BaseRuleSelectionButton button)
    {
        var rule = button.Rule;
        button.Object.SetActive(IsOffered(rule));
        if (!button.Object.ActiveSelf || User is not { } user) return;
        var isLocked = !isInformation_ && gameType != GameType.TYPE_PRIVATE && partnerType != TeamPartnerType.FRIENDS && user.IsLevelLocked(rule);
        button.UpdateLevelLock(isLocked, user.GetRuleUnlockLevel(rule));
        var isLive = user.RuleState(rule) is not (RuleUIState.PROMOTION or RuleUIState.UPDATE);
        var isPlayable = isLive && !isLocked && (isInformation_ || user.IsModeStarted(rule) && !user.IsModeExpired(rule));
        button.SetInteractibility(isPlayable || !isLive);
        button.ShowRedDot(isPlayable && !isInformation_ && user.ShowRedDot(rule));
        button.ShowShine(isPlayable && !isInformation_ && user.ShowRuleShine(rule));
        if (!isLive) button.SetNonLiveState(user.RuleState(rule));
        else if (!isLocked && !isInformation_) button.RefreshTimer(user.GetRuleTimeWindow(rule));
    }

    public void OnSelection(RuleType ruleType)
    {
        selected_ = ruleType;
        foreach (var rule in Rules) rule.ActivateTick(rule.Rule == ruleType);
    }

    private void OnRuleSelectionClick(BaseRuleSelectionButton button)
    {
        if (button.NonLiveState is { } state)
        {
            OnSelection(selected_);
            UnavailableRuleClicked?.Invoke(button.Rule, state);
        }
        else
        {
            if (!isInformation_) User?.OnRuleShineClick(button.Rule);
            button.ShowShine(false);
            RulePicked?.Invoke(button.Rule);
        }
    }
}
