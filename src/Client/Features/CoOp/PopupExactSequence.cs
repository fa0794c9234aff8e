using System.Numerics;

namespace Duzu;

/// <summary>
/// The motions with which the event shows itself the first time: its popup comes up with the player in the middle, then what can be won, then the others take
/// their seats. Whoever is alone is shown where friends come from.
/// </summary>
public sealed class PopupExactSequence : Component
{
    private const float playbackSpeed = .95f, panelStartScale = .94f, headerYOffset = 32, inviteXOffset = 180, inviteYOffset = 12, contentBounceDown = 24;
    private const float chestPopScale = 1.12f, chestSquashX = 1.06f, chestSquashY = .95f;
    private const float fingerEdgePad = -24, fingerTravelDist = 48, fingerMoveDur = .6f, fingerPulseScale = 1.06f, fingerTiltOffsetDeg = -10;
    private const float chestFixedDuration = 2;
    private const int fingerTargetIndex = 1, fingerLoops = 6;
    private const string fingerTargetChildName = "InviteButton", chestClip = "Open", portalAppearSfx = SOUNDS.DUZU_CHEST_OPEN_LEGENDARY;
    private static readonly Ease posEaseOut = Ease.OutCubic, fadeEase = Ease.OutQuad;
    private static readonly Vector2 fingerExtraOffset = new(-10, -8);

    [Bound] private CanvasGroup fingerCg = null!;
    [Bound] private SceneObject blocker = null!;

    private CanvasGroup panelCg = null!, teamTextCg = null!, rewardCg = null!, grandRewardTooltipnCg = null!;
    private SceneObject teammatesRoot = null!;
    private Frame[] teammateButtons = [];
    private Tween? introSeq, finger_;

    private Frame finger => fingerCg.Frame;

    /// <param name="root">Has the seats in a row.</param>
    /// <param name="buttons">The seats, the player's first.</param>
    /// <param name="panel">The whole popup.</param>
    /// <param name="teamText">The text above the team.</param>
    /// <param name="reward">The chest at the end of the way.</param>
    /// <param name="tooltip">The tooltip with the contents of the chest.</param>
    public void Configure(SceneObject root, IEnumerable<Frame> buttons, CanvasGroup panel, CanvasGroup teamText, CanvasGroup reward, CanvasGroup tooltip) =>
        (teammatesRoot, teammateButtons, panelCg, teamTextCg, rewardCg, grandRewardTooltipnCg) = (root, [.. buttons], panel, teamText, reward, tooltip);

    /// <summary>Plays all motions, one after the other; nothing can be pressed meanwhile.</summary>
    public void PlayIntro()
    {
        if (teammateButtons.Length == 0) return;
        ForceToFinalVisualState();
        blocker.SetActive(true);
        teammatesRoot.LayoutRebuild();
        var slots = teammateButtons.Select(row => row.AnchoredPosition).ToArray();
        foreach (var row in teammateButtons) (row.IsFree, GroupOf(row).Opacity) = (true, 0);
        panelCg.Opacity = teamTextCg.Opacity = rewardCg.Opacity = grandRewardTooltipnCg.Opacity = 0;
        panelCg.Frame.Scale = new(panelStartScale);
        var spotlightRow = teammateButtons[0];
        spotlightRow.AnchoredPosition = slots[0] with { X = (slots[0].X + slots[^1].X) / 2 };

        var (timeline, at) = (new Sequence(), 0f);
        void Together(float length, params Tween[] parts)
        {
            foreach (var part in parts) timeline.Insert(at, part);
            at += length / playbackSpeed;
        }
        Together(.4f, Scale(panelCg.Frame, 1, .4f).Ease(Ease.OutBack), Fade(panelCg, .36f));
        Together(.28f, Fade(GroupOf(spotlightRow), .28f), Scale(spotlightRow, 1.06f, .28f));
        Together(.14f, Fade(rewardCg, .119f), Scale(rewardCg.Frame, chestPopScale, .14f).Ease(Ease.OutBack));
        Together(.0525f, rewardCg.Frame.Scale(new Vector2(chestSquashX, chestSquashY), .0525f / playbackSpeed).Ease(Ease.OutQuad));
        Together(.0525f, Scale(rewardCg.Frame, 1, .0525f));
        timeline.Insert(at, OpenChest);
        at += chestFixedDuration / playbackSpeed;
        Together(.3f, Slide(grandRewardTooltipnCg.Frame, new(0, 18), .3f), Fade(grandRewardTooltipnCg, .3f));
        Together(.44f, Move(spotlightRow, slots[0], .4f), Scale(spotlightRow, 1, .2f));
        Together(.42f, [.. teammateButtons.Index().Skip(1).SelectMany(row => new[] { Enter(row.Item, slots[row.Index]), Fade(GroupOf(row.Item), .399f) })]);
        Together(.32f, Slide(teamTextCg.Frame, new(0, headerYOffset), .32f), Fade(teamTextCg, .32f));
        Together(.3f, Move(panelCg.Frame, panelCg.Frame.AnchoredPosition - new Vector2(0, contentBounceDown), .15f).Ease(Ease.OutQuad).Yoyo(2));
        introSeq = timeline.Insert(at, () =>
        {
            ForceToFinalVisualState();
            PlayFingerOnly();
        }).RealTime().Target(this);
    }

    private static CanvasGroup GroupOf(Frame row) => row.Object.GetComponent<CanvasGroup>() ?? row.Object.AddComponent<CanvasGroup>();
    private static Tween Fade(CanvasGroup group, float seconds) => group.Fade(1, seconds / playbackSpeed).Ease(fadeEase);
    private static Tween Scale(Frame frame, float to, float seconds) => frame.Scale(to, seconds / playbackSpeed).Ease(Ease.OutQuad);
    private static Tween Move(Frame frame, Vector2 to, float seconds) => frame.MoveAnchored(to, seconds / playbackSpeed).Ease(posEaseOut);

    /// <summary>Moves something to its place, from an offset to it.</summary>
    private static Tween Slide(Frame frame, Vector2 from, float seconds)
    {
        var home = frame.AnchoredPosition;
        return Tween.Number(1f, 0, seconds / playbackSpeed, left => frame.AnchoredPosition = home + from * left).Ease(posEaseOut).Target(frame);
    }

    private static Tween Enter(Frame row, Vector2 targetPos)
    {
        row.AnchoredPosition = targetPos + new Vector2(-inviteXOffset, inviteYOffset);
        return Move(row, targetPos, .42f);
    }

    /// <summary>Puts everything into its final place, ready to be used.</summary>
    public void ForceToFinalVisualState()
    {
        TweenUtils.CleanupTween(ref introSeq);
        foreach (var row in teammateButtons) (row.IsFree, row.Scale, GroupOf(row).Opacity) = (false, new(1), 1);
        foreach (var group in new[] { panelCg, teamTextCg, rewardCg, grandRewardTooltipnCg }) (group.Opacity, group.Frame.Scale) = (1, new(1));
        panelCg.Frame.AnchoredPosition = default;
        ForceChestToFinalPose();
        blocker.SetActive(false);
        HideFinger();
    }

    private Animator chestAnimator => rewardCg.GetComponent<Animator>()!;

    /// <summary>Opens the chest for a look at what shines in it.</summary>
    private void OpenChest()
    {
        SoundManager.Instance.PlaySound(portalAppearSfx, SOUNDPOOL.COMMON);
        chestAnimator.Play(chestClip);
    }

    private void ForceChestToFinalPose() => chestAnimator.Play("Rest");

    public void HideFinger()
    {
        finger_?.Kill();
        finger.Object.SetActive(false);
    }

    /// <summary>Points at the free seat beside a player without teammates.</summary>
    public void PlayFingerOnly()
    {
        HideFinger();
        if (CoOpController.Instance.GetTeammatesCount() > 1
            || teammateButtons.ElementAtOrDefault(fingerTargetIndex)?.Object.FindDeep(fingerTargetChildName) is not { } target)
            return;
        finger.Object.SetActive(true);
        fingerCg.Opacity = 0;
        (finger.Scale, finger.Rotation) = (new(1), fingerTiltOffsetDeg);
        var end = finger.Parent!.ToLocal(target.Frame.WorldBounds.Center) - new Vector2(0, fingerEdgePad) + fingerExtraOffset;
        finger.LocalPosition = end - new Vector2(0, fingerTravelDist);
        finger_ = new Sequence().Append(fingerCg.Fade(1, .15f)).Join(finger.MoveLocal(end, fingerMoveDur).Ease(Ease.InOutSine).Yoyo(fingerLoops))
            .Join(finger.Scale(fingerPulseScale, fingerMoveDur / 2).Ease(Ease.InOutSine).Yoyo(2 * fingerLoops))
            .Append(() => finger.Object.SetActive(false)).RealTime().Target(this);
    }
}
