/*
 * Two cards that show tweens and easing curves by copying a template cell for each example. In
 * MotionCard, Show builds the cell and the thing inside it, then starts the given motion a moment
 * later, so none of the motions has begun when OnStarted returns. Motions that can't loop by
 * themselves go through Again, and those that need world points get them from At. EasingsCard only
 * hands each curve to its cell.
 */
using System.Numerics;

namespace Gallery;

/// <summary>Every kind of motion, over and over.</summary>
internal sealed class MotionCard : Component
{
    [Bound] private SceneObject cells_ = null!, cell_ = null!;
    [Bound] private Animator chest_ = null!;

    protected override void OnStarted()
    {
        Show("Move", "pawn-blue", f => { f.AnchoredPosition = new(-50, 0); f.MoveAnchored(new(50, 0), .8f).Ease(Ease.InOutCubic).Yoyo(); });
        Show("Scale", "heart", f => f.Scale(1.3f, .5f).Ease(Ease.InOutSine).Yoyo());
        Show("Turn", "star", f => f.Rotate(-360, 2.4f).Ease(Ease.InOutBack).Loop());
        Show("Colour", "die", f => f.Object.GetComponent<Picture>()!.Tint(new(0xFFFF9236), .8f).Yoyo());
        Show("Fade", "lantern", f => f.Object.GetComponent<Picture>()!.Fade(.15f, .9f).Yoyo());
        Show("Jump", "die-5", f =>
        {
            // The start is set by hand for the first round and by OnComplete for the later ones,
            // since a jump ends at 50.
            f.AnchoredPosition = new(-50, -30);
            Again(1.6f, () => f.Jump(At(f, 50, -30), 70, 2, 1.1f).OnComplete(() => f.AnchoredPosition = new(-50, -30)));
        });
        Show("Curve", "coin", f =>
        {
            f.Size = new(60);
            f.AnchoredPosition = new(-60, 0);
            // The last point is the starting point, so each round can begin without a reset. The
            // 1.9 seconds must stay below the interval of 2, or two rounds would overlap.
            Again(2, () => f.MoveThrough([At(f, 0, 45), At(f, 60, 0), At(f, 0, -45), At(f, -60, 0)], 1.9f).Ease(Ease.Linear));
        });
        Show("Punch", "gift", f => Again(1.5f, () => f.PunchScale(new(.35f), 1, 6)));
        Show("Shake", "clock", f => Again(1.5f, () => f.ShakeRotation(28, .9f)));
        Show("Sequence", "key",
            f => new Sequence().Append(f.MoveAnchoredY(30, .3f)).Append(f.Rotate(180, .3f)).Join(f.Scale(.7f, .3f)).Wait(.2f).Append(f.Rotate(360, .3f))
                .Join(f.Scale(1, .3f)).Append(f.MoveAnchoredY(0, .4f).Ease(Ease.OutBounce)).Wait(.4f).Loop());
        Show("Size", null, f => { f.Size = new(50, 90); f.Resize(new(140, 50), .8f).Ease(Ease.InOutBack).Yoyo(); });
        Show("Number", null, f =>
        {
            // The label sits beside the thing and not in it, because the thing itself is hidden
            // below. The tween is therefore bound to the label.
            var label = new SceneObject("Number", f.Object.Parent).AddComponent<Label>();
            (label.Frame.Size, label.FontSize, label.FontWeight, label.Color, label.EvenDigits) = (new(200, 100), 52, 800, new(0xFF3B1631), true);
            Tween.Number(0, 2000, 2, v => label.Text = $"{v:N0}").Target(label).Yoyo();
            f.Object.SetActive(false);
        });
        Show("Path", "dash", f =>
        {
            f.Size = new(80);
            f.AnchoredPosition = new(-50, -40);
            Again(2, () => f.MoveThrough([At(f, -50, 40), At(f, 50, 40), At(f, 50, -40), At(f, -50, -40)], 1.8f, curved: false));
        });
        chest_.GetComponent<Button>()!.Clicked += Turn;
        Schedule("States", Turn, 1.5f, 1.5f);
        // ToArray takes a snapshot first, as moving a child changes the order of the very list
        // being read.
        foreach (var last in cells_.Children.Where(c => c.FindDeep("Bell") != null || c.FindDeep("Chest") != null).ToArray()) last.MoveToFront();
    }

    private void Turn() => chest_.SetFlag("open", !chest_.GetFlag("open"));

    /// <summary>
    /// Turns an offset from the middle of the parent into a point of the world. Callers ask inside
    /// the repeated action, so each round uses the current layout.
    /// </summary>
    private static Vector2 At(Frame frame, float x, float y) => frame.Parent!.ToWorld(frame.Parent.Box.Center + new Vector2(x, y));

    /// <summary>
    /// Runs the action at once and then at every interval. The name is put together from method,
    /// frame and hash so that several repeats on this component don't share one.
    /// </summary>
    private void Again(float seconds, Action start)
    {
        start();
        Schedule($"{start.Method}{Clock.Frame}{start.GetHashCode()}", start, seconds, seconds);
    }

    private void Show(string name, string? art, Action<Frame> move)
    {
        var cell = cell_.Copy(cells_);
        cell.FindDeep("Name")!.GetComponent<Label>()!.Text = name;
        cell.SetActive(true);
        var thing = new SceneObject(name, cell.FindDeep("Stage"));
        thing.Frame.Size = new(100, 100);
        // Without art it becomes a rounded shape. The left side of the tuple is evaluated in
        // order, so the Shape is added before GetComponent looks for it.
        if (art != null) thing.AddComponent<Picture>().Art = "Art/" + art;
        else (thing.AddComponent<Shape>().Fill, thing.GetComponent<Shape>()!.Radius) = ([new(0xFF187C78), new(0xFF0F6260)], 24);
        // Points of the world are known once everything has its place.
        Tween.Call(.05f, () => move(thing.Frame)).Target(thing);
    }
}

internal sealed class EasingsCard : Component
{
    [Bound] private SceneObject easings_ = null!, easing_ = null!;

    protected override void OnStarted()
    {
        var own = new Dictionary<string, Ease>
        {
            ["Bezier"] = Ease.Bezier(.34f, 1.56f, .64f, 1), ["Stairs"] = new(t => MathF.Floor(t * 4) / 4),
            ["Your own"] = new(t => t + .18f * MathF.Sin(t * MathF.Tau * 2)),
        };
        foreach (var (name, ease) in Ease.Named.Concat(own))
        {
            var cell = easing_.Copy(easings_);
            cell.GetComponentInChildren<EaseCurve>(true)!.Ease = ease;
            cell.FindDeep("Name")!.GetComponent<Label>()!.Text = name;
            cell.SetActive(true);
        }
    }
}
