namespace Duzu;

/// <summary>The picture of what the team has built: it appears, moves now and then, answers a touch, and gives way to the next one.</summary>
public sealed class EventStageView : Component
{
    private enum AnimationState { NONE, ENTRY, CREATIVE, EXIT }

    [Bound] private Picture Scene = null!;
    /// <summary>The figure that speaks for the team.</summary>
    [Bound] private SceneObject Mascot = null!;
    private EventStageTemplate m_progressTemplate = new();
    private AnimationState m_currentState;
    private Action? after_, m_onViewClicked;
    private Voice? m_animationAudio;

    private Animator m_animator => GetComponent<Animator>()!;

    /// <summary>Whether a touch shows a tip on what to do.</summary>
    internal bool showTooltip { private get; set; } = true;

    protected override void OnCreated()
    {
        m_animator.Finished += _ =>
        {
            var after = after_;
            after_ = null;
            after?.Invoke();
        };
        GetComponent<Button>()!.Clicked += OnViewClicked;
    }

    /// <param name="onViewClicked">Called for a touch while nothing else happens.</param>
    public void Init(EventStageTemplate progressTemplate, string? art, Action? onViewClicked = null)
    {
        (m_progressTemplate, m_onViewClicked) = (progressTemplate, onViewClicked);
        Scene.Art = art ?? "";
    }

    /// <summary>Plays a clip, and calls the action when it ends; at once, when there is no such clip.</summary>
    private void PlayAnim(AnimationClipInfo? clip, Action after)
    {
        // The next movement may be waiting: it would take the place of this clip.
        Cancel(nameof(PlayNext));
        after_ = null;
        if (clip is not { Name.Length: > 0 } || !m_animator.Play(clip.Name))
        {
            after();
            return;
        }
        after_ = after;
        if (clip.Audio.Length > 0) Log.Watch(PlayAudio(clip.Audio));
    }

    private async Task PlayAudio(string name)
    {
        m_animationAudio?.Stop();
        m_animationAudio = await SoundManager.Instance.PlaySoundAsync(name, SOUNDPOOL.COMMON);
    }

    protected override void OnDestroyed() => m_animationAudio?.Stop();

    public void PlayEntry(Action callback)
    {
        (m_currentState, m_animator.IsDecoration) = (AnimationState.ENTRY, false);
        PlayAnim(m_progressTemplate.EntryAnimation, () =>
        {
            callback();
            PlayCreatives(false);
        });
    }

    public void PlayExit(Action callback)
    {
        (m_currentState, m_animator.IsDecoration) = (AnimationState.EXIT, false);
        PlayAnim(m_progressTemplate.ExitAnimation, () =>
        {
            Object.Destroy();
            callback();
        });
    }

    /// <summary>Plays the picture's movements one after the other, for as long as it's shown.</summary>
    public void PlayCreatives(bool interactive)
    {
        (m_currentState, m_animator.IsDecoration) = (AnimationState.CREATIVE, !interactive);
        if (Pick(Array.FindAll(m_progressTemplate.CreativeAnimations, clip => clip.Interactive || !interactive)) is { } clip)
            PlayAnim(clip, () => Schedule(PlayNext, .1f));
    }

    /// <summary>Plays the picture's next movement, but waits as long as decorations rest because nobody touches the game.</summary>
    private void PlayNext()
    {
        if (Stage.IsStill) Schedule(PlayNext, 1);
        else PlayCreatives(false);
    }

    private static AnimationClipInfo? Pick(AnimationClipInfo[] clips)
    {
        if (clips.Length < 2) return clips.FirstOrDefault();
        var left = Random.Shared.NextSingle() * clips.Sum(clip => clip.Probability);
        return Array.Find(clips, clip => (left -= clip.Probability) <= 0);
    }

    /// <summary>Shows a tip: to bring friends while the team has free seats, and otherwise to turn the wheel.</summary>
    public void ShowToolTip() =>
        Tooltip.Show(Mascot, CoOpController.Instance is var coOp && coOp.GetTeammatesCount() < coOp.GetMaxTeamSize() ? "BRING_FRIENDS" : "COOP_RULE_TURN");

    private void OnViewClicked()
    {
        if (m_currentState != AnimationState.CREATIVE) return;
        if (showTooltip) ShowToolTip();
        PlayCreatives(true);
        Log.Tell(m_onViewClicked);
    }
}

/// <summary>The scene of the team event, with what the team has built.</summary>
public sealed class PopupTheme : Component
{
    [Bound] private Picture m_baseImage = null!;
    [Bound] private SceneObject m_stageAssetParent = null!;
    private Action? m_onStageViewClicked;
    private int m_milestoneIndexSet = -1;
    private bool showTooltip_ = true;

    public EventStageView? m_currentMilestoneAnimation { get; private set; }

    private static CoOpThemeAssets Theme => CoOpController.Instance.Theme;

    public void Init(Action onStageViewClicked) => m_onStageViewClicked = onStageViewClicked;

    public void Clear()
    {
        if (m_currentMilestoneAnimation.Exists()) m_currentMilestoneAnimation.Object.Destroy();
        (m_currentMilestoneAnimation, m_milestoneIndexSet) = (null, -1);
    }

    public void ShowToolTip()
    {
        if (m_currentMilestoneAnimation.Exists()) m_currentMilestoneAnimation.ShowToolTip();
    }

    /// <summary>Sets whether a touch shows a tip: whoever has completed the event has nothing left to do.</summary>
    public void SetTooltipShow(bool show)
    {
        showTooltip_ = show;
        if (m_currentMilestoneAnimation.Exists()) m_currentMilestoneAnimation.showTooltip = show;
    }

    public void SetTheme() => m_baseImage.Art = Theme.ArtOf(Theme.Asset?.Background ?? "") ?? "";

    /// <summary>Shows what the team has built at a milestone. Without pictures it calls back at once.</summary>
    /// <param name="milestoneIndex">The number of milestones reached.</param>
    /// <param name="skipEntry">Whether to leave out the animation with which the picture appears.</param>
    /// <param name="callback">Called when the picture has appeared.</param>
    public void SetMilestoneStage(int milestoneIndex, bool skipEntry, Action callback)
    {
        if (milestoneIndex == m_milestoneIndexSet || Theme.Asset?.EventStageTemplates is not { Length: > 0 } stages)
        {
            callback();
            return;
        }
        m_milestoneIndexSet = milestoneIndex;
        var next = stages[Math.Min(milestoneIndex, stages.Length - 1)];
        if (m_currentMilestoneAnimation.Exists()) m_currentMilestoneAnimation.PlayExit(() => SetMilestoneStageInternal(next, skipEntry, callback));
        else SetMilestoneStageInternal(next, skipEntry, callback);
    }

    private void SetMilestoneStageInternal(EventStageTemplate template, bool skipEntry, Action callback)
    {
        var stage = m_currentMilestoneAnimation = Views.Create("Widgets/EventStageView", m_stageAssetParent).GetComponent<EventStageView>()!;
        stage.Init(template, Theme.ArtOf(template.Template), m_onStageViewClicked);
        stage.showTooltip = showTooltip_;
        if (!skipEntry)
        {
            stage.PlayEntry(callback);
            return;
        }
        stage.PlayCreatives(false);
        callback();
    }
}
