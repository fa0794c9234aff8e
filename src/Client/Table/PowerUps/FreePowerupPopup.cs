using System.Numerics;

namespace Duzu;

/// <summary>In some games the first power-up is a present.</summary>
public sealed class ActionShowFreePowerupPopup : BoardAction
{
    public static ActionShowFreePowerupPopup Create() => new();

    public override bool IsQueueable() => false;

    public override void Start()
    {
        if (Game?.GetMyPlayer() is not { freePowerupPerkClaimed: true, PowerupPrice: 0, PowerupCount: > 0 } || !PersistentComponent.Exists() || UserController.GetCurrentUser() is not { } user
            || user.GamesPLayed - DuzuCache.LastFreePowerupSeenGamePlay <= PowerUpsFeature.FreePowerupCooldown) return;
        DuzuCache.LastFreePowerupSeenGamePlay = user.GamesPLayed;
        TWLogger.LogAnalyticsEvent("free_pu_lasped_user");
        PersistentComponent.PowerupLayer.ShowGift();
    }
}

/// <summary>A power-up as a present: it shows itself above the board, and flies to the button that it's used with. Nobody has to wait for it.</summary>
public sealed class FreePowerupPopup : Component
{
    private const float Appear = .35f, Read = 1, Stay = 2.6f, Flight = .55f;

    [Bound] private Frame m_powerupIcon = null!;
    [Bound] private CanvasGroup m_otherThanIcon = null!;
    [Bound] private Label Info = null!;

    private Vector2 place_;
    private double readAt_;
    /// <summary>Where it flies to; null as soon as it does.</summary>
    private Frame? m_targetPowerupIcon;
    private Action? m_onComplete;

    protected override void OnCreated() => place_ = m_powerupIcon.AnchoredPosition;

    /// <param name="from">Where it lay.</param>
    /// <param name="onComplete">It has arrived.</param>
    public void Init(Frame board, Frame target, string token, Vector2? from = null, Action? onComplete = null)
    {
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_UNLOCK, SOUNDPOOL.COMMON);
        Object.SetActive(true);
        Info.UpdateTokenAndRefresh(token);
        (Frame.Position, Frame.Scale, m_otherThanIcon.Opacity) = (from ?? board.WorldBounds.Center, new(.4f), 1);
        Frame.Move(board.WorldBounds.Center, Appear).Ease(Ease.OutQuad).CompleteWhenStopped();
        (m_powerupIcon.AnchoredPosition, m_powerupIcon.Scale) = (place_, Vector2.One);
        Frame.Scale(1, Appear).Ease(Ease.OutBack).CompleteWhenStopped();
        readAt_ = Clock.Time + Read;
        CancelAll();
        (m_targetPowerupIcon, m_onComplete) = (target, onComplete);
        Schedule(SettlePowerupButtonAndHide, Stay);
    }

    /// <summary>Whoever plays on has seen it.</summary>
    protected override void OnFrame()
    {
        if (Clock.Time > readAt_ && Stage.Pointers.Touches.Any(touch => touch.Phase == PointerPhase.Up)) SettlePowerupButtonAndHide();
    }

    private void SettlePowerupButtonAndHide()
    {
        if (m_targetPowerupIcon is not { } target) return;
        m_targetPowerupIcon = null;
        m_otherThanIcon.Fade(0, .2f);
        m_powerupIcon.Scale(target.WorldBounds.Width / m_powerupIcon.WorldBounds.Width, Flight).Ease(Ease.InQuad);
        m_powerupIcon.Move(target.WorldBounds.Center, Flight).Ease(Ease.InBack).OnComplete(() =>
        {
            Object.SetActive(false);
            m_onComplete?.Invoke();
        }).CompleteWhenStopped();
    }
}
