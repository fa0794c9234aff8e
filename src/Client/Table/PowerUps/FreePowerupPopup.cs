using System.Numerics;

namespace Duzu;

/// <summary>Shows that the first power-up of this game is a present, if it is.</summary>
public sealed class ActionShowFreePowerupPopup : BoardAction
{
    public static ActionShowFreePowerupPopup Create() => new();

    public override void Start()
    {
        if (Game?.GetMyPlayer() is not { freePowerupPerkClaimed: true, PowerupPrice: 0, PowerupCount: > 0 } || !PersistentComponent.Exists()
            || UserController.GetCurrentUser() is not { } user
            || user.GamesPLayed - DuzuCache.LastFreePowerupSeenGamePlay <= PowerUpsFeature.FreePowerupCooldown) return;
        DuzuCache.LastFreePowerupSeenGamePlay = user.GamesPLayed;
        TWLogger.LogAnalyticsEvent("free_pu_lasped_user");
        PersistentComponent.PowerupLayer.ShowGift();
    }
}

/// <summary>Shows the first power-ups, which have been fetched from the board.</summary>
public sealed class ActionShowPowerupIntroPopup : BoardAction
{
    private Vector2 m_introSourceWorldPosition;

    public static ActionShowPowerupIntroPopup Create(Vector2 sourceIcon) => new() { m_introSourceWorldPosition = sourceIcon };

    public override void Start()
    {
        if (PersistentComponent.Exists()) PersistentComponent.PowerupLayer.ShowIntro(m_introSourceWorldPosition);
    }
}

/// <summary>Shows a power-up at the player's own seat, and lets it fly to the button for power-ups. The board stays in sight.</summary>
public abstract class ShownPowerup : Component
{
    private const float SizeOnButton = .43f;

    [Bound] protected Frame m_powerupIcon = null!;
    /// <summary>The rays around the icon's place.</summary>
    [Bound] protected Frame Rays = null!;
    [Bound] private CanvasGroup m_otherThanIcon = null!;

    /// <summary>The button to which the icon flies; null as soon as it's on its way.</summary>
    private Frame? m_targetPowerupIcon;
    private Action? m_onComplete;
    private TableLayout table_ = null!;

    private PlayerComponent? Seat => Object.GetComponentInParent<PowerupLayer>()!.Seat;

    /// <summary>Holds back the hand at the die, which would lie half behind this.</summary>
    protected override void OnFrame() => Seat?.HoldHandBack();
    protected override void OnDisabled() => Seat?.ShowHandAfterPowerupTooltipIfApplicable();

    protected void Show(TableLayout table, Frame targetIcon, Action? onComplete)
    {
        CancelAll();
        (table_, m_targetPowerupIcon, m_onComplete) = (table, targetIcon, onComplete);
        Object.SetActive(true);
        m_otherThanIcon.Opacity = 1;
        Stand();
    }

    protected override void OnEnabled() => Follow(Stage.Reshaped, Stand);

    private void Stand()
    {
        GetComponent<Looks>()!.Set("beside", table_.PlaceAtOwnSeat(Frame, PowerupLayer.BroadHeight));
        if (m_targetPowerupIcon == null) return;
        Tweens.Kill(m_powerupIcon);
        (m_powerupIcon.Position, m_powerupIcon.Scale) = (Rays.Position, Vector2.One);
    }

    /// <returns>False when the icon is on its way already.</returns>
    protected bool FlyToButton(float delay, float time)
    {
        if (m_targetPowerupIcon is not { } target) return false;
        m_targetPowerupIcon = null;
        CancelAll();
        Tweens.Kill(m_powerupIcon);
        m_otherThanIcon.Fade(0, .2f);
        m_powerupIcon.Scale(SizeOnButton, time).Delay(delay);
        m_powerupIcon.Move(target.WorldBounds.Center, time).Delay(delay).Ease(Ease.InBack).OnComplete(() =>
        {
            Object.SetActive(false);
            m_onComplete?.Invoke();
        }).CompleteWhenStopped();
        return true;
    }
}

/// <summary>Shows a power-up as a present. Nobody has to wait for it.</summary>
public sealed class FreePowerupPopup : ShownPowerup
{
    private const float Stays = 5, Pulse = .5f, BeforeFlight = .5f, Flight = 1.5f;

    [Bound] private Button m_collectButton = null!;
    /// <summary>Shown when there are two dice to choose from among the power-ups.</summary>
    [Bound] private SceneObject m_multiRollImg = null!;

    public void Init(TableLayout table, Frame targetIcon)
    {
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_UNLOCK, SOUNDPOOL.COMMON);
        Show(table, targetIcon, null);
        m_multiRollImg.SetActive(MultiRollController.IsMultirollEnabled);
        m_collectButton.Frame.Scale = Vector2.One;
        m_collectButton.Frame.Scale(1.2f, Pulse).Ease(Ease.InOutSine).Yoyo();
        Schedule(SettlePowerupButtonAndHide, Stays);
    }

    private void OnCollectButtonClicked() => Collect("collect");
    private void OnPopupClicked() => Collect("popup_click");

    private void Collect(string pressed)
    {
        TW.StatsController.CountV2("button", 1, pressed, nameof(FreePowerupPopup));
        SoundManager.Instance.PlayClickSound();
        SettlePowerupButtonAndHide();
    }

    private void SettlePowerupButtonAndHide()
    {
        Tweens.Kill(m_collectButton.Frame);
        FlyToButton(BeforeFlight, Flight);
    }
}

/// <summary>Shows the first power-ups: their icon comes from the cell where it lay, stays for a moment, and flies to the button for power-ups.</summary>
public sealed class PowerupIntroPopup : ShownPowerup
{
    private const float StartScale = .3f, BeforeFlight = .1f, Appears = .4f, Stays = 3.5f, Flight = .5f;

    public void Init(TableLayout table, Vector2 sourceWorldPos, Frame targetIcon, Action onComplete)
    {
        Show(table, targetIcon, onComplete);
        PositionIconAtSource(sourceWorldPos);
    }

    private void PositionIconAtSource(Vector2 sourceWorldPos)
    {
        (m_powerupIcon.Position, m_powerupIcon.Scale) = (sourceWorldPos, new(StartScale));
        m_powerupIcon.Move(Rays.Position, Appears).Delay(BeforeFlight);
        m_powerupIcon.Scale(1, Appears).Delay(BeforeFlight).Ease(Ease.OutBack)
            .OnComplete(() => SoundManager.Instance.PlaySound(SOUNDS.POWER_UP_ACTIVATE, SOUNDPOOL.GAME));
        Schedule(SettlePowerupButtonAndHide, BeforeFlight + Appears + Stays);
    }

    private void SettlePowerupButtonAndHide()
    {
        if (FlyToButton(0, Flight)) SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_GLOW_RESULT_SCREEN, SOUNDPOOL.COMMON);
    }
}
