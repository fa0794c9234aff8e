namespace Duzu;

/// <summary>How the team is first shown: the player in the middle, what can be won, then the others beside them. Later a finger points at a free seat.</summary>
public sealed class PopupExactSequence : Component
{
    private const float inviteXOffset = 180, inviteYOffset = 12, fingerTravelDist = 48, fingerMoveDur = .6f, fingerPulseScale = 1.06f;
    private const int fingerLoops = 6;

    [Bound] private CanvasGroup fingerCg = null!;
    [Bound] private SceneObject blocker = null!;
    private Tween? introSeq_, hint_;
    private Frame[] rows_ = [];
    private Action? after_;
    private CanvasGroup[] words_ = [];

    private Frame finger => fingerCg.Frame;

    /// <param name="rows">The seats, the player's first. They stand where they belong.</param>
    /// <param name="reward">What can be won.</param>
    /// <param name="header">What is said above it all.</param>
    /// <param name="after">It's over.</param>
    public void PlayIntro(Frame[] rows, CanvasGroup reward, CanvasGroup header, Action after)
    {
        Stop();
        if (rows.Length == 0) return;
        (rows_, after_, words_) = (rows, after, [reward, header]);
        rows[0].Object.Parent!.LayoutRebuild();
        blocker.SetActive(true);
        header.Opacity = reward.Opacity = 0;
        var homes = rows.Select(row => row.AnchoredPosition).ToArray();
        foreach (var row in rows) (row.IsFree, GroupOf(row).Opacity) = (true, 0);
        rows[0].AnchoredPosition = homes[0] with { X = (homes[0].X + homes[^1].X) / 2 };
        var sequence = new Sequence().Wait(.4f).Append(Fade(GroupOf(rows[0]), .28f)).Join(rows[0].Scale(1.06f, .28f))
            .Append(Fade(reward, .3f)).Append(reward.Frame.PunchScale(new(.12f), .5f)).Wait(.8f)
            .Append(rows[0].MoveAnchored(homes[0], .4f).Ease(Ease.OutCubic)).Join(rows[0].Scale(1, .2f)).Wait(.04f);
        for (var i = 1; i < rows.Length; i++)
        {
            rows[i].AnchoredPosition = homes[i] + new System.Numerics.Vector2(-inviteXOffset, inviteYOffset);
            var move = rows[i].MoveAnchored(homes[i], .42f).Ease(Ease.OutCubic);
            _ = i == 1 ? sequence.Append(move) : sequence.Join(move);
            sequence.Join(Fade(GroupOf(rows[i]), .399f));
        }
        introSeq_ = sequence.Append(Fade(header, .32f)).Append(() => ForceToFinalVisualState(rows)).Target(this);
    }

    private static CanvasGroup GroupOf(Frame row) => row.Object.GetComponent<CanvasGroup>() ?? row.Object.AddComponent<CanvasGroup>();
    private static Tween Fade(CanvasGroup group, float seconds) => Tween.To(() => group.Opacity, value => group.Opacity = value, 1, seconds).Target(group);

    /// <summary>Everything stands where it belongs, and can be used.</summary>
    public void ForceToFinalVisualState(Frame[] rows)
    {
        introSeq_?.Kill();
        introSeq_ = null;
        foreach (var word in words_) word.Opacity = 1;
        foreach (var row in rows) (row.IsFree, row.Scale, GroupOf(row).Opacity) = (false, new(1), 1);
        blocker.SetActive(false);
        finger.Object.SetActive(false);
        var after = after_;
        after_ = null;
        after?.Invoke();
    }

    public void PlayFingerOnly(Frame target)
    {
        hint_?.Kill();
        finger.Object.SetActive(true);
        fingerCg.Opacity = 0;
        var end = finger.Parent!.ToLocal(target.WorldBounds.Center);
        finger.LocalPosition = end - new System.Numerics.Vector2(0, fingerTravelDist);
        hint_ = new Sequence().Append(Fade(fingerCg, .15f)).Join(finger.MoveLocal(end, fingerMoveDur).Ease(Ease.InOutSine).Yoyo(fingerLoops)).Join(finger.Scale(fingerPulseScale, fingerMoveDur / 2).Ease(Ease.InOutSine).Yoyo(fingerLoops * 2))
            .Append(() => finger.Object.SetActive(false)).Target(this);
    }

    /// <summary>Whoever leaves in the middle of it finds all in its place the next time.</summary>
    public void Stop()
    {
        after_ = null;
        hint_?.Kill();
        ForceToFinalVisualState(rows_);
    }
}
