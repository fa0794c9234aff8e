using System.Collections;
using SkiaSharp;

namespace Duzu;

public enum RuleTimerState { NONE = 0, WaitingForStart = 1, BetweenStartAndEnd = 2, AfterEnd = 3 }

/// <summary>The button of one rule: open, locked, announced, or open for a while with the time counting down.</summary>
public sealed class BaseRuleSelectionButton : Component
{
    private const string LockArt = "Art/lock";
    private const float SelectedScale = 1.2f, GrowTime = .16f;
    private const float ShineInterval = 2.8f, ShineTime = .8f, ShinePast = 1.2f;
    private static readonly SKColor shineColor_ = new(0xFF, 0xC5, 0x63, 200);

    public RuleType Rule;
    /// <summary>The picture of the rule while it isn't locked.</summary>
    public string RuleArt = "";
    [Bound] private Label Note = null!;
    [Bound] private Picture Icon = null!;
    [Bound] private SceneObject RedDot = null!;
    private Routine? countdown_;
    private Tween? shine_;

    internal event Action<BaseRuleSelectionButton>? Clicked;
    internal event Action<RuleType, RuleTimerState>? TimerStateChanged;

    /// <summary>Set for a rule that can't be played in this version.</summary>
    public RuleUIState? NonLiveState { get; private set; }
    private Toggle Toggle => GetComponent<Toggle>()!;

    protected override void OnCreated() => Toggle.Changed += isOn => { if (isOn) Clicked?.Invoke(this); };
    protected override void OnDisabled()
    {
        countdown_ = null;
        ShowShine(false);
    }

    /// <summary>Lets light run over a rule that the player has never chosen.</summary>
    public void ShowShine(bool show)
    {
        TweenUtils.CleanupTween(ref shine_);
        var face = GetComponent<Shape>()!;
        face.Material = null;
        if (!show || !Object.IsActive) return;
        var light = face.Material = Materials.Load(Materials.Shine)!.Copy().Set("Color", shineColor_);
        shine_ = Tween.Number(0f, ShineInterval, ShineInterval, time => light.Set("Phase", Math.Min(ShinePast, time / ShineTime)))
            .Ease(Engine.Ease.Linear).Loop().Target(this);
    }

    public void ActivateTick(bool enabled)
    {
        Toggle.SetSilently(enabled);
        var size = enabled && ExperimentController.Variant(ExperimentNames.DUZU_GAME_JOIN_REVAMP) is 4 or 5 ? SelectedScale : 1;
        if (Icon.Frame.Scale.X != size) Icon.Frame.Scale(size, GrowTime).Ease(Ease.OutBack);
    }

    private void Say(string token, string name, string value)
    {
        Note.Object.SetActive(true);
        Note.UpdateTokenAndRefresh(token, (name, value));
    }

    /// <summary>Shows whether the player's level locks the rule, in place of anything that the button said before.</summary>
    public void UpdateLevelLock(bool locked, int lockLevel)
    {
        ComponentExtensions.StopSafely(ref countdown_);
        NonLiveState = null;
        Icon.Art = locked ? LockArt : RuleArt;
        Note.Object.SetActive(false);
        if (locked) Say("MODE_UNLOCK", "NUM", $"{lockLevel}");
    }

    public void SetInteractibility(bool interactable) => Toggle.Interactable = interactable;
    /// <summary>Marks a rule that the player hardly knows.</summary>
    public void ShowRedDot(bool show) => RedDot.SetActive(show);

    public void SetNonLiveState(RuleUIState state)
    {
        NonLiveState = state;
        Say(state == RuleUIState.PROMOTION ? "COMING_SOON_TEXT_TOKEN" : "RULE_UPDATE_TOKEN", "", "");
    }

    /// <param name="timeWindow">When the rule opens and closes; null for always.</param>
    public void RefreshTimer(DateTime[]? timeWindow)
    {
        var state = StateOf(timeWindow);
        if (state is RuleTimerState.WaitingForStart or RuleTimerState.AfterEnd) Icon.Art = LockArt;
        if (state is RuleTimerState.WaitingForStart or RuleTimerState.BetweenStartAndEnd && Object.IsActive)
            countdown_ = StartRoutine(UpdateModeTimer(timeWindow!, state));
    }

    // The second that has begun counts: a rule is open or closed when the player's record says so, too.
    private static long SecondsUntil(DateTime time) => (long)(time - Clock.UtcNow).TotalSeconds + 1;

    private static RuleTimerState StateOf(DateTime[]? window)
    {
        if (window == null || window[1] == DateTime.MaxValue) return RuleTimerState.NONE;
        return SecondsUntil(window[0]) > 0 ? RuleTimerState.WaitingForStart
            : SecondsUntil(window[1]) > 0 ? RuleTimerState.BetweenStartAndEnd
            : RuleTimerState.AfterEnd;
    }

    private IEnumerator UpdateModeTimer(DateTime[] window, RuleTimerState state)
    {
        while (StateOf(window) == state)
        {
            var left = SecondsUntil(window[state == RuleTimerState.WaitingForStart ? 0 : 1]);
            Say(state == RuleTimerState.WaitingForStart ? "MODE_OPEN_TIME" : "MODE_CLOSES_SHORT", "TIME", LobbyCard.TimeText(left));
            yield return Wait.RealSeconds(1);
        }
        countdown_ = null;
        TimerStateChanged?.Invoke(Rule, StateOf(window));
    }
}
