using System.Collections;
using SkiaSharp;

namespace Duzu;

/// <summary>The lock of a Bolt seat, and how it opens: first the lock, then cell after cell of the home lane.</summary>
public sealed class BoltHomeLaneAnimBase : Component
{
    [Bound] private Animator m_LaneLockAnimatorComp = null!, m_HomeLaneAnimatorComp = null!;
    [Bound] private Picture m_LockIcon = null!, m_HomeFinishTile = null!, m_HomeArrowTile = null!;
    [Bound] private Picture[] m_HomeLaneTiles = [];
    /// <summary>The animation that is being waited for.</summary>
    private Animator? m_AnimComp;
    private Action? unlocked_;

    public void UpdateColor(SKColor inColor)
    {
        foreach (var tile in m_HomeLaneTiles) DuzuCell.Paint(tile, inColor);
        m_HomeFinishTile.Color = m_HomeArrowTile.Color = DuzuCell.getLaneColor(inColor);
    }

    public void UpdateLockStatus(bool inStatus) => m_LockIcon.Object.SetActive(inStatus);

    public void UpdateLaneAnimStatus(bool inAnimStatus)
    {
        UpdateLockStatus(inAnimStatus);
        m_LaneLockAnimatorComp.Object.SetActive(false);
        m_HomeLaneAnimatorComp.Object.SetActive(false);
    }

    public void PlayUnlockAnimation(Action? onComplete)
    {
        UpdateLockStatus(false);
        unlocked_ = onComplete;
        Show(m_LaneLockAnimatorComp);
        StartRoutine(CheckAnimationCompleted(OpenLane, .9f));
    }

    private void OpenLane()
    {
        m_LaneLockAnimatorComp.Object.SetActive(false);
        Show(m_HomeLaneAnimatorComp);
        StartRoutine(CheckAnimationCompleted(Finish, 1));
    }

    private void Show(Animator animator)
    {
        m_AnimComp = animator;
        animator.Object.SetActive(true);
    }

    private void Finish()
    {
        m_AnimComp = null;
        var unlocked = unlocked_;
        unlocked_ = null;
        unlocked?.Invoke();
        m_HomeLaneAnimatorComp.Object.SetActive(false);
    }

    private IEnumerator CheckAnimationCompleted(Action? inCompleteCallback, float maxTime)
    {
        if (m_AnimComp == null) yield break;
        while (m_AnimComp.Time < maxTime) yield return null;
        inCompleteCallback?.Invoke();
    }

    /// <summary>Ends the animation at once when the lane is hidden meanwhile: steps of the match wait for the end.</summary>
    protected override void OnDisabled()
    {
        if (m_AnimComp == null) return;
        m_LaneLockAnimatorComp.Object.SetActive(false);
        Finish();
    }
}
